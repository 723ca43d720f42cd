/*
 * Fills a channel list with chats that each bring out another look of a row: sent, delivered,
 * deleted, draft, muted, pinned, failed. The paginator is inserted into the channel manager first,
 * and then addChats works through the service and the client. Meanwhile a timer keeps Rose typing
 * in her direct chat.
 */
import { useEffect, useState } from 'react';
import { ChannelList } from '../../chat';
import { ChannelPaginator } from '../../clients/chat';
import {
  directCid,
  type FakeChatSetup,
  ME,
  makeAttachment,
  minutesAgo,
  picture,
} from '../../clients/chat/testing';
import { useFakeChat } from '../fakeChat';

const TYPING_REPEAT_MS = 3000;

/**
 * Chats are made one after another, and the awaited steps hold back those that follow. A failure
 * in one step therefore leaves out the rest.
 */
async function addChats({ client, open, service }: FakeChatSetup) {
  const group = (name: string, image?: string) => service.addChat({ name, image, with: ['ben', 'rose'] });

  service.say(group('Sent'), ME.id, 'On my way');
  const delivered = group('Delivered', picture(5, 1, 1));
  service.say(delivered, ME.id, { attachments: [makeAttachment.image()] });
  service.deliver(delivered, 'ben');
  service.delete(service.say(group('Deleted'), 'rose', 'Oops').id);
  service.saveDraft(group('With a draft'), { text: 'Shall we meet at' });
  service.addChat({ with: ['zoe', 'otto', 'max', 'ben'], created_at: minutesAgo(90) });

  const loud = group('A very long name that cannot fit in one line');
  for (let count = 0; count < 300; count++)
    service.say(loud, 'zoe', 'So many words that they do not fit either');
  // Two waits: the inner one for the opened channel, the outer one for the pin.
  await (await open(loud)).pin();

  const quiet = group('Muted and pinned');
  service.say(quiet, 'ben', { attachments: [makeAttachment.voiceRecording()] });
  await (await open(quiet)).mute();
  await (await open(quiet)).pin();

  const { messageComposer } = await open(service.addChat({ with: ['otto'] }));
  // From here sendMessage fails, and the function returned lifts that again. It is given to catch,
  // so it runs once the send has been rejected, and the error goes no further.
  const mend = service.fail('sendMessage');
  messageComposer.textComposer.load({ text: 'Are you home?' });
  await messageComposer.send().catch(mend);
  // Clears the notifications last, so that none from the failed send remains over the list.
  client.notifications.clear();
}

/** Swipe a row or click it with the right button for its actions. A press brings it a new message. */
export default function ChannelRows() {
  const chat = useFakeChat();
  const { client, service } = chat;
  const [paginator] = useState(() => new ChannelPaginator({ client, id: 'rows' }));

  // Rose types once the chats are in place, and every three seconds from the timer in any case. An
  // error from addChats is rethrown while a user is still connected, and otherwise dropped.
  useEffect(() => {
    client.channelManager.insertPaginator({ paginator });
    const type = () => chat.service.type(directCid('rose'), 'rose');
    void addChats(chat).then(type, (error) => {
      // The page may be left before it is full.
      if (client.userId) throw error;
    });
    const timer = setInterval(type, TYPING_REPEAT_MS);
    return () => clearInterval(timer);
  }, [chat, client, paginator]);

  return (
    <ChannelList
      onSelect={(channel) => service.say(channel.requireCid(), 'ben', 'Hello!')}
      paginator={paginator}
    />
  );
}
