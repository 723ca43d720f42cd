import type { primitives } from './tokens/primitives';

type Elevation = (typeof primitives)['lightElevation1'];

/** `boxShadow` is the one form of shadow that both phones and the browser draw alike. */
export const shadowOf = ({ shadowColor, shadowOffset, shadowRadius }: Elevation) => ({
  boxShadow: `0px ${shadowOffset.height}px ${shadowRadius}px ${shadowColor}`,
});
