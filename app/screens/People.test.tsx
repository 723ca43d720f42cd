import { page } from 'vitest/browser';
import type { PersonRecord } from '../../clients/protocol';
import { mount } from '../../testing/mount';
import { pending } from '../../testing/pending';
import { zoomPage } from '../../testing/resize';
import { slowHand } from '../../testing/slowHand';
import { server } from '../circle/circle';
import { ServerError } from '../circle/ServerError';
import { alertButton, button } from '../testing/browser';
import { ANN, BEN, CLEO } from '../testing/records';
import { People } from './People';

const DAN = { ...CLEO, id: 'dan', name: 'Dan' };
const rows = () => page.getByRole('listitem');
const row = (name: string) => rows().filter({ hasText: name });
const rowTexts = () =>
  rows()
    .elements()
    .map((element) => [...element.querySelectorAll('[dir]')].map((text) => text.textContent).join(', '));

function show(list: PersonRecord[] | Promise<PersonRecord[]>) {
  const people = vi.spyOn(server, 'people').mockImplementation(async () => list);
  mount(<People onBack={() => {}} />);
  return people;
}

test("those who wait come first, each group in the server's order and with its own buttons", async () => {
  show([ANN, DAN, BEN, CLEO]);
  await expect
    .poll(rowTexts)
    .toEqual([
      'Dan, Waiting to be let in, Decline, Accept',
      'Cleo, Waiting to be let in, Decline, Accept',
      'Ann, Admin',
      'Ben, In Vinto, Code, Remove',
    ]);
});

test('that nobody has asked is said only once the server has answered', async () => {
  const answer = pending<PersonRecord[]>();
  show(answer.promise);
  const sentence = page.getByText('Nobody has asked to join yet.');
  expect(sentence.query()).toBeNull();
  answer.resolve([]);
  await expect.element(sentence).toBeVisible();
});

test('a row is busy for as long as its own action runs, and a failure frees it', async () => {
  const slow = pending<Record<string, unknown>>();
  vi.spyOn(server, 'accept').mockReturnValue(slow.promise);
  vi.spyOn(server, 'decline').mockResolvedValue({});
  const people = show([ANN, CLEO, DAN]);
  await button('Accept', row('Cleo')).click();
  people.mockResolvedValue([ANN, CLEO]);
  await button('Decline', row('Dan')).click();
  await expect.element(row('Dan')).not.toBeInTheDocument();
  await expect.element(row('Cleo').getByRole('progressbar')).toBeVisible();
  await expect.element(button('Decline')).toBeDisabled();

  slow.reject(new ServerError(404, 'That person is gone.'));
  await expect.element(page.getByRole('alert')).toHaveTextContent('That person is gone.');
  await expect.element(button('Decline')).toBeEnabled();
});

test('a second tap on "Accept" lets in nobody else, who has taken the place by then', async () => {
  const accept = vi.spyOn(server, 'accept').mockResolvedValue({});
  // With whoever was let in the list would go to its end.
  const members = Array.from({ length: 20 }, (_, index) => ({ ...BEN, id: `ben${index}` }));
  const people = show([CLEO, DAN, ...members]);
  await expect.element(row('Cleo')).toBeVisible();
  people.mockResolvedValue([DAN, ...members, { ...CLEO, status: 'member' }]);
  const tap = slowHand();
  const place = await tap(button('Accept', row('Cleo')));
  const underFinger = () => document.elementFromPoint(...place)?.closest('[role=listitem]')?.textContent;
  await expect.poll(underFinger).toMatch(/^Dan/);
  await tap(place, 900);
  expect(accept).toHaveBeenCalledExactlyOnceWith('cleo');
  await tap(place, 100);
  expect(accept).toHaveBeenCalledWith('dan');
});

test('nobody is removed before the confirmation', async () => {
  const remove = vi.spyOn(server, 'remove').mockResolvedValue({});
  show([ANN, BEN]);
  await button('Remove').click();
  await alertButton('Cancel').click();
  expect(remove).not.toHaveBeenCalled();
  await button('Remove').click();
  await alertButton('Remove').click();
  expect(remove).toHaveBeenCalledExactlyOnceWith('ben');
});

test('a timed load that fails keeps the list, and the next good one clears the error', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  const people = show([ANN]);
  await expect.element(row('Ann')).toBeVisible();
  people.mockRejectedValue(new ServerError(0, 'No connection.'));
  vi.advanceTimersByTime(15_000);
  await expect.element(page.getByRole('alert')).toHaveTextContent('No connection.');
  expect(rowTexts()).toEqual(['Ann, Admin']);

  people.mockResolvedValue([ANN, CLEO]);
  vi.advanceTimersByTime(15_000);
  await expect.element(row('Cleo')).toBeVisible();
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
});

test('on a zoomed page the buttons leave a name its room, and stand within the screen', async () => {
  await zoomPage();
  show([BEN]);
  await expect.element(button('Remove')).toBeInViewport({ ratio: 1 });
  const name = page.getByText('Ben', { exact: true }).element().getBoundingClientRect();
  expect(name.width).toBeGreaterThan(name.height);
});

test('a button is read out with the name of whom it is about', async () => {
  show([BEN, CLEO]);
  await expect.element(button('Remove')).toHaveAccessibleDescription('Ben');
  await expect.element(button('Accept')).toHaveAccessibleDescription('Cleo');
});
