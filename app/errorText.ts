import { TEXTS } from './texts';

/** The sentence to show for a failure. */
export const errorText = (error: unknown) =>
  (error instanceof Error && error.message) || TEXTS.errors.unknown;
