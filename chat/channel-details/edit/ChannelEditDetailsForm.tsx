/*
 * Draws the button that opens the channel edit form, and the form itself. The button is shown when
 * the user may edit the channel, and hands FormButton a function that renders the form with a way
 * to close it. The form sets up the edit context around its header, content and notifications, so
 * the header's confirm button submits the same store that the content changes. Form, header and
 * content are read from the components context, so a replacement given there is used here too.
 */
import type { StyleProp, ViewStyle } from 'react-native';
import { useCanEditChannel } from '../../channel-list/actions/channelFacts';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { NotificationList } from '../../ui/notifications/NotificationList';
import { FormButton } from '../parts/ChannelDetailsModal';
import { FormHeader } from '../parts/FormHeader';
import { useChannelDetailsContext } from '../state/ChannelDetailsContext';
import {
  ChannelEditDetailsProvider,
  type ChannelEditOptions,
  useChannelEditDetailsContext,
} from '../state/ChannelEditDetailsContext';
import { useAreChannelDetailsEdited } from '../state/EditChannelDetailsStore';

export interface ChannelDetailsEditButtonProps {
  /** Called in place of opening the form. */
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
}

export interface ChannelEditDetailsFormHeaderProps {
  onClose: () => void;
}

/**
 * Apart from onClose, which goes to the header, the fields are passed on to
 * ChannelEditDetailsProvider as its options.
 */
export type ChannelEditDetailsFormProps = ChannelEditDetailsFormHeaderProps & ChannelEditOptions;

const useEditLabel = () => useTranslationContext().t('channelDetails.editChannel.label', 'Edit');

export function ChannelDetailsEditButton(props: ChannelDetailsEditButtonProps) {
  const label = useEditLabel();
  const { ChannelEditDetailsForm: Form } = useComponentsContext();
  if (!useCanEditChannel(useChannelDetailsContext().channel)) return null;
  // The caller's props are spread first, so the fixed label, size and test id win over them, while
  // onPress and style reach FormButton.
  return (
    <FormButton
      {...props}
      accessibilityLabelKey="channelDetails.editChannel.accessibilityLabel"
      formTitle={label}
      label={label}
      renderForm={(onClose) => <Form onClose={onClose} />}
      size="md"
      testID="channel-details-edit-button"
    />
  );
}

export function ChannelEditDetailsFormHeader({ onClose }: ChannelEditDetailsFormHeaderProps) {
  const { t } = useTranslationContext();
  const { store, submit } = useChannelEditDetailsContext();
  // Two hooks are called inside this JSX. That holds while nothing returns earlier; an early
  // return above would change the number of hooks between renders, which React forbids.
  return (
    <FormHeader
      accessibilityLabel={t('channelDetails.editChannel.confirm.accessibilityLabel', 'Confirm edit channel')}
      canSubmit={useAreChannelDetailsEdited(store)}
      onClose={onClose}
      submit={submit}
      testID="channel-details-edit-confirm-button"
      title={useEditLabel()}
    />
  );
}

export function ChannelEditDetailsForm({ onClose, ...options }: ChannelEditDetailsFormProps) {
  const { ChannelEditDetailsFormContent: Content, ChannelEditDetailsFormHeader: Header } =
    useComponentsContext();
  // A channel without a cid gets no form and no provider, so no edit state is set up for it. Both
  // context hooks stand before the return and run either way.
  if (!useChannelDetailsContext().channel.cid) return null;
  return (
    <ChannelEditDetailsProvider {...options}>
      <Header onClose={onClose} />
      <Content />
      <NotificationList />
    </ChannelEditDetailsProvider>
  );
}
