/*
 * Offers the ways to change the channel picture in a bottom sheet: take a photo, choose one, or
 * reset it. Pressing a row does none of this itself; it dismisses the sheet and records the chosen
 * action in the edit store, where the form content picks it up. The same store decides whether the
 * reset row is listed.
 */
import { View } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useBottomSheetContext } from '../../root/contexts/BottomSheetContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { useStateStore } from '../../root/useStateStore';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { BottomSheetModal } from '../../ui/bottom-sheet/BottomSheetModal';
import { DravelBottomSheetModalFlatList } from '../../ui/bottom-sheet/DravelBottomSheetModalFlatList';
import { CloseButton } from '../../ui/button/CloseButton';
import { TitleBar } from '../parts/TitleBar';
import { useChannelEditDetailsContext } from '../state/ChannelEditDetailsContext';
import type { EditChannelDetailsState } from '../state/EditChannelDetailsStore';

export interface ChannelEditImageSheetProps {
  onClose: () => void;
  visible: boolean;
}

/**
 * True when the channel began with a picture or a new one has been picked. With no initial
 * picture, picking a file brings the reset row and resetting (updatedImage null) removes it; with
 * an initial picture the row stays in both cases.
 */
const selectCanReset = ({ initialImage, updatedImage }: EditChannelDetailsState) =>
  Boolean(initialImage || updatedImage);

function Content() {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const { ChannelDetailsActionItem, icons } = useComponentsContext();
  // The two ways out differ: the close button calls close and leaves pendingAction alone, so no
  // action follows, while a row passes dismiss a callback that records its action.
  const { close, dismiss } = useBottomSheetContext();
  const { store } = useChannelEditDetailsContext();
  const canReset = useStateStore(store.state, selectCanReset);
  // The const assertion keeps each action as its literal, such as 'camera'. Widened to string, it
  // would no longer fit the union type of the store's action. A new row needs an action that the
  // form content handles too, since there whatever is neither 'reset' nor 'camera' opens the
  // picker.
  const rows = [
    {
      action: 'camera',
      Icon: icons.Camera,
      id: 'take-photo',
      label: t('channelDetails.editImageSheet.takePhoto.label', 'Take Photo'),
      testID: 'channel-edit-picture-take-photo',
    },
    {
      action: 'library',
      Icon: icons.Picture,
      id: 'choose-image',
      label: t('channelDetails.editImageSheet.chooseImage.label', 'Choose Image'),
      testID: 'channel-edit-picture-choose-image',
    },
    {
      action: 'reset',
      Icon: icons.Delete,
      id: 'reset-picture',
      label: t('channelDetails.editImageSheet.resetPicture.label', 'Reset Picture'),
      testID: 'channel-edit-picture-reset',
    },
  ] as const;

  return (
    <View style={styles.container}>
      <TitleBar
        start={
          <CloseButton
            accessibilityLabelKey="channelDetails.editImageSheet.close.accessibilityLabel"
            onPress={() => close()}
            testID="channel-edit-picture-sheet-close-button"
          />
        }
        style={styles.header}
        title={t('channelDetails.editImageSheet.title', 'Edit Group Picture')}
        titleStyle={styles.headerTitle}
      />
      <DravelBottomSheetModalFlatList
        contentContainerStyle={styles.actionsList}
        data={rows.filter(({ action }) => canReset || action !== 'reset')}
        keyExtractor={({ id }) => id}
        renderItem={({ item: { action, Icon, label, testID } }) => (
          <ChannelDetailsActionItem
            destructive={action === 'reset'}
            Icon={Icon}
            label={label}
            onPress={() => dismiss(() => store.setPendingAction(action))}
            testID={testID}
          />
        )}
      />
    </View>
  );
}

/**
 * Content is a component of its own because it reads the bottom sheet's context. Hooks called at
 * this level would run above BottomSheetModal and could not see what it provides to its children.
 */
export function ChannelEditImageSheet(props: ChannelEditImageSheetProps) {
  return (
    <BottomSheetModal {...props} enableDynamicSizing>
      <Content />
    </BottomSheetModal>
  );
}

/**
 * The container may shrink, so that a long list can scroll within a sheet of limited height
 * instead of pushing past it.
 */
const useStyles = createStyles(({ channelDetails: { editImageSheet } }) => ({
  container: { flexShrink: 1, ...editImageSheet.container },
  header: editImageSheet.header,
  headerTitle: editImageSheet.headerTitle,
  actionsList: {
    paddingBottom: primitives.spacingMd,
    paddingHorizontal: primitives.spacingXxs,
    ...editImageSheet.actionsList,
  },
}));
