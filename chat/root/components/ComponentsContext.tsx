import { type PropsWithChildren, useContext, useState } from 'react';
import { Image } from 'react-native';
import { createScopedContext } from '../contexts/scopedContext';
import type { ComponentTable } from './ComponentTable';

type Pieces = Omit<ComponentTable, 'icons'>;
type Overrides<Table> = { [Slot in keyof Table]?: Table[Slot] | null };

/** A slot that is given nothing leaves its piece or icon out. */
export type ComponentOverrides = Overrides<Pieces> & { icons?: Overrides<ComponentTable['icons']> | null };

/** The slots that views look into before they draw: when one is empty, something else may take its place. */
const PROBED: Record<
  { [Slot in keyof Pieces]-?: null extends Pieces[Slot] ? Slot : never }[keyof Pieces],
  true
> = {
  AutoCompleteSuggestionHeader: true,
  AutoCompleteSuggestionItem: true,
  ChannelDetailsContent: true,
  ChatLoadingIndicator: true,
  EmptyStateIndicator: true,
  ImageGalleryFooter: true,
  ImageGalleryGrid: true,
  ImageGalleryHeader: true,
  ImageGalleryVideoControls: true,
  MessageSwipeContent: true,
  ReactionListBottom: true,
  ReactionListTop: true,
  SendMessageDisallowedIndicator: true,
  StickyHeader: true,
  StopMessageStreamingButton: true,
  TypingIndicator: true,
};

/** What an emptied piece would hold, such as the chat inside `KeyboardCompatibleView`, stands alone. */
const Nothing = ({ children }: PropsWithChildren) => children;

function standInFor(slot: string) {
  // Without a view of the app's or the kit's own, pictures are drawn by the platform's.
  if (slot === 'ImageComponent') return Image;
  // It draws nothing that could be left out, and the composer cannot do without its operations.
  return slot === 'MessageInputProvider' ? defaults?.MessageInputProvider : Nothing;
}

let defaults: ComponentTable | undefined;

/** The default pieces read the registry themselves, so it cannot import them: they are handed in as the kit loads. */
export function registerDefaultComponents(table: ComponentTable) {
  defaults = table;
}

/** Every other slot that has a default is drawn unseen, so an empty one must be something that can be drawn. */
const drawable = (pieces: object): Partial<ComponentTable> =>
  Object.fromEntries(
    Object.entries(pieces).map(([slot, piece]) => {
      const isDrawnUnseen = !(slot in PROBED) && defaults?.[slot as keyof Pieces];
      return [slot, piece ?? (isDrawnUnseen ? standInFor(slot) : piece)];
    }),
  );

const drawableIcons = (icons: ComponentOverrides['icons']): Partial<ComponentTable['icons']> =>
  Object.fromEntries(Object.entries(icons ?? {}).map(([name, icon]) => [name, icon ?? Nothing]));

const ComponentsContext = createScopedContext<ComponentTable | null>('ComponentsContext', null);

/** The pieces that hold here. Every reader under one `WithComponents` shares one table, which never changes. */
export function useComponentsContext(): ComponentTable {
  const table = useContext(ComponentsContext) ?? defaults;
  if (!table) throw new Error('The default components are not loaded: import chat/index.ts or chat/testing');
  return table;
}

/** Replaces pieces and single icons for the views below it. `overrides` is read once, at the first draw. */
export function WithComponents({
  overrides,
  children,
}: PropsWithChildren<{ overrides: ComponentOverrides }>) {
  const above = useComponentsContext();
  const [table] = useState(() => ({
    ...above,
    ...drawable(overrides),
    icons: { ...above.icons, ...drawableIcons(overrides.icons) },
  }));
  return <ComponentsContext value={table}>{children}</ComponentsContext>;
}
