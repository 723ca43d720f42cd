import { aim } from '../aim/presses';
import { ALERT_STYLE_SHEET } from './styleSheet';
import type { AlertButton, SetAlertsAside, ShowAlert } from './types';

const OK: AlertButton = { text: 'OK' };
let alertsShown = 0;
/** One that is set aside may have nothing more to say when its turn comes again. */
const unanswered = new Set<HTMLDialogElement>();

function element<Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  attributes: Record<string, string>,
  ...children: (Node | string)[]
) {
  const node = document.createElement(tag);
  for (const [name, value] of Object.entries(attributes)) node.setAttribute(name, value);
  node.append(...children);
  return node;
}

function drawButton(button: AlertButton, onClick: () => void) {
  const node = element('button', { type: 'button', 'data-style': button.style ?? 'default' }, button.text);
  // Enter must not confirm something destructive by accident.
  node.autofocus = button.style === 'cancel';
  node.addEventListener('click', onClick);
  return node;
}

function drawDialog(title: string, message: string | undefined, buttons: HTMLElement[]) {
  const id = `system-alert-${++alertsShown}`;
  const content = element(
    'div',
    {},
    element('h2', { id: `${id}-title` }, title),
    message ? element('p', { id: `${id}-message` }, message) : '',
    element('footer', {}, ...buttons),
  );
  const attributes = {
    class: 'system-alert',
    role: 'alertdialog',
    'aria-labelledby': `${id}-title`,
    'aria-describedby': `${id}-message`,
  };
  return element('dialog', attributes, element('style', {}, ALERT_STYLE_SHEET), content);
}

/** The toolkit's modals and the back handlers act when Escape is released, so the alert takes that moment too. */
function takeEscape(dialog: HTMLDialogElement, onEscape: () => void, signal: AbortSignal) {
  const take = (event: KeyboardEvent) => {
    const isTopmost = [...document.querySelectorAll('dialog.system-alert')].at(-1) === dialog;
    if (event.key !== 'Escape' || !isTopmost) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    if (event.type === 'keyup') onEscape();
  };
  window.addEventListener('keydown', take, { capture: true, signal });
  window.addEventListener('keyup', take, { capture: true, signal });
}

/** Looks at where the press began: selecting text may end with the pointer outside. */
function onPressOutside(dialog: HTMLDialogElement, listener: () => void) {
  let beganOutside = false;
  dialog.addEventListener('pointerdown', (event) => {
    beganOutside = event.target === dialog;
  });
  dialog.addEventListener('click', () => beganOutside && listener());
}

/** A modal `dialog` stands in the browser's top layer, above every modal of the toolkit, and holds the focus. */
export const showAlert: ShowAlert = (title, message, buttons, { cancelable, onDismiss, signal } = {}) => {
  const choices = buttons?.length ? buttons : [OK];
  const open = new AbortController();
  const closeWith = (outcome?: () => unknown) => () => {
    if (open.signal.aborted) return;
    open.abort();
    unanswered.delete(dialog);
    dialog.close();
    dialog.remove();
    aim.renew();
    outcome?.();
  };
  const cancel = choices.find((button) => button.style === 'cancel');
  const leave = closeWith(cancel && !cancelable ? cancel.onPress : onDismiss);
  const dialog = drawDialog(
    title,
    message,
    choices.map((button) => drawButton(button, closeWith(button.onPress))),
  );

  signal?.addEventListener('abort', closeWith());
  takeEscape(dialog, leave, open.signal);
  // A phone's browser closes the dialog itself on the back gesture.
  dialog.addEventListener('close', () => dialog.isConnected && !dialog.open && leave());
  if (cancelable) onPressOutside(dialog, leave);
  unanswered.add(dialog);
  document.body.append(dialog);
  dialog.showModal();
  aim.renew();
};

/** While one stands, nothing under it can be pressed, and the top layer lets nothing else above it. */
export const setAlertsAside: SetAlertsAside = () => {
  const alerts = [...document.querySelectorAll<HTMLDialogElement>('dialog.system-alert')];
  for (const alert of alerts) {
    alert.close();
    alert.remove();
  }
  return () => {
    for (const alert of alerts.filter((each) => unanswered.has(each))) {
      document.body.append(alert);
      alert.showModal();
    }
  };
};
