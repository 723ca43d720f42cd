/**
 * Reads the other phone's description as if it asked for lost sound to be sent again, as it does for lost pictures. Both
 * then ask and answer. Opus's own correction covers speech only, and only in part.
 */
export const withSoundSentAgain = (sdp: string) =>
  sdp.replace(/^a=rtpmap:(\d+) opus\/.*(\r?\n)/gim, '$&a=rtcp-fb:$1 nack$2');
