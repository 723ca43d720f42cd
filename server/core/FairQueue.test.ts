import { Workers } from './FairQueue';

test('whoever asks for things of many kinds has no more turns than the others', async () => {
  const workers = new Workers(1);
  const done: string[] = [];
  const ask = (owner: string, kind: string) =>
    workers.do([owner, kind], async () => void done.push(`${owner} ${kind}`));
  const max = ['a', 'a', 'b', 'c', 'd'].map((kind) => ask('Max', kind));
  await Promise.all([...max, ask('Ann', 'a'), ask('Ann', 'a')]);
  expect(done).toEqual(['Max a', 'Max a', 'Ann a', 'Max b', 'Ann a', 'Max c', 'Max d']);
});
