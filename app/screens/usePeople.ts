import { useCallback, useEffect, useState } from 'react';
import type { PersonRecord } from '../../clients/protocol';
import { showAlert } from '../../platform';
import { server } from '../circle/circle';
import { errorText } from '../errorText';
import { poll } from '../poll';
import { TEXTS } from '../texts';
import { confirm } from '../ui/confirm';

const RELOAD_MS = 15_000;

export type PersonActions = Record<
  'accept' | 'decline' | 'showCode' | 'askToRemove',
  (person: PersonRecord) => void
>;

export const isWaiting = (person: PersonRecord) => person.status === 'waiting';

const waitingFirst = (people: PersonRecord[]) => [
  ...people.filter(isWaiting),
  ...people.filter((person) => !isWaiting(person)),
];

/** The circle's people, absent until the first answer, and what the admin can do with them. */
export function usePeople() {
  const [people, setPeople] = useState<PersonRecord[]>();
  const [error, setError] = useState('');
  const [busyIds, setBusyIds] = useState<string[]>([]);

  const load = useCallback(async () => {
    try {
      setPeople(waitingFirst(await server.people()));
      setError('');
    } catch (failure) {
      setError(errorText(failure));
    }
  }, []);

  useEffect(() => poll(load, { everyMs: RELOAD_MS }), [load]);

  async function act(id: string, operation: (id: string) => Promise<unknown>) {
    setBusyIds((ids) => [...ids, id]);
    await operation(id).then(load, (failure) => setError(errorText(failure)));
    setBusyIds((ids) => ids.filter((other) => other !== id));
  }

  const texts = TEXTS.people;
  const actions: PersonActions = {
    accept: ({ id }) => act(id, server.accept),
    decline: ({ id }) => act(id, server.decline),
    showCode: ({ id, name }) =>
      act(id, async () => showAlert(texts.codeTitle(name), texts.codeText(await server.code(id), name))),
    askToRemove: ({ id, name }) =>
      confirm({
        title: texts.removeTitle(name),
        message: texts.removeText,
        action: texts.remove,
        onConfirm: () => act(id, server.remove),
      }),
  };

  return { people, error, busyIds, actions };
}
