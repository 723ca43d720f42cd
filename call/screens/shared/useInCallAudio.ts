import { useEffect, useState } from 'react';
import { getInCallManager } from '../../providers/audio/callManager';

/** Holds the call's audio session for as long as the view is shown. Only the first `media` counts. */
export function useInCallAudio(media: 'video' | 'audio') {
  const [firstMedia] = useState(media);
  useEffect(() => {
    const manager = getInCallManager();
    manager?.start({ media: firstMedia });
    return () => manager?.stop();
  }, [firstMedia]);
}
