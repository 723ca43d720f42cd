import { useMemo } from 'react';
import { useColorScheme } from 'react-native';
import { useAlike, useLastingHandlers } from '../../root/steadyInputs';
import { mergeThemes } from '../../theme/mergeThemes';
import { useTheme } from '../../theme/ThemeContext';
import type { MessageListItemContextValue } from './MessageListItemContext';
import type { MessageListSettings } from './types';

/** Every row reads this value, so it must not change with a theme record that is new but says the same. */
export function useListItemContextValue(
  { noGroupByUser, ...settings }: MessageListSettings,
  {
    goToMessage,
    setNativeScrollability,
  }: Pick<MessageListItemContextValue, 'goToMessage' | 'setNativeScrollability'>,
): MessageListItemContextValue {
  const { theme } = useTheme();
  const scheme = useColorScheme();
  const myMessageTheme = useAlike(settings.myMessageTheme);
  const { onThreadSelect } = useLastingHandlers({ onThreadSelect: settings.onThreadSelect });
  const modifiedTheme = useMemo(
    () => (myMessageTheme ? mergeThemes({ scheme, style: myMessageTheme, theme }) : theme),
    [myMessageTheme, scheme, theme],
  );

  return useMemo(
    () => ({
      goToMessage,
      modifiedTheme,
      noGroupByUser,
      onThreadSelect,
      setNativeScrollability,
    }),
    [goToMessage, modifiedTheme, noGroupByUser, onThreadSelect, setNativeScrollability],
  );
}
