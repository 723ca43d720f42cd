import { useEffect, useState } from 'react';

/**
 * For a modal that may go while an alert stands over it. Nothing under an alert can take the focus, and the alert
 * would later hand it to a button that is gone: so what opened the modal gets it when the alert closes.
 */
export function useFocusBackAfterAlert(): void {
  const [opener] = useState(() => document.activeElement);
  useEffect(
    () => () =>
      document.querySelector('dialog.system-alert')?.addEventListener('close', () => {
        const isFocusLost = document.activeElement === document.body;
        if (isFocusLost && opener instanceof HTMLElement) opener.focus({ preventScroll: true });
      }),
    [opener],
  );
}
