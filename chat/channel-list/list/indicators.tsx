/*
 * Tells the user what a channel list is busy with or why it is stuck: placeholder rows for the
 * first page, a spinner for a further one, and two strips for a failed load and a lost connection.
 * None of them decides when it is shown; that is up to whoever renders them. The two strips share
 * `strip` and `stripText`, so the theme's slots for the error indicator restyle both.
 */
import { Text, TouchableOpacity, View } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useIsSignedOut } from '../../root/connection/connectionState';
import { useChannelsContext } from '../../root/contexts/ChannelsContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { Spinner } from '../../ui/indicators/Spinner';
import { centred } from '../../ui/shapes';

export function ChannelListLoadingIndicator() {
  const styles = useStyles();
  // Taken from the context rather than imported, so that an app's own `Skeleton` is drawn here
  // too.
  const { Skeleton } = useComponentsContext();
  const { numberOfSkeletons } = useChannelsContext();
  // The placeholders are alike and keep their order, so an index is enough for a key: 3 gives
  // `skeleton_0` to `skeleton_2`. With 0 the container stays empty.
  const keys = Array.from({ length: numberOfSkeletons }, (_, index) => `skeleton_${index}`);
  return (
    <View style={styles.skeletons} testID="channel-list-loading-indicator">
      {keys.map((key) => (
        <Skeleton key={key} />
      ))}
    </View>
  );
}

export function ChannelListFooterLoadingIndicator() {
  return (
    <View style={useStyles().footer} testID="channel-list-footer-loading-indicator">
      <Spinner height={20} width={20} />
    </View>
  );
}

ChannelListFooterLoadingIndicator.displayName =
  'ChannelListFooterLoadingIndicator{channelListFooterLoadingIndicator}';

export interface ChannelListHeaderErrorIndicatorProps {
  /**
   * The result is ignored, so an async reload can be passed as it is, but it must handle its own
   * failure. Without a handler the strip looks the same and a tap does nothing.
   */
  onPress?: () => unknown;
}

/**
 * The whole strip takes the tap, not just its words.
 */
export function ChannelListHeaderErrorIndicator({ onPress }: ChannelListHeaderErrorIndicatorProps) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  return (
    <TouchableOpacity onPress={onPress} role="button" style={styles.strip}>
      <Text style={styles.stripText} testID="channel-loading-error">
        {t('channelList.header.loadFailed.error', 'Error while loading, please reload/refresh')}
      </Text>
    </TouchableOpacity>
  );
}

ChannelListHeaderErrorIndicator.displayName =
  'ChannelListHeaderErrorIndicator{channelListHeaderErrorIndicator}';

export function ChannelListHeaderNetworkDownIndicator() {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const isSignedOut = useIsSignedOut();
  // `network` comes after `strip` in the array, so a theme that sets `pointerEvents` on the shared
  // container cannot make this strip catch taps.
  return (
    <View role="status" style={[styles.strip, styles.network]} testID="network-down-indicator">
      <Text style={styles.stripText}>
        {isSignedOut
          ? t('common.signedOut.text', 'You are signed out')
          : t('common.reconnecting.text', 'Reconnecting...')}
      </Text>
    </View>
  );
}

// The braces name the error indicator's slot because that is where this strip gets its looks from.
ChannelListHeaderNetworkDownIndicator.displayName =
  'ChannelListHeaderNetworkDownIndicator{channelListHeaderErrorIndicator}';

const useStyles = createStyles((theme) => ({
  footer: {
    ...centred,
    paddingVertical: primitives.spacingSm,
    width: '100%',
    ...theme.channelListFooterLoadingIndicator.container,
  },
  skeletons: { flex: 1, ...theme.channelListLoadingIndicator.container },
  strip: {
    ...centred,
    backgroundColor: theme.semantics.backgroundCoreSurfaceDefault,
    paddingHorizontal: primitives.spacingSm,
    paddingVertical: primitives.spacingXs,
    width: '100%',
    ...theme.channelListHeaderErrorIndicator.container,
  },
  // It covers half of the newest chat for as long as there is no network, and that chat must open all the same.
  network: { pointerEvents: 'none' },
  stripText: {
    color: theme.semantics.chatTextSystem,
    fontSize: primitives.typographyFontSizeXs,
    fontWeight: primitives.typographyFontWeightSemiBold,
    lineHeight: primitives.typographyLineHeightTight,
    ...theme.channelListHeaderErrorIndicator.errorText,
  },
}));
