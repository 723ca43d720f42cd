import { useCallback, useState } from 'react';
import { errorText } from './errorText';

/** A screen's busy flag and error line around the changes it makes. `act` never rejects. */
export function useAction() {
  const [busy, setBusy] = useState(false);
  const [error, setError] = useState('');
  const showFailure = useCallback((failure: unknown) => setError(errorText(failure)), []);

  async function act(change: () => Promise<unknown>) {
    setBusy(true);
    setError('');
    try {
      await change();
    } catch (failure) {
      showFailure(failure);
    } finally {
      setBusy(false);
    }
  }

  return { busy, error, act, showFailure };
}
