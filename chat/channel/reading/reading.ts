import { type Message, MessageStatusTypes } from '../../../clients/chat';

/** As long as the way down to a message that was just sent. */
const TOUCH_LASTS_MS = 3000;

/** What a list shows. */
export interface Screen {
  /** From the newest. */
  messages: Message[];
  showsNewest: boolean;
}

/** When what is unread is to be marked: at once what a chat held that opens at its end, and all else when it is seen. */
type Due = 'at once' | 'once seen';

/** All that a view can tell of the chat it shows. */
export type Report =
  /** Loaded, and counted for the unread separator. Without `due`, opening it reads nothing. */
  | { type: 'opened'; due?: Due }
  | { type: 'arrived'; isOwn: boolean }
  /** What was missed is loaded, perhaps without an arrival for each message. */
  | { type: 'reconnected' }
  | { type: 'on screen' }
  /** The reader writes or reacts. */
  | { type: 'touched' }
  /** The reader may have left the device or come back, or something covers the chat. */
  | { type: 'presence' }
  /** The reader asked for the newest messages, and they are there. */
  | { type: 'went to newest' }
  /** The reader closed the notice of unread messages. */
  | { type: 'dismissed' };

/** How things stand with the chat itself. */
export interface Known {
  /** Where the unread messages begin, if that place is loaded. */
  firstUnread?: Message;
  /** Messages that the user marked unread stay so until they open the chat again, or ask to have it read. */
  isKeptUnread: boolean;
  /** A press has led to what is on screen, past all that lies between. */
  isLed: boolean;
  isReaderThere: boolean;
  /** When the newest message was written that the service has. */
  newestAt: number;
  newestId?: string;
  now: number;
  /** Where reading stopped. */
  readUntil: number;
  screen: Screen;
  /** Where reading had stopped by the separator and the notice. They stay where they are when all after it is read. */
  shownAfter: number;
  /** As many as the separator and the notice speak of. */
  shownUnread: number;
  unread: number;
}

/** What was reported since the chat was opened. */
export interface Reading {
  /** The newest message came while the one before it was seen. Seeing it too ends what was left unread further up. */
  cameLive: boolean;
  due?: Due;
  isOpen: boolean;
  /** Where reading had stopped when the first message after that place was on screen. */
  seenAfter?: number;
  /**
   * When the messages were written that the reader has seen, from the newest upwards. It is left once a press has led
   * past others, until they come back to it.
   */
  seenEnd?: { from: number; isLeft: boolean; to: number };
  touchedAt: number;
}

export interface Verdict {
  /** Absent while it has to wait. */
  marks?: 'what it opened with' | 'what was seen';
  /** The unread separator and the notice can stay where they are, move to what is unread now, or go. */
  separator: 'stays' | 'moves' | 'goes';
}

export const UNOPENED: Reading = {
  cameLive: false,
  isOpen: false,
  touchedAt: Number.NEGATIVE_INFINITY,
};

const WAIT: Verdict = { separator: 'stays' };

/** Own messages on their way stand last, whenever they were written. */
const withoutUnsent = (messages: Message[]) =>
  messages.filter(({ status }) => status === MessageStatusTypes.RECEIVED);

/** It goes by time, since a message that the app hides has no row to be seen. */
export function isOnScreen({ created_at }: Message, visible: Message[]) {
  const inOrder = withoutUnsent(visible);
  const [newest] = inOrder;
  const oldest = inOrder.at(-1);
  return Boolean(newest && oldest && oldest.created_at <= created_at && created_at <= newest.created_at);
}

export const seesNewest = ({ isReaderThere, screen }: Known) => isReaderThere && screen.showsNewest;

/** A message is known before its row is drawn, and the list may not follow to it. */
const showsEnd = ({ newestId, screen }: Known) => screen.showsNewest && screen.messages[0]?.id === newestId;

const hasSeenEnd = ({ seenEnd }: Reading, { newestAt }: Known) =>
  Boolean(seenEnd && !seenEnd.isLeft && newestAt <= seenEnd.to);

