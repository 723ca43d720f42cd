import { useEffect, useState } from 'react';
import { BehaviorSubject } from 'rxjs';
import { pictureInPicture } from '../../../platform';

/** Whether the call is shown in picture-in-picture. */
export const isInPiPMode$ = new BehaviorSubject(false);

/** Whether the in-call screen on show forbids it. */
export const disablePiPMode$ = new BehaviorSubject(false);

// Unless the screens know, the small window is filled by controls, and shows the chats once the call is over.
pictureInPicture.onChange((isActive) => isInPiPMode$.next(isActive));

export function useIsInPiPMode(): boolean {
  const [isInPiPMode, setIsInPiPMode] = useState(() => !isInPiPMode$.hasError && isInPiPMode$.value);
  useEffect(() => {
    const subscription = isInPiPMode$.subscribe({
      next: setIsInPiPMode,
      error(error) {
        console.log('An error occurred while reading isInPiPMode$', error);
        setIsInPiPMode(false);
      },
    });
    return () => subscription.unsubscribe();
  }, []);
  return isInPiPMode;
}
