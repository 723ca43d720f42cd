import { findMissing, findUntold, pathsOf } from './rules';

const sources = {
  paths: ['app/README.md', 'app/session/UserSession.ts', 'platform/alert.web.ts'].flatMap(pathsOf),
  code: 'const freshToken = process.env.VINTO_DATA;',
  commands: ['types'],
};

const missing = (guide: string) => findMissing('app/README.md', guide, sources);

test('a guide may name what there is', () => {
  const names =
    '`freshToken`, `VINTO_DATA`, `session/UserSession`, `app/session/`, `platform/alert`, `out/shots`';
  expect(missing(`${names}, \`npm run types\` and [its guide](../app/README.md#look)`)).toEqual([]);
});

test.each([
  ['a name', '`staleToken(user)`', 'staleToken'],
  ['the beginning of another name', '`freshTok`', 'freshTok'],
  ['a setting', '`VINTO_DATE`', 'VINTO_DATE'],
  ['a module', '`session/Session.ts`', 'session/Session.ts'],
  ['a command', '`npm run typos`', 'typos'],
  ['the target of a link', '[the server](../server/README.md)', 'server/README.md'],
])('and is caught with %s that is gone: %s', (_what, guide, name) => {
  expect(missing(guide)).toEqual([name]);
});

test('a setting is told of by its whole name', () => {
  expect(findUntold('env.VINTO_TLS, env.VINTO_TLS_KEY', '`VINTO_TLS_KEY`')).toEqual(['VINTO_TLS']);
});
