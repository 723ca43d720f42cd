/*
 * Draws the card of a poll: its question, a first batch of options and the actions under them.
 * Poll puts the message and the poll into a context and adds the state of the dialogs around the
 * content, so that the parts below read both through hooks and need no props for them. The header,
 * the buttons and the content are looked up in the components context, while the option rows are
 * used directly.
 */
import { useMemo } from 'react';
import { Text } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { defaultPollOptionCount } from '../../root/constants';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { Box } from '../../ui/box/Box';
import { strongText } from '../../ui/textStyles';
import { PollUIStateProvider } from '../dialogs/PollUIStateContext';
import { startAligned, tightText } from '../look';
import { PollContextProvider, type PollContextValue } from '../state/PollContext';
import { usePollState, usePollTextTranslation } from '../state/usePollState';
import { ShowAllOptionsButton } from './PollButtons';
import { PollOption } from './PollOption';
import { useAuthorColors } from './useAuthorColors';

export type PollProps = PollContextValue;

/**
 * The first matching case wins: a closed poll says that it has ended, whatever its rules are. An
 * open one with a single vote comes next, then one without a limit, where 0 counts as none. With
 * `maxVotesAllowed` at 3 and several votes allowed, the result is "Select up to 3".
 */
function useSubtitle() {
  const { t } = useTranslationContext();
  const { enforceUniqueVote, isClosed, maxVotesAllowed: count } = usePollState();
  return useMemo(() => {
    if (isClosed) return t('poll.subtitle.ended.text', 'Poll has ended');
    if (enforceUniqueVote) return t('poll.subtitle.selectOne.text', 'Select one');
    if (!count) return t('poll.subtitle.selectAny.text', 'Select one or more');
    return t('poll.subtitle.selectUpTo.text', {
      count,
      defaultValue_one: 'Select up to {{count}}',
      defaultValue_other: 'Select up to {{count}}',
    });
  }, [count, enforceUniqueVote, isClosed, t]);
}

/** The question, and how many options may be chosen. */
export function PollHeader() {
  const styles = useStyles();
  // This colour stands first in the style arrays, so a colour in the theme's title or subtitle
  // style overrides it.
  const { text: color } = useAuthorColors();
  const { name, nameI18n } = usePollState();
  const translate = usePollTextTranslation();
  const subtitle = useSubtitle();
  return (
    <Box accessibilityRole="text" accessible style={styles.header}>
      <Text style={[{ color }, styles.title]}>{translate(name, nameI18n)}</Text>
      <Text style={[{ color }, styles.subtitle]}>{subtitle}</Text>
    </Box>
  );
}

export function PollContent() {
  const styles = useStyles();
  const slots = useComponentsContext();
  // The slice and ShowAllOptionsButton use the same constant, so the rows left out here are the
  // ones counted there.
  const { options } = usePollState();
  return (
    <Box style={styles.container} testID="poll">
      <slots.PollHeader />
      <Box style={styles.options}>
        {options.slice(0, defaultPollOptionCount).map((option) => (
          <PollOption key={option.id} option={option} />
        ))}
        <ShowAllOptionsButton />
      </Box>
      <slots.PollButtons />
    </Box>
  );
}

/** The card of a poll in its message's bubble. */
export function Poll({ message, poll }: PollProps) {
  // Without a replacement in the context the default content is drawn. Either one sits inside both
  // providers, which its hooks need.
  const Content = useComponentsContext().PollContent ?? PollContent;
  return (
    <PollContextProvider value={{ message, poll }}>
      <PollUIStateProvider>
        <Content />
      </PollUIStateProvider>
    </PollContextProvider>
  );
}

const useStyles = createStyles(({ poll: { message } }) => ({
  container: {
    gap: primitives.spacingLg,
    maxWidth: '100%',
    padding: primitives.spacingMd,
    width: 256,
    ...message.container,
  },
  header: { gap: primitives.spacingXxs },
  title: { ...strongText, ...startAligned(), ...message.header.title },
  subtitle: { ...tightText, ...startAligned(), ...message.header.subtitle },
  options: { gap: primitives.spacingMd, ...message.optionsWrapper },
}));
