import { useEffect, useState } from 'react';
import type { ChatUser, DravelChat } from '../../clients/chat';

const everyoneBut = (id: string): Parameters<DravelChat['queryUsers']>[0] => ({
  payload: {
    filter_conditions: { id: { $ne: id }, role: { $ne: 'admin' } },
    sort: [{ field: 'name', direction: 1 }],
    limit: 100,
  },
});

/** The rest of the circle by name: absent until the service has answered, and so also after a failure. */
export function useOtherPeople(client: DravelChat, myId: string, onFailure?: (failure: unknown) => void) {
  const [people, setPeople] = useState<ChatUser[]>();
  useEffect(() => {
    client.queryUsers(everyoneBut(myId)).then(
      ({ users }) => setPeople(users.filter((user) => user.name && !user.deactivated_at)),
      (failure) => onFailure?.(failure),
    );
  }, [client, myId, onFailure]);
  return people;
}
