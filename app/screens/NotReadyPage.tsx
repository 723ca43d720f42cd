import { View } from 'react-native';
import { useTrueAfter } from '../../common';
import type { Screen } from '../session/screen';
import { TEXTS } from '../texts';
import { Button } from '../ui/Button';
import { CentredPage, Spinner } from '../ui/layout';
import { P } from '../ui/text';

/** Connecting mostly takes a moment, also on a poor line, and the buttons would only flash up. */
const QUIET_MS = 3000;

interface NotReadyPageProps {
  admin: boolean;
  /** Why the chat client is not there; empty while it is still connecting. */
  note: string;
  setScreen: (screen: Screen) => void;
}

export function NotReadyPage({ admin, note, setScreen }: NotReadyPageProps) {
  const isSlow = useTrueAfter(QUIET_MS);

  return (
    <CentredPage>
      {note ? <P center>{note}</P> : <Spinner />}
      {(isSlow || note !== '') && (
        <View>
          <Button kind="plain" label={TEXTS.settings.title} onPress={() => setScreen({ at: 'settings' })} />
          {admin && (
            <Button kind="plain" label={TEXTS.people.title} onPress={() => setScreen({ at: 'people' })} />
          )}
        </View>
      )}
    </CentredPage>
  );
}
