import { AppState, type AppStateStatus } from 'react-native';

export type { AppStateStatus };

function onChange(listener: (state: AppStateStatus) => void): () => void {
  const subscription = AppState.addEventListener('change', listener);
  return () => subscription.remove();
}

/** Whether the app is in front; in a browser a hidden tab is "background". Each subscription returns its undo. */
export const appState = {
  current: (): AppStateStatus => AppState.currentState,
  isActive: () => AppState.currentState === 'active',
  onChange,
  onActive: (listener: () => void) => onChange((state) => state === 'active' && listener()),
};
