import '../providers/prepareProcess';
import type { ReactNode } from 'react';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import type { Call, DravelVideoClient } from '../../clients/call';
import { mount, mountHook } from '../../testing/mount';
import { DravelCall } from '../providers/DravelCall';
import { DravelVideo, type DravelVideoProps } from '../providers/DravelVideo';

export interface RenderOptions {
  client: DravelVideoClient;
  /** Without one only the root provider is mounted. */
  call?: Call;
  root?: Omit<DravelVideoProps, 'client'>;
}

/** Draws `ui` under the providers that the app mounts, and takes it down when the test ends. */
export function render(ui: ReactNode, { call, client, root }: RenderOptions) {
  const wrap = (content: ReactNode) => (
    <GestureHandlerRootView>
      <DravelVideo {...root} client={client}>
        {call ? <DravelCall call={call}>{content}</DravelCall> : content}
      </DravelVideo>
    </GestureHandlerRootView>
  );
  const view = mount(wrap(ui));
  return { ...view, rerender: (next: ReactNode) => view.rerender(wrap(next)) };
}

/** Runs a hook under the same providers. `result` holds its latest value and the number of draws so far. */
export function renderHook<Value, Props = undefined>(
  useValue: (props: Props) => Value,
  { initialProps, ...options }: RenderOptions & { initialProps?: Props },
) {
  return mountHook(useValue, initialProps as Props, (ui) => render(ui, options));
}
