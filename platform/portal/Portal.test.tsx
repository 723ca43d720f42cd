import { ScrollView, Text, TextInput, View } from 'react-native';
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { mount } from '../../testing/mount';
import { painted } from '../../testing/painted';
import { Portal, PortalHost } from './Portal';

interface SceneProps {
  hasContent?: boolean;
  hasHost?: boolean;
  hostName?: string;
  onFocusChange?: () => void;
  onPress?: () => void;
}

function Scene({ hasContent = true, hasHost = true, hostName, onFocusChange, onPress }: SceneProps) {
  return (
    <>
      <View testID="home">
        {hasContent && (
          <Portal hostName={hostName}>
            <TextInput onBlur={onFocusChange} onFocus={onFocusChange} />
            <Text onPress={onPress}>Press</Text>
            <ScrollView style={{ height: 50 }} testID="scroller">
              <View style={{ height: 500 }} />
            </ScrollView>
          </Portal>
        )}
      </View>
      <View testID="away">{hasHost && <PortalHost name="away" />}</View>
    </>
  );
}

const inputIn = (place: string) => page.getByTestId(place).getByRole('textbox').query();

function withoutMoveBefore() {
  const own = Object.getOwnPropertyDescriptor(Element.prototype, 'moveBefore');
  Reflect.deleteProperty(Element.prototype, 'moveBefore');
  onTestFinished(() => void (own && Object.defineProperty(Element.prototype, 'moveBefore', own)));
}

function endlessFilm() {
  const canvas = document.createElement('canvas');
  const painter = setInterval(() => canvas.getContext('2d')?.fillRect(0, 0, 1, 1), 20);
  onTestFinished(() => clearInterval(painter));
  return canvas.captureStream();
}

describe.each([
  ['a browser that moves elements', () => {}],
  ['a browser that can only take them out and put them in', withoutMoveBefore],
])('in %s', (_, setUp) => {
  test('a half-typed text, its selection, the focus and a scroll offset survive the way there and back', async () => {
    setUp();
    const onFocusChange = vi.fn();
    const { rerender } = mount(<Scene onFocusChange={onFocusChange} />);
    const input = inputIn('home') as HTMLInputElement;
    const scroller = page.getByTestId('scroller').element();
    await userEvent.type(input, 'See you at');
    input.setSelectionRange(4, 7);
    scroller.scrollTop = 120;
    await new Promise((resolve) => scroller.addEventListener('scroll', resolve));
    onFocusChange.mockClear();

    for (const hostName of ['away', undefined]) {
      rerender(<Scene hostName={hostName} onFocusChange={onFocusChange} />);
      expect(inputIn(hostName ?? 'home')).toBe(input);
      expect(document.activeElement).toBe(input);
      expect([input.value, input.selectionStart, input.selectionEnd]).toEqual(['See you at', 4, 7]);
      expect(scroller.scrollTop).toBe(120);
    }
    expect(onFocusChange).not.toHaveBeenCalled();
  });

  test('a playing video plays on from where it was', async () => {
    setUp();
    const scene = (hostName?: string) => (
      <>
        <Portal hostName={hostName}>
          <video data-testid="video" muted />
        </Portal>
        <View testID="away">
          <PortalHost name="away" />
        </View>
      </>
    );
    const { rerender } = mount(scene());
    const video = page.getByTestId('video').element() as HTMLVideoElement;
    video.srcObject = endlessFilm();
    await video.play();
    const onBreak = vi.fn();
    for (const type of ['emptied', 'pause']) video.addEventListener(type, onBreak);

    for (const hostName of ['away', undefined]) {
      const before = video.currentTime;
      rerender(scene(hostName));
      expect(page.getByTestId('away').element().contains(video)).toBe(hostName === 'away');
      await expect.poll(() => video.currentTime).toBeGreaterThan(before + 0.1);
    }
    expect(onBreak).not.toHaveBeenCalled();
  });

  test('an animation goes on from where it was', () => {
    setUp();
    const scene = (hostName?: string) => (
      <>
        <style>{'@keyframes fade { to { opacity: 0 } }'}</style>
        <Portal hostName={hostName}>
          <div data-testid="dot" style={{ animation: 'fade 600s' }} />
        </Portal>
        <PortalHost name="away" />
      </>
    );
    const { rerender } = mount(scene());
    const animation = () => page.getByTestId('dot').element().getAnimations()[0]!;
    animation().currentTime = 300_000;
    rerender(scene('away'));
    expect(animation().currentTime).toBeGreaterThanOrEqual(300_000);
  });
});

test('moved content still takes presses', async () => {
  const onPress = vi.fn();
  mount(<Scene hostName="away" onPress={onPress} />);
  await page.getByTestId('away').getByText('Press').click();
  expect(onPress).toHaveBeenCalledOnce();
});

test('a list that is scrolled to its end keeps its place when a row comes back', () => {
  const list = (hostName?: string) => (
    <>
      <ScrollView style={{ maxHeight: 100 }} testID="list">
        <View style={{ height: 500 }} />
        <Portal hostName={hostName}>
          <View style={{ height: 80 }} />
        </Portal>
        {hostName && <View style={{ height: 80 }} />}
      </ScrollView>
      <PortalHost name="away" />
    </>
  );
  const { rerender } = mount(list('away'));
  const scroller = page.getByTestId('list').element() as HTMLElement;
  // As in the message list, which keeps its place by itself.
  scroller.style.overflowAnchor = 'none';
  scroller.scrollTop = 480;
  rerender(list());
  expect(scroller.scrollTop).toBe(480);
});

test('content waits at home for its host, and goes home when the host goes', () => {
  const { rerender } = mount(<Scene hasHost={false} hostName="away" />);
  const input = inputIn('home');
  rerender(<Scene hostName="away" />);
  expect(inputIn('away')).toBe(input);
  rerender(<Scene hasHost={false} hostName="away" />);
  expect(inputIn('home')).toBe(input);
});

test('content that goes while it is away leaves nothing in the host', () => {
  const { rerender } = mount(<Scene hostName="away" />);
  expect(inputIn('away')).not.toBeNull();
  rerender(<Scene hasContent={false} hostName="away" />);
  expect(inputIn('away')).toBeNull();
});

test('a list that shrinks as its focused row comes home stays where it is', async () => {
  const row = { height: 60 };
  const scene = (hostName?: string) => (
    <>
      <ScrollView style={{ flexGrow: 0, height: hostName ? 200 : 130 }} testID="list">
        <View style={row} />
        <View style={row} />
        <View style={row}>
          <Portal hostName={hostName}>
            <View style={row} tabIndex={0} testID="row" />
          </Portal>
        </View>
        <View style={{ height: 500 }} />
      </ScrollView>
      <PortalHost name="away" />
    </>
  );
  const { rerender } = mount(scene('away'));
  const focused = page.getByTestId('row').element() as HTMLElement;
  focused.focus({ preventScroll: true });
  rerender(scene());
  await painted();
  expect(document.activeElement).toBe(focused);
  expect(page.getByTestId('list').element().scrollTop).toBe(0);
});
