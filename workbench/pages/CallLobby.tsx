/*
 * Stages the lobby before a call with the camera on, off or ruled out, with a slow join, and in
 * landscape.
 */
import { CallingState, Lobby } from '../../call';
import type { FakeCallScene } from '../../clients/call/testing';
import { CallStage, type CallState } from '../CallStage';

/**
 * The spread is shallow: 'Without video' replaces settings whole, so camera_default_on is then
 * absent, not true.
 */
const lobby = (scene: FakeCallScene, landscape?: boolean): CallState => ({
  scene: { callingState: CallingState.IDLE, settings: { video: { camera_default_on: true } }, ...scene },
  ui: <Lobby landscape={landscape} />,
});

const STATES: Record<string, CallState> = {
  'Camera on': lobby({}),
  'Camera off': lobby({ participants: 1, settings: { video: { camera_default_on: false } } }),
  'Without video': lobby({ participants: 3, settings: { video: { enabled: false } } }),
  'Slow to join': { ...lobby({}), prepare: ({ service }) => service.delay('join') },
  Landscape: lobby({}, true),
};

export default function CallLobby() {
  return <CallStage states={STATES} />;
}
