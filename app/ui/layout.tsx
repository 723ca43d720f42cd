import type { PropsWithChildren } from 'react';
import { ActivityIndicator, KeyboardAvoidingView, ScrollView } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { TEXTS } from '../texts';
import { C } from './palette';
import { s } from './styles';

/** Fills its parent and keeps its content above the keyboard. */
export function Lift({ children }: PropsWithChildren) {
  const { top } = useSafeAreaInsets();
  return (
    <KeyboardAvoidingView behavior="padding" keyboardVerticalOffset={top} style={s.fill}>
      {children}
    </KeyboardAvoidingView>
  );
}

/** A column in the middle of the screen, which scrolls when it does not fit. */
export function CentredPage({ children }: PropsWithChildren) {
  return (
    <ScrollView contentContainerStyle={s.centredColumn} keyboardShouldPersistTaps="handled">
      {children}
    </ScrollView>
  );
}

export function Spinner() {
  return <ActivityIndicator aria-label={TEXTS.loading} size="large" color={C.maroon} />;
}
