/*
 * Turns SVG text into a drawing tree that holds only listed elements and accepted attributes. The
 * text's length is checked first, then the parser hands its tree to `keepDrawing`, which checks
 * depth and count before it copies anything. The copy prefixes ids and the references to them
 * alike, so they still match. A broken limit throws, and the caller reports the picture as failed.
 */
import { type JsxAST, parse, type XmlAST } from 'react-native-svg';
import { isDrawingAttribute } from './svgAttributes';

const MAX_CHARACTERS = 500_000;
const MAX_ELEMENTS = 2000;
const MAX_DEPTH = 32;

const SHAPES = ['circle', 'ellipse', 'line', 'path', 'polygon', 'polyline', 'rect'];
const TEXTS = ['text', 'tspan'];
const COVERS = ['clipPath', 'mask'];
const GRADIENTS = ['linearGradient', 'radialGradient'];
/**
 * `svg` is not listed, so it is accepted only as the root and a nested one is dropped with its
 * contents.
 */
const ELEMENTS = new Set([...SHAPES, ...TEXTS, ...COVERS, ...GRADIENTS, 'defs', 'g', 'stop', 'use']);

const isElement = (node: XmlAST | string) => typeof node !== 'string';

/**
 * The root has depth 0. Elements that are dropped later still count towards both limits.
 */
function listElements(element: XmlAST, depth = 0): XmlAST[] {
  if (depth > MAX_DEPTH) throw new Error('The SVG picture is nested too deeply');
  return [element, ...element.children.filter(isElement).flatMap((child) => listElements(child, depth + 1))];
}

function readAttributes({ props: { style, ...attributes } }: XmlAST) {
  // Style entries are spread last and so win over attributes of the same name. A style that is not
  // an object adds nothing.
  return Object.entries({ ...attributes, ...(typeof style === 'object' && style) })
    .map(([name, value]) => [name, String(value).trim()] as const)
    .filter(([name, value]) => isDrawingAttribute(name, value));
}

/** References can form loops or multiply each other, so `use` may repeat only a plain shape. */
function canRepeat(element: XmlAST) {
  return SHAPES.includes(element.tag) && !readAttributes(element).some(([name]) => COVERS.includes(name));
}

function keepDrawing(root: XmlAST, idPrefix: string): XmlAST {
  if (root.tag !== 'svg') throw new Error('The document is no SVG picture');
  const elements = listElements(root);
  if (elements.length > MAX_ELEMENTS) throw new Error('The SVG picture has too many elements');

  // `isInCover` passes down to all descendants of a clip path or mask.
  const clean = (element: XmlAST, isInCover: boolean): XmlAST => {
    const inCover = isInCover || COVERS.includes(element.tag);
    const props: XmlAST['props'] = {};
    for (const [name, value] of readAttributes(element)) {
      // A cover's contents may not be covered themselves, so masks cannot refer to each other in a
      // loop.
      if (inCover && COVERS.includes(name)) continue;
      // With the prefix "p-", the id "a" becomes "p-a" and "url(#a)" becomes "url(#p-a)".
      props[name] = name === 'id' ? idPrefix + value : value.replace('url(#', `url(#${idPrefix}`);
    }
    if (element.tag === 'use') {
      const href = element.props.href ?? element.props.xlinkHref;
      const targets = elements.filter((other) => other.props.id && `#${other.props.id}` === href);
      // An id may occur twice, so every element that bears it must be repeatable; otherwise `use`
      // gets no target.
      if (targets[0] && targets.every(canRepeat)) props.href = `#${idPrefix}${targets[0].props.id}`;
    }
    const children = element.children.flatMap<XmlAST | string>((child) => {
      if (!isElement(child)) return TEXTS.includes(element.tag) ? [child] : [];
      // Shapes lose their children, and an unlisted element goes with everything inside it.
      return ELEMENTS.has(child.tag) && !SHAPES.includes(element.tag) ? [clean(child, inCover)] : [];
    });
    return { ...element, children, props };
  };

  // On the root these would move the view that holds the drawing.
  const { props, ...picture } = clean(root, false);
  const { height, transform: _transform, width, x: _x, y: _y, ...rest } = props;
  // A width of "10px" and a height of "20" give "0 0 10 20". The document's own view box, spread
  // later, wins.
  const box = width && height && `0 0 ${Number.parseFloat(`${width}`)} ${Number.parseFloat(`${height}`)}`;
  return { ...picture, props: { viewBox: box, ...rest } };
}

/**
 * Reads a picture that someone else made, keeping only known drawing elements and attributes: no script,
 * link, style sheet or outside address. Its ids get `idPrefix`, as all drawings of a page share theirs.
 */
export function parseSafeSvg(document: string, idPrefix: string): JsxAST {
  if (document.length > MAX_CHARACTERS) throw new Error('The SVG picture is too large');
  // The filter runs inside the parser, on the plain tree, before anything drawable is made from
  // it.
  const picture = parse(document, (root) => keepDrawing(root, idPrefix));
  if (!picture) throw new Error('The document is no SVG picture');
  return picture;
}
