/** A grey that shows on a light and on a dark panel alike. */
export const BOTTOM_SHEET_HANDLE_COLOR = '#919191';

/** The initials among those who reacted, on the light ground of an avatar. */
export const REACTION_INITIALS_COLOR = '#003179';

/** Dims the screen behind a small dialog, in either scheme. */
export const DIALOG_BACKDROP_COLOR = 'rgba(0, 0, 0, 0.4)';
