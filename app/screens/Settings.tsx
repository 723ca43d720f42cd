import { ScrollView, Text, View } from 'react-native';
import { UserAvatar } from '../../chat';
import type { DravelChat } from '../../clients/chat';
import type { MeRecord } from '../../clients/protocol';
import { TEXTS } from '../texts';
import { Bar } from '../ui/Bar';
import { Button } from '../ui/Button';
import { List } from '../ui/List';
import { s } from '../ui/styles';
import { Err, Heading, P } from '../ui/text';
import { NameRow } from './NameRow';
import { useSettings } from './useSettings';

const texts = TEXTS.settings;

interface SettingsProps {
  client: DravelChat;
  me: MeRecord;
  onBack: () => void;
  onSignOut: () => void;
}

export function Settings({ client, me, onBack, onSignOut }: SettingsProps) {
  const { user, blocks, busy, error, changePhoto, unblock } = useSettings(client, me.id);
  return (
    <View style={s.fill}>
      <Bar title={texts.title} onBack={onBack} />
      <ScrollView contentContainerStyle={s.column}>
        <View style={s.portrait}>
          {user && <UserAvatar user={user} size="2xl" />}
          <Text style={[s.name, s.centredText]}>{me.name}</Text>
          <Button
            kind="plain"
            label={user?.image ? texts.changePhoto : texts.addPhoto}
            busy={busy}
            onPress={changePhoto}
          />
        </View>
        <Err>{error}</Err>
        <P>{texts.retention}</P>
        <P>{texts.privacy}</P>
        <Heading>{texts.blocked}</Heading>
        {blocks.length > 0 ? (
          <List>
            {blocks.map(({ blocked_user_id: id, blocked_user }) => (
              <NameRow key={id} name={blocked_user?.name}>
                <Button kind="plain" label={texts.unblock} onPress={() => unblock(id)} />
              </NameRow>
            ))}
          </List>
        ) : (
          <P>{texts.nobodyBlocked}</P>
        )}
        <View style={s.apart}>
          <Button kind="danger" label={TEXTS.signOut.button} onPress={onSignOut} />
        </View>
      </ScrollView>
    </View>
  );
}
