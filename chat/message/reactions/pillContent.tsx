/*
 * The parts that the clustered and the segmented pills have in common live here: the icon of a
 * type, the hidden note on the user's own reaction and the text styles of the counts. Sharing them
 * keeps both kinds of pill alike, while the theme can still change each on its own.
 */
import { HiddenA11yText } from '../../root/accessibility/HiddenA11yText';
import { useA11yLabel } from '../../root/accessibility/useA11yLabel';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import type { IconProps } from '../../ui/icons/IconProps';
import type { SupportedReactionsProps } from './reactionList';

interface ReactionIconProps extends SupportedReactionsProps, Pick<IconProps, 'style' | 'testID'> {
  size: number;
  type: string;
}

export function ReactionIcon({ supportedReactions, type, ...icon }: ReactionIconProps) {
  const { icons } = useComponentsContext();
  // A message can mix supported and unsupported types. The latter still get a pill, with the
  // `Unknown` icon in place of their own.
  const Icon = supportedReactions?.find((supported) => supported.type === type)?.Icon ?? icons.Unknown;
  return <Icon {...icon} />;
}

/**
 * Hidden text inside the pill, so it also counts in the pill's text content: "😂2You reacted".
 */
export function YouReacted() {
  return <HiddenA11yText label={useA11yLabel('message.reactionList.youReacted.accessibilityLabel')} />;
}

export const useCountStyles = createStyles(({ messageItemView, semantics }) => {
  const count = {
    color: semantics.reactionText,
    fontSize: primitives.typographyFontSizeXxs,
    fontWeight: primitives.typographyFontWeightBold,
    lineHeight: primitives.typographyLineHeightTight,
  };
  // Each variant spreads its own theme slot over the shared base, so a theme can restyle one
  // without touching the other.
  return {
    clustered: { ...count, ...messageItemView.reactionListClustered.reactionCount },
    segmented: { ...count, ...messageItemView.reactionListItem.reactionCount },
  };
});
