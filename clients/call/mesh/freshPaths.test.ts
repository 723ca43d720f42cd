import { preferredToEarlier } from './freshPaths';

test('each round brings better paths than the one before, and keeps their order', () => {
  // A browser gives one more to what it finds before the first round.
  const found = [
    [58663168, 58662912],
    [58663167, 58662911],
    [58663167, 58662911],
  ];
  const told = found.map((priorities, at) =>
    priorities.map((priority) => {
      const path = `a=candidate:4184875720 1 udp ${priority} 198.51.100.1 49158 typ relay\r\n`;
      return Number(
        /udp (\d+) 198.51.100.1 49158 typ relay\r\n$/.exec(preferredToEarlier(path, at + 1))?.[1],
      );
    }),
  );
  expect([...told.flat()].sort((a, b) => a - b)).toEqual([
    ...told.map(([, b]) => b),
    ...told.map(([a]) => a),
  ]);
});
