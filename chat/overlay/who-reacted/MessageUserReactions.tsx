/*
 * Builds the sheet's view of a message's reactions: a heading with the total, a row of types that
 * filter the list, and the people themselves. The selected type is held in one hook, which passes
 * it to the fetch, so choosing a type changes the rows. The button for more swaps this view for an
 * emoji grid, and a choice there goes to the message context's handler before the sheet is closed.
 * The two views are drawn over each other while they cross-fade.
 */
import { useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Animated, { css } from 'react-native-reanimated';
import type { Message, Reaction } from '../../../clients/chat';
import { useTrueAfter } from '../../../common';
import { exits } from '../../composer/exits';
import { useLabelForTools } from '../../root/accessibility/useLabelForTools';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useBottomSheetContext } from '../../root/contexts/BottomSheetContext';
import { useMessageContext } from '../../root/contexts/MessageContext';
import { type SupportedReaction, useMessagesContext } from '../../root/contexts/MessagesContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { DravelBottomSheetModalFlatList } from '../../ui/bottom-sheet/DravelBottomSheetModalFlatList';
import { CoveredNotice } from '../../ui/notifications/CoveredNotice';
import { strongText } from '../../ui/textStyles';
import { EmojiPickerList } from '../reactions/EmojiPickerList';
import type { ReactionRow } from './MessageUserReactionsAvatar';
import { ReactionSelector } from './ReactionSelector';
import { useFetchReactions } from './useFetchReactions';

const FADE_MS = 200;
/**
 * LEAVING overrides the opacity but not the transition, so the view goes from 1 to 0 gradually
 * instead of vanishing.
 */
const FADING = { opacity: 1, transitionDuration: FADE_MS, transitionProperty: 'opacity' } as const;
/**
 * The absolute position takes the outgoing list out of the layout, so the grid has the full space
 * at once. Without pointerEvents the fading list could still take touches.
 */
const LEAVING = { ...StyleSheet.absoluteFill, opacity: 0, pointerEvents: 'none' } as const;

export interface MessageUserReactionsProps {
  message: Message;
  /** Shown in place of the fetched rows. */
  reactions?: ReactionRow[];
  /** The type that is selected at first; without one, all are listed. */
  selectedReaction?: string;
  /**
   * When left out, the supported reactions of the messages context are used.
   */
  supportedReactions?: SupportedReaction[];
}

/**
 * The row's id is the person's, which the item compares with the current user's. Someone who gave
 * both like and sad has two rows with one id, so a key for a row needs the type as well.
 */
const toRow = ({ type, user }: Reaction): ReactionRow => ({
  id: user.id,
  image: user.image,
  name: user.name,
  type,
});

/**
 * Joins two sources: the groups on the message give the types and their counts, and the fetch
 * gives the people. The heading and the selector can therefore be drawn before any person is
 * known.
 */
function useWhoReacted({
  message,
  reactions,
  selectedReaction,
  supportedReactions,
}: MessageUserReactionsProps) {
  const ofChannel = useMessagesContext().supportedReactions;
  const supported = supportedReactions ?? ofChannel;
  const groups = Object.entries(message.reaction_groups ?? {});
  const [selected, setSelected] = useState(selectedReaction);
  // If sad is selected and the groups are down to like and love, the filter falls back to all
  // types. Setting the state during render makes React start this component again before it draws
  // the children. With no groups at all the selection is left alone, so a starting type is kept.
  if (selected && groups.length > 0 && !groups.some(([type]) => type === selected)) setSelected(undefined);
  // Hooks cannot be called conditionally, so the fetch is set up even when the caller gives rows
  // of its own; rows and loading then pass over its result.
  const fetched = useFetchReactions({ message, reactionType: selected });

  return {
    ...fetched,
    entries: groups.flatMap(([type, { count }]) => {
      // A type outside the supported ones has no icon and so gets no entry, but it still counts in
      // the total: 2 likes and 1 unsupported reaction give one entry and a total of 3.
      const reaction = supported.find((known) => known.type === type);
      return reaction ? [{ ...reaction, count: `${count ?? 0}` }] : [];
    }),
    loading: !reactions && fetched.loading,
    rows: reactions ?? fetched.reactions.map(toRow),
    selected,
    supported,
    // Choosing the selected type a second time clears the filter and lists everyone again.
    toggleSelected: (type: string) => setSelected(type === selected ? undefined : type),
    total: groups.reduce((sum, [, { count }]) => sum + (count ?? 0), 0),
  };
}

