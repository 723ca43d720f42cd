/*
 * Fills the family's group with three threads of one, three and six replies, the middle one with
 * an unsent draft. A second call with the same service adds nothing and returns the id it kept.
 */
import { FAMILY_CID, type FakeService, makeAttachment, minutesAgo } from '../clients/chat/testing';

const REPLIES = [
  'Count us in',
  'I can drive, there is room for three more',
  'Lovely',
  'What shall we bring?',
];
const PEOPLE = ['ben', 'anna', 'rose', 'zoe', 'otto'];

/**
 * Keyed by the service, so each fake service gets threads of its own, and the entry does not keep
 * a service alive.
 */
const added = new WeakMap<FakeService, string>();

/** Adds three threads to the family's group, once, and gives the id of the longest. */
export function addFakeThreads(service: FakeService): string {
  // Replies run from oldest to newest: with a count of 6 the first is 0.06 minutes old and the
  // last 0.01. People and texts start over when their lists end, so the sixth reply is ben's
  // again, with the second text.
  function addThread(userId: string, parent: Parameters<FakeService['say']>[2], count: number) {
    const { id } = service.say(FAMILY_CID, userId, parent);
    for (let index = 0; index < count; index++) {
      service.say(FAMILY_CID, PEOPLE[index % PEOPLE.length], {
        created_at: minutesAgo((count - index) / 100),
        parent_id: id,
        text: REPLIES[index % REPLIES.length],
      });
    }
    return id;
  }

  let longest = added.get(service);
  if (!longest) {
    addThread('anna', 'Who has the key to the shed?', 1);
    service.saveDraft(
      FAMILY_CID,
      { text: 'Where was this' },
      addThread('zoe', { attachments: [makeAttachment.image()] }, 3),
    );
    longest = addThread('rose', 'Picnic at the lake on Saturday? The weather is meant to hold', 6);
    added.set(service, longest);
  }
  return longest;
}
