// The set shares one grid of 20 by 20 units, one line width and one corner. These give path data for it.

export const GRID = '0 0 20 20';
const CORNER = 2;

export const circle = (x: number, y: number, radius: number) =>
  `M${x - radius} ${y}a${radius} ${radius} 0 1 0 ${2 * radius} 0a${radius} ${radius} 0 1 0 ${-2 * radius} 0Z`;

export const dot = (x: number, y: number) => circle(x, y, 1);

export function box(x: number, y: number, width: number, height: number, corner = CORNER) {
  const [right, bottom] = [x + width, y + height];
  const turnTo = (endX: number, endY: number) => `A${corner} ${corner} 0 0 1 ${endX} ${endY}`;
  return [
    `M${x + corner} ${y}H${right - corner}${turnTo(right, y + corner)}`,
    `V${bottom - corner}${turnTo(right - corner, bottom)}`,
    `H${x + corner}${turnTo(x, bottom - corner)}`,
    `V${y + corner}${turnTo(x + corner, y)}Z`,
  ].join('');
}

export const RING = circle(10, 10, 7.5);
export const FRAME = box(3, 3, 14, 14);
