/*
 * Shows a card with the member count, the first few members and, when there are more, a button for
 * the full list. A hook works out the preview from the loaded members and the channel's counts. A
 * tap on a member goes to the member sheet, which this section renders at its end. The full list
 * opens in a modal owned by this section, unless the caller handles the button itself.
 */
import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import type { ChatChannel, Member } from '../../../clients/chat';
import { useChannelMemberCount } from '../../channel-list/actions/channelFacts';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { useStableCallback } from '../../root/useStableCallback';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { useChannelMembersState, useDisplayedChannelMemberCount } from '../../ui/channel-state/channelState';
import { centred } from '../../ui/shapes';
import { strongText } from '../../ui/textStyles';
import { card, directed, ROW_HEIGHT, row } from '../look';
import { useMemberSheet } from '../members/ChannelMemberActionsSheet';
import { ChannelDetailsModal } from '../parts/ChannelDetailsModal';
import { ModalHeader } from '../parts/ModalHeader';
import { useChannelDetailsContext } from '../state/ChannelDetailsContext';

export const DEFAULT_VISIBLE_MEMBER_COUNT = 5;

export interface ChannelDetailsMembersPreview {
  /**
   * True when the channel has more members than the preview may show; the button for the full list
   * depends on it.
   */
  hasMore: boolean;
  /** The count for the title. */
  total: number;
  /**
   * Taken from the loaded members, so it can be shorter than the limit even when total is higher.
   */
  visible: Member[];
}

export interface ChannelDetailsMemberSectionProps {
  /** Called in place of opening the list of all members. */
  onViewAllMembersPress?: () => void;
}

/**
 * Works for any channel passed in and needs no details context, unlike the section below.
 */
export function useChannelDetailsMembersPreview(
  channel: ChatChannel,
  visibleCount = DEFAULT_VISIBLE_MEMBER_COUNT,
): ChannelDetailsMembersPreview {
  // Until there is a members state the list is empty, and the counts below have to do without it.
  const members = Object.values(useChannelMembersState(channel) ?? {});
  const memberCount = useChannelMemberCount(channel);
  const shownCount = useDisplayedChannelMemberCount(channel);
  // A count of 0 or undefined falls back to the number of loaded members. Example: with a count of
  // 12, 8 members loaded and the limit of 5, hasMore is true and visible holds 5. With no count
  // and 5 loaded, hasMore is false, since 5 is not above 5, and total is 5. The title prefers the
  // displayed count, while hasMore goes by the plain one.
  return {
    hasMore: (memberCount || members.length) > visibleCount,
    total: memberCount ? (shownCount ?? memberCount) : members.length,
    visible: members.slice(0, visibleCount),
  };
}

export function ChannelDetailsMemberSection({ onViewAllMembersPress }: ChannelDetailsMemberSectionProps) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const { ChannelAddMembersButton, ChannelMemberItem, ChannelMemberList } = useComponentsContext();
  const { hasMore, total, visible } = useChannelDetailsMembersPreview(useChannelDetailsContext().channel);
  // The two belong together: select goes to the member rows as their press handler, and sheet has
  // to be rendered for a selection to show anything.
  const { select, sheet } = useMemberSheet();
  const [isListOpen, setListOpen] = useState(false);
  const closeList = useStableCallback(() => setListOpen(false));
  // Serves as both the visible text and the label of the button.
  const viewAll = t('channelDetails.memberSection.viewAll.label', 'View all');
  // The count picks the plural form: with the English defaults 1 gives "1 member" and 12 gives "12
  // members". The same title heads the card and the modal.
  const title = t('channelDetails.memberSection.title', {
    count: total,
    defaultValue_one: '{{count}} member',
    defaultValue_other: '{{count}} members',
  });

  // A member without a user id is skipped, as the id is the row's key, so fewer rows than visible
  // entries can appear. With onViewAllMembersPress set, the modal is not rendered at all and
  // isListOpen stays false.
  return (
    <View style={styles.card}>
      <View style={styles.header}>
        <Text role="heading" style={styles.title}>
          {title}
        </Text>
        <View style={styles.addButtonWrapper}>
          <ChannelAddMembersButton
            style={styles.addButton}
            testID="channel-details-member-section-add-button"
            variant="text"
          />
        </View>
      </View>
      <View style={styles.members}>
        {visible.map((member) =>
          member.user?.id ? (
            <ChannelMemberItem key={member.user.id} member={member} onPress={select} />
          ) : null,
        )}
      </View>
      {hasMore && (
        <Pressable
          aria-label={viewAll}
          onPress={onViewAllMembersPress ?? (() => setListOpen(true))}
          role="button"
          style={styles.footer}
        >
          <Text style={styles.viewAll}>{viewAll}</Text>
        </Pressable>
      )}
      {!onViewAllMembersPress && (
        <ChannelDetailsModal accessibilityLabel={title} onClose={closeList} visible={isListOpen}>
          <ModalHeader
            onClose={closeList}
            rightAction={
              <ChannelAddMembersButton testID="channel-details-member-list-add-button" variant="icon" />
            }
            title={title}
          />
          <ChannelMemberList />
        </ChannelDetailsModal>
      )}
      {sheet}
    </View>
  );
}

/**
 * The theme's entries are spread last in each style, so an app's values win over the defaults.
 */
const useStyles = createStyles((theme) => {
  const { channelDetails, semantics } = theme;
  const { memberSection } = channelDetails;
  // Shared by the title and the button text, so that both change together.
  const text = { ...strongText, color: semantics.textPrimary };
  // The footer is one unit taller than a row because React Native counts the border within the
  // height: with a top border of 1, a full ROW_HEIGHT is left for the content.
  return {
    card: { ...card(theme), ...channelDetails.sectionCard },
    header: {
      ...row,
      gap: primitives.spacingSm,
      justifyContent: 'space-between',
      paddingHorizontal: primitives.spacingMd,
      paddingTop: primitives.spacingXs,
      ...memberSection.header,
    },
    title: { ...text, ...directed(), flexShrink: 1, ...memberSection.headerTitle },
    addButtonWrapper: { ...centred, height: ROW_HEIGHT, ...memberSection.addButtonWrapper },
    addButton: { flexShrink: 0, width: 'auto' },
    members: { paddingBottom: primitives.spacingSm, paddingHorizontal: primitives.spacingXxs },
    footer: {
      ...centred,
      borderTopColor: semantics.borderCoreDefault,
      borderTopWidth: 1,
      minHeight: ROW_HEIGHT + 1,
      paddingHorizontal: primitives.spacingMd,
      ...memberSection.footer,
    },
    viewAll: { ...text, textAlign: 'center', ...memberSection.viewAllLabel },
  };
});
