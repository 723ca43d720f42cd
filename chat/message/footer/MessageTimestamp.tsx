/*
 * Draws the time of a message as small print, or nothing when no text comes out. The text is
 * worked out from the timestamp, the translation function and a date parser, and is kept until one
 * of these or the current day changes. A ready text from the props replaces it.
 */
import { useMemo } from 'react';
import { Text } from 'react-native';
import { getDateString } from '../../root/i18n/dates';
import type { DateTimeParser } from '../../root/i18n/dateTimeParser';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { useRedrawEachDay } from '../../root/view-hooks/useRedrawEachDay';
import { finePrint } from '../../ui/textStyles';
import { createLiftableStyles } from '../overlayStyles';

export interface MessageTimestampProps {
  /** A ready text, which wins over `timestamp`. */
  formattedDate?: string | Date;
  /**
   * Without one, the parser of the translation context is used.
   */
  tDateTimeParser?: DateTimeParser;
  timestamp?: Date;
  /** The key whose text is the format. */
  timestampTranslationKey?: string;
}

export function MessageTimestamp(props: MessageTimestampProps) {
  const styles = useStyles();
  const { t, tDateTimeParser: ownParser } = useTranslationContext();
  const {
    tDateTimeParser = ownParser,
    timestamp,
    timestampTranslationKey = 'timestamp.MessageTimestamp',
  } = props;
  // The memo's body does not read this value. It stands in the dependency list so that a new day
  // makes the text again although the timestamp is the same.
  const today = useRedrawEachDay();
  // biome-ignore lint/correctness/useExhaustiveDependencies: in another time zone it is another time
  const dateText = useMemo(
    () => getDateString({ messageCreatedAt: timestamp, t, tDateTimeParser, timestampTranslationKey }),
    [t, tDateTimeParser, timestamp, timestampTranslationKey, today],
  );
  // With || an empty ready text also falls back to the computed one. A Date given here is written
  // by its own toString and not by the translated format.
  const text = props.formattedDate?.toString() || dateText;
  return text ? <Text style={styles.text}>{text}</Text> : null;
}

const useStyles = createLiftableStyles(({ messageItemView: { content }, semantics }, ink) => ({
  text: { ...finePrint, color: ink(semantics.chatTextTimestamp), flexShrink: 0, ...content.timestampText },
}));
