// These functions are copied into the page as text: they may call each other, and nothing else of ours.

/** Waits for the first frame of which `holds` is true, and gives the time at which the page had painted it. */
export function timeOfPaint(holds = () => true) {
  return new Promise<number>((resolve) => {
    const stop = eachFrame(() => {
      if (!holds()) return;
      stop();
      const { port1, port2 } = new MessageChannel();
      port1.onmessage = () => resolve(performance.now());
      port2.postMessage(0);
    });
  });
}

/** Calls `look` in every frame, until the returned function is called. */
export function eachFrame(look: (now: number) => void) {
  let request = requestAnimationFrame(function step(now) {
    request = requestAnimationFrame(step);
    look(now);
  });
  return () => cancelAnimationFrame(request);
}

/** When the event happened, which is earlier than when a busy page hears of it. */
export function timeOfNext(type: string) {
  return new Promise<number>((resolve) =>
    addEventListener(type, ({ timeStamp }) => resolve(timeStamp), {
      capture: true,
      once: true,
      passive: true,
    }),
  );
}

/** As what lies over a new screen for a moment, to take no second tap. */
export function drawsNothing(element: Element) {
  return element.matches('div:empty') && getComputedStyle(element).backgroundColor === 'rgba(0, 0, 0, 0)';
}

export function isOnScreen(element: Element) {
  const { height, left, top, width } = element.getBoundingClientRect();
  const pile = document.elementsFromPoint(left + width / 2, top + height / 2);
  return element.contains(pile.find((each) => !drawsNothing(each)) ?? null);
}

export function timeOfShowing(selector: string) {
  return timeOfPaint(() => [...document.querySelectorAll(selector)].some(isOnScreen));
}

export function watchLoading(selector: string) {
  let shift = 0;
  let connectedAt: number | undefined;
  new PerformanceObserver((list) => {
    for (const entry of list.getEntries()) shift += entry.toJSON().value;
  }).observe({ type: 'layout-shift' });
  window.WebSocket = class extends WebSocket {
    constructor(address: string | URL, protocols?: string | string[]) {
      super(address, protocols);
      this.addEventListener('open', ({ timeStamp }) => {
        connectedAt ??= timeStamp;
      });
    }
  };
  const shown = timeOfShowing(selector);
  return async () => ({
    shownAt: await shown,
    connectedAt: connectedAt ?? Number.NaN,
    paintedAt: performance.getEntriesByName('first-contentful-paint')[0]?.startTime ?? Number.NaN,
    shift,
  });
}

export function watchTapUntilShown(selector: string) {
  const delay = timeOfNext('touchend').then(async (tappedAt) => (await timeOfShowing(selector)) - tappedAt);
  return () => delay;
}

/**
 * Takes the lengths of the frames in which `noteMove` was called: those in which nothing moved would flatter it.
 * `listen` gives its undo.
 */
export function watchMovingFrames(listen: (noteMove: () => void) => () => void) {
  const frames: number[] = [];
  let hasMoved = false;
  let last: number | undefined;
  const stopListening = listen(() => {
    hasMoved = true;
  });
  const stop = eachFrame((now) => {
    if (hasMoved && last) frames.push(now - last);
    hasMoved = false;
    last = now;
  });
  return () => {
    stop();
    stopListening();
    return frames;
  };
}

/** The lengths of the frames in which that list moved. */
export function watchScrolling(selector: string) {
  const list = document.querySelector(selector)!;
  return watchMovingFrames((noteMove) => {
    list.addEventListener('scroll', noteMove, { passive: true });
    return () => list.removeEventListener('scroll', noteMove);
  });
}

export function offsetOf(selector: string) {
  return Math.abs(document.querySelector(selector)!.scrollTop);
}

export function countElements() {
  return document.getElementsByTagName('*').length;
}

/** The test ids of such elements on screen, from the top down. */
export function idsOnScreen(selector: string) {
  return [...document.querySelectorAll<HTMLElement>(selector)]
    .filter(isOnScreen)
    .map(({ dataset }) => dataset.testid ?? '');
}

/** The farthest that the element was painted from where it stood. */
export function watchMovement(selector: string) {
  const topNow = () => document.querySelector(selector)?.getBoundingClientRect().top ?? Infinity;
  const start = topNow();
  let farthest = 0;
  let isWatching = true;
  void (async () => {
    while (isWatching) {
      await timeOfPaint();
      farthest = Math.max(farthest, Math.abs(topNow() - start));
    }
  })();
  return () => {
    isWatching = false;
    return farthest;
  };
}

