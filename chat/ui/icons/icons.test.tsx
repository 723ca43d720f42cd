/*
 * Mounts the icons in the page and checks what the browser made of them: measured boxes, computed
 * paint and transform matrices, not markup. The tests share `draw`, which returns the surface, its
 * paths and their computed styles. The last test goes through the chat's theme instead, to see
 * which colour a replaced icon receives.
 */
import type { ReactNode } from 'react';
import { mount } from '../../../testing/mount';
import { render } from '../../testing';
import { SelectionCircle } from '../inputs/SelectionCircle';
import { defaultIcons as icons } from './defaultIcons';
import type { IconProps } from './IconProps';

/**
 * Computed styles report colours in this form, so one string serves both as the prop and as the
 * expected value.
 */
const [RED, BLUE, BLACK] = ['rgb(255, 0, 0)', 'rgb(0, 0, 255)', 'rgb(0, 0, 0)'];

function draw(icon: ReactNode) {
  const surface = mount(icon).host.querySelector('svg')!;
  const paths = [...surface.querySelectorAll('path')];
  return { surface, paths, paints: paths.map((path) => getComputedStyle(path)) };
}

// The direction sits on the page itself, so left in place it would turn icons round in later
// tests.
afterEach(() => document.documentElement.removeAttribute('dir'));

test('every icon draws something, within the size that it is given', () => {
  // Faulty icons are collected by name, so one failure lists them together.
  const faulty = Object.entries(icons).filter(([, Icon]) => {
    const { surface, paths } = draw(<Icon height={40} stroke="red" width={32} />);
    const frame = surface.getBoundingClientRect();
    const sound = paths
      .map((path) => path.getBoundingClientRect())
      .every(({ bottom, height, left, right, top, width }) => {
        const margins = [left - frame.left, frame.right - right, top - frame.top, frame.bottom - bottom];
        // Width and height are added so that a line that is flat one way still counts as drawn.
        // The margin allows a tenth of a pixel for rounding.
        return width + height > 0 && Math.min(...margins) > -0.1;
      });
    return frame.width !== 32 || frame.height !== 40 || !sound;
  });
  expect(faulty.map(([name]) => name)).toEqual([]);
  // Adding or removing an icon, second names included, means changing this count.
  expect(Object.keys(icons)).toHaveLength(92);
});

// Only the first path is compared, and only in the properties a row names. `Search` has a fixed
// width, so asking for 2 still gives 1.5px.
test.each([
  ['Sound', {}, { stroke: BLACK, fill: 'none' }],
  ['Sound', { fill: RED }, { stroke: RED, fill: 'none' }],
  ['Mute', { fill: RED, pathFill: RED, stroke: BLUE }, { stroke: BLUE, fill: 'none' }],
  ['Search', { strokeWidth: 2 }, { strokeWidth: '1.5px' }],
  ['Recorder', { stroke: RED }, { stroke: 'none', fill: RED }],
  ['Recorder', { fill: RED, pathFill: BLUE }, { fill: BLUE }],
  ['Stop', { fill: RED, stroke: BLUE }, { stroke: 'none', fill: RED }],
  ['MessageBubbleEmpty', { fill: RED, stroke: BLUE }, { stroke: BLUE, fill: RED }],
  ['ChevronLeft', { strokeWidth: 2 }, { stroke: 'none', strokeWidth: '2px' }],
  ['Loading', {}, { stroke: 'rgb(0, 108, 255)', strokeOpacity: '0.3' }],
  ['Loading', { stopColor: RED, stopOpacity: 0 }, { stroke: RED, strokeOpacity: '0' }],
] as const)('%s given %o is painted %o', (name, props, expected) => {
  const Icon = icons[name];
  const { fill, stroke, strokeOpacity, strokeWidth } = draw(<Icon {...props} />).paints[0]!;
  expect({ fill, stroke, strokeOpacity, strokeWidth }).toMatchObject(expected);
});

test.each([
  ['ltr', ['ChevronRight']],
  ['rtl', ['ChevronLeft', 'SendRight']],
])('in a %s layout %o are turned round', (direction, expected) => {
  document.dir = direction;
  const turned = (['ChevronLeft', 'ChevronRight', 'SendRight', 'Loading', 'Unknown'] as const).filter(
    (name) => {
      const Icon = icons[name];
      // The mirror matrix starts with -1, so a negative horizontal scale means the drawing is
      // turned round.
      return draw(<Icon />).paths[0]!.getCTM()!.a < 0;
    },
  );
  expect(turned).toEqual(expected);
});

test("a caller's test id is used, unless the icon has its own", () => {
  expect(draw(<icons.Bell testID="mine" />).surface.dataset.testid).toBe('mine');
  expect(draw(<icons.Search testID="mine" />).surface.dataset.testid).toBe('search-icon');
});

test('an own icon is given its colour by the name under which the kit’s takes it there', () => {
  const Checkmark = ({ pathFill }: IconProps) => <i>{String(pathFill)}</i>;
  const { host } = render(<SelectionCircle selected />, { components: { icons: { Checkmark } } });
  expect(host.textContent).toMatch(/^#/);
});
