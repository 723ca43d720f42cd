/*
 * Lays out the app's own basic pieces, with bars, texts, a field and buttons, as named states on
 * one page. It needs no chat: everything is fixed, and the handlers do nothing.
 */
import { StyleSheet, View } from 'react-native';
import { Bar, BarButton, Button, C, Err, Field, P, Title } from '../../app/testing';
import { State, States } from '../States';

/**
 * `as const` keeps the three names as literal types, so that each fits the button's `kind`. One
 * state is made per name, with the button ready, disabled and busy side by side.
 */
const KINDS = ['main', 'plain', 'danger'] as const;
/**
 * Pieces get a handler even here because some may look different without one; the second bar, for
 * instance, shows its back control and pressable title this way.
 */
const nothing = () => {};

export default function AppPrimitives() {
  return (
    <View style={styles.page}>
      <States>
        <State name="Bar" edgeToEdge>
          <Bar title="Vinto">
            <BarButton label="People" icon="People 2" onPress={nothing} />
            <BarButton label="Settings" icon="Settings" onPress={nothing} />
          </Bar>
        </State>
        <State name="Bar with a back control and a long, pressable title" edgeToEdge>
          <Bar title="Summer at the lake with everyone" onBack={nothing} onTitle={nothing}>
            <BarButton label="Voice call" icon="Call" onPress={nothing} />
          </Bar>
        </State>
        <State name="Texts and a field">
          <Title>A title</Title>
          <P center>A paragraph.</P>
          <Field aria-label="Your name" placeholder="Your name" />
          <Err>The error line.</Err>
        </State>
        {KINDS.map((kind) => (
          <State key={kind} name={`Button "${kind}": ready, disabled, busy`} row>
            <Button kind={kind} label="Accept" onPress={nothing} />
            <Button kind={kind} label="Accept" onPress={nothing} disabled />
            <Button kind={kind} label="Accept" onPress={nothing} busy />
          </State>
        ))}
      </States>
    </View>
  );
}

/**
 * The page paints the app's own ground behind the states, as `States` sets no background itself.
 */
const styles = StyleSheet.create({ page: { flex: 1, backgroundColor: C.page } });
