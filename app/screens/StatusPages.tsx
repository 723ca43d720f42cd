import type { PropsWithChildren } from 'react';
import { TEXTS } from '../texts';
import { Button } from '../ui/Button';
import { CentredPage } from '../ui/layout';
import { P, Title } from '../ui/text';

interface StatusPageProps extends PropsWithChildren {
  title: string;
  text: string;
  action: string;
  onPress: () => void;
}

function StatusPage({ title, text, action, onPress, children }: StatusPageProps) {
  return (
    <CentredPage>
      <Title>{title}</Title>
      <P center>{text}</P>
      <Button kind="plain" label={action} onPress={onPress} />
      {children}
    </CentredPage>
  );
}

export function WaitingPage({ onCheck }: { onCheck: () => void }) {
  return <StatusPage {...TEXTS.waiting} onPress={onCheck} />;
}

export function RefusedPage({ onStartAgain }: { onStartAgain: () => void }) {
  return <StatusPage {...TEXTS.refused} onPress={onStartAgain} />;
}

interface UnreachablePageProps {
  note: string;
  onRetry: () => void;
  /** Given where trying again may never help. */
  onSignIn?: () => void;
}

export function UnreachablePage({ note, onRetry, onSignIn }: UnreachablePageProps) {
  const { signIn, ...texts } = TEXTS.unreachable;
  return (
    <StatusPage {...texts} text={note} onPress={onRetry}>
      {onSignIn && <Button kind="plain" label={signIn} onPress={onSignIn} />}
    </StatusPage>
  );
}

export function BrokenPage({ onRetry }: { onRetry: () => void }) {
  return <StatusPage {...TEXTS.broken} onPress={onRetry} />;
}
