/*
 * Shows a strip for as long as the thread manager holds ids of unseen threads, and reloads the
 * list at a press. The count comes from the manager's state, the error from its paginator, and the
 * local `lastReload` remembers how the last press went. When the count falls to 0 the strip goes,
 * whatever the last press led to.
 */
import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useChatContext } from '../../root/contexts/ChatContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { useStateStore } from '../../root/useStateStore';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { centred } from '../../ui/shapes';
import { strongFinePrint } from '../../ui/textStyles';

const ICON_SIZE = 20;

/**
 * Selects the length and not the array, so a new array with as many ids gives an equal value.
 */
const selectCount = ({ unseenThreadIds }: { unseenThreadIds: string[] }) => unseenThreadIds.length;
const selectHasError = ({ lastQueryError }: { lastQueryError?: Error }) => Boolean(lastQueryError);

/** Counts the new threads that are not in the list yet, and loads them when it is pressed. */
export function ThreadListUnreadBanner() {
  const styles = useStyles();
  const { textSecondary } = useTheme().theme.semantics;
  const { icons } = useComponentsContext();
  const { t } = useTranslationContext();
  const { threads } = useChatContext().client;
  const count = useStateStore(threads.state, selectCount);
  const hasError = useStateStore(threads.paginator.state, selectHasError);
  const [lastReload, setLastReload] = useState<'done' | 'failed' | 'running'>();
  // Must stay below the hooks, which React needs in the same order at every drawing.
  if (count === 0) return null;

  // This branch draws a plain view without a press handler, so a second reload cannot be started
  // from here while one runs.
  if (lastReload === 'running') {
    return (
      <View style={[styles.resting, styles.container]}>
        <icons.Loading height={ICON_SIZE} width={ICON_SIZE} />
        <Text style={styles.text}>{t('common.loading.text', 'Loading...')}</Text>
      </View>
    );
  }

  // A reload can resolve although its query failed, because the failure may stand only in the
  // paginator's state. The state is therefore read afresh when the promise resolves; `hasError` in
  // this closure dates from the drawing that was pressed.
  function reload() {
    setLastReload('running');
    threads.reload().then(
      () => setLastReload(selectHasError(threads.paginator.state.getLatestValue()) ? 'failed' : 'done'),
      () => setLastReload('failed'),
    );
  }

  // Both halves are needed. The paginator's error may come from another load, such as a next page,
  // and must not pass for a failed press. Once a later load clears the error, the strip shows the
  // count again, even with `lastReload` still at `failed`.
  const hasFailed = lastReload === 'failed' && hasError;
  const Icon = hasFailed ? icons.ExclamationCircle : icons.Reload;
  return (
    <Pressable
      onPress={reload}
      role="button"
      style={({ pressed }) => [pressed ? styles.pressed : styles.resting, styles.container]}
    >
      <Icon size={ICON_SIZE} stroke={textSecondary} />
      <Text style={styles.text}>
        {hasFailed
          ? t('threadList.unreadBanner.loadFailed.error', "Couldn't load new threads. Tap to retry")
          : t('threadList.unreadBanner.newThreads.label', {
              count,
              defaultValue_one: '{{count}} new thread',
              defaultValue_other: '{{count}} new threads',
            })}
      </Text>
    </Pressable>
  );
}

/**
 * `container` is applied after `pressed` or `resting`, so a background in the theme's `container`
 * slot replaces both.
 */
const useStyles = createStyles(({ semantics, threadListUnreadBanner: slots }) => ({
  container: {
    ...centred,
    flexDirection: 'row',
    gap: primitives.spacingXs,
    padding: primitives.spacingSm,
    ...slots.container,
  },
  pressed: { backgroundColor: semantics.backgroundUtilityPressed },
  resting: { backgroundColor: semantics.backgroundCoreSurfaceDefault },
  text: { ...strongFinePrint, color: semantics.textSecondary, ...slots.text },
}));