function note(reading: Reading, report: Report, known: Known): Reading {
  switch (report.type) {
    case 'opened':
      return { ...reading, due: report.due, isOpen: true };
    case 'arrived':
    case 'reconnected': {
      if (!reading.isOpen) return reading;
      const isOwn = report.type === 'arrived' && report.isOwn;
      // Whoever sees the newest message then sees all that is unread.
      const cameLive = !isOwn && known.unread <= 1 && seesNewest(known);
      // After a long absence, a gap can lie between the first of them and those that are loaded.
      const hasGap = report.type === 'reconnected' && !known.firstUnread;
      const seenAfter = hasGap ? undefined : reading.seenAfter;
      return { ...reading, cameLive, due: 'once seen', seenAfter };
    }
    case 'touched':
      return { ...reading, touchedAt: known.now };
    case 'dismissed':
      // Whoever closes the notice does without the way to the first. It can outlast what it tells of, as after an answer.
      return { ...reading, seenAfter: known.unread > 0 ? known.readUntil : reading.seenAfter };
    default:
      return reading;
  }
}

function followEnd({ seenEnd }: Reading, known: Known): Reading['seenEnd'] {
  const { firstUnread, isLed, newestAt, screen } = known;
  const shown = withoutUnsent(screen.messages);
  const to = shown[0]?.created_at;
  const from = shown.at(-1)?.created_at;
  if (to === undefined || from === undefined) return seenEnd;
  const meets = seenEnd && from <= seenEnd.to && seenEnd.from <= to;
  if (showsEnd(known))
    return { from: meets ? Math.min(from, seenEnd.from) : from, isLeft: false, to: newestAt };
  if (!seenEnd) return undefined;
  // Whoever comes out above the first without having seen it has leapt over it, as the Home key does.
  const hasLeapt = isLed || (firstUnread && to < firstUnread.created_at);
  const isLeft = !meets && Boolean(hasLeapt || seenEnd.isLeft);
  // What passes on the way to a message is not seen.
  return { ...seenEnd, from: isLed || isLeft ? seenEnd.from : Math.min(from, seenEnd.from), isLeft };
}

function noteEnds(reading: Reading, known: Known): Reading {
  if (reading.due !== 'once seen' || !known.isReaderThere) return reading;
  const { firstUnread, readUntil, screen } = known;
  const isStartSeen = firstUnread && isOnScreen(firstUnread, screen.messages);
  return {
    ...reading,
    seenAfter: isStartSeen ? readUntil : reading.seenAfter,
    seenEnd: followEnd(reading, known),
  };
}

function judgeWhatCame(reading: Reading, known: Known): Verdict {
  const { cameLive, seenAfter, touchedAt } = reading;
  const { now, readUntil, screen, shownAfter, shownUnread, unread } = known;
  const hasSeenAll = seenAfter === readUntil && hasSeenEnd(reading, known);
  if (unread === 0 ? screen.showsNewest : hasSeenAll)
    return { marks: 'what was seen', separator: cameLive || shownUnread === 0 ? 'goes' : 'stays' };
  if (!showsEnd(known)) return WAIT;
  // They rushed past, as on a device that wakes: the separator and the notice lead back to them.
  return {
    marks: now - touchedAt < TOUCH_LASTS_MS ? 'what was seen' : undefined,
    separator: shownUnread === unread && shownAfter >= readUntil ? 'stays' : 'moves',
  };
}

function judge(reading: Reading, { type }: Report, known: Known): Verdict {
  if (type === 'dismissed') {
    // What stands below the reader is still to come.
    const isOnWayDown = reading.due && !known.isKeptUnread && !hasSeenEnd(reading, known);
    return isOnWayDown ? WAIT : { marks: 'what was seen', separator: 'goes' };
  }
  if (type === 'went to newest') return { marks: 'what was seen', separator: 'stays' };
  // Only its row tells whether it is seen: the list does not follow for a reader who is a little further up.
  if (type === 'arrived' || !reading.due || !known.isReaderThere || known.isKeptUnread) return WAIT;
  if (reading.due === 'at once') return { marks: 'what it opened with', separator: 'stays' };
  return judgeWhatCame(reading, known);
}

/**
 * Decides when a chat counts as read, which starts the last hours of its messages. Opening it at its end is reading it.
 * What comes later, or stands below where it opens, is read once both its beginning and its end have been on screen and
 * no press led past what lies between, or once somebody who sees its end writes or reacts. Nothing is read while nobody
 * is there.
 */
export function takeReport(
  reading: Reading,
  report: Report,
  known: Known,
): { reading: Reading; verdict: Verdict } {
  const noted = noteEnds(note(reading, report, known), known);
  const verdict = judge(noted, report, known);
  return { reading: verdict.marks ? { ...noted, due: undefined } : noted, verdict };
}
