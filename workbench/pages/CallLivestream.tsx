/*
 * Stages the livestream screens of host and viewer in the moments of a stream, from waiting to its
 * end. The helpers pair a fake scene with the screen to draw, and some states add a prepare step
 * that acts on the call or its service. CallStage receives the whole table.
 */
import {
  CallingState,
  HostLivestream,
  TrackType,
  ViewerLivestream,
  ViewerLivestreamTopView,
} from '../../call';
import type { FakeCallScene } from '../../clients/call/testing';
import { CallStage, type CallState } from '../CallStage';

const { AUDIO, SCREEN_SHARE, VIDEO } = TrackType;

/**
 * The scene is spread last and only one level deep, so a scene with settings of its own would
 * replace the camera setting here altogether.
 */
const host = (scene: FakeCallScene): CallState => ({
  scene: { type: 'livestream', participants: 1, settings: { video: { camera_default_on: true } }, ...scene },
  ui: <HostLivestream />,
});

const viewer = (scene: FakeCallScene, ui = <ViewerLivestream />): CallState => ({
  scene: { type: 'livestream', isCreatedByMe: false, ...scene },
  ui,
});

const WAITING = { callingState: CallingState.IDLE };

const recordings = [1, 2].map((piece) => ({
  session_id: 'party',
  url: `https://example.org/party-${piece}.mp4`,
}));

/**
 * The start time for Countdown is worked out once, when the module loads: 125,000 ms is two
 * minutes and five seconds from then, so less remains if the state is opened later.
 */
const STATES: Record<string, CallState> = {
  'Host backstage': host({}),
  'Host live': host({ isLive: true }),
  'Host shares': { ...host({ isLive: true }), prepare: ({ call }) => call.screenShare.enable() },
  'Slow to start': { ...host({}), prepare: ({ service }) => service.delay('goLive') },
  Watching: viewer({ isLive: true }),
  'Shared screen': {
    ...viewer({ isLive: true }, <ViewerLivestream ViewerLivestreamTopView={ViewerLivestreamTopView} />),
    prepare: ({ service }) => service.setTracks('session-ben', [AUDIO, VIDEO, SCREEN_SHARE]),
  },
  Soon: viewer(WAITING),
  Countdown: viewer({ participants: 3, startsAt: new Date(Date.now() + 125_000) }),
  Joining: viewer({ callingState: CallingState.JOINING, isLive: true }),
  Left: viewer({ callingState: CallingState.LEFT, isLive: true }),
  Refused: {
    ...viewer(WAITING),
    prepare: ({ service }) => Object.assign(service.refusals, { get: 'No such call.' }),
  },
  Ended: { ...viewer({ recordings }), prepare: ({ service }) => service.end() },
};

export default function CallLivestream() {
  return <CallStage states={STATES} />;
}
