import Yoga, { type Node as Box } from 'yoga-layout';
import { INSETS, MODAL, type Props, type ShadowNode, type View, WINDOW } from './views';
import { applyStyle, measureText } from './yoga';

/** Maps a view's own points to the window's. */
interface Frame {
  x: number;
  y: number;
  scaleX: number;
  scaleY: number;
}

const WINDOW_FRAME: Frame = { x: 0, y: 0, scaleX: 1, scaleY: 1 };
const OWN_STYLES: Record<string, Props> = {
  [MODAL]: { width: WINDOW.width, height: WINDOW.height },
  RNCSafeAreaView: { paddingTop: INSETS.top, paddingBottom: INSETS.bottom },
};

const flatten = (node: ShadowNode): ShadowNode[] => [node, ...node.children.flatMap(flatten)];
const textOf = ({ view, props, children }: ShadowNode): string =>
  view.kind === 'RCTRawText' ? props.text : children.map(textOf).join('');

const pointsOf = (shift: number | string | undefined, ownLength: number) =>
  String(shift).endsWith('%') ? (Number.parseFloat(String(shift)) / 100) * ownLength : Number(shift) || 0;

function frameOf({ props, layout }: View, parent: Frame): Frame {
  const { width, height } = layout!;
  const own = { ...layout!, scaleX: 1, scaleY: 1 };
  for (const step of props.transform ?? []) {
    own.x += pointsOf(step.translateX, width) * own.scaleX;
    own.y += pointsOf(step.translateY, height) * own.scaleY;
    own.scaleX *= step.scale ?? step.scaleX ?? 1;
    own.scaleY *= step.scale ?? step.scaleY ?? 1;
  }
  return {
    x: parent.x + parent.scaleX * (own.x + (width * (1 - own.scaleX)) / 2),
    y: parent.y + parent.scaleY * (own.y + (height * (1 - own.scaleY)) / 2),
    scaleX: parent.scaleX * own.scaleX,
    scaleY: parent.scaleY * own.scaleY,
  };
}

/** Brings every view of a commit up to date, and gives them in the order in which they are drawn. */
export function layOut(root: ShadowNode, textScale: number): View[] {
  const hostNodes = flatten(root).filter(({ view }) => view.kind === 'PortalHostView');
  const hosts = new Map(hostNodes.map(({ view, props }) => [props.name, view]));
  const hostOf = (view: View) => (view.kind === 'PortalView' ? hosts.get(view.props.hostName) : undefined);
  const boxes = new Map<View, Box>();

  function build(node: ShadowNode, parent?: View): Box {
    const { view } = node;
    const box = Yoga.Node.create();
    boxes.set(view, box);
    const props = { ...node.props, ...view.animated };
    Object.assign(view, { props, parent: undefined, children: [] });
    view.parent = hostOf(view) ?? parent;
    applyStyle(box, { ...props, ...OWN_STYLES[view.kind] });
    if (view.kind === 'RCTText' || view.kind === 'AndroidTextInput') {
      view.text = view.kind === 'RCTText' ? textOf(node) : (props.text ?? view.typed);
      box.setMeasureFunc(measureText(view.text!, props, textScale));
      return box;
    }
    // A moved portal is laid out where it is written, out of the flow, and as large as its host once that has a size.
    const host = hostOf(view);
    const { width, height } = host?.layout ?? {};
    if (host) applyStyle(box, { position: 'absolute', ...(width && height ? { width, height } : {}) });
    for (const [at, child] of node.children.entries()) box.insertChild(build(child, view), at);
    return box;
  }

  function place(view: View, parent: Frame): View[] {
    const { left, top, width, height } = boxes.get(view)!.getComputedLayout();
    view.layout = hostOf(view) ? { x: 0, y: 0, width, height } : { x: left, y: top, width, height };
    const frame = view.kind === MODAL ? WINDOW_FRAME : frameOf(view, parent);
    view.rect = {
      x: frame.x + Math.min(0, frame.scaleX * width),
      y: frame.y + Math.min(0, frame.scaleY * height),
      width: Math.abs(frame.scaleX * width),
      height: Math.abs(frame.scaleY * height),
    };
    const content = { ...frame, y: frame.y - frame.scaleY * view.scrollOffset };
    return [view, ...view.children.flatMap((child) => place(child, content))];
  }

  const rootBox = build(root);
  rootBox.calculateLayout(WINDOW.width, WINDOW.height, Yoga.DIRECTION_LTR);
  for (const view of boxes.keys()) view.parent?.children.push(view);
  const views = place(root.view, WINDOW_FRAME);
  rootBox.freeRecursive();
  return views;
}
