import { useCallback, useEffect, useState } from 'react';
import type { DravelChat } from '../../clients/chat';
import { pickers, pictures } from '../../platform';
import { TEXTS } from '../texts';
import { useAction } from '../useAction';

type Blocks = Awaited<ReturnType<DravelChat['getBlockedUsers']>>['blocks'];

const PHOTO = { side: 512, quality: 0.85 };

async function uploadPhoto(client: DravelChat, id: string, pickedUri: string) {
  const uri = await pictures.square(pickedUri, PHOTO.side, PHOTO.quality);
  const kind = uri.endsWith('.png')
    ? { name: 'me.png', type: 'image/png' }
    : { name: 'me.jpg', type: 'image/jpeg' };
  const { file: image } = await client.uploadImage({ file: { uri, ...kind } });
  const { users } = await client.updateUsersPartial({ users: [{ id, set: { image } }] });
  return users[id] ?? { ...client.user, id, image };
}

export function useSettings(client: DravelChat, myId: string) {
  const { busy, error, act, showFailure } = useAction();
  const [user, setUser] = useState(client.user);
  const [blocks, setBlocks] = useState<Blocks>([]);

  const loadBlocks = useCallback(
    () =>
      client.getBlockedUsers().then(
        (answer) => setBlocks(answer.blocks),
        () => showFailure(new Error(TEXTS.settings.blockedListFailed)),
      ),
    [client, showFailure],
  );
  useEffect(() => {
    void loadBlocks();
    // Early after a start the client does not know the list yet.
    return client.blockedUsers.subscribe(() => void loadBlocks());
  }, [client, loadBlocks]);

  async function changePhoto() {
    const [picked] = (await pickers.portrait().catch(showFailure)) ?? [];
    if (picked) await act(async () => setUser(await uploadPhoto(client, myId, picked.uri)));
  }

  const unblock = (id: string) => client.unblockUser(id).catch(showFailure);

  return { user, blocks, busy, error, changePhoto, unblock };
}
