/*
 * Draws the note that a recording was played, followed by a dot if more comes after it on the
 * line. It holds no state and decides nothing about visibility: the footer mounts it only for a
 * count above zero.
 */
import { Text, View } from 'react-native';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { primitives } from '../../theme/tokens/primitives';
import { finePrint } from '../../ui/textStyles';
import { createLiftableStyles } from '../overlayStyles';

/**
 * The highest number written out: 99 shows as "99", and 100 as "99+".
 */
const MAX_SHOWN_COUNT = 99;

export interface MessageMarkProps {
  /**
   * Chooses the wording without a number, since in a chat of two there is only one other person
   * who could have played it.
   */
  isDirectChannel: boolean;
  /**
   * Must be above zero, as it isn't checked here: a group would read "Played by 0".
   */
  playedCount: number;
  /** Ends with a dot, for when more follows on the line. */
  showSeparator?: boolean;
}

/** Tells that a recording was played, and in a group by how many. */
export function MessageMark({ isDirectChannel, playedCount, showSeparator }: MessageMarkProps) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const shownCount = playedCount > MAX_SHOWN_COUNT ? `${MAX_SHOWN_COUNT}+` : playedCount;
  return (
    <View style={[styles.container, showSeparator && styles.separated]} testID="message-mark">
      <Text style={styles.text}>
        {isDirectChannel
          ? t('message.mark.played.text', 'Played')
          : t('message.mark.playedBy.text', 'Played by {{playedCount}}', { playedCount: shownCount })}
      </Text>
      {showSeparator && (
        <Text aria-hidden style={styles.separator}>
          ·
        </Text>
      )}
    </View>
  );
}

MessageMark.displayName = 'MessageMark{messageItemView{mark}}';

/**
 * Only `separated` can't be changed through the theme's `mark`; it applies just while the dot is
 * shown.
 */
const useStyles = createLiftableStyles(({ messageItemView: { mark }, semantics }, ink) => ({
  container: { alignItems: 'center', flexDirection: 'row', gap: primitives.spacingXs, ...mark.container },
  separated: { marginEnd: primitives.spacingXxs },
  text: { ...finePrint, color: ink(semantics.chatTextRead), ...mark.text },
  separator: { ...finePrint, color: ink(semantics.chatTextTimestamp), ...mark.separator },
}));
