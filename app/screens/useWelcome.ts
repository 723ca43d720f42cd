import { useState } from 'react';
import { server } from '../circle/circle';
import { errorText } from '../errorText';

export type Mode = 'join' | 'code' | 'key';

function askForAdmission(mode: Mode, secret: string, name: string) {
  if (mode === 'join') return server.join(name);
  return mode === 'code' ? server.recover(secret) : server.setup(secret.trim(), name);
}

export function useWelcome(note: string, onIn: () => unknown) {
  const [mode, setMode] = useState<Mode>('join');
  const [name, setName] = useState('');
  const [secret, setSecret] = useState('');
  const [busy, setBusy] = useState(false);
  const [error, setError] = useState(note);

  const needsSecret = mode !== 'join';
  const needsName = mode !== 'code';
  const isComplete = (!needsSecret || secret.trim() !== '') && (!needsName || name.trim() !== '');

  async function submit() {
    if (busy || !isComplete) return;
    setBusy(true);
    setError('');
    try {
      await askForAdmission(mode, secret, name);
      // Busy until the next screen shows: a second press would ask to join as a second person.
      await onIn();
    } catch (failure) {
      setError(errorText(failure));
    }
    setBusy(false);
  }

  function changeMode(next: Mode) {
    setMode(next);
    setSecret('');
    setError('');
  }

  return { mode, changeMode, needsName, name, setName, secret, setSecret, isComplete, busy, error, submit };
}
