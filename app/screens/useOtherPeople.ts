import { useEffect, useState } from 'react';
import type { ChatUser, DravelChat } from '../../clients/chat';
import { errorText } from '../errorText';

const everyoneBut = (id: string): Parameters<DravelChat['queryUsers']>[0] => ({
  payload: {
    filter_conditions: { id: { $ne: id }, role: { $ne: 'admin' } },
    sort: [{ field: 'name', direction: 1 }],
    limit: 100,
  },
});

interface OtherPeople {
  /** Absent until the service has answered once, and so also after a failure. */
  people?: ChatUser[];
  error?: string;
}

/** Shown until the next answer, or the rows would push away the button under the finger at every opening. */
const lastAnswers = new WeakMap<DravelChat, ChatUser[]>();

/** The rest of the circle by name, asked for again when the connection returns. */
export function useOtherPeople(client: DravelChat, myId: string): OtherPeople {
  const [others, setOthers] = useState<OtherPeople>(() => ({ people: lastAnswers.get(client) }));
  useEffect(() => {
    const load = () =>
      client.queryUsers(everyoneBut(myId)).then(
        ({ users }) => {
          const people = users.filter((user) => user.name && !user.deactivated_at);
          lastAnswers.set(client, people);
          setOthers({ people });
        },
        (failure) => setOthers(({ people }) => ({ people, error: errorText(failure) })),
      );
    void load();
    return client.on('connection.recovered', load).unsubscribe;
  }, [client, myId]);
  return others;
}
