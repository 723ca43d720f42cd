import { Text } from 'react-native';
import { type CallThemeStyle, HangUpCallButton, translations } from '../../../call';
import { type ComponentOverrides, Draveli18n, defaultTheme, type ThemeStyle } from '../../../chat';

// In each area of the kits one piece, one text and one colour are the club's own.

const color = '#8a1c5b';
const own = (text: string) => () => <Text>{text}</Text>;

export const pieces: ComponentOverrides = {
  ChannelPreviewStatus: own('Open to members'),
  InlineDateSeparator: own('A club day'),
  MessageContentTopView: own('Said in the club'),
  MessageComposerTrailingView: own('Be kind'),
  FileAttachmentIcon: own('Paper'),
  MessageReactionPicker: own('The club does not react'),
  PollHeader: own('The club votes'),
  ChannelDetailsProfile: own('Since 1921'),
};

export const i18n = new Draveli18n({
  translations: {
    'common.you.label': 'Myself',
    'common.waitingForNetwork.text': 'No line to the club',
    'message.edited.text': 'Put right',
    'autoCompleteInput.placeholder': 'Write to the club',
    'attachment.unsupported.title': 'Too new for the club',
    'message.copyMessage.label': 'Take a copy',
    'poll.viewResults.label': 'Who won?',
    'channelDetails.header.contactInfo.title': 'About the club',
  },
});

/** Buttons and marks follow this one colour, in the light and in the dark. */
export const theme = { ...defaultTheme, semantics: { accentPrimary: color } };

export const style: ThemeStyle = {
  channelPreview: { messageDeliveryStatus: { text: { color } } },
  messageList: { errorNotificationText: { color } },
  messageItemView: { footer: { editedText: { color } }, unsupportedAttachment: { title: { color } } },
  messageComposer: { inputBox: { color } },
  messageMenu: { actionListItem: { title: { color } } },
  poll: { message: { option: { text: { color } } } },
  channelDetails: { header: { title: { color } } },
};

export const callTexts = { en: { ...translations.en, 'Calling...': 'Ringing the club' } };
export const callStyle: CallThemeStyle = { outgoingCall: { callingText: { color } } };

export const ClubCallControls = () => (
  <>
    <Text>The club talks</Text>
    <HangUpCallButton />
  </>
);
