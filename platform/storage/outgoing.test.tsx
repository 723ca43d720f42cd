import { outgoing } from './outgoing';

const claimAll = (owner: string) => outgoing.claim(owner, []);

beforeEach(() => outgoing.clear());
afterEach(() => outgoing.clear());

test('a text comes back with its files, under the addresses that they have then', async () => {
  await claimAll('ann');
  expect(await outgoing.isEmpty()).toBe(true);
  const file = URL.createObjectURL(new Blob(['a photo'], { type: 'image/png' }));
  const id = await outgoing.put(JSON.stringify({ uri: file }), [file]);
  const later = await outgoing.put('later', []);
  expect(await outgoing.isEmpty()).toBe(false);
  URL.revokeObjectURL(file);
  expect(await outgoing.claim('ann', [id, later])).toEqual([]);

  const [first, second] = await claimAll('ann');
  expect(second).toEqual({ id: later, text: 'later' });
  const { uri } = JSON.parse(first!.text);
  expect(await (await fetch(uri)).text()).toBe('a photo');
  // An address in use would leave the file on the disk.
  await outgoing.clear();
  await expect(fetch(uri)).rejects.toThrow();
});

test('nothing is left of one person for the next, nor after a sign-out', async () => {
  await claimAll('ann');
  await outgoing.put('From Ann', []);
  expect(await claimAll('ben')).toEqual([]);
  expect(await claimAll('ann')).toEqual([]);

  await outgoing.put('From Ann', []);
  const late = outgoing.put('Late', []);
  await Promise.all([outgoing.clear(), expect(late).rejects.toThrow()]);
  expect(await claimAll('ann')).toEqual([]);
});

test('what was still to be written as the page ended is there at the next start, for the same person', async () => {
  const endPage = () => {
    window.dispatchEvent(new Event('pagehide'));
    return outgoing.claim('ann', []);
  };
  await outgoing.claim('ann', [], () => ['Last words']);
  expect(await endPage()).toEqual([{ id: expect.any(Number), text: 'Last words' }]);

  await outgoing.claim('ben', [], () => ['A secret']);
  expect(await endPage()).toEqual([]);

  await outgoing.claim('ann', [], () => ['Signed out']);
  await outgoing.clear();
  expect(await endPage()).toEqual([]);
});
