import { StyleSheet, View } from 'react-native';
import { ContentView } from '../ContentView';
import { row } from '../look';
import { AutoCompleteInput, type AutoCompleteInputProps } from './AutoCompleteInput';
import { CommandChip } from './CommandChip';
import { ShowThreadMessageInChannelButton } from './ShowThreadMessageInChannelButton';

export function InputView(props: AutoCompleteInputProps) {
  return (
    <View style={[styles.filling, styles.middle]}>
      <View style={styles.row}>
        <CommandChip />
        <ContentView style={styles.filling}>
          <AutoCompleteInput {...props} />
        </ContentView>
      </View>
      <ShowThreadMessageInChannelButton />
    </View>
  );
}

// With next to no room, as above the keyboard of a phone held sideways, the text scrolls within what is left.
const styles = StyleSheet.create({
  filling: { alignSelf: 'stretch', flex: 1 },
  middle: { justifyContent: 'center' },
  row: { ...row, flexShrink: 1 },
});
