import { Text, View } from 'react-native';
import type { PersonRecord } from '../../clients/protocol';
import { TEXTS } from '../texts';
import { Button } from '../ui/Button';
import { ListScreen } from '../ui/ListScreen';
import { Subject, useSubject } from '../ui/Subject';
import { s } from '../ui/styles';
import { P } from '../ui/text';
import { isWaiting, type PersonActions, usePeople } from './usePeople';

const texts = TEXTS.people;

/** The admin's screen for who is in the circle. */
export function People({ onBack }: { onBack: () => void }) {
  const { people, error, busyIds, actions } = usePeople();
  return (
    <ListScreen
      title={texts.title}
      onBack={onBack}
      error={error}
      note={people?.length === 0 ? texts.nobody : undefined}
    >
      {people?.map((person) => (
        <PersonRow
          // Whoever is let in gets a new row: the focus would go with the old one, and the screen after it.
          key={person.id + person.status}
          person={person}
          busy={busyIds.includes(person.id)}
          actions={actions}
        />
      ))}
    </ListScreen>
  );
}

interface PersonRowProps {
  person: PersonRecord;
  busy: boolean;
  actions: PersonActions;
}

function standingOf(person: PersonRecord) {
  if (person.admin) return texts.admin;
  return isWaiting(person) ? texts.waiting : texts.member;
}

function PersonRow(props: PersonRowProps) {
  const { person } = props;
  const subject = useSubject(person.name);
  return (
    <View role="listitem" style={s.row}>
      <View style={s.rowText}>
        <Text id={subject.id} style={s.name}>
          {person.name}
        </Text>
        <P>{standingOf(person)}</P>
      </View>
      <Subject value={subject}>{!person.admin && <PersonButtons {...props} />}</Subject>
    </View>
  );
}

function PersonButtons({ person, busy, actions }: PersonRowProps) {
  return isWaiting(person) ? (
    <View style={s.rowButtons}>
      <Button kind="plain" label={texts.decline} disabled={busy} onPress={() => actions.decline(person)} />
      <Button label={texts.accept} busy={busy} onPress={() => actions.accept(person)} />
    </View>
  ) : (
    <View style={s.rowButtons}>
      <Button kind="plain" label={texts.code} disabled={busy} onPress={() => actions.showCode(person)} />
      <Button
        kind="danger"
        label={texts.remove}
        disabled={busy}
        onPress={() => actions.askToRemove(person)}
      />
    </View>
  );
}
