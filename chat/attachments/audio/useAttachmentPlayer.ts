import { isVoiceRecordingAttachment } from '../../../clients/chat';
import { requesterOf } from '../../root/audio/AudioPlayerPool';
import { defaultHandlePlaybackStarted, markPlayedMessage } from '../../root/audio/markPlayed';
import { playedAddress } from '../../root/audio/playedAddress';
import { useAudioPlayer } from '../../root/audio/useAudioPlayer';
import { useChannelContext } from '../../root/contexts/ChannelContext';
import { useChatConfigContext } from '../../root/contexts/ChatConfigContext';
import { useChatContext } from '../../root/contexts/ChatContext';
import type { AudioAttachmentProps } from './AudioAttachment';

/** The pool's player of a card's file, and the address that it plays. */
export function useAttachmentPlayer({ isPreview, item, message }: AudioAttachmentProps) {
  const { channel } = useChannelContext();
  const { client } = useChatContext();
  const handlePlaybackStarted = useChatConfigContext().handlePlaybackStarted ?? defaultHandlePlaybackStarted;

  // Each draw gives the player its own, since a row may show another message by the time a slow sound starts.
  const onPlaybackStarted = (): boolean => {
    const markPlayed = () => markPlayedMessage(channel, message?.id);
    return message ? handlePlaybackStarted({ attachment: item, markPlayed, message, player }) : true;
  };

  const uri = playedAddress(client, item);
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
