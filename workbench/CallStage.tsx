/*
 * Shows a call's screen in one of several named states, with a row of tabs to switch between them.
 * `CallStage` keeps the chosen name and mounts a `MadeUpCall` for that state alone. This makes a
 * fake call in an effect, lets the state's `prepare` change it, and only then renders the state's
 * `ui` inside the video and call providers. The name is also the key, so choosing another tab
 * unmounts the old call, which disconnects its client and puts the permission query back.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { type CallUser, DravelCall, DravelVideo } from '../call';
import { createStyles, primitives } from '../chat';
import { createFakeCall, type FakeCall, type FakeCallScene } from '../clients/call/testing';
import { mediaPermissions } from '../platform';

export interface CallState {
  scene?: FakeCallScene;
  /** Changes the made-up call before it is shown. */
  prepare?: (fake: FakeCall) => unknown;
  ui: ReactNode;
}

/** Shows one state of a call's screen at a time. The address may name the first: `&state=Alone`. */
export function CallStage({ states }: { states: Record<string, CallState> }) {
  const styles = useStyles();
  // Read from the address once, when the stage mounts; choosing a tab later does not change the
  // address. A name that is not in `states` matches no tab, so the room under the bar stays empty
  // until a tab is pressed.
  const [chosen, choose] = useState(
    () => new URLSearchParams(location.search).get('state') ?? Object.keys(states)[0],
  );
  return (
    <View style={styles.fill}>
      <ScrollView contentContainerStyle={styles.tabs} horizontal role="tablist" style={styles.bar}>
        {Object.keys(states).map((name) => (
          <Pressable aria-selected={name === chosen} key={name} onPress={() => choose(name)} role="tab">
            <Text style={[styles.tab, name === chosen && styles.chosen]}>{name}</Text>
          </Pressable>
        ))}
      </ScrollView>
      {Object.entries(states).map(([name, state]) => name === chosen && <MadeUpCall {...state} key={name} />)}
    </View>
  );
}

function MadeUpCall({ prepare, scene, ui }: CallState) {
  const styles = useStyles();
  const [fake, setFake] = useState<FakeCall>();

  // A new `prepare` or `scene` ends the present call and makes another, so both should keep their
  // identity between renders, as values defined outside a component do.
  useEffect(() => {
    // The made-up camera needs nobody's permission.
    const { query } = mediaPermissions;
    // Replaced on the shared object, and before the call is made, so that a query during
    // `createFakeCall` or `prepare` already gets this answer.
    mediaPermissions.query = async () => 'granted';
    const made = createFakeCall(scene).then(async (created) => {
      await prepare?.(created);
      setFake(created);
      return created;
    });
    // Goes through the promise and not through `fake`, so a call that is still being made when the
    // stage goes away is disconnected too, as soon as it exists.
    return () => {
      mediaPermissions.query = query;
      made.then(({ client }) => client.disconnectUser());
    };
  }, [prepare, scene]);

  if (!fake) return null;
  return (
    <View style={styles.fill} testID="made-up-call">
      <DravelVideo client={fake.client}>
        <DravelCall call={fake.call}>{ui}</DravelCall>
      </DravelVideo>
    </View>
  );
}

/** The same person, with a drawn portrait. */
export function pictured(user: CallUser): CallUser {
  // The first letter of the id decides the colour: `a` has code 97, and 97 * 67 = 6499 leaves a
  // hue of 19, while `b` gets 86. Ids with the same first letter share a colour.
  const hue = (user.id.charCodeAt(0) * 67) % 360;
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 8 8" width="400" height="400"><path d="M0 0h8v8H0z" fill="hsl(${hue} 35% 35%)"/><g fill="hsl(${hue} 35% 55%)"><circle cx="4" cy="3.2" r="1.5"/><circle cx="4" cy="8.2" r="3"/></g></svg>`;
  // `btoa` takes no characters beyond U+00FF, so the drawing has to stay free of them.
  return { ...user, image: `data:image/svg+xml;base64,${btoa(svg)}` };
}

const useStyles = createStyles(({ semantics }) => ({
  fill: { flex: 1 },
  bar: { flexGrow: 0, flexShrink: 0 },
  tabs: { gap: primitives.spacingXxs, padding: primitives.spacingXxs },
  tab: {
    borderRadius: primitives.radiusMax,
    color: semantics.textPrimary,
    fontSize: primitives.typographyFontSizeXs,
    padding: primitives.spacingXs,
  },
  chosen: { backgroundColor: semantics.backgroundCoreSurfaceDefault },
}));
