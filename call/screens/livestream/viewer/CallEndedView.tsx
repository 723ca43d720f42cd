/*
 * Shows the end of a livestream: a title and, once the call's recordings have arrived, a list of
 * rows that each open one of them. The recordings are fetched when the view mounts and again when
 * the call changes. An answer is kept together with the call it belongs to, so that one call's
 * list is not shown under another. A failed fetch is logged and leaves the title alone on the
 * screen.
 */
import { memo, useEffect, useState } from 'react';
import { FlatList, type StyleProp, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import type { Call, CallRecording } from '../../../../clients/call';
import { openLink } from '../../../../platform';
import { useCall } from '../../../providers/bindings/contexts';
import { useI18n } from '../../../providers/i18n/I18nContext';
import { createStyles } from '../../../providers/theme/createStyles';
import { CENTRED } from '../../shared/layout';
import { Touchable } from '../../shared/Touchable';

/**
 * The dots follow even an address shorter than this, so "tel:112" is shown as "tel:112...".
 */
const SHOWN_LENGTH = 70;

/** Says that the livestream is over, and lists its recordings. */
export function CallEndedView() {
  const styles = useStyles();
  const { t } = useI18n();
  const recordings = useRecordings();
  return (
    <View style={styles.container}>
      <Text style={styles.title}>{t('The livestream has ended.')}</Text>
      {recordings.length > 0 && (
        <>
          <Text style={styles.subtitle}>{t('Watch recordings:')}</Text>
          <FlatList
            data={recordings}
            // One session may have been recorded in several pieces.
            keyExtractor={({ session_id }, index) => `${session_id} ${index}`}
            renderItem={({ item }) => (
              <RecordingRow
                buttonStyle={styles.row}
                onPress={openRecording}
                recording={item}
                textStyle={styles.address}
              />
            )}
            style={styles.list}
          />
        </>
      )}
    </View>
  );
}

function useRecordings() {
  const call = useCall();
  const [answer, setAnswer] = useState<{ call: Call; recordings: CallRecording[] }>();
  useEffect(() => {
    // Cleared when the call changes or the view goes, so that a late answer is dropped and cannot
    // replace a newer one.
    let isAwaited = true;
    call?.queryRecordings().then(
      ({ recordings }) => isAwaited && setAnswer({ call, recordings }),
      (error) => console.log('Error fetching recordings:', error),
    );
    return () => {
      isAwaited = false;
    };
  }, [call]);
  // After a change of call the state still holds the old answer. It counts as an empty list until
  // the new one comes.
  return answer && answer.call === call ? answer.recordings : [];
}

function openRecording(url: string) {
  const refuse = () => console.log('Cannot open URL:', url);
  // Only addresses that begin with http or https, in upper or lower case, are passed on to be
  // opened. Others, such as "tel:112", end in the log, and so does a link that fails to open.
  if (/^https?:\/\//i.test(url)) openLink(url).catch(refuse);
  else refuse();
}

interface RecordingRowProps {
  buttonStyle: StyleProp<ViewStyle>;
  onPress: (url: string) => void;
  recording: CallRecording;
  textStyle: StyleProp<TextStyle>;
}

const RecordingRow = memo(function RecordingRow({
  buttonStyle,
  onPress,
  recording: { url },
  textStyle,
}: RecordingRowProps) {
  return (
    <Touchable onPress={() => onPress(url)} style={buttonStyle}>
      <Text style={textStyle}>{`${url.slice(0, SHOWN_LENGTH)}...`}</Text>
    </Touchable>
  );
});
RecordingRow.displayName = 'RecordingRow';

const useStyles = createStyles(({ colors, variants: { fontSizes, spacingSizes } }) => {
  const heading = { color: colors.textPrimary, fontWeight: 'bold', marginBottom: spacingSizes.md } as const;
  return {
    container: { ...CENTRED, backgroundColor: colors.sheetPrimary, flex: 1, padding: spacingSizes.md },
    title: { ...heading, fontSize: fontSizes.lg },
    subtitle: { ...heading, fontSize: fontSizes.md },
    list: { flexGrow: 0, width: '100%' },
    row: { padding: spacingSizes.sm, width: '100%' },
    address: { color: colors.textSecondary, fontSize: fontSizes.md },
  };
});
