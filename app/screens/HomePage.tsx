import type { PropsWithChildren } from 'react';
import { Pressable, StyleSheet, Text, useColorScheme, View } from 'react-native';
import { useUnseen } from '../../platform';
import type { Screen } from '../session/screen';
import { TEXTS } from '../texts';
import { Bar, BarButton } from '../ui/Bar';
import { C } from '../ui/palette';
import { s } from '../ui/styles';

interface HomePageProps {
  admin: boolean;
  waitingCount: number;
  /** That notifications are off. A browser asks whether to allow them only after a press. */
  note: string;
  onNotePress: () => void;
  setScreen: (screen: Screen) => void;
}

/** The member's bar and the connection note, above the page's body. */
export function HomePage({
  admin,
  waitingCount,
  note,
  onNotePress,
  setScreen,
  children,
}: PropsWithChildren<HomePageProps>) {
  const { people, calls, newChat, settings } = TEXTS;
  // The note comes by itself, and moves the chats down.
  const pointerEvents = useUnseen(note) ? 'none' : 'auto';
  // It stands above the kit's list. White, it would be the brightest thing on a dark phone.
  const isDark = useColorScheme() === 'dark';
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
      <View style={[s.fill, { pointerEvents }]}>
        {note !== '' && (
          <Pressable
            role="button"
            onPress={onNotePress}
            style={({ pressed }) => [s.row, isDark && styles.darkNote, pressed && s.dimmed]}
          >
            <Text style={[s.p, s.rowText, isDark && styles.onDark]}>{note}</Text>
            <Text style={[s.btnText, !isDark && styles.onWhite]}>{TEXTS.notifications.turnOn}</Text>
          </Pressable>
        )}
        {children}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  darkNote: { borderBottomColor: C.callButton, backgroundColor: C.call },
  onDark: { color: C.line },
  onWhite: { color: C.maroon },
});
