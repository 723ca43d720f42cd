import type { TypingSignal } from '../../protocol';
import { type Cancel, compact } from '../../shared';
import { publishContent } from '../store/publish';
import type { ChatChannel } from './ChatChannel';

/** Announces the own typing, and keeps who else is typing until they stop or fall silent. */
export class Typing {
  private own?: { parentId?: string; announcedAt: number; cancelStop: Cancel };
  private readonly expiries = new Map<string, Cancel>();

  constructor(private readonly channel: ChatChannel) {}

  get isTyping(): boolean {
    return Boolean(this.own);
  }

  keystroke(parentId?: string): void {
    if (!this.channel.state.ownCapabilities?.includes('send-typing-events')) return;
    const { timers } = this.channel.getClient();
    const { typingInterval, typingPause } = timers.timing;
    const { own } = this;
    const isAnnounced = own && own.parentId === parentId && Date.now() - own.announcedAt < typingInterval;
    own?.cancelStop();
    this.own = {
      parentId,
      announcedAt: isAnnounced ? own.announcedAt : Date.now(),
      cancelStop: timers.after(typingPause, () => this.stop(parentId)),
    };
    if (!isAnnounced) void this.announce('typing.start', parentId);
  }

  async stop(parentId?: string): Promise<void> {
    const { own } = this;
    if (!own) return;
    this.endOwn();
    await this.announce('typing.stop', parentId ?? own.parentId);
  }

  /**
   * A message ends its sender's typing for everyone, so sending announces no stop: that would overtake the message,
   * and the others' lists would drop before they rise.
   */
  noteMessage(senderId: string): void {
    if (senderId === this.channel.getClient().userId) this.endOwn();
    else this.forget(senderId);
  }

  receive({ type, user_id, parent_id }: TypingSignal): void {
    if (type === 'typing.stop') {
      this.forget(user_id);
      return;
    }
    const { timers, users } = this.channel.getClient();
    const { state } = this.channel;
    this.expiries.get(user_id)?.();
    this.expiries.set(
      user_id,
      timers.after(timers.timing.typingLifetime, () => this.forget(user_id)),
    );
    const entry = compact({ user: users.profile(user_id), parent_id });
    publishContent(state, { typing: { ...state.typing, [user_id]: entry } });
  }

  private endOwn(): void {
    this.own?.cancelStop();
    this.own = undefined;
  }

  private forget(userId: string): void {
    const cancelExpiry = this.expiries.get(userId);
    if (!cancelExpiry) return;
    cancelExpiry();
    this.expiries.delete(userId);
    const { [userId]: _stopped, ...typing } = this.channel.state.typing;
    this.channel.state.partialNext({ typing });
  }

  /** A lost signal does no harm: the next one follows, or the others let the entry run out. */
  private async announce(type: TypingSignal['type'], parent_id?: string): Promise<void> {
    const { cid } = this.channel;
    if (cid)
      await this.channel
        .getClient()
        .api.request('sendTyping', { cid, type, parent_id })
        .catch(() => {});
  }
}
