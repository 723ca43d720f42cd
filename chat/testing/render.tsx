import '../adapters/defaultNativeHandlers';
import '../defaultComponents';
import { type ComponentType, Fragment, type PropsWithChildren, type ReactNode } from 'react';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { type EdgeInsets, SafeAreaFrameContext, SafeAreaInsetsContext } from 'react-native-safe-area-context';
import type { DravelChat } from '../../clients/chat';
import { mount, mountHook } from '../../testing/mount';
import { Chat, type ChatProps } from '../Chat';
import { OverlayProvider, type OverlayProviderProps } from '../OverlayProvider';
import { type ComponentOverrides, WithComponents } from '../root/components/ComponentsContext';

export interface RenderOptions {
  chat?: Omit<ChatProps, 'client'>;
  /** With one, from `connectClient`, the chat root is mounted too. */
  client?: DravelChat;
  /** Replaces pieces of the registry. */
  components?: ComponentOverrides;
  insets?: EdgeInsets;
  /** Accessibility is on, as in the app, unless this says otherwise. */
  overlay?: OverlayProviderProps;
  /** Stands innermost, for the contexts of a channel or a message. */
  wrapper?: ComponentType<PropsWithChildren>;
}

const NO_INSETS = { top: 0, right: 0, bottom: 0, left: 0 };
const FRAME = { x: 0, y: 0, width: window.innerWidth, height: window.innerHeight };

function Providers({
  chat,
  children,
  client,
  components = {},
  insets = NO_INSETS,
  overlay,
  wrapper: Wrapper = Fragment,
}: PropsWithChildren<RenderOptions>) {
  const content = <Wrapper>{children}</Wrapper>;
  return (
    <GestureHandlerRootView>
      <SafeAreaFrameContext value={FRAME}>
        <SafeAreaInsetsContext value={insets}>
          <WithComponents overrides={components}>
            <OverlayProvider accessibility={{ enabled: true }} {...overlay}>
              {client ? (
                <Chat {...chat} client={client}>
                  {content}
                </Chat>
              ) : (
                content
              )}
            </OverlayProvider>
          </WithComponents>
        </SafeAreaInsetsContext>
      </SafeAreaFrameContext>
    </GestureHandlerRootView>
  );
}

/** Draws `ui` under the providers that the app mounts, and takes it down when the test ends. */
export function render(ui: ReactNode, options: RenderOptions = {}) {
  const wrap = (content: ReactNode) => <Providers {...options}>{content}</Providers>;
  const view = mount(wrap(ui));
  return { ...view, rerender: (next: ReactNode) => view.rerender(wrap(next)) };
}

/** Runs a hook under the same providers. `result` holds its latest value and the number of draws so far. */
export function renderHook<Value, Props = undefined>(
  useValue: (props: Props) => Value,
  { initialProps, ...options }: RenderOptions & { initialProps?: Props } = {},
) {
  return mountHook(useValue, initialProps as Props, (ui) => render(ui, options));
}
