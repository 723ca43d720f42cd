import { useState } from 'react';
import { type TextInputProps, View } from 'react-native';
import { belongsOnHomeScreen, secureStorage, useRenewal } from '../../platform';
import { TEXTS } from '../texts';
import { AppIcon } from '../ui/AppIcon';
import { Button } from '../ui/Button';
import { Field } from '../ui/Field';
import { CentredPage, Lift } from '../ui/layout';
import { Err, P, Title } from '../ui/text';
import { HomeScreenFirst } from './HomeScreenFirst';
import { useWelcome } from './useWelcome';

const { welcome } = TEXTS;
const named = (label: string) => ({ 'aria-label': label, placeholder: label });

const FIELDS = {
  code: { ...named(welcome.code), autoCapitalize: 'characters', autoCorrect: false, autoComplete: 'off' },
  key: { ...named(welcome.key), autoCapitalize: 'none', autoCorrect: false, secureTextEntry: true },
  name: { ...named(welcome.name), maxLength: 40, autoComplete: 'name' },
} satisfies Record<string, TextInputProps>;

interface WelcomeProps {
  /** Stands in the error line at first. */
  note: string;
  /** Runs once a session is stored. */
  onIn: () => unknown;
}

export function Welcome(props: WelcomeProps) {
  // Whoever was signed out here learns of that first.
  const [isMisplaced, setIsMisplaced] = useState(() => props.note === '' && belongsOnHomeScreen());
  return isMisplaced ? <HomeScreenFirst onSkip={() => setIsMisplaced(false)} /> : <WaysIn {...props} />;
}

/** Asking to join, a one-time code, the admin's setup key. */
function WaysIn({ note, onIn }: WelcomeProps) {
  const form = useWelcome(note, onIn);
  const { mode, changeMode, submit } = form;
  useRenewal(mode);
  return (
    <Lift>
      <CentredPage>
        <AppIcon />
        <Title>{TEXTS.appName}</Title>
        <P center>{welcome.prompt[mode]}</P>
        {mode !== 'join' && (
          <Field
            {...FIELDS[mode]}
            value={form.secret}
            onChangeText={form.setSecret}
            onSubmitEditing={submit}
          />
        )}
        {form.needsName && (
          <Field {...FIELDS.name} value={form.name} onChangeText={form.setName} onSubmitEditing={submit} />
        )}
        <Err>{form.error}</Err>
        <Button
          label={mode === 'join' ? welcome.join : welcome.signIn}
          busy={form.busy}
          disabled={!form.isComplete}
          onPress={submit}
        />
        {mode === 'join' ? (
          <View>
            <Button kind="plain" label={welcome.toCode} onPress={() => changeMode('code')} />
            <Button kind="plain" label={welcome.toKey} onPress={() => changeMode('key')} />
          </View>
        ) : (
          <Button kind="plain" label={TEXTS.back} onPress={() => changeMode('join')} />
        )}
        {!secureStorage.isLasting && <P center>{welcome.notLasting}</P>}
      </CentredPage>
    </Lift>
  );
}
