/*
 * Draws the card of an animated image in a message. An attachment with actions becomes a private
 * card with a preview and one button per action, and any other becomes a pressable card coloured
 * by the message's side. Props win over the message context, and whatever this component does not
 * use itself is passed on to the pressable.
 */
import { useRef } from 'react';
import { Text, View } from 'react-native';
import type { MessageAttachment } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { type MessageContextValue, useMessageContext } from '../../root/contexts/MessageContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { components } from '../../theme/tokens/components';
import { primitives } from '../../theme/tokens/primitives';
import { Button } from '../../ui/button/Button';
import { AttachmentPressable, type AttachmentPressProps } from '../AttachmentPressable';
import { CARD_WIDTH, cardTitle } from '../cardStyles';
import { GiphyImage } from './GiphyImage';

/** Whatever is left out is the message's or its channel's. */
export interface GiphyProps
  extends AttachmentPressProps,
    Partial<Pick<MessageContextValue, 'handleAction' | 'isMyMessage'>> {
  attachment: MessageAttachment;
  giphyVersion?: string;
}

/** The answer to a command, which its sender alone sees until one of the service's actions is chosen. */
function ActionCard({ attachment, giphyVersion, handleAction }: GiphyProps) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const { icons } = useComponentsContext();
  // The icon takes a plain colour as its fill, so the theme's value is read directly and not
  // through a style.
  const { chatTextOutgoing } = useTheme().theme.semantics;
  // Holds the value of the latest action still waiting for its answer. A ref is needed because two
  // taps can arrive before any render.
  const underWay = useRef<string>(undefined);

  async function act(name: string, value: string) {
    // The second half of a double tap would send the picture twice.
    if (!name || !value || underWay.current === value) return;
    // Only the same value is held back: Send followed by Cancel calls the handler twice, Send
    // followed by Send once.
    underWay.current = value;
    // Catching the rejection lets the next line run, so a failed action can be tried again.
    // Without a handler the whole chain is skipped and the mark is cleared as well.
    await handleAction?.(name, value).catch(console.warn);
    underWay.current = undefined;
  }

  return (
    <View style={[styles.asking, styles.frame]} testID="giphy-action-attachment">
      <View style={styles.header}>
        <icons.EyeOpen fill={chatTextOutgoing} height={16} width={16} />
        <Text style={styles.headerText}>
          {t('attachment.giphy.onlyVisibleToYou.text', 'Only visible to you')}
        </Text>
      </View>
      <GiphyImage attachment={attachment} giphyVersion={giphyVersion} preview />
      <View style={styles.actions}>
        {attachment.actions?.map(({ name, text, value }) => (
          <Button
            key={`${name}:${value}`}
            label={text}
            onPress={() => act(name, value)}
            size="sm"
            style={styles.action}
            testID={`${value}-action-button`}
            type="ghost"
            variant={text === 'Send' ? 'primary' : 'secondary'}
          />
        ))}
      </View>
    </View>
  );
}

/** The card of an animated image. */
export function Giphy(props: GiphyProps) {
  const styles = useStyles();
  const ofMessage = useMessageContext();
  // The defaults apply only to undefined, so an explicit false for isMyMessage still gives the
  // incoming colours in an own message.
  const {
    attachment,
    giphyVersion,
    handleAction = ofMessage.handleAction,
    isMyMessage = ofMessage.isMyMessage,
    ...overrides
  } = props;
  // The addresses inside the renditions do not count here: an attachment with neither of these two
  // draws nothing, even if it has actions.
  if (!attachment.image_url && !attachment.thumb_url) return null;
  // An empty list of actions also leads here and gives a card without buttons. The resolved
  // handler is passed on because that card does not read the message context itself.
  if (attachment.actions) return <ActionCard {...props} handleAction={handleAction} />;

  return (
    <AttachmentPressable
      emitter="giphy"
      overrides={overrides}
      style={[isMyMessage ? styles.outgoing : styles.incoming, styles.frame]}
      testID="giphy-attachment"
    >
      <GiphyImage attachment={attachment} giphyVersion={giphyVersion} />
    </AttachmentPressable>
  );
}

Giphy.displayName = 'Giphy{messageItemView{giphy}}';

/**
 * The theme's parts are spread last in each entry, so they override the defaults before them.
 */
const useStyles = createStyles(({ messageItemView: { giphy }, semantics }) => ({
  action: { minHeight: components.buttonHitTargetMinHeight, width: 'auto', ...giphy.actionButton },
  actions: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    gap: primitives.spacingXs,
    justifyContent: 'center',
    ...giphy.actionButtonContainer,
  },
  asking: { backgroundColor: semantics.chatBgOutgoing },
  frame: { borderRadius: primitives.radiusLg, maxWidth: CARD_WIDTH, overflow: 'hidden', ...giphy.container },
  header: {
    alignItems: 'center',
    flexDirection: 'row',
    gap: primitives.spacingXs,
    paddingHorizontal: primitives.spacingSm,
    paddingVertical: primitives.spacingXs,
    ...giphy.header,
  },
  headerText: { ...cardTitle, color: semantics.chatTextOutgoing, ...giphy.giphyHeaderText },
  incoming: { backgroundColor: semantics.chatBgAttachmentIncoming },
  outgoing: { backgroundColor: semantics.chatBgAttachmentOutgoing },
}));
