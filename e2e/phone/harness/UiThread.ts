import { createRequire } from 'node:module';
import type { Loop } from './Loop';
import { createRuntime, type Loose, lenient, type Members, type Runtime } from './runtime';
import type { Screen } from './Screen';
import { WINDOW } from './views';

/** Builds a serialized value anew in a runtime. */
type Unpack = (to: Runtime) => Loose;

const versionOf = (name: string): string => createRequire(import.meta.url)(`${name}/package.json`).version;

/** Each transition runs once on these, which shows whether its worklet can run; it moves nothing. */
const TRANSITION_FRAMES = {
  windowWidth: WINDOW.width,
  windowHeight: WINDOW.height,
  ...Object.fromEntries(
    ['OriginX', 'OriginY', 'Width', 'Height', 'GlobalOriginX', 'GlobalOriginY'].flatMap((side) => [
      [`target${side}`, 40],
      [`current${side}`, 20],
    ]),
  ),
};

function oncePerRuntime(unpack: Unpack): Unpack {
  const made = new Map<Runtime, unknown>();
  return (to) => made.get(to) ?? made.set(to, unpack(to)).get(to);
}

/** The second runtime, in which worklets run from their source text and see only what was copied to them. */
export class UiThread {
  private readonly ui = createRuntime({
    __RUNTIME_KIND: 2,
    __RUNTIME_NAME: 'UI',
    _WORKLET: true,
    __DEV__: false,
    performance,
  });
  private readonly packed = new WeakMap<object, Unpack>();
  private readonly cells = new WeakMap<object, { value: object }>();
  private readonly listeners = new Map<number, { worklet: object; name: string; tag: number }>();
  private lastListener = 0;

  constructor(
    private readonly app: Runtime,
    private readonly screen: Screen,
    private readonly loop: Loop,
  ) {
    Object.assign(this.ui.global, this.serializers('_'), this.uiGlobals());
    Object.assign(app.global, {
      _WORKLETS_VERSION_CPP: versionOf('react-native-worklets'),
      _REANIMATED_VERSION_CPP: versionOf('react-native-reanimated'),
      __reanimatedModuleProxy: this.animationProxy(),
    });
  }

  readonly module: Members = {
    installTurboModule: () => {
      this.app.global.__workletsModuleProxy = this.workletsProxy(this.app);
    },
  };

  /** Hands a view's event to the worklets that listen for it. */
  emit(tag: number, name: string, event: object) {
    for (const listener of this.listeners.values()) {
      if (listener.name !== name || listener.tag !== tag) continue;
      this.schedule(() =>
        this.open(listener.worklet)(performance.now(), { ...event, eventName: tag + name }),
      );
    }
  }

  private schedule(work: () => void) {
    this.loop.later(() => {
      work();
      this.ui.global.__callMicrotasks?.();
    });
  }

  private pack(unpack: Unpack, ref: object = { __serializableRef: true }) {
    this.packed.set(ref, unpack);
    return ref;
  }

  private open(ref: object | undefined, to = this.ui) {
    return ref && this.packed.get(ref)!(to);
  }

  private fields(refs: Record<string, object>, source?: object): Unpack {
    return (to) => {
      const object = new to.global.Object();
      for (const [key, ref] of Object.entries(refs)) object[key] = this.open(ref, to);
      const node = source && this.screen.nodes.get(source);
      if (node) this.screen.nodes.set(object, node);
      return object;
    };
  }

  private cell(held: { value: object }): object {
    const ref = this.pack((to) => to.global.__synchronizableUnpacker(this.cell(held)));
    this.cells.set(ref, held);
    return ref;
  }

