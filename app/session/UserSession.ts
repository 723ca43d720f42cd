import { arePicksEqual, StateStore } from '../../clients/chat';
import type { MeRecord } from '../../clients/protocol';
import { ServerError } from '../circle/ServerError';
import type { Saved } from '../circle/saved';
import type { Server } from '../circle/server';
import { errorText } from '../errorText';
import { TEXTS } from '../texts';

export interface UserState {
  /**
   * Until the first refresh has ended; while signing out, for which a slow server takes its time; and until it is known who
   * has signed in in another window.
   */
  loading: boolean;
  user?: MeRecord;
  /** What the welcome screen says after the server ended the session. */
  signOutNote: string;
  /** Why it is not known yet whose the stored session is. Asking to join again would make a second person. */
  unknownNote?: string;
}

const NOBODY = { user: undefined, unknownNote: undefined };

/** Knows who the user is. Refreshes may overlap; an answer counts only while its session is the stored one. */
export class UserSession {
  readonly state = new StateStore<UserState>({ loading: true, signOutNote: '' });
  private isSigningOut = false;
  /** The one that was asked about last. */
  private session?: string;

  constructor(
    private readonly server: Pick<Server, 'me' | 'signOut'>,
    private readonly saved: Saved,
    /** Ends what must not outlive a member on this device. At a sign-out it runs while the session still holds. */
    private readonly onMemberLeaves: () => Promise<void>,
  ) {}

  readonly refresh = async (): Promise<void> => {
    const change = await this.saved.session().then(
      (session) => (session ? this.askServer(session) : NOBODY),
      () => ({ unknownNote: TEXTS.errors.unreadable }),
    );
    // Another session has taken its place meanwhile, or none.
    if (!change) return this.refresh();
    // The user's own sign-out ends the session too, and must not be reported as a forced one.
    if (!this.isSigningOut) this.publish({ ...change, loading: false });
  };

  /** Signs out on this device also when the server cannot be told. */
  readonly signOut = async (): Promise<void> => {
    this.isSigningOut = true;
    this.publish({ loading: true });
    await this.onMemberLeaves().catch(() => {});
    // Whoever closes the app before a slow server has answered is signed out, too. The request has taken the session along.
    const told = this.server.signOut().catch(() => {});
    await this.saved.clear().catch(() => {});
    await told;
    this.publish({ ...NOBODY, loading: false });
    this.isSigningOut = false;
  };

  /** Drops the session without telling the server. */
  readonly forget = async (): Promise<void> => {
    await this.saved.clear().catch(() => {});
    this.publish({ ...NOBODY, loading: false });
  };

  /** For a device that may never read its session again. Should it do so after all, that session still holds. */
  readonly signInAgain = async (): Promise<void> => {
    await this.saved.passOverUnread();
    this.publish({ ...NOBODY, signOutNote: TEXTS.errors.signInAgain });
  };

  /** Gives nothing when the session has changed before the answer. */
  private async askServer(session: string): Promise<Partial<UserState> | undefined> {
    await this.hideFromNext(session);
    try {
      const user = await this.server.me();
      const isCurrent = await this.saved.setMe(user, session);
      return isCurrent ? { user, signOutNote: '', unknownNote: undefined } : undefined;
    } catch (error) {
      const isEnded = error instanceof ServerError && error.status === 401;
      return isEnded ? this.dropEnded(session, error.wasRemoved) : this.lastStored(session, error);
    }
  }

  /** Whoever signs in in another window must not read the former member's chats here until a slow line has answered. */
  private async hideFromNext(session: string) {
    const { user } = this.state.getLatestValue();
    const isNew = session !== this.session;
    this.session = session;
    // The same member with a new session goes on as before.
    if (user && isNew && (await this.saved.me())?.id !== user.id) this.publish({ loading: true });
  }

  private async dropEnded(session: string, wasRemoved: boolean) {
    const user = await this.saved.me();
    const wasCurrent = await this.saved.clear(session).catch(() => true);
    return wasCurrent ? { ...NOBODY, signOutNote: wayBackFor(user, wasRemoved) } : undefined;
  }

  private async lastStored(session: string, error: unknown) {
    const user = await this.saved.me();
    return (await this.saved.session()) === session
      ? { user, unknownNote: user ? undefined : errorText(error) }
      : undefined;
  }

  /** An unchanged user stays the identical record, with the token that came first: it differs in every answer. */
  private publish(change: Partial<UserState>) {
    const before = this.state.getLatestValue();
    const next = { ...before, ...change };
    const { user } = next;
    const hasLeft =
      before.user?.status === 'member' && (user?.status !== 'member' || user.id !== before.user.id);
    // Whoever was removed while the app was closed was never published, but has notifications on show.
    const hadLeft = before.loading && next.signOutNote !== '';
    if ((hasLeft || hadLeft) && !this.isSigningOut) this.onMemberLeaves().catch(() => {});
    const isSame = arePicksEqual(user && withoutToken(user), before.user && withoutToken(before.user));
    this.state.next({ ...next, user: isSame ? before.user : user });
  }
}

/** Asking to join again would make a second person of a member, and there is no code for anybody else. */
function wayBackFor(user: MeRecord | undefined, wasRemoved: boolean) {
  const { adminSignedOut, removed, signedOut } = TEXTS.errors;
  if (user?.admin) return adminSignedOut;
  return wasRemoved || (user && user.status !== 'member') ? removed : signedOut;
}

const withoutToken = ({ id, name, status, admin }: MeRecord): MeRecord => ({ id, name, status, admin });
