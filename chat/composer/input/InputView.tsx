import { StyleSheet, View } from 'react-native';
import { ContentView } from '../ContentView';
import { row } from '../look';
import { AutoCompleteInput, type AutoCompleteInputProps } from './AutoCompleteInput';
import { CommandChip } from './CommandChip';
import { ShowThreadMessageInChannelButton } from './ShowThreadMessageInChannelButton';

export function InputView(props: AutoCompleteInputProps) {
  return (
    <View style={styles.filling}>
      <View style={row}>
        <CommandChip />
        <ContentView style={styles.filling}>
          <AutoCompleteInput {...props} />
        </ContentView>
      </View>
      <ShowThreadMessageInChannelButton />
    </View>
  );
}

const styles = StyleSheet.create({ filling: { flex: 1 } });
