export {
  ChannelDetailsEditButton,
  type ChannelDetailsEditButtonProps,
  ChannelEditDetailsForm,
  ChannelEditDetailsFormHeader,
  type ChannelEditDetailsFormHeaderProps,
  type ChannelEditDetailsFormProps,
} from './edit/ChannelEditDetailsForm';
export { ChannelEditDetailsFormContent, ChannelEditName } from './edit/ChannelEditDetailsFormContent';
export { ChannelEditImageSheet, type ChannelEditImageSheetProps } from './edit/ChannelEditImageSheet';
export { useEditChannelImage } from './edit/useEditChannelImage';
export {
  type AttachmentListEntry,
  type FileAttachmentListSection,
  useFileAttachmentListSections,
  useMediaList,
} from './lists/entries';
export { FileAttachmentItem, type FileAttachmentItemProps } from './lists/FileAttachmentItem';
export {
  FileAttachmentList,
  type FileAttachmentListProps,
  FileAttachmentListSectionHeader,
} from './lists/FileAttachmentList';
export { MediaItem, type MediaItemPress, type MediaItemProps } from './lists/MediaItem';
export { MediaList, MediaListLoadingSkeleton, type MediaListProps } from './lists/MediaList';
export { PinnedMessageItem, type PinnedMessageItemProps } from './lists/PinnedMessageItem';
export { PinnedMessageList, type PinnedMessageListProps } from './lists/PinnedMessageList';
export {
  AddMemberSearchResultItem,
  type AddMemberSearchResultItemProps,
} from './members/AddMemberSearchResultItem';
export {
  ChannelAddMembersButton,
  type ChannelAddMembersButtonProps,
  ChannelAddMembersForm,
  ChannelAddMembersFormContent,
  type ChannelAddMembersFormContentProps,
  ChannelAddMembersFormHeader,
  type ChannelAddMembersFormHeaderProps,
  type ChannelAddMembersFormProps,
} from './members/ChannelAddMembersForm';
export {
  ChannelMemberActionsSheet,
  type ChannelMemberActionsSheetProps,
} from './members/ChannelMemberActionsSheet';
export {
  ChannelMemberItem,
  type ChannelMemberItemProps,
  useUserActivityStatus,
} from './members/ChannelMemberItem';
export { ChannelMemberList, type ChannelMemberListProps } from './members/ChannelMemberList';
export {
  type GetMemberRoles,
  type MemberRoleLabel,
  RoleItem,
  type RoleItemProps,
  RoleList,
  type RoleListProps,
  useMemberRoles,
} from './members/roles';
export {
  ChannelDetailsActionItem,
  type ChannelDetailsActionItemProps,
} from './parts/ChannelDetailsActionItem';
export {
  FileAttachmentListLoadingSkeleton,
  MemberListLoadingSkeleton,
  PinnedMessageListLoadingSkeleton,
  UserListLoadingSkeleton,
} from './parts/skeletons';
export { ChannelDetails, ChannelDetailsContent, type ChannelDetailsProps } from './screen/ChannelDetails';
export {
  ChannelDetailsActionsSection,
  type ChannelDetailsActionsSectionProps,
  useChannelDetailsActionItems,
} from './screen/ChannelDetailsActionsSection';
export {
  ChannelDetailsMemberSection,
  type ChannelDetailsMemberSectionProps,
  type ChannelDetailsMembersPreview,
  DEFAULT_VISIBLE_MEMBER_COUNT,
  useChannelDetailsMembersPreview,
} from './screen/ChannelDetailsMemberSection';
export { ChannelDetailsNavHeader, type ChannelDetailsNavHeaderProps } from './screen/ChannelDetailsNavHeader';
export {
  type ChannelDetailsNavigationItem,
  ChannelDetailsNavigationSection,
  type ChannelDetailsNavigationSectionProps,
  type GetChannelDetailsNavigationItems,
  getChannelDetailsNavigationItems,
  useChannelDetailsNavigationItems,
} from './screen/ChannelDetailsNavigationSection';
export { ChannelDetailsProfile, useChannelDetailsMemberStatusText } from './screen/ChannelDetailsProfile';
export {
  ChannelAddMembersContext,
  type ChannelAddMembersContextValue,
  ChannelAddMembersProvider,
  type ChannelAddMembersProviderProps,
  useChannelAddMembersContext,
} from './state/ChannelAddMembersContext';
export {
  ChannelDetailsContext,
  ChannelDetailsContextProvider,
  type ChannelDetailsContextValue,
  useChannelDetailsContext,
} from './state/ChannelDetailsContext';
export {
  ChannelEditDetailsContext,
  type ChannelEditDetailsContextValue,
  ChannelEditDetailsProvider,
  type ChannelEditOptions,
  useChannelEditDetailsContext,
} from './state/ChannelEditDetailsContext';
export {
  type EditChannelDetailsState,
  type EditChannelDetailsStore,
  type EditChannelImageAction,
  useAreChannelDetailsEdited,
  useIsImageEdited,
  useIsNameEdited,
} from './state/EditChannelDetailsStore';
export {
  ChannelFileAttachmentListContext,
  type ChannelFileAttachmentListContextValue,
  ChannelFileAttachmentListProvider,
  ChannelMediaListContext,
  type ChannelMediaListContextValue,
  ChannelMediaListProvider,
  ChannelMemberListContext,
  type ChannelMemberListContextValue,
  ChannelMemberListProvider,
  ChannelPinnedMessageListContext,
  type ChannelPinnedMessageListContextValue,
  ChannelPinnedMessageListProvider,
  useChannelFileAttachmentListContext,
  useChannelMediaListContext,
  useChannelMemberListContext,
  useChannelPinnedMessageListContext,
} from './state/listContexts';
