import type { PropsWithChildren } from 'react';
import { ChannelDetailsContextProvider } from '../chat';
import { useFakeChannel } from './fakeChat';

/** The context in which the pieces of the details screen stand, by default for the family's group. */
export function DetailsStage({ children, cid }: PropsWithChildren<{ cid?: string }>) {
  return (
    <ChannelDetailsContextProvider channel={useFakeChannel(cid)}>{children}</ChannelDetailsContextProvider>
  );
}
