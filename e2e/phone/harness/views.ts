import type { Loose } from './runtime';

export const WINDOW = { width: 390, height: 844, scale: 2, fontScale: 1 };
export const INSETS = { top: 24, right: 0, bottom: 24, left: 0 };
export const MODAL = 'RCTModalHostView';

/** A native view's props, with its style among them. */
export type Props = Record<string, Loose>;

export interface Rect {
  x: number;
  y: number;
  width: number;
  height: number;
}

export const NOWHERE: Rect = { x: 0, y: 0, width: 0, height: 0 };

/** A native view. It lasts while it is mounted, and holds what the last layout found. */
export class View {
  props: Props = {};
  parent?: View;
  children: View[] = [];
  /** Of a text or a text box. */
  text?: string;
  /** In its parent, before transforms. */
  layout?: Rect;
  /** In the window. */
  rect = NOWHERE;
  /** What animations have set, past React. */
  animated: Props = {};
  scrollOffset = 0;
  typed = '';
  edits = 0;

  constructor(
    readonly tag: number,
    /** Such as "RCTView". */
    readonly kind: string,
    /** React's own, which it wants back with every event. */
    readonly handle?: unknown,
  ) {}

  /** Itself, then its parent and so on. */
  get line(): View[] {
    return [this, ...(this.parent?.line ?? [])];
  }

  get centre() {
    const { x, y, width, height } = this.rect;
    return { x: x + width / 2, y: y + height / 2 };
  }

  /** The view in this one that a finger at a point of the window reaches. */
  hit(x: number, y: number): View | undefined {
    const { rect, props } = this;
    const { pointerEvents, overflow, display } = props;
    const isInside = x >= rect.x && x <= rect.x + rect.width && y >= rect.y && y <= rect.y + rect.height;
    const isClipped = !isInside && /hidden|scroll/.test(overflow);
    if (pointerEvents === 'none' || display === 'none' || isClipped) return undefined;
    const backToFront = this.children.toSorted((a, b) => (a.props.zIndex ?? 0) - (b.props.zIndex ?? 0));
    for (const child of pointerEvents === 'box-only' ? [] : backToFront.reverse()) {
      const found = child.hit(x, y);
      if (found) return found;
    }
    return isInside && pointerEvents !== 'box-none' && !this.kind.startsWith('Portal') ? this : undefined;
  }
}

/** A view as one of React's commits describes it. */
export interface ShadowNode {
  view: View;
  props: Props;
  children: ShadowNode[];
}
