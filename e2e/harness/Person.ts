import path from 'node:path';
import type { Browser, Locator, Page } from 'playwright';
import { Line } from './Line';

export interface PersonOptions {
  /** What is opened on the server; the app unless given. */
  address?: string;
  dark?: boolean;
  /** A phone's browser: touch events, no hover. */
  touch?: boolean;
  /** 390 × 844 unless given. */
  viewport?: { width: number; height: number };
  /** Reaches the server under a name that the browser does not trust, as on a home network without HTTPS. */
  plainHttp?: boolean;
  /** Those that the page may use; it is refused the others. */
  devices?: readonly ('camera' | 'microphone')[];
  /** Runs in every page before the app does. */
  firstRun?: () => void;
  /** A browser of their own in another network, and where it finds the server. */
  abroad?: { browser: Browser; origin: string };
}

export const UNTRUSTED_HOST = 'vinto.test';

const WAIT_MS = 20_000;
/** On a busy machine several people who open the app at once wait for each other. */
const LONGEST_LOAD_MS = 60_000;
// The browser logs every refused or failed request, also those that the app expects and handles.
const NETWORK_NOISE = /^Failed to load resource|^WebSocket connection to/;

/** Someone with a browser profile of their own. Whatever is not here is done on `page`. */
export class Person {
  /** Uncaught errors, logged errors and breaches of the content policy. */
  readonly errors: string[] = [];

  private constructor(
    readonly name: string,
    readonly page: Page,
    private readonly line: Line,
  ) {
    page.on('pageerror', (error) => this.errors.push(error.stack ?? error.message));
    page.on('console', (message) => {
      if (message.type() === 'error' && !NETWORK_NOISE.test(message.text())) this.errors.push(message.text());
    });
  }

  static async open(browser: Browser, serverPort: number, name: string, options: PersonOptions = {}) {
    const {
      address = '',
      dark,
      touch,
      viewport = { width: 390, height: 844 },
      plainHttp,
      devices = [],
      firstRun,
      abroad,
    } = options;
    const profile = await (abroad?.browser ?? browser).newContext({
      viewport,
      colorScheme: dark ? 'dark' : 'light',
      hasTouch: touch,
      isMobile: touch,
      locale: 'en-US',
      permissions: ['clipboard-read', 'clipboard-write', ...devices],
    });
    profile.setDefaultTimeout(WAIT_MS);
    profile.setDefaultNavigationTimeout(LONGEST_LOAD_MS);
    // The loader of scripts wraps functions in `__name`.
    if (firstRun) await profile.addInitScript(`window.__name = (f) => f; (${firstRun})()`);
    const person = new Person(name, await profile.newPage(), await Line.to(serverPort));
    const origin = abroad?.origin ?? `http://${plainHttp ? UNTRUSTED_HOST : '127.0.0.1'}:${person.line.port}`;
    await person.page.goto(origin + address);
    return person;
  }

  get alert(): Locator {
    return this.page.getByRole('alertdialog');
  }

  /** Presses the button with this label, on the page or `within` a part of it. */
  press(label: string, within: Page | Locator = this.page) {
    return within.getByRole('button', { name: label, exact: true }).click();
  }

  /** Presses a button of the open alert. */
  answer(label: string) {
    return this.press(label, this.alert);
  }

  fill(label: string, text: string) {
    return this.page.getByLabel(label, { exact: true }).fill(text);
  }

  /** Waits until the text, or the element, shows. */
  sees(what: string | RegExp | Locator) {
    return this.shown(what).waitFor();
  }

  /** Waits until it shows nowhere. */
  seesNo(what: string | RegExp | Locator) {
    return this.shown(what).waitFor({ state: 'detached' });
  }

  /** Waits for the page of a member whose chat client is connected. */
  isHome() {
    return this.sees(this.page.getByTestId('home-page'));
  }

  get textBox(): Locator {
    return this.page.getByTestId('auto-complete-text-input');
  }

  /** From the home page. */
  async openChat(title: string) {
    await this.page.getByTestId('channel-preview-title').getByText(title, { exact: true }).click();
    await this.sees(this.textBox);
  }

  /** Types into the open chat and sends. */
  async say(text: string) {
    await this.textBox.fill(text);
    await this.press('Send');
  }

  async askToJoin() {
    await this.fill('Your name', this.name);
    await this.press('Ask to join');
  }

  async signInWithCode(code: string) {
    await this.press('I have a code for my account');
    await this.fill('Code', code);
    await this.press('Sign in');
  }

  async signInAsAdmin(setupKey: string) {
    await this.press('I am the admin');
    await this.fill('Setup key', setupKey);
    await this.fill('Your name', this.name);
    await this.press('Sign in');
  }

  /** Cuts the network. With `unnoticed` the browser goes on believing that it is online. */
  async goOffline({ unnoticed = false } = {}) {
    this.line.cut();
    if (!unnoticed) await this.page.context().setOffline(true);
  }

  async goOnline() {
    this.line.mend();
    await this.page.context().setOffline(false);
  }

  /** The phone discards the page in this moment, or its reader sees no end of "Reconnecting...". Opened again with a network. */
  async startAnew() {
    const address = this.page.url();
    await this.page.goto('about:blank');
    await this.goOnline();
    await this.page.goto(address);
    await this.isHome();
  }

  goToBackground() {
    return this.setVisibility('hidden');
  }

  /** Also the quick way to make the app ask the server again, without waiting for its timers. */
  comeToFront() {
    return this.setVisibility('visible');
  }

  /** Saves `<name>.png` in the folder that SHOTS names, or in `out/shots`, and gives its path. */
  async screenshot(name: string) {
    const file = path.resolve(process.env.SHOTS ?? 'out/shots', `${name}.png`);
    await this.page.screenshot({ path: file, animations: 'disabled' });
    return file;
  }

  async close() {
    await this.page.context().close();
    this.line.close();
  }

  private shown(what: string | RegExp | Locator) {
    const isText = typeof what === 'string' || what instanceof RegExp;
    return (isText ? this.page.getByText(what, { exact: true }) : what).filter({ visible: true }).first();
  }

  private setVisibility(state: DocumentVisibilityState) {
    return this.page.evaluate((value) => {
      Object.defineProperty(document, 'visibilityState', { value, configurable: true });
      Object.defineProperty(document, 'hidden', { value: value === 'hidden', configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
    }, state);
  }
}
