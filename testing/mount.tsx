import type { ReactNode } from 'react';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { onTestFinished } from 'vitest';
import { addWindowHost } from './windowHost';

/** Draws `ui` into a column that fills the window, and takes it down when the test ends. */
export function mount(ui: ReactNode) {
  const host = addWindowHost();
  const root = createRoot(host);
  const rerender = (next: ReactNode) => flushSync(() => root.render(next));
  const unmount = () => {
    root.unmount();
    host.remove();
  };
  onTestFinished(unmount);
  rerender(ui);
  return { host, rerender, unmount };
}

/** Runs a hook in a view that `render` draws. `result` holds its latest value and the number of draws so far. */
export function mountHook<Value, Props>(
  useValue: (props: Props) => Value,
  initialProps: Props,
  render: (ui: ReactNode) => ReturnType<typeof mount>,
) {
  const result = { current: undefined as Value, draws: 0 };
  function Probe({ props }: { props: Props }) {
    result.current = useValue(props);
    result.draws += 1;
    return null;
  }
  const view = render(<Probe props={initialProps} />);
  const rerender = (props = initialProps) => view.rerender(<Probe props={props} />);
  return { result, rerender, unmount: view.unmount };
}
