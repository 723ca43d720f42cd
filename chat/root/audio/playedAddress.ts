import { type DravelChat, getAttachmentPreviewUrl, type MessageAttachment } from '../../../clients/chat';

/**
 * Under which a sound's player is known. An own message's address turns remote once it is sent: with a new player, the
 * old one would play on unseen.
 */
export function playedAddress({ uploadManager }: DravelChat, sound: MessageAttachment): string {
  const address = getAttachmentPreviewUrl(sound, sound.asset_url) ?? '';
  return uploadManager.localCopyOf(address) ?? address;
}
