/*
 * Draws the workbench: an optional bar with the settings, and below it either the chosen page or
 * an index of all pages. `Workbench` sets up the providers and the boundary for loading, and
 * `Frame` picks what to show. The buttons and the entries of the index keep no state here; each
 * hands its change to `changeSettings`.
 */
import { type ComponentType, Suspense } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { Button, ChevronLeft, ChevronRight, createStyles, primitives, useTheme } from '../chat';
import { Providers, type Surroundings } from './Providers';
import { pageNames } from './pageFiles';
import { changeSettings, type Settings } from './settings';

interface WorkbenchProps extends Surroundings {
  Page?: ComponentType;
}

/**
 * The providers stand outside the `Suspense`, so they stay mounted while a page waits for its
 * chat. The boundary encloses the whole frame and has no fallback, so on a first load the bar too
 * appears only when the page is ready.
 */
export function Workbench(props: WorkbenchProps) {
  return (
    <Providers chat={props.chat} settings={props.settings}>
      <Suspense>
        <Frame {...props} />
      </Suspense>
    </Providers>
  );
}

/**
 * Whether `Page` exists decides, not the name in the settings: a name without a file shows the
 * index, and the bar then gets no title.
 */
function Frame({ Page, settings }: WorkbenchProps) {
  const styles = useStyles();
  return (
    <View style={styles.frame} testID="workbench">
      {settings.bar === 'shown' && <Bar settings={settings} title={Page ? settings.page : undefined} />}
      {Page ? <Page /> : <Index />}
    </View>
  );
}

/**
 * Splits only where a capital follows a small letter: `AttachedFiles` becomes `Attached files`,
 * but `AIAnswer` stays whole, as no small letter stands before its capitals.
 */
const inWords = (pageName: string) =>
  pageName.replace(/(?<=[a-z])[A-Z]/g, (first) => ` ${first.toLowerCase()}`);

/**
 * Without a title the bar belongs to the index: it leaves out the way back and calls itself
 * `Workbench`. Each toggle is handed the other one of its setting's two values.
 */
function Bar({ settings: { colors, direction, scheme }, title }: { settings: Settings; title?: string }) {
  const styles = useStyles();
  return (
    <View style={styles.bar}>
      {title !== undefined && (
        <Button
          accessibilityLabel="All pages"
          iconOnly
          LeadingIcon={ChevronLeft}
          onPress={() => changeSettings({ page: '' })}
          size="sm"
          type="ghost"
          variant="secondary"
        />
      )}
      <Text numberOfLines={1} role="heading" style={styles.title}>
        {inWords(title ?? 'Workbench')}
      </Text>
      <Toggle label={scheme} to={{ scheme: scheme === 'light' ? 'dark' : 'light' }} />
      <Toggle label={direction} to={{ direction: direction === 'ltr' ? 'rtl' : 'ltr' }} />
      <Toggle label={colors} to={{ colors: colors === 'vinto' ? 'kit' : 'vinto' }} />
    </View>
  );
}

/**
 * The label names the value that holds now and `to` the one a press brings: `light` stands on the
 * toggle that passes `{ scheme: 'dark' }`. `to` holds just the setting that changes.
 */
function Toggle({ label, to }: { label: string; to: Partial<Settings> }) {
  const styles = useStyles();
  return (
    <Pressable onPress={() => changeSettings(to)} role="button" style={styles.toggle}>
      <Text style={styles.toggleLabel}>{label}</Text>
    </Pressable>
  );
}

/**
 * Shows the names in words but passes on the raw ones, since `loadPage` builds the file's path
 * from them.
 */
function Index() {
  const styles = useStyles();
  const { semantics } = useTheme().theme;
  return (
    <ScrollView>
      {pageNames.map((page) => (
        <Pressable key={page} onPress={() => changeSettings({ page })} role="link" style={styles.entry}>
          <Text style={styles.entryLabel}>{inWords(page)}</Text>
          <ChevronRight size={16} stroke={semantics.textTertiary} />
        </Pressable>
      ))}
    </ScrollView>
  );
}

const useStyles = createStyles(({ semantics }) => {
  // Shared by the bar and the index's entries, so both have the same height and rule below. `as
  // const` keeps values such as `row` as literal types, which the style types ask for; otherwise
  // they would widen to `string`.
  const line = {
    alignItems: 'center',
    borderBottomWidth: 1,
    borderColor: semantics.borderCoreSubtle,
    flexDirection: 'row',
    height: 48,
  } as const;
  const text = { color: semantics.textPrimary, fontSize: primitives.typographyFontSizeMd };
  // In `title`, the automatic end margin takes up the free room and so pushes the toggles to the
  // far end, in either direction; `flexShrink` lets a long title be cut short before it crowds
  // them out.
  return {
    frame: { backgroundColor: semantics.backgroundCoreApp, flex: 1 },
    bar: { ...line, gap: primitives.spacingXxs, paddingHorizontal: primitives.spacingXs },
    title: {
      ...text,
      flexShrink: 1,
      fontWeight: primitives.typographyFontWeightSemiBold,
      marginEnd: 'auto',
      paddingHorizontal: primitives.spacingXs,
    },
    toggle: {
      backgroundColor: semantics.backgroundCoreSurfaceDefault,
      borderRadius: primitives.radiusMax,
      padding: primitives.spacingXs,
      paddingHorizontal: primitives.spacingSm,
    },
    toggleLabel: { ...text, fontSize: primitives.typographyFontSizeXs },
    entry: { ...line, justifyContent: 'space-between', paddingHorizontal: primitives.spacingMd },
    entryLabel: text,
  };
});
