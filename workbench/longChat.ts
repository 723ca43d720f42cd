/*
 * Builds a chat with a long read history and 40 unread messages after it, some of which quote
 * messages from far back. It does so once for each service; later calls only return the id.
 */
import { type FakeService, fillHistory, makeAttachment } from '../clients/chat/testing';

const CID = 'messaging:long-history';
const READ = 2500;
const UNREAD = 40;

const prepared = new WeakSet<FakeService>();

/** Read small talk with a reaction here and there, and then unread news that quotes its far past. */
export function addLongChat(service: FakeService): string {
  if (prepared.has(service)) return CID;
  prepared.add(service);
  service.addChat({ id: 'long-history', name: 'Long history', with: ['ben', 'rose', 'zoe'] });
  const history = fillHistory(service, CID, READ);
  for (const { id } of history.filter((_, index) => index % 11 === 0)) service.react(id, 'rose', 'love');
  // Indexes 1, 11, 21 and 31 quote the history at 50, 550, 1050 and 1550, so the quotes lie far
  // apart. Pictures come at 4, 13, 22 and 31, so the last of these has both. Every fourth message
  // is zoe's.
  for (let index = 0; index < UNREAD; index++) {
    service.say(CID, index % 4 ? 'ben' : 'zoe', {
      attachments: index % 9 === 4 ? [makeAttachment.image()] : [],
      quoted_message_id: index % 10 === 1 ? history[index * 50]?.id : undefined,
      text: `News ${index + 1}`,
    });
  }
  return CID;
}
