/*
 * Builds the CSS text of the browser's alert, with the colour tokens turned into custom properties
 * for the light and the dark scheme. Each dialog carries it in a style element of its own, so it
 * comes and goes with the alert.
 */
import { ALERT_COLOURS } from './tokens';

/**
 * Turns `{ surface: '#FFFFFF' }` into `--surface: #FFFFFF;`. The rules below use these names, so a
 * renamed token needs its `var()` renamed too.
 */
const variables = (colours: Record<string, string>) =>
  Object.entries(colours)
    .map(([role, colour]) => `--${role}: ${colour};`)
    .join(' ');

/**
 * The backdrop gets the variables as well, since not every browser lets it inherit them from the
 * dialog. The padding belongs to the inner `div`: a press whose target is the dialog itself is
 * taken for one outside.
 */
export const ALERT_STYLE_SHEET = `
.system-alert, .system-alert::backdrop { ${variables(ALERT_COLOURS.light)} }
@media (prefers-color-scheme: dark) {
  .system-alert, .system-alert::backdrop { ${variables(ALERT_COLOURS.dark)} }
}
.system-alert {
  width: min(340px, 100vw - 48px); max-width: none; padding: 0; border: 0; border-radius: 22px; outline: 0;
  background: var(--surface); color: var(--title); overflow-wrap: anywhere;
  font: 16px/23px -apple-system, BlinkMacSystemFont, "Segoe UI", Roboto, Helvetica, Arial, sans-serif;
}
.system-alert::backdrop { background: var(--backdrop); }
.system-alert > div { padding: 24px 20px 20px; }
.system-alert h2 { margin: 0 4px; font-size: 20px; line-height: 26px; font-weight: 700; }
.system-alert p { margin: 10px 4px 0; color: var(--message); white-space: pre-wrap; }
.system-alert footer { display: flex; flex-wrap: wrap; gap: 8px; margin-top: 22px; }
.system-alert footer:has(button:nth-child(3)) { flex-direction: column; }
.system-alert button {
  flex: 1 1 auto; min-width: calc(50% - 4px); min-height: 48px; padding: 0 16px; border: 0; border-radius: 14px;
  background: var(--button); color: inherit; font: inherit; font-weight: 600; cursor: pointer;
  -webkit-tap-highlight-color: transparent;
}
.system-alert button[data-style="destructive"] { color: var(--destructive); }
.system-alert button:active { opacity: 0.6; }
.system-alert button:focus-visible { outline: 2px solid currentColor; outline-offset: 1px; }
@media (prefers-reduced-motion: no-preference) {
  .system-alert { animation: system-alert-in 140ms ease-out; }
  .system-alert::backdrop { animation: system-alert-in 140ms ease-out; }
}
@keyframes system-alert-in { from { opacity: 0; } }
`;
