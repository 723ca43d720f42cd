import type { Loose } from '../harness/runtime';

type Listener = (...args: Loose[]) => void;

/** What Expo's modules and shared objects, such as a player, are built on. */
export class Emitter {
  private readonly listeners = new Map<string, Listener[]>();

  addListener(name: string, listener: Listener) {
    this.listeners.set(name, [...(this.listeners.get(name) ?? []), listener]);
    return { remove: () => this.removeListener(name, listener) };
  }

  removeListener(name: string, listener: Listener) {
    this.listeners.set(name, this.listeners.get(name)?.filter((own) => own !== listener) ?? []);
  }

  removeAllListeners(name: string) {
    this.listeners.delete(name);
  }

  emit(name: string, ...args: unknown[]) {
    for (const listener of this.listeners.get(name) ?? []) listener(...args);
  }

  release() {
    this.listeners.clear();
  }
}
