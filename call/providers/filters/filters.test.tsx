import { Component, type PropsWithChildren } from 'react';
import { installFakeFilters, showCall } from '../../testing';
import { type BackgroundFilters, BackgroundFiltersProvider, useBackgroundFilters } from './BackgroundFilters';
import type { BlurIntensity } from './CameraFilters';

const BEACH = { uri: 'https://example.org/beach.jpg' };

let filters: BackgroundFilters;

function Probe() {
  filters = useBackgroundFilters();
  return null;
}

const PROVIDED = (
  <BackgroundFiltersProvider>
    <Probe />
  </BackgroundFiltersProvider>
);

async function withFilters() {
  const { effectOn, library } = installFakeFilters();
  const view = await showCall(PROVIDED);
  return { ...view, library, effect: () => effectOn(view.call.camera.state.mediaStream) };
}

test.each([
  ['applyBackgroundBlurFilter', 'light', 'BackgroundBlurLight', 'backgroundFilters.apply'],
  ['applyBackgroundBlurFilter', 'odd', 'BackgroundBlurMedium', 'backgroundFilters.apply'],
  ['applyVideoBlurFilter', 'heavy', 'BlurHeavy', 'videoFilters.apply'],
] as const)('%s at the level %s sets %s', async (operation, level, name, trace) => {
  const { call, effect } = await withFilters();
  await filters[operation](level as BlurIntensity);
  expect(effect()).toBe(name);
  expect(call.tracer.entries.at(-1)).toMatchObject({ name: trace, value: name });
  await expect.poll(() => filters.currentBackgroundFilter).toEqual({ blur: level });

  filters.disableAllFilters();
  expect(effect()).toBeNull();
  await expect.poll(() => filters.currentBackgroundFilter).toBeUndefined();
});

test('a filter is registered once, follows the camera, and goes with the provider', async () => {
  const { call, effect, library, rerender } = await withFilters();
  await filters.applyBackgroundImageFilter(BEACH);
  await filters.applyBackgroundImageFilter({ ...BEACH });
  await call.camera.flip();
  expect(effect()).toBe(`VirtualBackground-${BEACH.uri}`);
  expect(library.registerVirtualBackgroundFilter.mock.calls).toEqual([[BEACH]]);

  library.unregisterAllFilters.mockRejectedValue(new Error());
  rerender(null);
  expect([effect(), library.unregisterAllFilters.mock.calls.length]).toEqual([null, 1]);
});

test('a request that is overtaken while it registers is dropped', async () => {
  const { effect, library } = await withFilters();
  let finish = () => {};
  library.registerVirtualBackgroundFilter.mockReturnValue(new Promise((resolve) => (finish = resolve)));
  const slow = filters.applyBackgroundImageFilter(BEACH);
  await filters.applyBackgroundBlurFilter('light');
  finish();
  await slow;
  expect(effect()).toBe('BackgroundBlurLight');
});

test('after a request that failed, a new stream still gets the filter that the user sees', async () => {
  const { call, effect, library } = await withFilters();
  await filters.applyBackgroundBlurFilter('heavy');
  library.registerVirtualBackgroundFilter.mockRejectedValue(new Error('No such picture.'));
  await expect(filters.applyBackgroundImageFilter(BEACH)).rejects.toThrow('No such picture.');
  await call.camera.flip();
  expect(effect()).toBe('BackgroundBlurHeavy');
});

class Catching extends Component<PropsWithChildren, { error?: Error }> {
  override state: { error?: Error } = {};
  static getDerivedStateFromError = (error: Error) => ({ error });
  override render = () => this.state.error?.message ?? this.props.children;
}

test.each([
  ['Install a video filters library', PROVIDED],
  ['useBackgroundFilters must be used within a BackgroundFiltersProvider', <Probe key="alone" />],
])('a wrong use says "%s"', async (text, ui) => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const { host } = await showCall(<Catching>{ui}</Catching>);
  expect(host.textContent).toContain(text);
});
