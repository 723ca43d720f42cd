import type { ChatChannel, ChatThread, Message } from '../../../clients/chat';
import { onReaderActivity } from '../../root/readerActivity';
import { readerPresence } from '../../root/readerPresence';
import { type MarkRead, markChannelRead } from '../useMarkRead';
import { type Known, type Report, seesNewest, takeReport, UNOPENED } from './reading';

/** Takes what the views report of one chat or thread, and marks it read when `reading.ts` says so. */
export class ReadTracker {
  /** Lists can be given a way of their own. It is not for what the chat opened with. */
  markSeen?: MarkRead;
  private reading = UNOPENED;

  constructor(
    private readonly channel: ChatChannel,
    private readonly thread?: ChatThread,
  ) {}

  get isOpen(): boolean {
    return this.reading.isOpen;
  }

  tracks(conversation: ChatChannel | ChatThread): boolean {
    return conversation === (this.thread ?? this.channel);
  }

  report(report: Report): void {
    const { messagePaginator } = this.thread ?? this.channel;
    const known = this.look();
    const { reading, verdict } = takeReport(this.reading, report, known);
    this.reading = reading;
    messagePaginator.setViewingLive(seesNewest(reading, known));
    // A thread has no separator.
    if (verdict.separator === 'moves' && !this.thread) messagePaginator.seedUnreadSnapshot();
    const mark = (verdict.marks === 'what was seen' && this.markSeen) || this.mark;
    if (verdict.marks) mark({ updateChannelUnreadState: verdict.separator === 'goes' });
  }

  /** For as long as it is shown. Returns the undo. */
  follow(): () => void {
    const { channel, thread } = this;
    const client = channel.getClient();
    const isHere = ({ parent_id, show_in_channel }: Message) =>
      thread ? parent_id === thread.id : !parent_id || show_in_channel;
    const arrivals = channel.on('message.new', ({ message }) => {
      if (isHere(message)) this.report({ isOwn: message.user?.id === client.userId, type: 'arrived' });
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

  private readonly mark: MarkRead = (options) => {
    if (this.thread) this.thread.markRead();
    else markChannelRead(this.channel, options);
  };

  private look(): Known {
    const conversation = this.thread ?? this.channel;
    const { messagePaginator } = conversation;
    const { firstUnreadMessageId, unreadCount } = messagePaginator.unreadStateSnapshot.getLatestValue();
    return {
      // Rows come and go on screen all the time, and finding it can take a walk through the history.
      get firstUnread() {
        return messagePaginator.getFirstUnread();
      },
      isKeptUnread: Boolean(firstUnreadMessageId),
      isReaderThere: readerPresence.isThere(),
      now: Date.now(),
      shownUnread: unreadCount,
      unread: conversation.countUnread(),
    };
  }
}
