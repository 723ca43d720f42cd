/*
 * Stages the ringing screen for incoming and outgoing calls, with differing members, camera
 * settings and calling states. Small scene fragments are merged into one scene by the helper, and
 * CallStage gets the resulting table.
 */
import { CallingState, RingingCallContent } from '../../call';
import { type FakeCallScene, PEOPLE } from '../../clients/call/testing';
import { CallStage, type CallState, pictured } from '../CallStage';

const OTHERS = PEOPLE.slice(1);
const VIDEO = { settings: { video: { camera_default_on: true } } };
const VOICE = { settings: { video: { camera_default_on: false } } };
const CALLEE = { isCreatedByMe: false };

/**
 * RINGING is only the default. 'Preparing' and 'Left' bring their own callingState, which wins
 * because the scene is spread after it.
 */
const ringing = (scene: FakeCallScene, landscape?: boolean): CallState => ({
  scene: { callingState: CallingState.RINGING, ...scene },
  ui: <RingingCallContent landscape={landscape} onBackPress={() => {}} />,
});

const STATES = {
  Incoming: ringing(CALLEE),
  'With a picture': ringing({ ...CALLEE, members: OTHERS.slice(0, 1).map(pictured) }),
  'From a group': ringing({ ...CALLEE, members: OTHERS.map(pictured) }),
  'Outgoing voice': ringing({ ...VOICE, members: OTHERS.slice(0, 2).map(pictured) }),
  'Outgoing video': ringing(VIDEO),
  Landscape: ringing(VOICE, true),
  Preparing: ringing({ callingState: CallingState.IDLE }),
  Left: ringing({ callingState: CallingState.LEFT }),
};

export default function CallRinging() {
  return <CallStage states={STATES} />;
}
