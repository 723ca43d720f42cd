/*
 * Supplies the file, media, member and pinned message lists with a search source, each through a
 * context of its own. `ListScope` takes the channel from the details context and mounts the given
 * provider, which offers either the caller's source or one that it creates itself. The list inside
 * then reads that source with the matching hook, which needs the provider above it.
 */
import { type ComponentType, type PropsWithChildren, useMemo, useState } from 'react';
import type { ChatChannel, Member, Message, SearchSource } from '../../../clients/chat';
import { createScopedContext, useRequiredContext } from '../../root/contexts/scopedContext';
import { DetailsTarget, useChannelDetailsContext } from './ChannelDetailsContext';
import { searchFiles, searchMedia, searchMembers, searchPinned } from './searchSources';

interface ListContextValue<Item> {
  searchSource: SearchSource<Item>;
}

type ListProviderProps<Item> = PropsWithChildren<{
  channel: ChatChannel;
  /** In place of the provider's own. */
  searchSource?: SearchSource<Item>;
}>;

/**
 * Shared by the four providers, which differ in the context they fill and in the `create` function
 * they pass.
 */
function useListValue<Item>(
  { channel, searchSource }: ListProviderProps<Item>,
  create: (channel: ChatChannel) => SearchSource<Item>,
) {
  // Runs at the first render even when the caller gives a source, and not again when `channel`
  // changes. A provider used without `ListScope` therefore needs a key of its own to follow
  // another channel.
  const [own] = useState(() => create(channel));
  // A given source wins. If it is taken away later, the list returns to `own`, which has kept its
  // state.
  return useMemo(() => ({ searchSource: searchSource ?? own }), [own, searchSource]);
}

interface ListScopeProps<Item> extends Omit<ListProviderProps<Item>, 'channel'> {
  /** Names the list's place for notifications. */
  kind: string;
  /**
   * Typed by `Item`, so that a provider of members can't be combined with a source of messages.
   */
  Provider: ComponentType<ListProviderProps<Item>>;
}

/** Gives a list its source and its own notifications. A chat that the service doesn't know yet has no lists. */
export function ListScope<Item>({ children, kind, Provider, searchSource }: ListScopeProps<Item>) {
  const { channel } = useChannelDetailsContext();
  // Leaves before the provider is mounted, so no source is created with an empty cid. Once there
  // is a cid, the key below gives every channel a fresh provider and source.
  if (!channel.cid) return null;
  return (
    <Provider channel={channel} key={channel.cid} searchSource={searchSource}>
      <DetailsTarget kind={kind}>{children}</DetailsTarget>
    </Provider>
  );
}

/**
 * With 'ChannelMediaList' and 'media list' the text names `useChannelMediaListContext` and
 * `ChannelMediaListProvider`, so `name` has to match the exported names exactly.
 */
const missing = (name: string, words: string) =>
  `The use${name}Context hook was called outside of the ${name}Context provider. Render the ${words} UI inside a ${name}Provider.`;

export type ChannelFileAttachmentListContextValue = ListContextValue<Message>;
export const ChannelFileAttachmentListContext = createScopedContext<ChannelFileAttachmentListContextValue>(
  'ChannelFileAttachmentListContext',
);
export const useChannelFileAttachmentListContext = () =>
  useRequiredContext(
    ChannelFileAttachmentListContext,
    missing('ChannelFileAttachmentList', 'file attachment list'),
  );

export function ChannelFileAttachmentListProvider(props: ListProviderProps<Message>) {
  // `searchFiles` matches attachments of type audio too, so these are listed here and not among
  // the media.
  const value = useListValue<Message>(props, searchFiles);
  return <ChannelFileAttachmentListContext value={value}>{props.children}</ChannelFileAttachmentListContext>;
}

export type ChannelMediaListContextValue = ListContextValue<Message>;
export const ChannelMediaListContext =
  createScopedContext<ChannelMediaListContextValue>('ChannelMediaListContext');
export const useChannelMediaListContext = () =>
  useRequiredContext(ChannelMediaListContext, missing('ChannelMediaList', 'media list'));

export function ChannelMediaListProvider(props: ListProviderProps<Message>) {
  const value = useListValue<Message>(props, searchMedia);
  return <ChannelMediaListContext value={value}>{props.children}</ChannelMediaListContext>;
}

export type ChannelMemberListContextValue = ListContextValue<Member>;
export const ChannelMemberListContext =
  createScopedContext<ChannelMemberListContextValue>('ChannelMemberListContext');
export const useChannelMemberListContext = () =>
  useRequiredContext(ChannelMemberListContext, missing('ChannelMemberList', 'member list'));

export function ChannelMemberListProvider(props: ListProviderProps<Member>) {
  const value = useListValue<Member>(props, searchMembers);
  return <ChannelMemberListContext value={value}>{props.children}</ChannelMemberListContext>;
}

export type ChannelPinnedMessageListContextValue = ListContextValue<Message>;
export const ChannelPinnedMessageListContext = createScopedContext<ChannelPinnedMessageListContextValue>(
  'ChannelPinnedMessageListContext',
);
export const useChannelPinnedMessageListContext = () =>
  useRequiredContext(
    ChannelPinnedMessageListContext,
    missing('ChannelPinnedMessageList', 'pinned message list'),
  );

export function ChannelPinnedMessageListProvider(props: ListProviderProps<Message>) {
  // Unlike the file and media lists, this one passes no sort of its own.
  const value = useListValue<Message>(props, searchPinned);
  return <ChannelPinnedMessageListContext value={value}>{props.children}</ChannelPinnedMessageListContext>;
}
