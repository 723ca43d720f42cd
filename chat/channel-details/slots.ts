import type { ComponentType } from 'react';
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

export interface ChannelDetailsSlots {
  ChannelAddMembersButton: ComponentType<ChannelAddMembersButtonProps>;
  ChannelAddMembersForm: ComponentType<ChannelAddMembersFormProps>;
  ChannelAddMembersFormContent: ComponentType<ChannelAddMembersFormContentProps>;
  ChannelAddMembersFormHeader: ComponentType<ChannelAddMembersFormHeaderProps>;
  ChannelDetailsActionItem: ComponentType<ChannelDetailsActionItemProps>;
  ChannelDetailsActionsSection: ComponentType<ChannelDetailsActionsSectionProps>;
  /** The kit's own stands in for an empty one. */
  ChannelDetailsContent: ComponentType<ChannelDetailsProps> | null;
  ChannelDetailsEditButton: ComponentType<ChannelDetailsEditButtonProps>;
  ChannelDetailsMemberSection: ComponentType<ChannelDetailsMemberSectionProps>;
  ChannelDetailsNavHeader: ComponentType<ChannelDetailsNavHeaderProps>;
  ChannelDetailsNavigationSection: ComponentType<ChannelDetailsNavigationSectionProps>;
  ChannelDetailsProfile: ComponentType;
  ChannelEditDetailsForm: ComponentType<ChannelEditDetailsFormProps>;
  ChannelEditDetailsFormContent: ComponentType;
  ChannelEditDetailsFormHeader: ComponentType<ChannelEditDetailsFormHeaderProps>;
  ChannelEditImageSheet: ComponentType<ChannelEditImageSheetProps>;
  ChannelEditName: ComponentType;
  ChannelMemberActionsSheet: ComponentType<ChannelMemberActionsSheetProps>;
  ChannelMemberItem: ComponentType<ChannelMemberItemProps>;
  ChannelMemberList: ComponentType<ChannelMemberListProps>;
  FileAttachmentItem: ComponentType<FileAttachmentItemProps>;
  FileAttachmentList: ComponentType<FileAttachmentListProps>;
  MediaItem: ComponentType<MediaItemProps>;
  MediaList: ComponentType<MediaListProps>;
  PinnedMessageItem: ComponentType<PinnedMessageItemProps>;
  PinnedMessageList: ComponentType<PinnedMessageListProps>;
  RoleItem: ComponentType<RoleItemProps>;
  RoleList: ComponentType<RoleListProps>;
}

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
