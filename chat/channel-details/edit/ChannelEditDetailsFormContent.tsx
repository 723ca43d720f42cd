/*
 * Shows the editable part of the form: the avatar with its upload button, the name field and the
 * picture sheet. Name and picture live in the edit store, while this component holds whether the
 * sheet is open. A choice in the sheet is first recorded in the store as pendingAction; once the
 * sheet is closed, an effect here carries it out and writes the result to updatedImage, from which
 * the avatar draws its preview.
 */
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { useStableCallback } from '../../root/useStableCallback';
import { useStateStore } from '../../root/useStateStore';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { ChannelAvatar } from '../../ui/avatar/ChannelAvatar';
import { Button } from '../../ui/button/Button';
import { Input } from '../../ui/inputs/Input';
import { useChannelDetailsContext } from '../state/ChannelDetailsContext';
import { useChannelEditDetailsContext } from '../state/ChannelEditDetailsContext';
import type { EditChannelDetailsState, EditChannelImageAction } from '../state/EditChannelDetailsStore';
import { useEditChannelImage } from './useEditChannelImage';

const selectName = ({ currentName }: EditChannelDetailsState) => currentName;
/**
 * updatedImage has three cases: undefined shows no preview, null is a picture that was reset, and
 * a file is a new picture.
 */
const selectPicture = ({ pendingAction, updatedImage }: EditChannelDetailsState) => ({
  pendingAction,
  updatedImage,
});

export function ChannelEditName() {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const { store } = useChannelEditDetailsContext();
  return (
    <Input
      accessibilityLabel={t('channelDetails.editChannel.name.accessibilityLabel', 'Channel name')}
      autoCapitalize="words"
      autoCorrect={false}
      containerStyle={styles.nameInput}
      helperText={false}
      onChangeText={(name) => store.setCurrentName(name)}
      placeholder={t('channelDetails.editChannel.name.placeholder', 'Channel name')}
      returnKeyType="done"
      testID="channel-edit-name-input"
      value={useStateStore(store.state, selectName)}
      variant="outline"
    />
  );
}

/** A phone cannot show a picker over a sheet that is closing, so what was chosen waits until that has gone. */
function usePendingAction(action: EditChannelImageAction | null, isSheetOpen: boolean) {
  const { store } = useChannelEditDetailsContext();
  const { pickImageFromNativePicker, takePhoto } = useEditChannelImage();
  // The callback reads the store and the picker functions of the latest render, yet can stand in
  // the effect's dependencies without rerunning it on each render.
  const run = useStableCallback(async (chosen: EditChannelImageAction) => {
    // Cleared before anything is awaited. If 'camera' stayed in the store, opening and closing the
    // sheet again without a choice would rerun the effect and start the camera once more.
    store.setPendingAction(null);
    // Null rather than undefined, since the avatar treats undefined as no change. After a reset,
    // isPreview is true and previewUri is undefined, so the old picture is not previewed.
    if (chosen === 'reset') return store.setUpdatedImage(null);
    const file = await (chosen === 'camera' ? takePhoto() : pickImageFromNativePicker());
    // Nothing picked leaves the store as it was, so a picture chosen earlier survives a cancelled
    // second try.
    if (file) store.setUpdatedImage(file);
  });
  // Waits for both conditions, in whichever order they come. With 'library' recorded while the
  // sheet is open, nothing happens; when isSheetOpen turns false the effect runs again and opens
  // the picker.
  useEffect(() => {
    // The effect cannot await, so a rejection is caught here. The action has been cleared by then,
    // so a failure is logged and not retried, and updatedImage keeps its value.
    if (action && !isSheetOpen)
      run(action).catch((error) => console.warn('No picture could be picked', error));
  }, [action, isSheetOpen, run]);
}

export function ChannelEditDetailsFormContent() {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const { ChannelEditImageSheet, ChannelEditName: Name } = useComponentsContext();
  const { channel } = useChannelDetailsContext();
  const { pendingAction, updatedImage } = useStateStore(
    useChannelEditDetailsContext().store.state,
    selectPicture,
  );
  const [isSheetOpen, setSheetOpen] = useState(false);
  // Called here and not in the sheet, so that the work does not depend on the sheet's content
  // staying mounted after it closes.
  usePendingAction(pendingAction, isSheetOpen);

  return (
    <View style={styles.container}>
      <View style={styles.avatarSection}>
        <ChannelAvatar
          channel={channel}
          isPreview={updatedImage !== undefined}
          previewUri={updatedImage?.uri}
          showBorder={false}
          size="2xl"
        />
        <Button
          accessibilityLabelKey="channelDetails.editChannel.upload.accessibilityLabel"
          label={t('channelDetails.editChannel.upload.label', 'Upload')}
          onPress={() => setSheetOpen(true)}
          size="sm"
          style={styles.uploadButton}
          testID="channel-edit-upload-button"
          type="ghost"
          variant="primary"
        />
      </View>
      <Name />
      <ChannelEditImageSheet onClose={() => setSheetOpen(false)} visible={isSheetOpen} />
    </View>
  );
}

/**
 * Theme values are spread last and override the defaults above them. The name field has no
 * defaults of its own here.
 */
const useStyles = createStyles(({ channelDetails: { editChannel } }) => ({
  container: {
    flex: 1,
    gap: primitives.spacingXl,
    paddingHorizontal: primitives.spacingMd,
    paddingTop: primitives.spacingXl,
    ...editChannel.container,
  },
  avatarSection: { alignItems: 'center', gap: primitives.spacingXs, ...editChannel.avatarSection },
  uploadButton: { width: 'auto', ...editChannel.uploadButton },
  nameInput: editChannel.nameInput,
}));
