import { defaultOutputRef, getInCallManager } from './callManager';

const start = vi.hoisted(() => vi.fn());
vi.mock('../../../platform', () => ({ audioRouting: { start } }));
vi.mock('../CallKitConfig', () => ({ CallKitConfig: { getConfig: () => ({ push: { android: {} } }) } }));

test.each([
  ['video', 'speaker', 'video'],
  ['video', 'earpiece', 'audio'],
  ['audio', 'speaker', 'audio'],
] as const)("a screen's %s in a call for the %s is heard as %s", (media, output, heardAs) => {
  defaultOutputRef.current = output;
  getInCallManager()!.start({ media });
  expect(start.mock.lastCall).toEqual([{ media: heardAs }]);
});
