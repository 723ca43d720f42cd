const ENGLISH = [
  'Incoming Call...',
  'Calling...',
  'Mute All',
  'Invite',
  'Join',
  'Joining...',
  'You',
  'Reconnecting...',
  'Loading...',
  'Start Stream',
  'End Stream',
  'Leave Stream',
  'Live',
  'Before joining',
  'Setup your audio and video',
  'Setup your audio',
  'You are first to Join the call.',
  'You are sharing your screen with everyone',
  'Stop Screen Sharing',
  'Participants ({{ numberOfParticipants }})',
  '{{ userName }} is sharing their screen',
  'You are sharing your screen',
  '{{ numberOfParticipants }} participant(s) are in the call.',
  'You are about to join a call with id {{ callId }}.',
  'Preparing call',
  'You have left the call',
  'You are about to join a call.',
  'Currently there are no other participants in the call.',
  'There is {{numberOfParticipants}} more person in the call.',
  'There are {{numberOfParticipants}} more people in the call.',
];

/** By language, then by key. A key is its own English text. */
export type Translations = Record<string, Record<string, string>>;

export const translations: Translations = { en: Object.fromEntries(ENGLISH.map((text) => [text, text])) };
