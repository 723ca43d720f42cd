// These run in the page, from their source text: each can use nothing outside itself.

declare global {
  interface Window {
    faults: string[];
    fileParts?: Uint8Array<ArrayBuffer>[];
  }
}

/** The expression by which a function runs in the page. */
export const callOf = <Args extends unknown[]>(work: (...args: Args) => unknown, ...args: Args) =>
  `(${work})(...${JSON.stringify(args)})`;

export function watchForFaults() {
  const faults: string[] = [];
  window.faults = faults;
  addEventListener('error', ({ message }) => faults.push(message));
  addEventListener('unhandledrejection', ({ reason }) => faults.push(String(reason)));
  addEventListener('securitypolicyviolation', (event) =>
    faults.push(`The content policy refused ${event.blockedURI} (${event.violatedDirective}).`),
  );
  console.error = (...parts) => faults.push(parts.join(' '));
}

/** The system's file dialog would stop the driver, which fills the input instead. */
export function keepFileDialogShut() {
  addEventListener(
    'click',
    (event) => (event.target as HTMLInputElement).type === 'file' && event.preventDefault(),
    true,
  );
}

export function twoFrames() {
  return new Promise<void>((resolve) => requestAnimationFrame(() => requestAnimationFrame(() => resolve())));
}

/** The middle of the last element with this text, label or test id, and whether a press there would reach it. */
export function locate(name: string) {
  const element = [...document.querySelectorAll<HTMLElement>('body *')].findLast(
    (own) =>
      (own.getAttribute('aria-label') === name || own.dataset.testid === name || own.textContent === name) &&
      own.getBoundingClientRect().width > 0,
  );
  if (!element) return null;
  const { left, top, width, height } = element.getBoundingClientRect();
  const [x, y] = [left + width / 2, top + height / 2];
  const front = document.elementFromPoint(x, y);
  const isUncovered = element.contains(front) || Boolean(front?.contains(element));
  return { x, y, isInReach: isUncovered && !element.closest('[aria-disabled="true"]') };
}

/** What a mouse does at a point, for a browser that has none. */
export function sendMouse({ x, y }: { x: number; y: number }, types: string[]) {
  for (const type of types) {
    const place = document.elementFromPoint(x, y)!;
    const Kind = type.startsWith('pointer') ? PointerEvent : MouseEvent;
    const about = { bubbles: true, cancelable: true, composed: true, view: window, detail: 1 };
    const pointer = { pointerId: 1, pointerType: 'mouse', isPrimary: true };
    const buttons = Number(type.endsWith('down'));
    const isTaken = place.dispatchEvent(
      new Kind(type, { ...about, ...pointer, clientX: x, clientY: y, buttons }),
    );
    if (type !== 'mousedown' || !isTaken) continue;
    const focusable = place.closest<HTMLElement>('input, textarea, button, [tabindex]');
    if (focusable) focusable.focus();
    else (document.activeElement as HTMLElement | null)?.blur();
  }
}

/** Into the element that has the focus. A line break is the Enter key. */
export function sendKeys(text: string) {
  for (const part of text.split(/(\n)/)) {
    if (part !== '\n') document.execCommand('insertText', false, part);
    else
      for (const type of ['keydown', 'keyup'])
        document.activeElement!.dispatchEvent(
          new KeyboardEvent(type, { key: 'Enter', code: 'Enter', bubbles: true, cancelable: true }),
        );
  }
}

export function takeFilePart(base64: string) {
  window.fileParts ??= [];
  window.fileParts.push(Uint8Array.fromBase64(base64));
}

/** With the parts that the page was given before. */
export function fillFileInput(name: string, type: string) {
  const input = document.querySelector<HTMLInputElement>('input[type=file]')!;
  const picked = new DataTransfer();
  picked.items.add(new File(window.fileParts!.splice(0), name, { type }));
  input.files = picked.files;
  input.dispatchEvent(new Event('change', { bubbles: true }));
}
