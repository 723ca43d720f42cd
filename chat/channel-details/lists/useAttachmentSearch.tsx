import type { ComponentProps, ComponentType } from 'react';
import type { Message, SearchSource } from '../../../clients/chat';
import { EmptyList } from '../../ui/indicators/emptyLists';
import { type Failure, useFirstSearch, useOnceTrue, useSearchList } from '../parts/useSearchList';

interface Placeholders {
  /** For a chat that has nothing of the kind. */
  empty: ComponentProps<typeof EmptyList>;
  failure: Failure;
  Skeleton: ComponentType;
}

/** Loads the messages behind the files or the media, and says what their list shows while it has no rows. */
export function useAttachmentSearch(
  source: SearchSource<Message>,
  { empty, failure, Skeleton }: Placeholders,
) {
  const { error, items, loading, paging } = useSearchList(source, failure);
  useFirstSearch(source);
  const isAnswered = useOnceTrue(Boolean(items));
  const nothing = isAnswered ? (
    <EmptyList {...empty} />
  ) : (
    <EmptyList icon={empty.icon} title={failure.message} />
  );
  const ListEmptyComponent = loading || !(isAnswered || error) ? Skeleton : nothing;
  return { items, listProps: { ...paging, ListEmptyComponent } };
}
