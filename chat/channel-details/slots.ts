/*
 * Gathers the replaceable components of the channel details area: an interface that gives each
 * slot its props, and an object that fills each slot with the kit's own component. The screens
 * shown here do not import most of their sections but ask the components context for them by these
 * names. A new slot therefore needs an entry in both the interface and the object.
 */
import type { ComponentType } from 'react';
import type { Piece } from '../root/components/Piece';
import {
  ChannelDetailsEditButton,
  type ChannelDetailsEditButtonProps,
  ChannelEditDetailsForm,
  ChannelEditDetailsFormHeader,
  type ChannelEditDetailsFormHeaderProps,
  type ChannelEditDetailsFormProps,
} from './edit/ChannelEditDetailsForm';
import { ChannelEditDetailsFormContent, ChannelEditName } from './edit/ChannelEditDetailsFormContent';
import { ChannelEditImageSheet, type ChannelEditImageSheetProps } from './edit/ChannelEditImageSheet';
import { FileAttachmentItem, type FileAttachmentItemProps } from './lists/FileAttachmentItem';
import { FileAttachmentList, type FileAttachmentListProps } from './lists/FileAttachmentList';
import { MediaItem, type MediaItemProps } from './lists/MediaItem';
import { MediaList, type MediaListProps } from './lists/MediaList';
import { PinnedMessageItem, type PinnedMessageItemProps } from './lists/PinnedMessageItem';
import { PinnedMessageList, type PinnedMessageListProps } from './lists/PinnedMessageList';
import {
  ChannelAddMembersButton,
  type ChannelAddMembersButtonProps,
  ChannelAddMembersForm,
  ChannelAddMembersFormContent,
  type ChannelAddMembersFormContentProps,
  ChannelAddMembersFormHeader,
  type ChannelAddMembersFormHeaderProps,
  type ChannelAddMembersFormProps,
} from './members/ChannelAddMembersForm';
import {
  ChannelMemberActionsSheet,
  type ChannelMemberActionsSheetProps,
} from './members/ChannelMemberActionsSheet';
import { ChannelMemberItem, type ChannelMemberItemProps } from './members/ChannelMemberItem';
import { ChannelMemberList, type ChannelMemberListProps } from './members/ChannelMemberList';
import { RoleItem, type RoleItemProps, RoleList, type RoleListProps } from './members/roles';
import {
  ChannelDetailsActionItem,
  type ChannelDetailsActionItemProps,
} from './parts/ChannelDetailsActionItem';
import { ChannelDetailsContent, type ChannelDetailsProps } from './screen/ChannelDetails';
import {
  ChannelDetailsActionsSection,
  type ChannelDetailsActionsSectionProps,
} from './screen/ChannelDetailsActionsSection';
import {
  ChannelDetailsMemberSection,
  type ChannelDetailsMemberSectionProps,
} from './screen/ChannelDetailsMemberSection';
import { ChannelDetailsNavHeader, type ChannelDetailsNavHeaderProps } from './screen/ChannelDetailsNavHeader';
import {
  ChannelDetailsNavigationSection,
  type ChannelDetailsNavigationSectionProps,
} from './screen/ChannelDetailsNavigationSection';
import { ChannelDetailsProfile } from './screen/ChannelDetailsProfile';

/**
 * The keys are the names that components destructure from the components context, so renaming one
 * means changing each place that reads it. Where Piece has a second argument, it names props of
 * the component in the first.
 */
