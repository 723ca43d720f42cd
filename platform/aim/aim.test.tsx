/*
 * Plays touches, mouse clicks and hand-made events against the listeners on the window, which
 * share one aim. `Queue` renews that aim through `useRenewal` after each press it hears, so a
 * quick second tap lands on a button that was drawn meanwhile. Plain buttons show where a click
 * goes when its target has moved or gone, and a row shows how long `useUnseen` holds presses off.
 */
import { useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { page } from 'vitest/browser';
import { mount } from '../../testing/mount';
import { slowHand } from '../../testing/slowHand';
import { useRenewal } from './useRenewal';
import { useUnseen } from './useUnseen';

const PLACES = ['left', 'right'] as const;
const at = (place: (typeof PLACES)[number]) => page.getByTestId(place);

/** Whoever is let in on one side makes room for the next there. */
function Queue({ onPress }: { onPress: (name: string) => void }) {
  // The number is part of both keys, so one press replaces both buttons: after `left1` the next
  // ones are `left2` and `right2`.
  const [next, setNext] = useState(1);
  useRenewal(next);
  return (
    <View style={{ flexDirection: 'row', gap: 100 }}>
      {PLACES.map((place) => (
        <Pressable
          key={place + next}
          onPress={() => {
            onPress(place + next);
            setNext(next + 1);
          }}
          style={{ height: 60, width: 100 }}
          testID={place}
        />
      ))}
    </View>
  );
}

function queue() {
  const pressed: string[] = [];
  mount(<Queue onPress={(name) => pressed.push(name)} />);
  return { pressed, tap: slowHand() };
}

test.each([100, 300, 600, 900])(
  'a second tap after %i ms does nothing to what has come meanwhile',
  async (pause) => {
    const { pressed, tap } = queue();
    const [x, y] = await tap(at('left'));
    // About 22 px from the first tap and less than 1000 ms after it, so it is refused. A refused
    // press does not become the new first one.
    await tap([x + 20, y - 10], pause);
    // The pauses add up to 1000 ms since the first tap, where the limit ends, so this one counts
    // although the refused tap was more recent.
    await tap([x, y], 1000 - pause);
    expect(pressed).toEqual(['left1', 'left2']);
  },
);

test('a tap that was aimed anew counts at once', async () => {
  const { pressed, tap } = queue();
  await tap(at('left'));
  // The centres of the buttons lie 200 px apart, well beyond the 40 px of a second half, so 100 ms
  // is not too soon.
  await tap(at('right'), 100);
  await tap(at('left'), 100);
  expect(pressed).toEqual(['left1', 'right2', 'left3']);
});

test('where nothing has changed, every tap counts', async () => {
  const onPress = vi.fn();
  mount(<Pressable onPress={onPress} style={{ height: 60 }} testID="left" />);
  const tap = slowHand();
  // Nothing renews the aim between these taps, so `take` does not even compare their times and
  // places.
  for (const pause of [0, 100, 300]) await tap(at('left'), pause);
  expect(onPress).toHaveBeenCalledTimes(3);
});

test('with a mouse it is the system that tells a double click from two', async () => {
  const { pressed } = queue();
  // The second mousedown has a count of 2, so the first press is not forgotten and this one is
  // refused. The single clicks below have a count of 1 each, which forgets the press before them.
  await at('left').dblClick();
  expect(pressed).toEqual(['left1']);
  await at('left').click();
  await at('left').click();
  expect(pressed).toEqual(['left1', 'left2', 'left3']);
});

describe('a tap belongs to what the finger was put on', () => {
  // A real finger that waits for the change would be held too long for a tap on a slow machine.
  const touch = (what: Element, type = 'pointerdown') =>
    what.dispatchEvent(new PointerEvent(type, { bubbles: true, pointerType: 'touch' }));
  // The count of 1 matters: a click with 0 passes for one of the keyboard or a screen reader and
  // is never redirected.
  const click = (what: Element) => what.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }));

  function buttons() {
    const clicked: EventTarget[] = [];
    const [touched, other] = [document.createElement('button'), document.createElement('button')];
    for (const each of [touched, other]) each.onclick = () => clicked.push(each);
    const { host } = mount(null);
    host.append(touched, other);
    return { clicked, other, touched };
  }

  test('also when something has moved under it since', () => {
    const { clicked, other, touched } = buttons();
    touch(touched);
    // The first click is stopped and sent to `touched` instead. That uses up the remembered touch,
    // so the second one reaches `other`.
    for (let clicks = 0; clicks < 2; clicks++) click(other);
    expect(clicked).toEqual([touched, other]);
  });

  test('and when that is gone, to nothing that has come there', () => {
    const { clicked, other, touched } = buttons();
    const icon = touched.appendChild(document.createElement('span'));
    touch(icon);
    // The touch remembers the icon and all that it lay in, so the button is now the nearest
    // element left and gets its click as usual.
    icon.remove();
    click(touched);
    touch(touched);
    // Now the nearest element left is the host, which gets the click in place of `other` and has
    // no handler for it.
    touched.remove();
    click(other);
    expect(clicked).toEqual([touched]);
  });

  test('unless it was a scroll, after which a screen reader clicks', () => {
    const { clicked, other, touched } = buttons();
    touch(touched);
    touch(touched, 'pointercancel');
    click(other);
    expect(clicked).toEqual([other]);
  });
});

test('what has changed by itself takes no press until there was time to see it', async () => {
  const onPress = vi.fn();
  function Row({ place }: { place: number }) {
    const pointerEvents = useUnseen(place) ? 'none' : 'auto';
    return (
      <View style={{ pointerEvents }}>
        <Pressable onPress={onPress}>
          <Text style={StyleSheet.absoluteFill}>Row</Text>
        </Pressable>
      </View>
    );
  }
  const { rerender } = mount(<Row place={1} />);
  const row = page.getByText('Row');
  const takesPresses = () => getComputedStyle(row.element()).pointerEvents !== 'none';
  expect(takesPresses()).toBe(true);
  rerender(<Row place={0} />);
  // The hook sets its state while drawing, so the row is closed to presses from the very first
  // frame that shows the change.
  expect(takesPresses()).toBe(false);
  await expect.poll(takesPresses).toBe(true);
});
