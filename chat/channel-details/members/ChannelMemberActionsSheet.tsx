/*
 * Shows a bottom sheet for one channel member, with the member's row as its heading and the
 * available actions beneath. The actions come from useChannelMemberActionItems, which the caller
 * can influence through getChannelMemberActionItems. Lists of members use useMemberSheet, which
 * keeps the chosen member in state and hands back a function to select one and the element to
 * render.
 */
import { useState } from 'react';
import { View } from 'react-native';
import type { Member } from '../../../clients/chat';
import {
  type GetChannelMemberActionItems,
  useChannelMemberActionItems,
} from '../../channel-list/actions/useChannelMemberActionItems';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { BottomSheetModal } from '../../ui/bottom-sheet/BottomSheetModal';
import { DravelBottomSheetModalFlatList } from '../../ui/bottom-sheet/DravelBottomSheetModalFlatList';
import { useChannelDetailsContext } from '../state/ChannelDetailsContext';

export interface ChannelMemberActionsSheetProps {
  getChannelMemberActionItems?: GetChannelMemberActionItems | null;
  member: Member;
  /** Also called as soon as an action starts. */
  onClose: () => void;
  visible: boolean;
}

export function ChannelMemberActionsSheet({
  getChannelMemberActionItems,
  member,
  onClose,
  visible,
}: ChannelMemberActionsSheetProps) {
  const styles = useStyles();
  const { ChannelDetailsActionItem, ChannelMemberItem } = useComponentsContext();
  const { channel } = useChannelDetailsContext();
  // Called before the check on member.user, as a hook must be. A member without a user therefore
  // still opens the sheet, but with nothing in it.
  const items = useChannelMemberActionItems({ channel, getChannelMemberActionItems, member });

  return (
    <BottomSheetModal enableDynamicSizing onClose={onClose} visible={visible}>
      {member.user && (
        <View style={styles.container}>
          <View style={styles.header}>
            <ChannelMemberItem member={member} size="lg" />
          </View>
          <DravelBottomSheetModalFlatList
            contentContainerStyle={styles.actionsList}
            data={items}
            keyExtractor={({ id }) => id}
            renderItem={({ item: { action, Icon, id, label, type } }) => (
              <ChannelDetailsActionItem
                destructive={type === 'destructive'}
                Icon={Icon}
                label={label}
                onPress={() => {
                  // The action isn't awaited, so the sheet closes while a request may still be
                  // running, and the outcome has to be reported elsewhere. If the action throws at
                  // once, the close below isn't reached.
                  action();
                  onClose();
                }}
                testID={`channel-details-member-action-${id}`}
              />
            )}
          />
        </View>
      )}
    </BottomSheetModal>
  );
}

/** The sheet of whoever was last given to `select`, until it closes. */
export function useMemberSheet() {
  // The caller must render the returned sheet itself. It is undefined until a member is selected,
  // so nothing is mounted before then.
  const { ChannelMemberActionsSheet: Sheet } = useComponentsContext();
  // Holds the object passed to select, so a newer object for the same person isn't picked up until
  // it is selected again. Closing sets it to undefined, which unmounts the sheet; that is why
  // visible can be constantly true. Selecting B while A is open gives the same sheet a new member.
  const [member, select] = useState<Member>();
  return { select, sheet: member && <Sheet member={member} onClose={() => select(undefined)} visible /> };
}

/**
 * The container may shrink, so that a long list of actions has to fit the sheet's height and
 * doesn't push past it.
 */
const useStyles = createStyles(({ channelDetails: { memberActionsSheet } }) => ({
  container: { flexShrink: 1, paddingHorizontal: primitives.spacingXxs, ...memberActionsSheet.container },
  header: { paddingHorizontal: primitives.spacingXxs, ...memberActionsSheet.header },
  actionsList: { paddingBottom: primitives.spacingMd, ...memberActionsSheet.actionsList },
}));
