/*
 * Draws the bar at the top of the details screen, with an optional back button at the start, a
 * title and an optional action at the end. The title depends on whether the channel is a direct
 * chat, unless the caller gives one.
 */
import type { ReactNode } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useIsDirectChat } from '../../channel-list/actions/channelFacts';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { CloseButton } from '../../ui/button/CloseButton';
import { TitleBar } from '../parts/TitleBar';
import { useChannelDetailsContext } from '../state/ChannelDetailsContext';

export interface ChannelDetailsNavHeaderProps {
  /** Stands at the end of the bar. */
  action?: ReactNode;
  onBack?: () => void;
  /**
   * Replaces the default title. An empty string counts as given and leaves the title blank.
   */
  title?: string;
}

export function ChannelDetailsNavHeader({ action, onBack, title }: ChannelDetailsNavHeaderProps) {
  const styles = useStyles();
  const { header } = useTheme().theme.channelDetails;
  const { t } = useTranslationContext();
  const { icons } = useComponentsContext();
  // The bar reaches up under the status bar, so the top inset is added to its normal padding: an
  // inset of 47 gives 47 plus spacingSm.
  const paddingTop = useSafeAreaInsets().top + primitives.spacingSm;
  const defaultTitle = useIsDirectChat(useChannelDetailsContext().channel)
    ? t('channelDetails.header.contactInfo.title', 'Contact Info')
    : t('channelDetails.header.groupInfo.title', 'Group Info');
  // Without onBack this is undefined and the start of the bar stays empty. The arrow function
  // keeps the press event from reaching onBack, which takes no arguments.
  const backButton = onBack && (
    <CloseButton
      accessibilityLabelKey="channelDetails.header.back.accessibilityLabel"
      LeadingIcon={icons.ChevronLeft}
      onPress={() => onBack()}
      testID="channel-details-back-button"
      type="ghost"
    />
  );

  // Later styles win: the computed padding comes after the bar's own style, and the theme's
  // container can override both.
  return (
    <TitleBar
      end={action}
      start={backButton}
      style={[styles.bar, { paddingTop }, header.container]}
      title={title ?? defaultTitle}
      titleStyle={header.title}
    />
  );
}

const useStyles = createStyles(({ semantics }) => ({
  bar: {
    backgroundColor: semantics.backgroundCoreElevation1,
    borderBottomColor: semantics.borderCoreSubtle,
    borderBottomWidth: 1,
    gap: primitives.spacingXs,
  },
}));
