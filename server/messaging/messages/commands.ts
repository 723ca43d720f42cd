import type { MessageContent, MessageRecord } from '../../../clients/protocol';
import { Refused } from '../../core/errors';
import type { Service } from '../service';
import { activeUsers, setRelation } from '../users/store';

const COMMAND = /^\/(mute|unmute)(?:\s+@?(.*))?$/is;

function targetOf(service: Service, name: string, mentionedId?: string) {
  const found = activeUsers(service).filter((user) =>
    mentionedId ? user.id === mentionedId : user.name.toLowerCase() === name.toLowerCase(),
  );
  return found.length === 1 ? found[0] : undefined;
}

/** Carries out a text that is a command, and gives the answer that only its sender sees. */
export function runCommand(
  service: Service,
  { id, cid, content }: { id: string; cid: string; content: MessageContent },
  userId: string,
): MessageRecord | undefined {
  const [, command, name = ''] = COMMAND.exec(content.text?.trim() ?? '') ?? [];
  if (!command) return undefined;
  const target = targetOf(service, name, content.mentioned_user_ids?.[0]);
  if (!target) throw new Refused(400, `Type /${command}, then @ and choose the person.`);
  // The answer takes the message's place, and the rest of it would be gone.
  if (content.poll_id || content.attachments?.some((one) => !one.og_scrape_url))
    throw new Refused(400, `Send /${command} in a message of its own.`);
  const muted = command.toLowerCase() === 'mute';
  setRelation(service, userId, 'mute', target.id, muted);
  const { seq, time } = service.journal.next();
  return {
    id,
    cid,
    type: 'ephemeral',
    user_id: userId,
    parent_id: content.parent_id,
    text: `You ${muted ? 'muted' : 'unmuted'} ${target.name}.`,
    position: seq,
    version: seq,
    created_at: time,
    updated_at: time,
  };
}
