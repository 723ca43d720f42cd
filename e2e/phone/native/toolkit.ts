import type { App } from '../harness/App';
import type { Members } from '../harness/runtime';
import { INSETS, WINDOW } from '../harness/views';
import type { StandIn } from './standIns';

const ALERT_BUTTONS = { buttonPositive: -1, buttonNegative: -2, buttonNeutral: -3 };
const SHOWN_FRAMES = 6;

const alerts = ({ device }: App): Members => ({
  ...ALERT_BUTTONS,
  buttonClicked: 'clicked',
  dismissed: 'dismissed',
  showAlert: (alert, _fail, answer) => {
    const buttons = new Map<string, () => void>();
    for (const [place, key] of Object.entries(ALERT_BUTTONS))
      buttons.set(alert[place], () => answer('clicked', key));
    device.alert = { title: alert.title, buttons };
  },
});

const dimensions = ({ device }: App): Members => {
  const window = { ...WINDOW, fontScale: device.textScale };
  return { window, screen: window };
};

const exceptions = ({ loop }: App): Members => ({
  reportException: ({ message, stack }) => {
    const frames: { methodName: string; lineNumber: number }[] = stack.slice(0, SHOWN_FRAMES);
    loop.fail([message, ...frames.map((frame) => `${frame.methodName}:${frame.lineNumber}`)].join('\n  at '));
  },
});

/** React Native's own modules. */
export const toolkit: StandIn = (app) => ({
  turbo: {
    AccessibilityInfo: {
      isTouchExplorationEnabled: (answer) => answer(false),
      isReduceMotionEnabled: (answer) => answer(false),
    },
    Appearance: { getColorScheme: () => 'light' },
    AppState: { getConstants: () => ({ initialAppState: app.state }) },
    BlobModule: {},
    DeviceEventManager: { invokeDefaultBackPressHandler: () => app.goToBackground() },
    DeviceInfo: { Dimensions: dimensions(app), isEdgeToEdge: true },
    DevMenu: {},
    DevSettings: {},
    DialogManagerAndroid: alerts(app),
    ExceptionsManager: exceptions(app),
    FileReaderModule: {},
    I18nManager: { isRTL: false, doLeftAndRightSwapInRTL: true },
    ImageLoader: { getSize: async () => ({ width: 800, height: 600 }) },
    IntentAndroid: {},
    LogBox: {},
    NativeAnimatedModule: {},
    NativeDOMCxx: app.screen.measuring,
    NativeIdleCallbacksCxx: {
      requestIdleCallback: (work) => app.loop.later(() => work({ timeRemaining: () => 10 })),
    },
    NativeMicrotasksCxx: { queueMicrotask: (work) => queueMicrotask(() => app.loop.guard(work)) },
    NativeReactNativeFeatureFlagsCxx: {},
    PlatformConstants: {
      Version: 35,
      Release: '15',
      Manufacturer: 'Maker',
      Brand: 'maker',
      Model: 'Test',
      uiMode: 'normal',
      reactNativeVersion: { major: 0, minor: 86, patch: 3 },
    },
    SoundManager: {},
    SourceCode: { scriptURL: 'assets://index.android.bundle' },
    StatusBarManager: { HEIGHT: INSETS.top, DEFAULT_BACKGROUND_COLOR: 0 },
    ToastAndroid: {},
  },
});
