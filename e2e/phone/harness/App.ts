import { randomUUID } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { ANDROID_BUNDLE, ANDROID_HOST_BUNDLE } from '../../../scripts/buildAndroid.mjs';
import { Emitter } from '../native/Emitter';
import { OLD_VIEWS, standIns } from '../native/standIns';
import type { Device } from './Device';
import { Gestures } from './Gestures';
import { Loop } from './Loop';
import { createRuntime, type Loose, lenient, type Members, type Runtime } from './runtime';
import { ROOT_TAG, Screen } from './Screen';
import { UiThread } from './UiThread';

/** Native modules by name: `turbo` has React Native's, new and old, and `expo` has Expo's. */
export interface Modules {
  turbo?: Record<string, Members>;
  expo?: Record<string, Members>;
}

const WARNING = 2;

/** One run of the Android bundle, from its start until the system ends it. Only the native side is made up. */
export class App {
  readonly loop: Loop;
  readonly runtime: Runtime;
  readonly screen: Screen;
  readonly uiThread: UiThread;
  readonly gestures = new Gestures(this);
  private readonly ending = new AbortController();
  private readonly tasks = new Map<number, () => void>();
  private lastTask = 0;
  private letSleep?: () => void;
  private hasScreen = false;

  /** Loads the bundle, as a push does. Nothing is drawn before `comeToFront`. */
  constructor(readonly device: Device) {
    this.loop = new Loop(device);
    this.runtime = createRuntime({ ...this.hostGlobals(), ...this.loop.timerGlobals });
    this.screen = new Screen(this.runtime, this.loop, device.textScale);
    this.uiThread = new UiThread(this.runtime, this.screen, this.loop);
    this.install(standIns.map((standIn) => standIn(this)));
    const bundle = device.host ? ANDROID_HOST_BUNDLE : ANDROID_BUNDLE;
    this.loop.guard(() => this.runtime.run(readFileSync(bundle, 'utf8'), bundle));
    if (!this.runtime.global.RN$AppRegistry?.getAppKeys().includes('main')) {
      this.end();
      const hint = 'The app did not start. A new native module needs a stand-in in e2e/phone/native.';
      throw new Error([hint, ...device.faults.splice(0)].join('\n'));
    }
  }

  /** Aborts when this run ends. */
  get ended() {
    return this.ending.signal;
  }

  get state() {
    return this.letSleep ? 'active' : 'background';
  }

  comeToFront() {
    this.letSleep ??= this.loop.keepAwake();
    this.emit('appStateDidChange', { app_state: this.state });
    if (this.hasScreen) return;
    this.hasScreen = true;
    const root = { rootTag: ROOT_TAG, initialProps: this.device.host ?? {}, fabric: true };
    this.loop.later(() => this.runtime.global.RN$AppRegistry.runApplication('main', root));
  }

  goToBackground() {
    this.letSleep?.();
    this.letSleep = undefined;
    this.emit('appStateDidChange', { app_state: this.state });
  }

  /** As the system does to an app that is swiped away while a service keeps it alive. */
  endScreen() {
    this.goToBackground();
    this.hasScreen = false;
    this.loop.later(() => this.runtime.global.RN$stopSurface(ROOT_TAG));
  }

  /**
   * Runs a headless task until the app is done with it, ends or has used up its time. Meanwhile its timers go on.
   * Without a screen or a task, Android may end the app at any moment, so here it does so at once.
   */
  async runTask(name: string, data: object, { after = 0, limit = 0 } = {}) {
    const id = ++this.lastTask;
    const letSleep = this.loop.keepAwake();
    await new Promise<void>((finish) => {
      this.tasks.set(id, finish);
      if (limit) setTimeout(finish, limit).unref();
      this.loop.later(() => this.runtime.global.RN$AppRegistry.startHeadlessTask(id, name, data), after);
    });
    this.tasks.delete(id);
    letSleep();
    if (this.tasks.size === 0 && !this.hasScreen) this.end();
  }

  finishTask(id: number) {
    this.tasks.get(id)?.();
  }

  /** An event of one of React Native's modules. */
  emit(name: string, event?: unknown) {
    this.loop.later(() => this.runtime.global.__rctDeviceEventEmitter.emit(name, event));
  }

  /** An event of one of Expo's modules. */
  emitFrom(module: string, name: string, event?: unknown) {
    this.loop.later(() => this.runtime.global.expo.modules[module].emit(name, event));
  }

  end() {
    this.letSleep = undefined;
    this.loop.stop();
    this.ending.abort();
    for (const finish of this.tasks.values()) finish();
  }

  private hostGlobals(): Members {
    return {
      RN$Bridgeless: true,
      RN$registerCallableModule() {},
      RN$LegacyInterop_UIManager_getConstants: () => ({ ViewManagerNames: [], genericDirectEventTypes: {} }),
      RN$LegacyInterop_UIManager_getConstantsForViewManager: (name) => OLD_VIEWS[name] ?? null,
      RN$LegacyInterop_UIManager_getDefaultEventTypes: () => ({}),
      __nativeComponentRegistry__hasComponent: () => true,
      // Promises are Node's, so the test runner reports a rejection that nobody handles.
      HermesInternal: {
        hasPromise: () => true,
        useEngineQueue: () => true,
        enablePromiseRejectionTracker() {},
      },
      nativeLoggingHook: (text, level) => level >= WARNING && this.loop.fail(text),
      nativePerformanceNow: () => performance.now(),
    };
  }

  private install(all: Modules[]) {
    const table = (kind: keyof Modules, complete: (members: Members) => Loose) =>
      Object.fromEntries(
        all
          .flatMap((modules) => Object.entries(modules[kind] ?? {}))
          .filter(([name]) => !this.device.missingModules.includes(name))
          .map(([name, own]) => [name, complete(own)]),
      );
    this.runtime.global.nativeModuleProxy = table('turbo', (own) =>
      lenient({ getConstants: () => own, ...own }),
    );
    this.runtime.global.expo = {
      modules: table('expo', (own) => lenient(Object.assign(new Emitter(), own), async () => {})),
      EventEmitter: Emitter,
      NativeModule: Emitter,
      SharedObject: Emitter,
      SharedRef: Emitter,
      uuidv4: randomUUID,
      getViewConfig: () => ({ validAttributes: {}, directEventTypes: {} }),
    };
  }
}
