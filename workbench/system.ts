import { Appearance } from 'react-native';
import type { Settings } from './settings';

/** Makes the toolkit and the kit find this scheme and direction where they ask the system. Returns its undo. */
export function pretendSystem({ direction, scheme }: Pick<Settings, 'direction' | 'scheme'>) {
  const { getColorScheme } = Appearance;
  const { dir } = document;
  Object.assign(Appearance, { getColorScheme: () => scheme });
  document.dir = direction;
  return () => {
    Object.assign(Appearance, { getColorScheme });
    document.dir = dir;
  };
}
