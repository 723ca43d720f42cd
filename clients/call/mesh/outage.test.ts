import { NO_SILENCE, nextSilence, outageOf } from './outage';

const LIMIT = 3;

/** One look for each letter: what is heard of Ben, of Cleo and of the service. */
function outageAfter(ben: string, cleo: string, service: string) {
  let silence = NO_SILENCE;
  for (const at of ben.split('').keys()) {
    const heard = new Map([
      ['ben', ben[at] === '+'],
      ['cleo', cleo[at] === '+'],
    ]);
    silence = nextSilence(silence, { after: 1, heard, isServiceAnswering: service[at] === '+' });
  }
  return outageOf(silence, LIMIT);
}

test.each([
  ['a short gap', '+++--', '+++++', '+++++', false, []],
  ["one phone's dead line", '+++---', '++++++', '++++++', false, ['ben']],
  ['all others gone at once', '+++---', '+++---', '++++++', false, ['ben', 'cleo']],
  ['an own dead line', '+++---', '+++---', '+++---', true, []],
  ['a restart of the service while media flow', '++++++', '++++++', '+++---', false, []],
  ['an own line that is just back, before the links are', '+++-----', '+++-----', '+++---++', true, []],
  ['an own line that is back, and one who stays away', '+++-----', '+++---++', '+++---++', false, ['ben']],
])('%s is told apart', (_what, ben, cleo, service, isCutOff, lostSessions) => {
  expect(outageAfter(ben, cleo, service)).toEqual({ isCutOff, lostSessions });
});
