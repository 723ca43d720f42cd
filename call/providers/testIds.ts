/**
 * Literal ids for finding rendered icons, components, buttons and images in tests. `as const`
 * keeps each value's exact text in its type, so a mistyped id does not compile.
 */
export const IconTestIds = {
  MUTED_VIDEO: 'muted-video-icon',
  HANG_UP_CALL: 'hang-up-call-icon',
  PHONE: 'phone-icon',
  SCREEN_SHARE_INDICATOR: 'screen-share-indicator-icon',
  SCREEN_SHARE: 'screen-share-icon',
} as const;

export const ComponentTestIds = {
  PARTICIPANT_AVATAR: 'participant-avatar',
  CALL_PARTICIPANTS_LIST: 'call-participants-list',
  CALL_PARTICIPANTS_SPOTLIGHT: 'call-participants-spotlight',
  CALL_PARTICIPANTS_GRID: 'call-participants-grid',
  LOCAL_PARTICIPANT: 'local-participant',
  PARTICIPANT_MEDIA_STREAM: 'participant-media-stream',
  PARTICIPANTS_INFO: 'participants-info',
  PARTICIPANT_SCREEN_SHARING: 'participant-screen-sharing',
  REACTIONS_PICKER: 'reactions-picker',
} as const;

/**
 * `PARTICIPANTS_INFO` is also a key of `ComponentTestIds`, with another value, so the two sets
 * cannot be merged by key.
 */
export const ButtonTestIds = {
  PARTICIPANTS_INFO: 'participants-info-button',
  PARTICIPANTS_COUNT_VIEW: 'participants-count-view',
  PARTICIPANTS_COUNT_TEXT: 'participants-count-text',
  HANG_UP_CALL: 'hang-up-call',
  REACTION: 'call-controls-reaction',
} as const;

export const ImageTestIds = { AVATAR: 'avatar-image' } as const;
