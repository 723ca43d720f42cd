import type { App } from './App';
import type { Members } from './runtime';
import type { View } from './views';

const UNDETERMINED = 0;
const BEGAN = 2;
export const ACTIVE = 4;
export const ENDED = 5;
const HANDLED_BY_WORKLET = 1;

interface Handler {
  kind: string;
  tag: number;
  config: { enabled?: boolean };
  viewTag?: number;
  action?: number;
}

/** The gesture library's native side. Nothing is recognised here: a journey says which gesture it makes. */
export class Gestures {
  private readonly handlers = new Map<number, Handler>();

  constructor(private readonly app: App) {}

  readonly module: Members = {
    install: () => true,
    createGestureHandler: (kind, tag, config) => this.handlers.set(tag, { kind, tag, config }),
    updateGestureHandler: (tag, config) => Object.assign(this.handlers.get(tag) ?? {}, { config }),
    attachGestureHandler: (tag, viewTag, action) =>
      Object.assign(this.handlers.get(tag) ?? {}, { viewTag, action }),
    dropGestureHandler: (tag) => this.handlers.delete(tag),
  };

  /** Begins a gesture on the nearest handler of a kind such as "Pan". Gives the function that takes it on. */
  begin(kind: string, target: View, values: object) {
    const handlers = [...this.handlers.values()].filter(
      (own) => own.kind === `${kind}GestureHandler` && own.config.enabled !== false,
    );
    const [handler] = target.line.flatMap(({ tag }) => handlers.filter(({ viewTag }) => viewTag === tag));
    if (!handler) return undefined;
    let oldState = UNDETERMINED;
    const step = (state: number, more?: object) => {
      const event = { handlerTag: handler.tag, numberOfPointers: 1, state, ...values, ...more };
      if (state === oldState) this.tell(handler, 'onGestureHandlerEvent', event);
      else this.tell(handler, 'onGestureHandlerStateChange', { ...event, oldState });
      oldState = state;
    };
    step(BEGAN);
    return step;
  }

  private tell({ action, viewTag }: Handler, name: string, event: object) {
    if (action === HANDLED_BY_WORKLET) this.app.uiThread.emit(viewTag!, name, event);
    else this.app.emit(name, event);
  }
}
