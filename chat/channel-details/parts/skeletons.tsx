/*
 * Draws placeholder rows for lists that are still loading. One generic component lays out the
 * rows, and a thin wrapper for each kind of list hands it that list's part of the theme and a test
 * id. The wrappers take no properties, so they can be given to a list directly as its empty
 * component.
 */
import { StyleSheet, View } from 'react-native';
import type { ChatTheme } from '../../theme/defaultTheme';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { SkeletonBlock } from '../../ui/indicators/SkeletonBlock';
import { square } from '../../ui/shapes';
import { ROW_HEIGHT, row } from '../look';

export interface GenericListLoadingSkeletonProps {
  /**
   * Typed after the user list's part of the theme, so the parts for files, members and pinned
   * messages must have a compatible shape to be passed here.
   */
  skeleton: ChatTheme['userListSkeleton'];
  testID?: string;
}

export function GenericListLoadingSkeleton({ skeleton, testID }: GenericListLoadingSkeletonProps) {
  // Shared by the blocks of every row, so that they all run at the same pace.
  const duration = skeleton.animationTime;
  // The number of rows is fixed at four and does not depend on the room available. Since the rows
  // never move or change, their index is enough as a key. Each theme style follows the default one
  // and wins over it.
  return (
    <View testID={testID}>
      {[0, 1, 2, 3].map((key) => (
        <View key={key} style={[styles.container, skeleton.container]}>
          <View style={[styles.content, skeleton.content]}>
            <SkeletonBlock duration={duration} style={[styles.avatar, skeleton.avatar]} />
            <View style={[styles.texts, skeleton.textContainer]}>
              <SkeletonBlock duration={duration} style={[styles.title, skeleton.title]} />
              <SkeletonBlock duration={duration} style={[styles.subtitle, skeleton.subtitle]} />
            </View>
          </View>
        </View>
      ))}
    </View>
  );
}

GenericListLoadingSkeleton.displayName = 'GenericListLoadingSkeleton';

export function FileAttachmentListLoadingSkeleton() {
  const { fileAttachmentListSkeleton } = useTheme().theme;
  return (
    <GenericListLoadingSkeleton
      skeleton={fileAttachmentListSkeleton}
      testID="file-attachment-list-loading-skeleton"
    />
  );
}

// Set by hand, as are the names of the other skeletons. The braces hold the theme key from which
// the component takes its styles, so the two should change together.
FileAttachmentListLoadingSkeleton.displayName =
  'FileAttachmentListLoadingSkeleton{fileAttachmentListSkeleton}';

/**
 * The member list shows this as long as its first page is loading and it has no items yet.
 */
export function MemberListLoadingSkeleton() {
  const { memberListSkeleton } = useTheme().theme;
  return <GenericListLoadingSkeleton skeleton={memberListSkeleton} testID="member-list-loading-skeleton" />;
}

MemberListLoadingSkeleton.displayName = 'MemberListLoadingSkeleton{memberListSkeleton}';

export function PinnedMessageListLoadingSkeleton() {
  const { pinnedMessageListSkeleton } = useTheme().theme;
  return (
    <GenericListLoadingSkeleton
      skeleton={pinnedMessageListSkeleton}
      testID="pinned-message-list-loading-skeleton"
    />
  );
}

PinnedMessageListLoadingSkeleton.displayName = 'PinnedMessageListLoadingSkeleton{pinnedMessageListSkeleton}';

export function UserListLoadingSkeleton() {
  const { userListSkeleton } = useTheme().theme;
  return <GenericListLoadingSkeleton skeleton={userListSkeleton} testID="user-list-loading-skeleton" />;
}

UserListLoadingSkeleton.displayName = 'UserListLoadingSkeleton{userListSkeleton}';

/**
 * Clips what is drawn inside a block to its rounded corners. `as const` keeps 'hidden' a literal
 * type, which the style sheet's types ask for once this is spread into them.
 */
const block = { borderRadius: primitives.radiusMax, overflow: 'hidden' } as const;

/**
 * The two text blocks have fixed widths, 200 over 80, to suggest a name above a shorter line, next
 * to a 40 by 40 block for the avatar. The minimum height is the `ROW_HEIGHT` that the action rows
 * also use.
 */
const styles = StyleSheet.create({
  container: { minHeight: ROW_HEIGHT, paddingHorizontal: primitives.spacingMd },
  content: { ...row, gap: primitives.spacingSm, paddingVertical: primitives.spacingXs },
  avatar: { ...block, ...square(40) },
  texts: { gap: primitives.spacingXs },
  title: { ...block, height: 16, width: 200 },
  subtitle: { ...block, height: 12, width: 80 },
});
