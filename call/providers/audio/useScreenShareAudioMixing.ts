import { useEffect, useState } from 'react';
import { hasScreenShare } from '../../../clients/call';
import { useLocalParticipant } from '../bindings/callStateHooks';
import { useCall } from '../bindings/contexts';
import { useObservable } from '../bindings/useObservable';
import { ScreenShareAudioMix } from './ScreenShareAudioMix';

/** While the user shares their screen with its sound, that sound is mixed into what they publish. */
export function useScreenShareAudioMixing(): void {
  const [mix] = useState(() => new ScreenShareAudioMix());
  const me = useLocalParticipant();
  const isSharing = me !== undefined && hasScreenShare(me);
  const isAudioWanted = useObservable(useCall()?.screenShare.state.audioEnabled$, false);

  useEffect(() => mix.want(isSharing && isAudioWanted), [mix, isSharing, isAudioWanted]);
  useEffect(() => () => mix.end(), [mix]);
}
