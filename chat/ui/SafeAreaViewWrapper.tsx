import type { ViewProps } from 'react-native';
import { SafeAreaProvider, SafeAreaView } from 'react-native-safe-area-context';

const ALL_EDGES = ['bottom', 'left', 'right', 'top'] as const;

/** Keeps its content clear of the system's bars. It measures them itself, as the content of a modal must. */
export function SafeAreaViewWrapper(props: ViewProps) {
  return (
    <SafeAreaProvider>
      <SafeAreaView edges={ALL_EDGES} {...props} />
    </SafeAreaProvider>
  );
}