  private serializers(prefix = '') {
    const plain = (value?: unknown) => this.pack(() => value);
    const all = (refs: object[], to: Runtime) =>
      to.global.Array.from(refs, (ref: object) => this.open(ref, to));
    const worklet = (refs: Loose) =>
      this.pack(oncePerRuntime((to) => to.global.__valueUnpacker(this.fields(refs)(to))));
    const byKind: Members = {
      Boolean: plain,
      Number: plain,
      String: plain,
      HostObject: plain,
      Null: () => plain(null),
      Undefined: () => plain(),
      Array: (refs) => this.pack((to) => all(refs, to)),
      Set: (refs) => this.pack((to) => new to.global.Set(all(refs, to))),
      Map: (keys, refs) =>
        this.pack((to) => new to.global.Map(keys.map((key: object, at: number) => all([key, refs[at]], to)))),
      RegExp: (...parts) => this.pack((to) => new to.global.RegExp(...parts)),
      Error: (name, message, stack) =>
        this.pack((to) => Object.assign(new to.global.Error(message), { name, stack })),
      Object: (refs, isRetained, source) =>
        this.pack(isRetained ? oncePerRuntime(this.fields(refs, source)) : this.fields(refs, source)),
      LEGACY: (refs, source) => this.pack(this.fields(refs, source)),
      Worklet: worklet,
      Initializer: worklet,
      Synchronizable: (ref) => ref,
      // Over there it is a stub that throws when it is called: this is what finds a missing 'worklet'.
      NonWorkletFunction: (work) => {
        const remote: Unpack = (to) =>
          to === this.app ? work : this.pack(remote, to.global.__remoteFunctionUnpacker(work.name));
        return this.pack(remote);
      },
    };
    return Object.fromEntries(
      Object.entries(byKind).map(([kind, make]) => [`${prefix}createSerializable${kind}`, make]),
    );
  }

  private workletsProxy(from: Runtime): Members {
    const { app, ui, loop } = this;
    const read = (ref: object) => this.open(this.cells.get(ref)!.value, from);
    const runNow = (worklet: object) => this.open(this.open(worklet)(), from);
    return {
      ...this.serializers(),
      getStaticFeatureFlag: () => false,
      setDynamicFeatureFlag() {},
      getUIRuntimeHolder: () => ({}),
      getUISchedulerHolder: () => ({}),
      // Each unpacker comes as its code, its place and its source map.
      loadUnpackers: (...parts) => {
        for (let at = 0; at < parts.length; at += 3) ui.run(`(${parts[at]})()`);
      },
      createShareable: (id, initial, _isSynchronous, forHost, forGuest) => {
        const host = oncePerRuntime(() =>
          ui.global.__shareableHostUnpacker(this.open(initial), this.open(forHost)),
        );
        const shared: Unpack = (to) =>
          to === ui
            ? host(ui)
            : to.global.__shareableGuestUnpacker(id, this.pack(shared), this.open(forGuest, to));
        return this.pack(shared);
      },
      createSynchronizable: (value) => this.cell({ value }),
      synchronizableLock() {},
      synchronizableUnlock() {},
      synchronizableGetDirty: read,
      synchronizableGetBlocking: read,
      synchronizableSetBlocking: (ref, value) => {
        this.cells.get(ref)!.value = value;
      },
      scheduleOnUI: (jobs) =>
        this.schedule(() => {
          for (const job of this.open(jobs)) job();
        }),
      scheduleOnRuntimeWithId: (_id, job) => this.schedule(() => this.open(job)()),
      runOnUISync: runNow,
      runOnRuntimeSyncWithId: (_id, worklet) => runNow(worklet),
      scheduleOnRN: (work, args) =>
        loop.later(() =>
          (this.packed.has(work) ? this.open(work, app) : work)(...(this.open(args, app) ?? [])),
        ),
      handlePromise: (settle, value) => loop.later(() => this.open(settle, app)(this.open(value, app))),
      reportFatalErrorOnJS: (message) => loop.fail(message),
    };
  }

  private uiGlobals(): Members {
    return {
      __workletsModuleProxy: this.workletsProxy(this.ui),
      __nativeRequestAnimationFrame: (draw) => this.loop.nextFrame(draw),
      _getAnimationTimestamp: () => performance.now(),
      _toString: String,
      _maybeFlushUIUpdatesQueue() {},
      _setGestureState() {},
      _notifyAboutProgress() {},
      _notifyAboutEnd() {},
      _updateProps: (changes) => {
        for (const { shadowNodeWrapper, updates } of changes)
          this.screen.setProps(shadowNodeWrapper, updates);
      },
    };
  }

  private animationProxy() {
    return lenient({
      registerEventHandler: (worklet, name, tag) => {
        this.listeners.set(++this.lastListener, { worklet, name, tag });
        return this.lastListener;
      },
      unregisterEventHandler: (id) => this.listeners.delete(id),
      getSettledUpdates: () => [],
      configureLayoutAnimationBatch: (batch) => {
        for (const { viewTag, type, config } of batch) {
          if (!config) continue;
          this.schedule(() =>
            this.ui.global.LayoutAnimationsManager.start(viewTag, type, TRANSITION_FRAMES, this.open(config)),
          );
        }
      },
    });
  }
}
