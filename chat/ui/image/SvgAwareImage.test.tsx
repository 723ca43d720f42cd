/*
 * Loads pictures from data addresses through the image view and checks both the events reported
 * and the elements drawn. Accepted pictures must fill the view, unwanted parts must vanish without
 * failing the picture, and unreadable documents must end in an error. `svg` builds an address and
 * `load` waits for the outcome. The last test covers ordinary photos, which bypass the vector
 * path.
 */
import { useLayoutEffect } from 'react';
import { render } from '../../testing';
import { SvgAwareImage } from './SvgAwareImage';

/**
 * With a size but no view box, the drawing relies on the reader to derive one, here "0 0 10 10".
 */
const svg = (content: string, attributes = '') =>
  `data:image/svg+xml,${encodeURIComponent(`<svg width="10" height="10" ${attributes}>${content}</svg>`)}`;

async function load(uri: string) {
  const events: string[] = [];
  const { host } = render(
    <SvgAwareImage
      onError={() => events.push('error')}
      onLoad={() => events.push('load')}
      onLoadEnd={() => events.push('end')}
      source={{ uri }}
      style={{ height: 40, width: 40 }}
    />,
  );
  // The end event follows both success and failure, so once it is there the list also holds the
  // outcome.
  await expect.poll(() => events).toContain('end');
  return { events, host };
}

// In the compact arcs "1010" means the flags 1 and 0 followed by 10, and "-1e1" is -10. The plain
// address holds a bare "%", which must survive decoding.
test.each([
  ['encoded', svg('<path d="M0 0h10v10H0z"/>')],
  ['with compact arcs', svg('<path d="M0,5a5 5 0 1010 0 5 5 0 10-1e1 0Z"/>')],
  ['plain', 'data:image/svg+xml;utf8,<svg viewBox="0 0 2 2"><rect width="100%" height="100%"/></svg>'],
  [
    'in base 64',
    `data:image/svg+xml;base64,${btoa('<svg viewBox="0 0 2 2"><rect width="2" height="2"/></svg>')}`,
  ],
  ['repeated', svg('<use href="#a"/><defs><rect id="a" width="10" height="10"/></defs>')],
])('a picture fills its view: %s', async (_, uri) => {
  const { events, host } = await load(uri);
  expect(events).toEqual(['load', 'end']);
  // The drawings are 10 or 2 units wide, so a width of 40 shows that they were scaled to the view.
  expect(host.querySelector('svg > *')!.getBoundingClientRect().width).toBeCloseTo(40);
});

test('letters beyond English are read in base 64 too', async () => {
  // `btoa` takes only characters up to 255, so the text is first turned into UTF-8 bytes. "Å"
  // takes two of them, which a reader that treats each byte as a letter would get wrong.
  const bytes = new TextEncoder().encode('<svg viewBox="0 0 20 20"><text y="10">Åsa</text></svg>');
  const { host } = await load(`data:image/svg+xml;base64,${btoa(String.fromCharCode(...bytes))}`);
  expect(host.textContent).toBe('Åsa');
});

test.each([
  ['a script', svg('<script>evil()</script>')],
  ['a foreign page', svg('<foreignObject><text>evil</text></foreignObject>')],
  ['an outside picture', svg('<image href="https://evil.test/a.png"/>')],
  ['an outside shape', svg('<use href="https://evil.test/a.svg#a"/>')],
  ['an outside paint', svg('<rect fill="url(https://evil.test)" style="mask: url(//evil.test)"/>')],
  ['a style sheet', svg('<style>.evil { display: none }</style>')],
  ['a handler', svg('<rect onClick="evil()" dangerouslySetInnerHTML="evil"/>')],
  ['a style that covers the page', svg('', 'style="position: fixed" class="evil"')],
  ['a group that repeats itself', svg('<g id="loop"><use href="#loop"/></g>')],
  ['a mask that masks itself', svg('<mask id="m"><rect mask="url(#m)"/></mask>')],
  ['a broken path', svg('<path d="M0 0 C1 2"/>')],
])('%s is left out', async (_, uri) => {
  const { events, host } = await load(uri);
  expect(events).toEqual(['load', 'end']);
  // The space before "d=" keeps the pattern from matching an `id`.
  expect(host.querySelector('svg')!.outerHTML).not.toMatch(/evil|fixed|href=|mask=| d=/);
});

// The same document is loaded twice, so only the prefix can tell the ids apart. Each fill must
// also point at the gradient in its own picture.
test('the ids of two pictures do not meet', async () => {
  const uri = svg('<linearGradient id="a"/><rect fill="url(#a)"/>');
  const fills = [];
  for (const { host } of [await load(uri), await load(uri)]) {
    const fill = host.querySelector('rect')!.getAttribute('fill');
    expect(fill).toBe(`url(#${host.querySelector('linearGradient')!.id})`);
    fills.push(fill);
  }
  expect(fills[0]).not.toBe(fills[1]);
});

// The 50 nested groups pass the depth limit of 32, and the 3000 shapes the limit of 2000 elements.
test.each([
  ['is cut off', svg('<g><rect')],
  ['is a web page', 'data:image/svg+xml,<html></html>'],
  ['is empty', 'data:image/svg+xml,'],
  ['is too deep', svg('<g>'.repeat(50) + '</g>'.repeat(50))],
  ['has too many shapes', svg('<rect/>'.repeat(3000))],
  ['cannot be fetched', 'http://localhost:1/a.SVG?size=2#top'],
  ['has a broken style', svg('<rect style="broken"/>')],
])('a picture that %s is reported as failed', async (_, uri) => {
  expect((await load(uri)).events).toEqual(['error', 'end']);
});

test('a photo is there from the first frame', () => {
  const uri = URL.createObjectURL(new Blob());
  const seen: (string | undefined)[] = [];
  function Photo() {
    // A layout effect runs before the browser paints, so the address must already be on the image
    // in the first commit.
    useLayoutEffect(() => void seen.push(document.querySelector('img')?.src), []);
    return <SvgAwareImage source={{ uri }} />;
  }
  render(<Photo />);
  expect(seen).toEqual([uri]);
});
