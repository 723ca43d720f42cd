import { Text, View } from 'react-native';
import type { DravelVideoClient } from '../../call';
import type { MeRecord } from '../../clients/protocol';
import { startCall } from '../calls/startCall';
import { TEXTS } from '../texts';
import { Button } from '../ui/Button';
import { ListScreen } from '../ui/ListScreen';
import { s } from '../ui/styles';
import { P } from '../ui/text';
import { useRecentCalls } from './useRecentCalls';

const texts = TEXTS.calls;

interface RecentCallsProps {
  video?: DravelVideoClient;
  me: MeRecord;
  onBack: () => void;
}

export function RecentCalls({ video, me, onBack }: RecentCallsProps) {
  const { rows, error } = useRecentCalls(video, me.id);
  const whyEmpty = rows ? texts.none : texts.loading;
  return (
    <ListScreen title={texts.title} onBack={onBack} error={error} note={rows?.length ? undefined : whyEmpty}>
      {rows?.map(({ cid, details, otherIds, title }) => (
        <View key={cid} role="listitem" style={s.row}>
          <View style={s.rowText}>
            <Text numberOfLines={1} style={s.name}>
              {title}
            </Text>
            <P>{details}</P>
          </View>
          <Button kind="plain" label={texts.call} onPress={() => startCall(video, me.id, otherIds, false)} />
        </View>
      ))}
    </ListScreen>
  );
}
