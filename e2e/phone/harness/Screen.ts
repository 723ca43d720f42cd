import { isDeepStrictEqual } from 'node:util';
import type { Loop } from './Loop';
import { layOut } from './layOut';
import { lenient, type Members, type Runtime } from './runtime';
import { INSETS, MODAL, type Props, type Rect, type ShadowNode, View } from './views';

export const ROOT_TAG = 1;

/** The row by which a list holds the others in place while some come and go, and where it lay. */
interface HeldRow {
  list: View;
  row: View;
  y: number;
}

/** The native side of the renderer: keeps the committed views, lays them out and sends their events. */
export class Screen {
  /** By the empty objects that stand for them in a runtime. */
  readonly nodes = new WeakMap<object, ShadowNode>();
  private readonly root: ShadowNode = { view: new View(ROOT_TAG, 'RootView'), props: {}, children: [] };
  private readonly reported = new WeakMap<View, Rect>();
  private readonly held = new Map<View, HeldRow>();
  private laidOut: View[] = [];
  private isStale = false;
  private dispatch?: (handle: unknown, type: string, event: object) => void;

  constructor(
    private readonly app: Runtime,
    private readonly loop: Loop,
    private readonly textScale: number,
  ) {
    app.global.nativeFabricUIManager = lenient({ ...this.measuring, ...this.committing });
  }

  /** All that is mounted, in the order in which it is drawn. */
  get views(): View[] {
    if (this.isStale) {
      this.isStale = false;
      for (const view of this.laidOut) this.hold(view);
      this.laidOut = layOut(this.root, this.textScale);
      for (const view of this.laidOut) this.report(view);
      for (const held of this.held.values()) this.follow(held);
      return this.views;
    }
    return this.laidOut;
  }

  /** The modal in front, which takes every touch and the back button. */
  get modal() {
    return this.views.findLast(({ kind }) => kind === MODAL);
  }

  hit(x: number, y: number) {
    return (this.modal ?? this.root.view).hit(x, y);
  }

  /** `type` is the native name: "topLoad" reaches `onLoad`. */
  emit(view: View, type: string, event: object = {}) {
    this.loop.guard(() => this.dispatch?.(view.handle, type, { target: view.tag, ...event }));
  }

  setProps(object: object, props: Props) {
    Object.assign(this.viewOf(object).animated, props);
    this.change();
  }

  readonly measuring: Members = {
    measure: (object, answer) => {
      const { x, y, width, height } = this.rectOf(object);
      answer(0, 0, width, height, x, y);
    },
    measureInWindow: (object, answer) => answer(...Object.values(this.rectOf(object))),
    measureLayout: (object, base, _fail, answer) => {
      const [{ x, y, width, height }, origin] = [this.rectOf(object), this.rectOf(base)];
      answer(x - origin.x, y - origin.y, width, height);
    },
    getBoundingClientRect: (object) => Object.values(this.rectOf(object)),
    isConnected: () => true,
    linkRootNode: () => ({}),
    setNativeProps: (object, props) => this.setProps(object, props),
  };

  private readonly committing: Members = {
    createNode: (tag, kind, _root, props, handle) =>
      this.wrap({ view: new View(tag, kind, handle), props: props ?? {}, children: [] }),
    cloneNode: (object) => this.clone(object),
    cloneNodeWithNewProps: (object, props) => this.clone(object, props),
    cloneNodeWithNewChildren: (object) => this.clone(object, {}, []),
    cloneNodeWithNewChildrenAndProps: (object, props) => this.clone(object, props, []),
    appendChild: (parent, child) => this.nodes.get(parent)!.children.push(this.nodes.get(child)!),
    createChildSet: () => [],
    appendChildToSet: (set, child) => set.push(this.nodes.get(child)),
    completeRoot: (_root, set) => {
      this.root.children = set;
      this.change();
    },
    registerEventHandler: (handler) => {
      this.dispatch = handler;
    },
    dispatchCommand: (object, command, args) => {
      const view = this.viewOf(object);
      if (command === 'scrollTo') this.scroll(view, args[1]);
      if (command === 'setTextAndSelection' && args[1] != null) {
        view.typed = args[1];
        this.change();
      }
    },
    unstable_DefaultEventPriority: 0,
    unstable_DiscreteEventPriority: 1,
    unstable_ContinuousEventPriority: 2,
    unstable_IdleEventPriority: 3,
    unstable_getCurrentEventPriority: () => 0,
  };

  scroll(view: View, offset: number) {
    if (!this.views.includes(view)) return;
    const [contentSize, layoutMeasurement] = [view.children[0]!.layout!, view.layout!];
    const y = Math.max(0, Math.min(offset, contentSize.height - layoutMeasurement.height));
    // Where nothing moves, Android tells of no scroll.
    if (y === view.scrollOffset) return;
    view.scrollOffset = y;
    this.change();
    // As Android says it of every scroll: the list must not take a finger that was put down just before.
    const responderIgnoreScroll = true;
    const contentOffset = { x: 0, y };
    this.emitLater(view, 'topScroll', {
      contentOffset,
      contentSize,
      layoutMeasurement,
      responderIgnoreScroll,
    });
  }

  /** As on Android, a list that is told of a place without a row goes on holding the last one. */
  private hold(list: View) {
    const { maintainVisibleContentPosition: hold } = list.props;
    if (!hold) return void this.held.delete(list);
    const rows = list.children[0]?.children.slice(hold.minIndexForVisible) ?? [];
    const row = rows.find(({ layout }) => layout!.y + layout!.height > list.scrollOffset) ?? rows.at(-1);
    if (row) this.held.set(list, { list, row, y: row.layout!.y });
  }

  private follow(held: HeldRow) {
    const { list, row, y } = held;
    held.y = row.layout!.y;
    this.scroll(list, list.scrollOffset + held.y - y);
  }

  private report(view: View) {
    const { kind, props, layout } = view;
    const last = this.reported.get(view);
    if (isDeepStrictEqual(layout, last)) return;
    this.reported.set(view, layout!);
    if (props.onLayout) this.emitLater(view, 'topLayout', { layout });
    if (kind === 'RCTRawText') this.loop.fail(`Text outside <Text>: "${props.text}"`);
    if (kind === 'RNCSafeAreaProvider')
      this.emitLater(view, 'topInsetsChange', { insets: INSETS, frame: layout });
    // What was moved into it takes its size in the next pass.
    if (kind === 'PortalHostView') this.loop.later(() => this.change());
  }

  private emitLater(view: View, type: string, event: object) {
    this.loop.later(() => this.emit(view, type, event));
  }

  private change() {
    if (!this.isStale) this.loop.later(() => this.views);
    this.isStale = true;
  }

  private viewOf(object: object) {
    return this.nodes.get(object)!.view;
  }

  private rectOf(object: object) {
    void this.views;
    return this.viewOf(object).rect;
  }

  private wrap(node: ShadowNode) {
    const object = new this.app.global.Object();
    this.nodes.set(object, node);
    return object;
  }

  private clone(object: object, props?: Props, children?: ShadowNode[]) {
    const node = this.nodes.get(object)!;
    return this.wrap({
      ...node,
      props: { ...node.props, ...props },
      children: children ?? [...node.children],
    });
  }
}
