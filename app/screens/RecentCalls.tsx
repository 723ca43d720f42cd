import { Text, View } from 'react-native';
import type { DravelVideoClient } from '../../call';
import type { MeRecord } from '../../clients/protocol';
import { startCall } from '../calls/startCall';
import { TEXTS } from '../texts';
import { Button } from '../ui/Button';
import { ListScreen } from '../ui/ListScreen';
import { Subject, useSubject } from '../ui/Subject';
import { s } from '../ui/styles';
import { P } from '../ui/text';
import { type RecentCall, useRecentCalls } from './useRecentCalls';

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
      {rows?.map((row) => (
        <CallRow key={row.cid} row={row} onCall={() => startCall(video, me.id, row.others, false)} />
      ))}
    </ListScreen>
  );
}

function CallRow({ row, onCall }: { row: RecentCall; onCall: () => void }) {
  const subject = useSubject(row.title);
  return (
    <View role="listitem" style={s.row}>
      <View style={s.rowText}>
        <Text id={subject.id} numberOfLines={1} style={s.name}>
          {row.title}
        </Text>
        <P>{row.details}</P>
      </View>
      <Subject value={subject}>
        <Button kind="plain" label={texts.call} onPress={onCall} />
      </Subject>
    </View>
  );
}
