import { Database } from './Database';

test('a write that fails takes back its own rows and effects, and no others of its commit', async () => {
  const db = new Database(':memory:');
  const told: string[] = [];
  const add = (id: string) =>
    db.write(() => {
      db.run("INSERT INTO people VALUES (?, '', 'waiting', 0)", id);
      db.afterCommit(() => told.push(id));
      if (id === 'b') throw new Error('No.');
    });
  const results = await Promise.allSettled(['a', 'b', 'c'].map(add));
  expect(results.map(({ status }) => status)).toEqual(['fulfilled', 'rejected', 'fulfilled']);
  expect(db.column('SELECT id FROM people')).toEqual(['a', 'c']);
  expect(told).toEqual(['a', 'c']);
  db.close();
});

test('when the commit fails, nothing of it is acknowledged or told', async () => {
  const db = new Database(':memory:');
  const effect = vi.fn();
  const results = await Promise.allSettled([
    db.write(() => db.afterCommit(effect)),
    db.write(() => {
      db.run('PRAGMA defer_foreign_keys = ON');
      db.run("INSERT INTO codes VALUES ('nobody', '', 0)");
    }),
  ]);
  expect(results.map(({ status }) => status)).toEqual(['rejected', 'rejected']);
  await db.write(() => {});
  expect(effect).not.toHaveBeenCalled();
  db.close();
});
