/*
 * Stages the screen of a running call: by number of people, by layout and orientation, with
 * screens shared, and without rights. Two states swap in a component of this module, MarkedList or
 * EveryControl, through the props of CallContent. Those that need something to happen in the call
 * do it in prepare.
 */
import { StyleSheet, View } from 'react-native';
import {
  CallContent,
  type CallParticipant,
  CallParticipantsList,
  type CallParticipantsListProps,
  ConnectionQuality,
  HangUpCallButton,
  ReactionsButton,
  ScreenShareToggleButton,
  ToggleAudioPublishingButton,
  ToggleCameraFaceButton,
  ToggleVideoPublishingButton,
  TrackType,
} from '../../call';
import { type FakeCall, PEOPLE } from '../../clients/call/testing';
import { CallStage, type CallState, pictured } from '../CallStage';

const { AUDIO, SCREEN_SHARE, VIDEO } = TrackType;
const settings = { video: { camera_default_on: true } };

const callOf = (participants: number, ui = <CallContent />): CallState => ({
  scene: { participants, settings },
  ui,
});

/**
 * Matched to the participants by position, so the order counts. 'Every mark' has six people and
 * there are five entries: the sixth gets undefined, which spreads to nothing and leaves that
 * person unchanged.
 */
const MARKS: Partial<CallParticipant>[] = [
  { connectionQuality: ConnectionQuality.EXCELLENT, isDominantSpeaker: true, isSpeaking: true },
  { connectionQuality: ConnectionQuality.GOOD, name: 'Great-grandmother Cleopatra', publishedTracks: [] },
  { connectionQuality: ConnectionQuality.POOR, pausedTracks: [VIDEO] },
  { pin: { isLocalPin: true }, reaction: { type: 'reaction', emoji_code: ':like:', custom: {} } },
  { videoStream: undefined },
];

/**
 * Stands in for the list that CallContent draws and passes its other props through. Marks are laid
 * over copies, so the participants handed in stay as they are. An explicit undefined, as for
 * videoStream, still overrides the value of the participant.
 */
function MarkedList({ participants, ...list }: CallParticipantsListProps) {
  return (
    <CallParticipantsList
      {...list}
      participants={participants.map((each, index) => ({ ...each, ...MARKS[index] }))}
    />
  );
}

/**
 * Takes the place of the usual controls through the CallControls prop, to bring all these buttons
 * into one bar.
 */
function EveryControl() {
  return (
    <View style={styles.bar}>
      <ReactionsButton />
      <ScreenShareToggleButton />
      <ToggleVideoPublishingButton />
      <ToggleAudioPublishingButton />
      <ToggleCameraFaceButton />
      <HangUpCallButton />
    </View>
  );
}

/**
 * Kept apart because an upright and a landscape state both use it.
 */
const benShares = ({ service }: FakeCall) => service.setTracks('session-ben', [AUDIO, VIDEO, SCREEN_SHARE]);

/**
 * The computed entries run from '2 people' to '9 people'. 'Voice' lists its participant instead of
 * giving a number, since that is how the tracks can be limited to audio.
 */
const STATES: Record<string, CallState> = {
  Alone: callOf(1),
  ...Object.fromEntries([2, 3, 4, 5, 6, 7, 8, 9].map((count) => [`${count} people`, callOf(count)])),
  Voice: {
    scene: {
      participants: PEOPLE.slice(1, 2).map((user) => ({ ...pictured(user), tracks: [AUDIO] })),
      settings: { video: { camera_default_on: false } },
    },
    ui: <CallContent />,
  },
  'Every mark': callOf(6, <CallContent CallParticipantsList={MarkedList} />),
  'Every control': callOf(2, <CallContent CallControls={EveryControl} />),
  'No rights': { scene: { capabilities: [] }, ui: <CallContent /> },
  Spotlight: callOf(4, <CallContent layout="spotlight" />),
  'Shared screen': { ...callOf(3), prepare: benShares },
  'Own screen': { ...callOf(3), prepare: ({ call }) => call.screenShare.enable() },
  Landscape: callOf(5, <CallContent landscape />),
  'Landscape spotlight': { ...callOf(4, <CallContent landscape />), prepare: benShares },
};

export default function CallScreen() {
  return <CallStage states={STATES} />;
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', justifyContent: 'space-evenly', paddingVertical: 12 },
});
