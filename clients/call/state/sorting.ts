import { type CallParticipant, hasAudio, hasScreenShare, hasVideo, VisibilityState } from './participants';

/** Compares two participants. Those whom it finds equal keep the order they had. */
export type SortPreset = (a: CallParticipant, b: CallParticipant) => number;

const first =
  (holds: (participant: CallParticipant) => unknown): SortPreset =>
  (a, b) =>
    Number(Boolean(holds(b))) - Number(Boolean(holds(a)));

const inTurn =
  (...presets: SortPreset[]): SortPreset =>
  (a, b) =>
    presets.reduce((order, preset) => order || preset(a, b), 0);

const isOnScreen = (participant: CallParticipant) =>
  participant.viewportVisibilityState?.videoTrack === VisibilityState.VISIBLE;

const unlessOnScreen =
  (preset: SortPreset): SortPreset =>
  (a, b) =>
    isOnScreen(a) && isOnScreen(b) ? 0 : preset(a, b);

const pinned = first(({ pin }) => pin);
const sharing = first(hasScreenShare);
const speaking = inTurn(
  first(({ isDominantSpeaker }) => isDominantSpeaker),
  first(({ isSpeaking }) => isSpeaking),
);
const byJoining: SortPreset = (a, b) => (a.joinOrder ?? 0) - (b.joinOrder ?? 0);

export const defaultSortPreset = inTurn(pinned, sharing, speaking, byJoining);

/** Picture and sound count too: a viewer who came before the host must not take the host's place. */
export const paginatedLayoutSortPreset = inTurn(
  pinned,
  sharing,
  unlessOnScreen(inTurn(speaking, first(hasVideo), first(hasAudio), byJoining)),
);

export const speakerLayoutSortPreset = inTurn(sharing, pinned, speaking, byJoining);

const speaksOutOfSight = ({ isLocalParticipant, isSpeaking, viewportVisibilityState }: CallParticipant) =>
  isSpeaking && !isLocalParticipant && viewportVisibilityState?.videoTrack === VisibilityState.INVISIBLE;

/** Tiles that can be seen keep their places as people talk. Newcomers are listed last, which is the order of joining. */
const steadySortPreset = inTurn(pinned, sharing, first(speaksOutOfSight));

const TYPES = new Map([
  ['default', steadySortPreset],
  ['livestream', paginatedLayoutSortPreset],
]);

export const CallTypes = {
  get(name: string): { name: string; options: { sortParticipantsBy?: SortPreset } } | undefined {
    return TYPES.has(name) ? { name, options: { sortParticipantsBy: TYPES.get(name) } } : undefined;
  },
};
