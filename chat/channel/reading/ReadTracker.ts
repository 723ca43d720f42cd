import type { ChatChannel, ChatThread, Message } from '../../../clients/chat';
import { onReaderActivity } from '../../root/readerActivity';
import { readerPresence } from '../../root/readerPresence';
import { type MarkRead, markChannelRead } from '../useMarkRead';
import { type Known, type Report, type Screen, seesNewest, takeReport, UNOPENED } from './reading';

const OPENED: Report = { due: 'at once', type: 'opened' };
const NOTHING_SEEN: Screen = { messages: [], showsNewest: false };

/** One of the kit's lists that show the chat or thread. */
export class ShownList {
  private rows = NOTHING_SEEN;
  private isEndInSight = true;

  constructor(
    private readonly tracker: ReadTracker,
    /** Lists can be given a way of their own. It is not for what the chat opened with. */
    readonly markSeen?: MarkRead,
  ) {}

  /** A photo or a long text of which only the upper edge shows has not been seen. */
  get screen(): Screen {
    return { ...this.rows, showsNewest: this.rows.showsNewest && this.isEndInSight };
  }

  report(report: Report): void {
    this.tracker.report(report, this);
  }

  see(rows: Screen): void {
    this.rows = rows;
    this.report({ type: 'on screen' });
  }

  /** Whether the last message shows down to its end, if it shows at all. */
  noteEnd(isInSight: boolean): void {
    if (isInSight === this.isEndInSight) return;
    this.isEndInSight = isInSight;
    this.report({ type: 'on screen' });
  }
}

/** Takes what the views report of one chat or thread, and marks it read when `reading.ts` says so. */
export class ReadTracker {
  private reading = UNOPENED;
  /** Absent for as long as there was none: an app can draw the messages itself. */
  private lists?: Set<ShownList>;

  constructor(
    private readonly channel: ChatChannel,
    private readonly thread?: ChatThread,
  ) {}

  get isOpen(): boolean {
    return this.reading.isOpen;
  }

  get hasList(): boolean {
    return Boolean(this.lists);
  }

  tracks(conversation: ChatChannel | ChatThread): boolean {
    return conversation === (this.thread ?? this.channel);
  }

  add(list: ShownList): void {
    this.lists ??= new Set();
    this.lists.add(list);
    this.report({ type: 'on screen' });
  }

  remove(list: ShownList): void {
    this.lists?.delete(list);
    this.report({ type: 'on screen' });
  }

  report(report: Report, list = this.foremost): void {
    const { messagePaginator } = this.thread ?? this.channel;
    const known = this.look();
    const { reading, verdict } = takeReport(this.reading, this.interpret(report), known);
    this.reading = reading;
    if (this.lists) messagePaginator.setViewingLive(seesNewest(known));
    // A thread has no separator.
    if (verdict.separator === 'moves' && !this.thread) messagePaginator.seedUnreadSnapshot();
    const mark = (verdict.marks === 'what was seen' && list?.markSeen) || this.mark;
    if (verdict.marks) mark({ updateChannelUnreadState: verdict.separator === 'goes' });
  }

  /** For as long as it is shown. Returns the undo. */
  follow(): () => void {
    const { channel, thread } = this;
    const client = channel.getClient();
    const isHere = ({ parent_id, show_in_channel }: Message) =>
      thread ? parent_id === thread.id : !parent_id || show_in_channel;
    const arrivals = channel.on('message.new', ({ message }) => {
      if (!isHere(message)) return;
      const isOwn = message.user?.id === client.userId;
      this.report({ isOwn, type: 'arrived' });
      // An own message was drawn before the service had it, so no list tells of its row again.
      if (isOwn && this.screen.messages.some(({ id }) => id === message.id))
        this.report({ type: 'on screen' });
    });
    // A thread is loaded again later, and its screen tells of that.
    const recovery = client.on('connection.recovered', () => thread || this.report({ type: 'reconnected' }));
    const undos = [
      () => arrivals.unsubscribe(),
      () => recovery.unsubscribe(),
      onReaderActivity((thread ?? channel).messagePaginator, () => this.report({ type: 'touched' })),
      readerPresence.onChange(() => this.report({ type: 'presence' })),
    ];
    return () => {
      for (const undo of undos) undo();
    };
  }

  /** An app that draws a chat itself marks it, too. It has no way to mark a thread, which it reads as it comes. */
  private interpret(report: Report): Report {
    const isNews = report.type === 'arrived' || report.type === 'reconnected';
    return this.thread && !this.lists && isNews ? OPENED : report;
  }

  private readonly mark: MarkRead = (options) => {
    if (this.thread) this.thread.markRead();
    else markChannelRead(this.channel, options);
  };

  /** The one that shows the newest message, where there are several. */
  private get foremost(): ShownList | undefined {
    const lists = [...(this.lists ?? [])];
    return lists.find(({ screen }) => screen.showsNewest) ?? lists.at(-1);
  }

  private get screen(): Screen {
    if (this.lists) return this.foremost?.screen ?? NOTHING_SEEN;
    const { isViewingLive, items = [] } = this.channel.messagePaginator;
    return { messages: items.slice(-1), showsNewest: isViewingLive };
  }

  private look(): Known {
    const conversation = this.thread ?? this.channel;
    const { messagePaginator } = conversation;
    const { readUntil } = this.thread ?? this.channel.reads;
    const unread = conversation.countUnread();
    const {
      firstUnreadMessageId,
      lastReadAt = 0,
      unreadCount,
    } = messagePaginator.unreadStateSnapshot.getLatestValue();
    return {
      // Rows come and go on screen all the time, and finding it can take a walk through the history. Where all is read, the
      // paginator gives the newest, and who saw that would count as having seen where the next ones begin.
      get firstUnread() {
        return unread > 0 ? messagePaginator.getFirstUnread() : undefined;
      },
      // The snapshot keeps the mark for the separator also after they were read, here or on another phone.
      isKeptUnread: Boolean(firstUnreadMessageId) && this.channel.reads.readUntil <= lastReadAt,
      isLed: Boolean(messagePaginator.messageFocusSignal.getLatestValue().signal),
      isReaderThere: readerPresence.isThere(),
      newestAt: messagePaginator.latestStored?.message.created_at ?? 0,
      newestId: messagePaginator.latestMessage?.id,
      now: Date.now(),
      readUntil,
      screen: this.screen,
      shownAfter: lastReadAt,
      shownUnread: unreadCount,
      unread,
    };
  }
}
