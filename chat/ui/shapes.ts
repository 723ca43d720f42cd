import { primitives } from '../theme/tokens/primitives';

export const centred = { alignItems: 'center', justifyContent: 'center' } as const;

/** A circle or a pill with its content in the middle. */
export const round = { ...centred, borderRadius: primitives.radiusMax } as const;

export const square = (side: number) => ({ height: side, width: side });
