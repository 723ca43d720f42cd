const isTextInput = (target: EventTarget | null): target is HTMLElement =>
  target instanceof HTMLElement && target.matches(':read-write');

const follow = (type: 'focusin' | 'focusout') => (listener: () => void) => {
  const onFocusMove = (event: FocusEvent) => {
    if (isTextInput(event.target) && !isTextInput(event.relatedTarget)) listener();
  };
  document.addEventListener(type, onFocusMove);
  return () => document.removeEventListener(type, onFocusMove);
};

const LATE_MS = [50, 400, 1000];

/**
 * An iPhone may tell of a change before the height has it, or not at all when the app comes back. So all who go by the
 * height hear of it again.
 */
function tellOfLateHeight(seen: VisualViewport, signal: AbortSignal) {
  let told = seen.height;
  const look = () => {
    if (!signal.aborted && seen.height !== told) seen.dispatchEvent(new Event('resize'));
  };
  const lookLater = () => {
    for (const ms of LATE_MS) setTimeout(look, ms);
  };
  const note = () => {
    told = seen.height;
    lookLater();
  };
  seen.addEventListener('resize', note, { signal });
  for (const change of ['focusin', 'focusout', 'visibilitychange'])
    document.addEventListener(change, lookLater, { signal });
}

/**
 * An iPhone lays its keyboard over the page and pushes the page up behind it, the app's bar off the screen. So the page
 * becomes as high as what is left to see. Other browsers do that by themselves, as `public/index.html` asks them to.
 */
function keepPageAbove(): () => void {
  const seen = window.visualViewport;
  if (!seen) return () => {};
  const watching = new AbortController();
  const { style } = document.body;
  const fit = () => {
    const isLow = seen.scale === 1 && seen.height < document.documentElement.clientHeight - 1;
    // The height can stay low after the keyboard has gone.
    const isCovered = isLow && keyboard.isVisible();
    // The room for the screen's lower edge lies under the keyboard.
    style.height = isCovered ? `calc(${seen.height}px + env(safe-area-inset-bottom))` : '';
    if (isCovered) window.scrollTo(0, 0);
  };
  for (const change of ['resize', 'scroll']) seen.addEventListener(change, fit, watching);
  for (const move of ['focusin', 'focusout']) document.addEventListener(move, fit, watching);
  tellOfLateHeight(seen, watching.signal);
  return () => {
    watching.abort();
    style.height = '';
  };
}

/** A browser does not tell of its keyboard, so a focused text input counts as an open one. */
export const keyboard = {
  isVisible: () => isTextInput(document.activeElement),
  dismiss() {
    if (isTextInput(document.activeElement)) document.activeElement.blur();
  },
  onDidShow: follow('focusin'),
  onDidHide: follow('focusout'),
  keepPageAbove,
};
