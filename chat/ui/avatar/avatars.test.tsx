/*
 * Checks in a real browser what depends on layout and image loading: placeholders for broken
 * pictures, the places of faces in groups and stacks, and which face lies on top. Helpers make
 * numbered users and read the rounded corner of each drawn avatar as one string, so a whole
 * arrangement is compared at once. The numbers expected here follow from the tables in sizes, so a
 * change there moves them.
 */
import { View } from 'react-native';
import { page } from 'vitest/browser';
import { render } from '../../testing';
import { UserAvatarGroup } from './AvatarGroup';
import { UserAvatarStack } from './AvatarStack';
import { indicatorPositions } from './sizes';
import { UserAvatar } from './UserAvatar';

const PICTURE = 'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7';
/**
 * All share one short name, so each face shows a single B, while the ids differ and can serve as
 * keys.
 */
const people = (count: number) =>
  Array.from({ length: count }, (_, index) => ({ id: `${index}`, name: 'Bo' }));
const corners = () =>
  page
    .getByTestId('user-avatar')
    .elements()
    .map((avatar) => avatar.getBoundingClientRect())
    .map(({ x, y }) => `${Math.round(x)},${Math.round(y)}`)
    .join(' ');
/**
 * The browser lists elements from the topmost down, so the first match is the face that is seen at
 * that point.
 */
const faceOnTopAt = (x: number, y: number) =>
  document.elementsFromPoint(x, y).find((element) => element.matches('[data-testid=avatar-image]'));

test.each(['data:image/png;base64,broken', 'data:image/svg+xml,<svg'])(
  'initials stand in for %s, until the address changes',
  async (broken) => {
    // The id and name stay the same, so only the changed address can bring the picture back after
    // a failure.
    const anna = (image: string) => <UserAvatar size="xl" user={{ id: 'a', image, name: 'Anna Berg' }} />;
    const { host, rerender } = render(anna(broken));
    await expect.element(page.getByText('AB')).toBeVisible();

    rerender(anna(PICTURE));
    await expect.poll(() => host.querySelector('img')?.src).toBe(PICTURE);
    expect(page.getByText('AB').query()).toBeNull();
  },
);

test('someone without a name has the people icon and is called by the id', async () => {
  const { host } = render(<UserAvatar size="md" user={{ id: 'u7', name: ' ' }} />);
  expect(host.querySelector('svg')).not.toBeNull();
  render(<UserAvatar size="md" user={{ id: 'u8', image: null, name: null }} />);
  await expect.element(page.getByRole('img', { name: 'Picture of u8' })).toBeInTheDocument();
});

test('the presence dot sits on the circle', () => {
  // The order is that of `bySize`, from "2xl" down to "xs".
  expect(Object.values(indicatorPositions).map(({ top }) => top)).toEqual([4, -1, -1, -1, 0, -1]);
});

// Three faces stand as one centred above two. With six, only two faces have corners to report,
// because the count is not a user avatar.
test.each([
  [2, '0,0 16,16', undefined],
  [3, '8,0 0,16 16,16', undefined],
  [4, '0,0 16,0 0,16 16,16', undefined],
  [6, '0,0 16,0', '+4'],
])('a group of %d stands at %s', (count, places, rest) => {
  render(<UserAvatarGroup size="xl" users={people(count)} />);
  expect(corners()).toBe(places);
  // Matches part of a text, and gives undefined when the group shows no count.
  expect(page.getByText('+').query()?.textContent).toBe(rest);
});

test.each([2, 3, 4, 6])('in a group of %d no face covers the initial of another', (count) => {
  const users = people(count).map((user) => ({ ...user, name: 'Hanna Berg' }));
  render(<UserAvatarGroup showOnlineIndicator={false} size="xl" users={users} />);
  const CAPITAL_HEIGHT = 8;
  for (const face of page.getByTestId('avatar-image').all()) {
    const { height, left, right, top } = face.getByText('H').element().getBoundingClientRect();
    const middle = top + height / 2;
    // The text's box is taller than the letter, so the points lie 4 above and below its middle,
    // and 1 inside its left and right edges.
    const hits = [left + 1, right - 1].flatMap((x) =>
      [middle - CAPITAL_HEIGHT / 2, middle + CAPITAL_HEIGHT / 2].map((y) => faceOnTopAt(x, y)),
    );
    // One entry means that all four points hit the same face, which must be the one that owns the
    // letter. A point that hits no face adds undefined and fails too.
    expect([...new Set(hits)]).toEqual([face.element()]);
  }
});

test('a stack overlaps, and counts those left out', () => {
  const stack = (count: number) => (
    <View>
      <UserAvatarStack overlap={0.4} users={people(count)} />
    </View>
  );
  const { host, rerender } = render(stack(5));
  // Each face of 24 advances by 24 × 0.6 = 14.4, so the second and third start at 14.4 and 28.8,
  // and the badge at 43.2.
  expect(corners()).toBe('0,0 14,0 29,0');
  expect(page.getByText('2').element().parentElement!.getBoundingClientRect().x).toBeCloseTo(43.2, 0);
  rerender(stack(3));
  // Three users fill the default limit exactly, so no digit follows the initials.
  expect(host.textContent).toBe('BBB');
});
