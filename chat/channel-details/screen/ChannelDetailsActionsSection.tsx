/*
 * Lists the actions for the channel as a card of rows, where the mute actions carry a switch and
 * the others are pressed. The items come from the shared channel action hook; those that end the
 * member's stay are wrapped so that their success also calls the dismiss callback. Each switch
 * keeps its own short-lived state, which covers the time between the tap and the moment the
 * channel or user state catches up.
 */
import { useEffect, useMemo, useState } from 'react';
import type { ChatChannel } from '../../../clients/chat';
import { useWhileShown } from '../../../common';
import { getOtherUserInDirectChannel, useIsChannelMuted } from '../../channel-list/actions/channelFacts';
import type { ChannelActionItem } from '../../channel-list/actions/items';
import {
  type GetChannelActionItems,
  useChannelActionItems,
} from '../../channel-list/actions/useChannelActionItems';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useUserMuteActive } from '../../root/state-hooks/mutedUsers';
import { useStableCallback } from '../../root/useStableCallback';
import { ThemedSwitch } from '../../ui/inputs/ThemedSwitch';
import { ActionCard } from '../parts/ChannelDetailsActionItem';
import { useChannelDetailsContext } from '../state/ChannelDetailsContext';

export interface ChannelDetailsActionsSectionProps {
  getChannelActionItems?: GetChannelActionItems | null;
  /** Called once the service has confirmed leaving, deleting, blocking or unblocking. */
  onChannelDismiss?: () => void;
}

/**
 * Compared with item ids, so an item that an app adds under one of these ids dismisses the screen
 * as well.
 */
const DISMISSING = ['leave', 'deleteChannel', 'block'];

/**
 * Copies the item and leaves the given one as it was. The caller's own onSuccess runs first, then
 * the dismissal; other callbacks such as onFailure pass through unchanged.
 */
const dismissing = (item: ChannelActionItem, dismiss: () => void): ChannelActionItem => ({
  ...item,
  action: (callbacks) =>
    item.action({
      ...callbacks,
      onSuccess() {
        callbacks?.onSuccess?.();
        dismiss();
      },
    }),
});

export function useChannelDetailsActionItems({
  getChannelActionItems,
  onChannelDismiss,
}: ChannelDetailsActionsSectionProps = {}) {
  const { channel } = useChannelDetailsContext();
  const items = useChannelActionItems({ channel, getChannelActionItems, surface: 'details' });
  // By a late answer the member may be looking at another chat or screen, which must stay.
  const dismiss = useStableCallback(
    useWhileShown((left: ChatChannel) => {
      // The wrapped item hands over the channel it was built for, so success for one chat does not
      // close the details of another.
      if (left === channel) onChannelDismiss?.();
    }),
  );
  return useMemo(
    () =>
      items.map((item) => (DISMISSING.includes(item.id) ? dismissing(item, () => dismiss(channel)) : item)),
    [channel, dismiss, items],
  );
}

/**
 * Shows a flip at once, until the service has answered. The item's action does the opposite of what the service last
 * said, so a flip back has to wait for that answer: it would else ask for the same once more.
 */
function ActionSwitch({ isOn, item, testID }: { isOn: boolean; item: ChannelActionItem; testID: string }) {
  const [flip, setFlip] = useState<{ from: boolean; to: boolean; isWaiting: boolean }>();
  const [isBusy, setBusy] = useState(false);
  // The flip has done its work once isOn has moved away from the value it started at. Setting
  // state while rendering is fine here because the condition is false as soon as flip is
  // undefined.
  if (flip && !flip.isWaiting && flip.from !== isOn) setFlip(undefined);

  async function onValueChange(to: boolean) {
    // During a running request the flip is noted as waiting and no second request starts. Example:
    // isOn is false and the user taps on, then off. The second tap stores to: false with
    // isWaiting: true. When the request ends with isOn now true, the effect below replays it, and
    // as false differs from true the action runs again.
    setFlip({ from: isOn, to, isWaiting: isBusy });
    if (isBusy || to === isOn) return;
    setBusy(true);
    try {
      // A failure drops whatever flip is stored, a waiting one included, so the switch returns to
      // isOn and nothing is replayed.
      await item.action({ onFailure: () => setFlip(undefined) });
    } finally {
      setBusy(false);
    }
  }
  const flipAgain = useStableCallback(() => void (flip?.isWaiting && onValueChange(flip.to)));
  // Runs after each change of isBusy and also on mount, where there is no flip yet and nothing
  // happens.
  useEffect(() => {
    if (!isBusy) flipAgain();
  }, [flipAgain, isBusy]);
  return (
    <ThemedSwitch
      aria-label={item.label}
      onValueChange={onValueChange}
      testID={testID}
      value={flip?.to ?? isOn}
    />
  );
}

export function ChannelDetailsActionsSection(props: ChannelDetailsActionsSectionProps) {
  const { ChannelDetailsActionItem } = useComponentsContext();
  const { channel } = useChannelDetailsContext();
  const items = useChannelDetailsActionItems(props);
  // These hooks must stay above the early return below, since React needs the same hooks on each
  // render. The second entry may get undefined for the user, when the channel has no other user to
  // name.
  const switches = new Map([
    ['mute', useIsChannelMuted(channel).muted],
    ['muteUser', useUserMuteActive(getOtherUserInDirectChannel(channel)?.user)],
  ]);
  if (items.length === 0) return null;

  return (
    <ActionCard>
      {items.map((item) => {
        const testID = `channel-details-action-${item.id}`;
        const isOn = switches.get(item.id);
        // Compared with undefined, not tested for truth: false means a switch that is off. The cid
        // as key gives the switch fresh state for another channel, because the row's key, the item
        // id, stays the same between channels.
        const control =
          isOn === undefined
            ? { onPress: () => item.action() }
            : {
                trailing: (
                  <ActionSwitch isOn={isOn} item={item} key={channel.cid} testID={`${testID}-switch`} />
                ),
              };
        return (
          <ChannelDetailsActionItem
            {...control}
            destructive={item.type === 'destructive'}
            Icon={item.Icon}
            key={item.id}
            label={item.label}
            testID={testID}
          />
        );
      })}
    </ActionCard>
  );
}
