/*
 * Lists the options of the poll as draggable rows and turns what happens in them into updates of
 * the composer. Text, removals and new orders go to the composer, whose state then renders the
 * list again. Heights take another path: they go into the shared positions, which set the height
 * of the container without a render. All rows share one set of handlers and one pair of drag
 * values.
 */
import { memo, useMemo } from 'react';
import { Text, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import type { PollComposerState, PollDraftOption } from '../../../clients/chat';
import { useAnimationsContext } from '../../root/animations/AnimationsContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { useStateStore } from '../../root/useStateStore';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { strongText } from '../../ui/textStyles';
import { startAligned } from '../look';
import { useOptionGap, usePollComposer } from './CreatePollContentContext';
import { CreatePollOption, type CreatePollOptionProps } from './CreatePollOption';
import { inShownOrder, type RowOrder, withHeight } from './optionLayout';

export type CreatePollOptionsProps = Pick<CreatePollOptionProps, 'currentOptionPositions'>;

/**
 * Skips rows whose props are unchanged. This works because the handlers and shared values keep
 * their identity, so typing in one row need not render the others.
 */
const Row = memo(CreatePollOption);

const selectOptions = ({ data, errors }: PollComposerState) => ({
  errors: errors.options,
  options: data.options,
});

/** What the rows ask of the poll. Each reads the latest options, so none changes while the member types. */
function useRowHandlers({ currentOptionPositions: positions }: CreatePollOptionsProps) {
  const pollComposer = usePollComposer();
  const gap = useOptionGap();
  return useMemo(() => {
    const latest = () => pollComposer.state.getLatestValue().data.options;
    const latestIds = () => latest().map(({ id }) => id);
    const replace = (options: PollDraftOption[]) => void pollComposer.updateFields({ data: { options } });
    return {
      handleBlur: () => void pollComposer.handleFieldBlur('options'),
      // Sends a single text with its index, whereas `replace` writes the whole list.
      handleChangeText: (text: string, index: number) =>
        void pollComposer.updateFields({ data: { options: { index, text } } }),
      // Turns ids back into options. If the shown order is c, a, b, the options are written in
      // that order; an id without an option yields an empty array and drops out.
      onNewOrder: (order: RowOrder) =>
        replace(
          inShownOrder(order, latestIds()).flatMap((id) => latest().filter((option) => option.id === id)),
        ),
      // Writes only when withHeight returns a different object. Rows report from two sources, so
      // the same height may well arrive twice.
      onOptionLayout(id: string, height: number) {
        const before = positions.get();
        const after = withHeight(before, { height, id }, latestIds(), gap);
        if (after !== before) positions.set(after);
      },
      // The last option cannot be removed: with two rows a press leaves one, and the next press
      // does nothing. The positions follow later, through the effect that watches the ids.
      onRemoveOption(id: string) {
        if (latest().length > 1) replace(latest().filter((option) => option.id !== id));
      },
    };
  }, [gap, pollComposer, positions]);
}

/** The options of a new poll, as rows that can be dragged into another order. */
export function CreatePollOptions({ currentOptionPositions }: CreatePollOptionsProps) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const { layout } = useAnimationsContext().transitions.pollComposer;
  const { errors, options } = useStateStore(usePollComposer().state, selectOptions);
  const handlers = useRowHandlers({ currentOptionPositions });
  // Changes to these two values during a drag cause no render, and passing them down does not
  // defeat the memoised rows.
  const isDragging = useSharedValue(0);
  const draggedItemId = useSharedValue<string | null>(null);
  // Absolutely positioned rows add nothing to their parent's height. Without this the container
  // would collapse and the settings below would lie over the rows.
  const animatedOptionsContainerHeight = useAnimatedStyle(() => ({
    height: currentOptionPositions.get().totalHeight,
  }));

  // Rows are keyed by id because each field holds its own text. With the index as key, text would
  // stay behind when options are reordered or removed.
  return (
    <View style={styles.container}>
      <Text style={styles.title}>{t('poll.createPoll.options.label', 'Options')}</Text>
      <Animated.View layout={layout} style={animatedOptionsContainerHeight}>
        {options.map(({ id }, index) => (
          <Row
            {...handlers}
            {...{ currentOptionPositions, draggedItemId, index, isDragging }}
            error={errors?.[id]}
            key={id}
            optionId={id}
            optionsCount={options.length}
          />
        ))}
      </Animated.View>
    </View>
  );
}

/**
 * The container's gap separates the title from the rows; the room between rows comes from
 * useOptionGap.
 */
const useStyles = createStyles(({ poll: { createContent }, semantics }) => ({
  container: {
    gap: primitives.spacingXs,
    marginVertical: primitives.spacingXl,
    ...createContent.pollOptions.container,
  },
  title: {
    ...strongText,
    ...startAligned(),
    color: semantics.textPrimary,
    ...createContent.pollOptions.title,
  },
}));
