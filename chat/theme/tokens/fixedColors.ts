/** A grey that shows on a light and on a dark panel alike. */
export const BOTTOM_SHEET_HANDLE_COLOR = '#919191';