/** For each key, the time from its press to the end of the frame with its letter. */
export function watchTyping() {
  const watching = new AbortController();
  const options = { capture: true, signal: watching.signal };
  const delays: Promise<number>[] = [];
  let pressedAt = 0;
  const notePress = ({ timeStamp }: Event) => {
    pressedAt = timeStamp;
  };
  const delaySince = async (time: number) => (await timeOfPaint()) - time;
  addEventListener('keydown', notePress, options);
  addEventListener('input', () => delays.push(delaySince(pressedAt)), options);
  return () => {
    watching.abort();
    return Promise.all(delays);
  };
}

/** The lengths of the frames from now on, for as long as `goesOn` says. */
export function framesWhile(goesOn: (elapsedMs: number) => boolean) {
  const start = performance.now();
  const frames: number[] = [];
  let last: number | undefined;
  return new Promise<number[]>((resolve) => {
    const stop = eachFrame((now) => {
      if (last) frames.push(now - last);
      last = now;
      if (goesOn(performance.now() - start)) return;
      stop();
      resolve(frames);
    });
  });
}

/** The delay counts from the moment at which the finger has been held for long enough. */
export function watchLift(lifted: string, holdMs: number, riseMs: number) {
  const result = timeOfNext('touchstart').then(async (touchedAt) => {
    const delay = (await timeOfPaint(() => document.querySelector(lifted) !== null)) - touchedAt - holdMs;
    return { delay, frames: await framesWhile((elapsedMs) => elapsedMs < riseMs) };
  });
  return () => result;
}

export function watchPuttingBack(backdrop: string) {
  const frames = timeOfNext('touchend').then(() =>
    framesWhile(() => document.querySelector(backdrop) !== null),
  );
  return () => frames;
}

export function framesOfFade(selector: string, ms: number) {
  const { style } = document.querySelector<HTMLElement>(selector)!;
  return framesWhile((elapsedMs) => {
    style.opacity = `${1 - elapsedMs / ms}`;
    return elapsedMs < ms;
  });
}

/** The bytes of everything fetched so far, as they travelled. */
export function fetchedBytes() {
  const entries = ['navigation', 'resource'].flatMap((type) => performance.getEntriesByType(type));
  return entries.reduce((sum, entry) => sum + (entry as PerformanceResourceTiming).encodedBodySize, 0);
}

/** The times of these three are on the machine's clock, so that those of two pages compare. */
export function watchPress() {
  const pressed = timeOfNext('pointerup');
  return async () => performance.timeOrigin + (await pressed);
}

export function watchShowing(selector: string) {
  const shown = timeOfShowing(selector);
  return async () => performance.timeOrigin + (await shown);
}

export function watchFirstPicture(selector: string) {
  const shown = timeOfPaint(() => (document.querySelector<HTMLVideoElement>(selector)?.readyState ?? 0) >= 2);
  return async () => performance.timeOrigin + (await shown);
}

/** Counts the frames in which the element was drawn anew: React then hangs new properties on it. */
export function watchRedraws(selector: string) {
  const propsNow = () =>
    Object.entries(document.querySelector(selector)!).find(([key]) => key.startsWith('__reactProps'))![1];
  let last = propsNow();
  let redraws = 0;
  const stop = eachFrame(() => {
    if (propsNow() !== last) redraws++;
    last = propsNow();
  });
  return () => {
    stop();
    return redraws;
  };
}

/** The lengths of the frames in which something in that element was given a new style. */
export function watchRestyling(selector: string) {
  return watchMovingFrames((noteMove) => {
    const observer = new MutationObserver(noteMove);
    observer.observe(document.querySelector(selector)!, { attributeFilter: ['style'], subtree: true });
    return () => observer.disconnect();
  });
}

/** From the tap until that element has begun to rise, with a picture in it that has loaded. */
export function watchTapUntilRising(cover: string, picture: string) {
  const isRising = () =>
    (document.querySelector(cover)?.getBoundingClientRect().top ?? Infinity) < innerHeight &&
    [...document.querySelectorAll<HTMLImageElement>(`${cover} ${picture}`)].some(
      ({ naturalWidth }) => naturalWidth > 0,
    );
  const delay = timeOfNext('touchend').then(async (tappedAt) => (await timeOfPaint(isRising)) - tappedAt);
  return () => delay;
}
