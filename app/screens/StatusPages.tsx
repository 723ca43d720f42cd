import { TEXTS } from '../texts';
import { Button } from '../ui/Button';
import { CentredPage } from '../ui/layout';
import { P, Title } from '../ui/text';

interface StatusPageProps {
  title: string;
  text: string;
  action: string;
  onPress: () => void;
}

function StatusPage({ title, text, action, onPress }: StatusPageProps) {
  return (
    <CentredPage>
      <Title>{title}</Title>
      <P center>{text}</P>
      <Button kind="plain" label={action} onPress={onPress} />
    </CentredPage>
  );
}

export function WaitingPage({ onCheck }: { onCheck: () => void }) {
  return <StatusPage {...TEXTS.waiting} onPress={onCheck} />;
}

export function RefusedPage({ onStartAgain }: { onStartAgain: () => void }) {
  return <StatusPage {...TEXTS.refused} onPress={onStartAgain} />;
}

export function UnreachablePage({ note, onRetry }: { note: string; onRetry: () => void }) {
  return <StatusPage {...TEXTS.unreachable} text={note} onPress={onRetry} />;
}

export function BrokenPage({ onRetry }: { onRetry: () => void }) {
  return <StatusPage {...TEXTS.broken} onPress={onRetry} />;
}
