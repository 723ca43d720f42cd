import { setTimeout as sleep } from 'node:timers/promises';
import { isDeepStrictEqual } from 'node:util';
import { hasInternet, networkState } from '../native/network';
import { App } from './App';
import type { Device } from './Device';
import { ACTIVE, ENDED } from './Gestures';
import { View } from './views';

/** A view's whole text, its label or its test id; among several that are named alike, the view itself. */
export type Name = string | RegExp | View;

export const TEXT_BOX = 'auto-complete-text-input';

const WAIT_MS = 20_000;
const LOOK_EVERY_MS = 20;
// A label often lies beside the view that takes its touch, not in it.
const NEAR_ANCESTORS = 3;

function isNamed(view: View, name: Name) {
  if (name instanceof View) return view === name;
  return [view.text, view.props.accessibilityLabel, view.props.testID].some((own) =>
    typeof name === 'string' ? own === name : own && name.test(own),
  );
}

/** Someone's phone with the app open. Whatever is not here is done on `app` and `device`. */
export class Phone {
  app!: App;

  constructor(
    readonly name: string,
    readonly device: Device,
  ) {
    this.restart();
  }

  /** Ends the app as the system would, and opens it again. */
  restart() {
    this.app?.end();
    this.app = new App(this.device);
    this.app.comeToFront();
  }

  /** The app that runs. The system starts it, without a screen, where there is none. */
  awake() {
    if (this.app.ended.aborted) this.app = new App(this.device);
    return this.app;
  }

  /** The frontmost view of that name. */
  find(name: Name) {
    return this.app.screen.views.findLast((view) => isNamed(view, name));
  }

  /** Waits until such a view is mounted, on the screen or scrolled off it. */
  sees(name: Name) {
    return this.until(() => this.find(name), `${name}`);
  }

  async seesNo(name: Name) {
    await this.until(() => !this.find(name), `${name} to go`);
  }

  /** Waits for a truthy answer. A fault ends the wait, since it usually is the reason. */
  async until<Found>(look: () => Found | Promise<Found>, what: string) {
    const { faults } = this.device;
    for (
      const end = Date.now() + WAIT_MS;
      Date.now() < end && faults.length === 0;
      await sleep(LOOK_EVERY_MS)
    ) {
      const found = await look();
      if (found) return found;
    }
    const shown = this.app.screen.views.flatMap(({ text, props }) => text || props.accessibilityLabel || []);
    throw new Error(
      [`${this.name} waited for ${what}, and sees: ${shown.join(' | ')}`, ...faults].join('\n'),
    );
  }

  /** Waits until the view is enabled, at rest and not covered. Gives what a finger on its middle touches. */
  reach(name: Name) {
    let last: object | undefined;
    return this.until(() => {
      const view = this.find(name);
      if (!view || view.line.some(({ props }) => props.accessibilityState?.disabled)) return undefined;
      const { centre } = view;
      const isAtRest = isDeepStrictEqual(centre, last);
      last = centre;
      const target = this.app.screen.hit(centre.x, centre.y);
      if (!target || !isAtRest) return undefined;
      const isMeant = target.line.includes(view) || view.line.slice(0, NEAR_ANCESTORS).includes(target);
      return isMeant ? { target, ...centre } : undefined;
    }, `${name} within reach`);
  }

  async press(name: Name) {
    const { target, x, y } = await this.reach(name);
    this.touch(target, x, y)();
    const step = this.app.gestures.begin('Tap', target, { x, y, absoluteX: x, absoluteY: y });
    step?.(ACTIVE);
    step?.(ENDED);
  }

  /** Holds a finger on the view until `shows` has come. */
  async longPress(name: Name, shows: Name) {
    const { target, x, y } = await this.reach(name);
    const lift = this.touch(target, x, y);
    await this.sees(shows);
    lift();
  }

  async swipe(name: Name, dx: number, dy = 0) {
    const { target, x, y } = await this.reach(name);
    const moved = (share: number) => ({
      absoluteX: x + dx * share,
      absoluteY: y + dy * share,
      translationX: dx * share,
      translationY: dy * share,
    });
    const step = this.app.gestures.begin('Pan', target, { ...moved(0), velocityX: 0, velocityY: 0 });
    if (!step) throw new Error(`Nothing at ${name} can be swiped.`);
    for (const share of [0, 0.5, 1]) {
      step(ACTIVE, moved(share));
      await sleep(LOOK_EVERY_MS);
    }
    step(ENDED, moved(1));
  }

  async fill(name: Name, text: string) {
    const { target, x, y } = await this.reach(name);
    const { screen } = this.app;
    this.touch(target, x, y)();
    target.typed = text;
    screen.emit(target, 'topFocus');
    screen.emit(target, 'topChange', { text, eventCount: ++target.edits });
    screen.emit(target, 'topSelectionChange', { selection: { start: text.length, end: text.length } });
  }

  /** Presses a button of the system's alert. */
  async answer(label: string) {
    const choose = await this.until(() => this.device.alert?.buttons.get(label), `an alert with ${label}`);
    this.device.alert = undefined;
    choose();
  }

  /** The system's back button. */
  back() {
    const { screen } = this.app;
    if (screen.modal) screen.emit(screen.modal, 'topRequestClose');
    else this.app.emit('hardwareBackPress', {});
  }

  setNetwork(network: Device['network']) {
    const { device } = this;
    device.network = network;
    if (network === 'none') device.line.cut();
    else device.line.mend();
    this.app.emit('netInfo.networkStatusDidChange', networkState(device));
    if (hasInternet(device)) device.push.endWaiting(true);
  }

  async isHome() {
    await this.sees('home-page');
  }

  /** From the home page. */
  async openChat(title: string) {
    await this.press(title);
    await this.sees(TEXT_BOX);
  }

  /** Types into the open chat and sends. */
  async say(text: string) {
    await this.fill(TEXT_BOX, text);
    await this.press('Send');
  }

  /** Puts a finger down, and gives the function that lifts it. */
  private touch(target: View, pageX: number, pageY: number) {
    const send = (type: string, isDown: boolean) => {
      const place = { pageX, pageY, locationX: pageX - target.rect.x, locationY: pageY - target.rect.y };
      const touch = { ...place, identifier: 0, target: target.tag, timestamp: performance.now() };
      this.app.screen.emit(target, type, {
        ...touch,
        touches: isDown ? [touch] : [],
        changedTouches: [touch],
      });
    };
    send('topTouchStart', true);
    return () => send('topTouchEnd', false);
  }
}