/**
 * While loading is true just the list is held back. The title and the selector stay in place, so
 * the filter can still be changed.
 */
function People({ onMore, ...props }: MessageUserReactionsProps & { onMore: () => void }) {
  const styles = useStyles();
  const { MessageUserReactionsItem } = useComponentsContext();
  const { t } = useTranslationContext();
  const listLabel = useLabelForTools('reaction-flat-list');
  const { entries, loading, loadNextPage, rows, selected, supported, toggleSelected, total } =
    useWhoReacted(props);
  return (
    <>
      <Text role="heading" style={styles.title}>
        {t('messageMenu.userReactions.title', {
          count: total,
          defaultValue_one: '{{count}} Reaction',
          defaultValue_other: '{{count}} Reactions',
        })}
      </Text>
      <ReactionSelector
        entries={entries}
        onMore={onMore}
        onSelectReaction={toggleSelected}
        selectedReaction={selected}
      />
      {!loading && (
        <DravelBottomSheetModalFlatList
          aria-label={listLabel}
          contentContainerStyle={styles.rows}
          data={rows}
          keyExtractor={({ id, type }) => `${id}-${type}`}
          onEndReached={loadNextPage}
          renderItem={({ item }) => (
            <MessageUserReactionsItem reaction={item} supportedReactions={supported} />
          )}
        />
      )}
    </>
  );
}

function MoreReactions() {
  const styles = useStyles();
  const { close } = useBottomSheetContext();
  const { handleReaction } = useMessageContext();
  // A ref changes at once, whereas a state would show its new value to the second tap only after
  // another render.
  const hasChosen = useRef(false);
  const choose = (type: string) => {
    // The sheet takes a moment to slide away, and the second half of a double tap would take the reaction back.
    if (hasChosen.current) return;
    hasChosen.current = true;
    handleReaction?.(type);
    close();
  };
  return (
    <Animated.View exiting={exits.fade} style={[styles.fill, animations.fadeIn]}>
      <EmojiPickerList onSelectReaction={choose} renderFullInitially={false} />
    </Animated.View>
  );
}

/** The content of the sheet that tells who reacted to a message, and how. */
export function MessageUserReactions(props: MessageUserReactionsProps) {
  const styles = useStyles();
  // Goes one way: nothing here sets it back to false, so the grid stays until this content is
  // unmounted.
  const [showsGrid, setShowsGrid] = useState(false);
  // Keeps the people mounted until the fade is over; tied directly to showsGrid, they would be
  // gone before their opacity could change.
  const showsPeople = !useTrueAfter(FADE_MS, showsGrid);

  return (
    <View aria-label="User Reactions on long press message" style={styles.container}>
      {showsPeople && (
        <Animated.View style={[styles.fill, FADING, showsGrid && LEAVING]}>
          <People {...props} onMore={() => setShowsGrid(true)} />
        </Animated.View>
      )}
      {showsGrid && <MoreReactions />}
      <CoveredNotice />
    </View>
  );
}

/**
 * The grid is newly mounted and has no earlier opacity for a transition to start from, so it needs
 * keyframes. It shares its duration with the list's fade, so that one comes as the other goes.
 */
const animations = css.create({
  fadeIn: {
    animationDuration: FADE_MS,
    animationName: css.keyframes({ from: { opacity: 0 }, to: { opacity: 1 } }),
  },
});

/**
 * The theme's entries are spread last in each style, so that they win over the defaults before
 * them.
 */
const useStyles = createStyles(({ messageMenu: { userReactions }, semantics }) => ({
  container: { flex: 1, ...userReactions.container },
  fill: { flex: 1 },
  rows: { justifyContent: 'center', ...userReactions.flatlistContainer },
  title: {
    ...strongText,
    color: semantics.textPrimary,
    paddingVertical: primitives.spacingSm,
    textAlign: 'center',
    ...userReactions.reactionsText,
  },
}));
