import { useMemo, useRef } from 'react';
import { arePicksEqual, type ChannelState, type ChatChannel } from '../../../clients/chat';
import type { ChannelContextValue } from '../../root/contexts/ChannelContext';
import type { MessagesContextValue } from '../../root/contexts/MessagesContext';
import type { MessageInputSettings } from '../../root/contexts/messageInputSettings';
import {
  allOwnCapabilities,
  type OwnCapabilitiesContextValue,
  type OwnCapability,
} from '../../root/contexts/OwnCapabilitiesContext';
import type { ThreadContextValue } from '../../root/contexts/ThreadContext';
import { useAlike, useLastingHandlers } from '../../root/steadyInputs';
import { useStateStore } from '../../root/useStateStore';

/** Hands out the same record until a field of `telling` changes; by default every field tells. */
export function useSteadyRecord<Value extends object>(value: Value, telling: object = value): Value {
  const held = useRef({ telling, value });
  if (!arePicksEqual(held.current.telling, telling)) held.current = { telling, value };
  return held.current.value;
}

/** Made again only for another channel, or when it is frozen or thawed; the other fields are read then. */
export const useCreateChannelContext = (value: ChannelContextValue) =>
  useSteadyRecord(value, { channel: value.channel, disabled: value.disabled });

/** Every bubble reads it, so a handler or a record that a screen writes inline must not make it new. */
export function useCreateMessagesContext({
  FlatList,
  getMessageGroupStyle,
  ...value
}: MessagesContextValue): MessagesContextValue {
  const pressableProps = useLastingHandlers(value.additionalPressableProps ?? {});
  return useSteadyRecord({
    ...useAlike({
      ...useLastingHandlers(value),
      additionalPressableProps: value.additionalPressableProps && pressableProps,
    }),
    // What is drawn depends on these two, so another one has to show.
    FlatList,
    getMessageGroupStyle,
  });
}

export const useCreateThreadContext = ({
  allowThreadMessagesInChannel,
  thread,
}: ThreadContextValue): ThreadContextValue => useSteadyRecord({ allowThreadMessagesInChannel, thread });

const namesOfHandlers = (props: object) =>
  Object.entries(props)
    .flatMap(([name, value]) => (typeof value === 'function' ? name : []))
    .join();

/**
 * Made again only for another channel, picture quality, `hasCommands` or poll dialog; the rest is read then. A handler
 * still runs as the screen last gave it, since an old one would act on what the screen knew when it opened. One that is
 * taken away leaves its button or key to the kit.
 */
export function useCreateInputMessageInputContext({
  channelId,
  ...settings
}: MessageInputSettings & { channelId?: string }): MessageInputSettings {
  const { additionalTextInputProps, compressImageQuality, hasCommands, showPollCreationDialog } = settings;
  const textInputProps = useLastingHandlers(additionalTextInputProps ?? {});
  const lasting = {
    ...useLastingHandlers(settings),
    additionalTextInputProps: additionalTextInputProps && textInputProps,
  };
  return useSteadyRecord(lasting, {
    channelId,
    compressImageQuality,
    handlers: namesOfHandlers({ ...additionalTextInputProps, ...settings }),
    hasCommands,
    showPollCreationDialog,
  });
}

const selectCapabilities = ({ ownCapabilities = [] }: ChannelState) => ownCapabilities.join(',');

export function useCreateOwnCapabilitiesContext({
  channel,
  overrideCapabilities,
}: {
  channel: ChatChannel;
  overrideCapabilities?: Partial<OwnCapabilitiesContextValue>;
}): OwnCapabilitiesContextValue {
  const joined = useStateStore(channel.state, selectCapabilities);
  const overrides = useSteadyRecord(overrideCapabilities ?? {});

  return useMemo(() => {
    const granted = joined.split(',');
    const flags = Object.entries(allOwnCapabilities).map(([flag, capability]) => [
      flag,
      overrides[flag as OwnCapability] ?? granted.includes(capability),
    ]);
    return Object.fromEntries(flags);
  }, [joined, overrides]);
}
