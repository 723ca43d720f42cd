import { StyleSheet, View } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { ContentView } from '../ContentView';
import { row } from '../look';
import { AutoCompleteInput, type AutoCompleteInputProps } from './AutoCompleteInput';
import { CommandChip } from './CommandChip';

export function InputView(props: AutoCompleteInputProps) {
  const { ShowThreadMessageInChannelButton } = useComponentsContext();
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
