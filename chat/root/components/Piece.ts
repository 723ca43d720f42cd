import type { ComponentType } from 'react';

/**
 * A replaceable piece, with the props that it is given where the kit draws it. The kit's own piece takes more for callers
 * who draw it themselves, and reads the rest from a context, as one of an app can: all of a message stands in
 * `useMessageContext`, the composer's settings and operations in `useMessageInputContext`, and the chat that details are
 * shown of in `useChannelDetailsContext`.
 */
export type Piece<Props, Given extends keyof Props = never> = ComponentType<Pick<Props, Given>>;
