import { secureStorage } from '../platform';
import { RefusedPage, UnreachablePage, WaitingPage } from './screens/StatusPages';
import { Welcome } from './screens/Welcome';
import { useUser } from './session/useUser';
import { TEXTS } from './texts';
import { CentredPage, Spinner } from './ui/layout';
import { useMemberScreens } from './useMemberScreens';

/** The screen switch: decides from the stored session and the server's answer what the user sees. */
export function Main() {
  const { loading, user, signOutNote, unknownNote, refresh, startAgain, signInAgain, askToSignOut } =
    useUser();

  const MemberScreens = useMemberScreens();
  const waiting = (
    <CentredPage>
      <Spinner />
    </CentredPage>
  );

  if (loading) return waiting;
  if (unknownNote) {
    const isSessionGone = unknownNote === TEXTS.errors.unreadable && secureStorage.mayBeGone;
    const onSignIn = isSessionGone ? signInAgain : undefined;
    return <UnreachablePage note={unknownNote} onRetry={refresh} onSignIn={onSignIn} />;
  }
  if (!user) return <Welcome key={signOutNote} note={signOutNote} onIn={refresh} />;
  if (user.status === 'waiting') return <WaitingPage onCheck={refresh} />;
  if (user.status !== 'member') return <RefusedPage onStartAgain={startAgain} />;
  if (!MemberScreens) return waiting;
  // Keyed, so that nothing of one person's screens or connection is left for the next.
  return <MemberScreens key={user.id} me={user} onSignOut={askToSignOut} />;
}
