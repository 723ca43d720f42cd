import { ScrollView, View } from 'react-native';
import type { MeRecord } from '../../clients/protocol';
import { TEXTS } from '../texts';
import { Bar } from '../ui/Bar';
import { Button } from '../ui/Button';
import { s } from '../ui/styles';
import { P } from '../ui/text';

interface PlainSettingsProps {
  me: MeRecord;
  onBack: () => void;
  onSignOut: () => void;
}

/** The settings that need no chat client, so that a member can always sign out. */
export function PlainSettings({ me, onBack, onSignOut }: PlainSettingsProps) {
  const { settings, signOut } = TEXTS;
  return (
    <View style={s.fill}>
      <Bar title={settings.title} onBack={onBack} />
      <ScrollView contentContainerStyle={s.column}>
        <P>{settings.signedInAs(me.name)}</P>
        <P>{settings.retention}</P>
        <P>{settings.privacy}</P>
        <View style={s.apart}>
          <Button kind="danger" label={signOut.button} onPress={onSignOut} />
        </View>
      </ScrollView>
    </View>
  );
}
