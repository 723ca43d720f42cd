/** The longest pause within a double tap. */
export const DOUBLE_TAP_MS = 300;
