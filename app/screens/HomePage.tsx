import type { PropsWithChildren } from 'react';
import { View } from 'react-native';
import type { Screen } from '../session/screen';
import { TEXTS } from '../texts';
import { Bar, BarButton } from '../ui/Bar';
import { s } from '../ui/styles';
import { P } from '../ui/text';

interface HomePageProps {
  admin: boolean;
  waitingCount: number;
  note: string;
  setScreen: (screen: Screen) => void;
}

/** The member's bar and the connection note, above the page's body. */
export function HomePage({
  admin,
  waitingCount,
  note,
  setScreen,
  children,
}: PropsWithChildren<HomePageProps>) {
  const { people, calls, newChat, settings } = TEXTS;
  return (
    <View style={s.fill} testID="home-page">
      <Bar title={TEXTS.appName}>
        {admin && (
          <BarButton
            label={people.title}
            icon={people.withCount(waitingCount)}
            onPress={() => setScreen({ at: 'people' })}
          />
        )}
        <BarButton label={calls.title} icon={calls.title} onPress={() => setScreen({ at: 'calls' })} />
        <BarButton label={newChat.title} icon={newChat.short} onPress={() => setScreen({ at: 'new' })} />
        <BarButton
          label={settings.title}
          icon={settings.title}
          onPress={() => setScreen({ at: 'settings' })}
        />
      </Bar>
      {note !== '' && (
        <View style={s.column}>
          <P center>{note}</P>
        </View>
      )}
      {children}
    </View>
  );
}
