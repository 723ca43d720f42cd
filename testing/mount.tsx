import type { ReactNode } from 'react';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { onTestFinished } from 'vitest';

/** Draws `ui` into a column that fills the window, and takes it down when the test ends. */
export function mount(ui: ReactNode) {
  const host = document.body.appendChild(document.createElement('div'));
  host.style.cssText = 'display:flex;flex-direction:column;position:fixed;inset:0';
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
