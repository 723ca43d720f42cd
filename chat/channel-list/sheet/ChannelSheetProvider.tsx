import { createContext, type PropsWithChildren, useContext, useEffect, useMemo, useState } from 'react';
import type { ChannelState, ChatChannel } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useChannelsContext } from '../../root/contexts/ChannelsContext';
import { withInputs } from '../../root/contexts/withInputs';
import { useStateStore } from '../../root/useStateStore';
import { BottomSheetModal } from '../../ui/bottom-sheet/BottomSheetModal';
import type { ChannelActionItem } from '../actions/items';
import { type GetChannelActionItems, useChannelActionItems } from '../actions/useChannelActionItems';

const MAX_SHEET_HEIGHT = 424;

export interface SheetRequest {
  channel: ChatChannel;
  /** By default the list's. */
  getChannelActionItems?: GetChannelActionItems;
  leaveOut?: ChannelActionItem['placement'];
}

const OpenSheetContext = createContext<((request: SheetRequest) => void) | undefined>(undefined);

/** For a row of the list, an app's own too: opens the sheet of a chat's actions. Nothing in a list without them. */
export const useOpenChannelSheet = () => useContext(OpenSheetContext);

export function useListActionItems(request: SheetRequest) {
  const { channel, getChannelActionItems, leaveOut } = withInputs(useChannelsContext(), request);
  const items = useChannelActionItems({ channel, getChannelActionItems, surface: 'list' });
  return useMemo(
    () => items.filter(({ placement }) => !leaveOut || placement !== leaveOut),
    [items, leaveOut],
  );
}

const selectIsGone = ({ pendingDisposal }: ChannelState) => pendingDisposal;

function ChannelSheet({ onClose, ...request }: SheetRequest & { onClose: () => void }) {
  const { ChannelDetailsBottomSheet } = useComponentsContext();
  const { channel } = request;
  const items = useListActionItems(request);
  const isGone = useStateStore(channel.state, selectIsGone);
  useEffect(() => {
    if (isGone) onClose();
  }, [isGone, onClose]);

  return (
    <BottomSheetModal
      accessibilityLabelKey="channelPreview.actions.accessibilityLabel"
      enableDynamicSizing
      height={MAX_SHEET_HEIGHT}
      onClose={onClose}
      visible
    >
      <ChannelDetailsBottomSheet channel={channel} items={items} />
    </BottomSheetModal>
  );
}

/** The list's one sheet. It stands outside the rows: a new message can move its row out of those that are mounted. */
export function ChannelSheetProvider({ children, enabled = true }: PropsWithChildren<{ enabled?: boolean }>) {
  const [request, setRequest] = useState<SheetRequest>();
  // A sheet that went with its chat in the middle of closing still reports the close, when the next may be open.
  const close = () => setRequest((current) => (current === request ? undefined : current));
  return (
    <OpenSheetContext value={enabled ? setRequest : undefined}>
      {children}
      {request && <ChannelSheet {...request} onClose={close} />}
    </OpenSheetContext>
  );
}
