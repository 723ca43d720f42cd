import { expect, vi } from 'vitest';
import type { TestPerson, TestServer } from '../../../server/testing';
import type { Driver, Point } from './Driver';
import { callOf, keepFileDialogShut, locate, twoFrames, watchForFaults } from './inPage';

const WAIT = { timeout: 30_000, interval: 100 };

/** Someone in Firefox or WebKit. An element is named by its whole text, its label or its test id. */
export class Visitor {
  constructor(
    readonly driver: Driver,
    private readonly server: TestServer,
  ) {}

  /** Runs a function in the page. It can use nothing but its arguments. */
  inPage<Args extends unknown[], Value>(work: (...args: Args) => Value, ...args: Args) {
    return this.driver.evaluate(callOf(work, ...args)) as Promise<Awaited<Value>>;
  }

  /** Opens the app, or loads it again. */
  async load() {
    await this.checkFaults();
    await this.driver.goTo(this.server.url);
    await this.inPage(watchForFaults);
    await this.inPage(keepFileDialogShut);
  }

  async checkFaults() {
    expect(await this.inPage(() => window.faults?.splice(0) ?? []), 'errors on the page').toEqual([]);
  }

  sees(name: string) {
    return vi.waitFor(async () => expect(await this.inPage(locate, name), name).not.toBeNull(), WAIT);
  }

  seesNo(name: string) {
    return vi.waitFor(async () => expect(await this.inPage(locate, name), name).toBeNull(), WAIT);
  }

  async press(name: string) {
    await this.driver.mouseDown(await this.reach(name));
    await this.driver.mouseUp();
  }

  /** Holds the mouse button on the element until `shows` has come. */
  longPress(name: string, shows: string) {
    return this.hold(name, () => this.sees(shows));
  }

  async hold(name: string, meanwhile: () => Promise<unknown>) {
    await this.driver.mouseDown(await this.reach(name));
    await meanwhile();
    await this.driver.mouseUp();
  }

  /** A line break is the Enter key. */
  async type(name: string, text: string) {
    await this.press(name);
    await this.driver.type(text);
  }

  /** Adds the file at a path to the open chat's composer; `way` is a button of the attach sheet. */
  async attach(way: string, file: string) {
    await this.press('Add a photo, video or file');
    await this.press(way);
    await vi.waitUntil(() => this.inPage(() => document.querySelector('input[type=file]') !== null), WAIT);
    await this.driver.chooseFile(file);
  }

  /** From the welcome screen, as a member other than the admin. */
  async signIn({ id }: TestPerson) {
    const { server } = this;
    const { code } = await server.api('code', (await server.admin()).session, { id });
    await this.press('I have a code for my account');
    await this.type('Code', `${code}\n`);
    await this.sees('home-page');
  }

  /** Waits until the element is enabled, at rest and not covered. */
  private reach(name: string): Promise<Point> {
    let last: unknown;
    return vi.waitFor(async () => {
      const before = last;
      // On a busy machine a movement stands still between two frames for longer than the pause between two looks.
      await this.inPage(twoFrames);
      const place = await this.inPage(locate, name);
      last = place;
      expect(place, name).toMatchObject({ isInReach: true });
      expect(place, `${name} at rest`).toEqual(before);
      return place!;
    }, WAIT);
  }
}
