import { getAttachmentPreviewUrl, isVoiceRecordingAttachment } from '../../../clients/chat';
import { requesterOf } from '../../root/audio/AudioPlayerPool';
import { defaultHandlePlaybackStarted, markPlayedMessage } from '../../root/audio/markPlayed';
import { useAudioPlayer } from '../../root/audio/useAudioPlayer';
import { useChannelContext } from '../../root/contexts/ChannelContext';
import { useChatConfigContext } from '../../root/contexts/ChatConfigContext';
import { useChatContext } from '../../root/contexts/ChatContext';
import type { AudioAttachmentProps } from './AudioAttachment';

/** The pool's player of a card's file, and the address that it plays. */
export function useAttachmentPlayer({ isPreview, item, message }: AudioAttachmentProps) {
  const { channel } = useChannelContext();
  const { uploadManager } = useChatContext().client;
  const handlePlaybackStarted = useChatConfigContext().handlePlaybackStarted ?? defaultHandlePlaybackStarted;

  // Each draw gives the player its own, since a row may show another message by the time a slow sound starts.
  const onPlaybackStarted = (): boolean => {
    const markPlayed = () => markPlayedMessage(channel, message?.id);
    return message ? handlePlaybackStarted({ attachment: item, markPlayed, message, player }) : true;
  };

  const address = getAttachmentPreviewUrl(item, item.asset_url) ?? '';
  // An own message's address turns remote once it is sent. With a new player, the old one would play on unseen.
  const uri = uploadManager.localCopyOf(address) ?? address;
  const player = useAudioPlayer({
    duration: item.duration ?? item.custom?.duration,
    mimeType: item.custom?.mime_type,
    onPlaybackStarted: isPreview ? undefined : onPlaybackStarted,
    requester: isPreview ? 'preview' : message && requesterOf(message),
    type: isVoiceRecordingAttachment(item) ? 'voiceRecording' : 'audio',
    uri,
  });
  return { player, uri };
}
