import { NO_SILENCE, nextSilence, outageOf } from './outage';

const LIMIT = 3;

/** One look for each letter: what is heard of Ben, of Cleo and of the service. */
function outageAfter(ben: string, cleo: string, service: string, linkTime = 0) {
  let silence = NO_SILENCE;
  for (const at of ben.split('').keys()) {
    const heard = new Map([
      ['ben', ben[at] === '+'],
      ['cleo', cleo[at] === '+'],
    ]);
    silence = nextSilence(silence, { after: 1, heard, isServiceAnswering: service[at] === '+' });
  }
  return outageOf(silence, LIMIT, [], linkTime);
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

test('over a slow line nobody else is blamed before the links can be back', () => {
  const lost = ['+++------------', '+++------------', '+++---+++++++++'] as const;
  const outageAt = (look: number) => {
    const [ben, cleo, service] = lost.map((each) => each.slice(0, look));
    return outageAfter(ben!, cleo!, service!, 4).isCutOff;
  };
  expect([outageAt(12), outageAt(13)]).toEqual([true, false]);
});