export interface ChannelDetailsSlots {
  /**
   * Used twice by the member section: as text in the card's header, with a style, and as an icon
   * in the modal's header, without one. A replacement has to cope with a missing style.
   */
  ChannelAddMembersButton: Piece<ChannelAddMembersButtonProps, 'style' | 'testID' | 'variant'>;
  ChannelAddMembersForm: Piece<ChannelAddMembersFormProps, 'onClose'>;
  ChannelAddMembersFormContent: Piece<ChannelAddMembersFormContentProps>;
  ChannelAddMembersFormHeader: ComponentType<ChannelAddMembersFormHeaderProps>;
  /**
   * The actions section gives it either onPress or a trailing switch, depending on the item, so a
   * replacement has to handle both forms.
   */
  ChannelDetailsActionItem: ComponentType<ChannelDetailsActionItemProps>;
  /**
   * The screen renders it without props, so the default action items apply and no dismiss callback
   * is set. A component placed here can render the section with its own.
   */
  ChannelDetailsActionsSection: Piece<ChannelDetailsActionsSectionProps>;
  /** The kit's own stands in for an empty one. */
  ChannelDetailsContent: ComponentType<ChannelDetailsProps> | null;
  /**
   * Appears in the header's action place, for groups and not for direct chats.
   */
  ChannelDetailsEditButton: Piece<ChannelDetailsEditButtonProps>;
  /**
   * Rendered without props by the screen, which means the section opens its own modal for the full
   * list.
   */
  ChannelDetailsMemberSection: Piece<ChannelDetailsMemberSectionProps>;
  /**
   * The screen passes these two and no title, so the default title shows. Both can be undefined:
   * action in a direct chat, onBack when the screen was given none.
   */
  ChannelDetailsNavHeader: Piece<ChannelDetailsNavHeaderProps, 'action' | 'onBack'>;
  ChannelDetailsNavigationSection: Piece<ChannelDetailsNavigationSectionProps>;
  /**
   * Gets no props; a replacement can read the channel from the details context, as the kit's own
   * does.
   */
  ChannelDetailsProfile: ComponentType;
  ChannelEditDetailsForm: Piece<ChannelEditDetailsFormProps, 'onClose'>;
  ChannelEditDetailsFormContent: ComponentType;
  ChannelEditDetailsFormHeader: ComponentType<ChannelEditDetailsFormHeaderProps>;
  ChannelEditImageSheet: ComponentType<ChannelEditImageSheetProps>;
  ChannelEditName: ComponentType;
  ChannelMemberActionsSheet: Piece<ChannelMemberActionsSheetProps, 'member' | 'onClose' | 'visible'>;
  /**
   * The member section passes its select function as onPress, which is how a tap reaches the
   * member sheet. It passes no size.
   */
  ChannelMemberItem: Piece<ChannelMemberItemProps, 'member' | 'onPress' | 'size'>;
  /**
   * Rendered without props as the body of the member section's modal, below the header.
   */
  ChannelMemberList: Piece<ChannelMemberListProps>;
  FileAttachmentItem: Piece<FileAttachmentItemProps, 'attachment' | 'message'>;
  /**
   * Shown by the navigation section for the id "files", without props, as are the media and pinned
   * message lists for theirs.
   */
  FileAttachmentList: Piece<FileAttachmentListProps>;
  MediaItem: ComponentType<MediaItemProps>;
  MediaList: Piece<MediaListProps>;
  PinnedMessageItem: Piece<PinnedMessageItemProps, 'channel' | 'message'>;
  PinnedMessageList: Piece<PinnedMessageListProps>;
  RoleItem: Piece<RoleItemProps, 'role'>;
  RoleList: ComponentType<RoleListProps>;
}

/**
 * The type annotation makes the compiler report a missing or misspelt slot. The shorthand ties
 * each key to the name of its import. ChannelDetailsContent stands here and not ChannelDetails,
 * because the latter looks this slot up itself and would render itself without end.
 */
export const channelDetailsSlots: ChannelDetailsSlots = {
  ChannelAddMembersButton,
  ChannelAddMembersForm,
  ChannelAddMembersFormContent,
  ChannelAddMembersFormHeader,
  ChannelDetailsActionItem,
  ChannelDetailsActionsSection,
  ChannelDetailsContent,
  ChannelDetailsEditButton,
  ChannelDetailsMemberSection,
  ChannelDetailsNavHeader,
  ChannelDetailsNavigationSection,
  ChannelDetailsProfile,
  ChannelEditDetailsForm,
  ChannelEditDetailsFormContent,
  ChannelEditDetailsFormHeader,
  ChannelEditImageSheet,
  ChannelEditName,
  ChannelMemberActionsSheet,
  ChannelMemberItem,
  ChannelMemberList,
  FileAttachmentItem,
  FileAttachmentList,
  MediaItem,
  MediaList,
  PinnedMessageItem,
  PinnedMessageList,
  RoleItem,
  RoleList,
};
