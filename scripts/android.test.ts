import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { onTestFinished } from 'vitest';
import { run } from './run.mjs';

test.each([
  ['25.0.3', 'with JDK 17, and JDK 25.0.3 was found'],
  ['1.8.0_402', 'with JDK 17, and JDK 1.8.0 was found'],
  [undefined, 'with JDK 17, and none was found'],
  // It goes on to the signing key.
  ['17.0.15', 'keytool ENOENT'],
  ['17', 'keytool ENOENT'],
])('with JDK %s the Android build ends with "%s"', async (version, reason) => {
  const home = mkdtempSync(path.join(tmpdir(), 'vinto-jdk-'));
  onTestFinished(() => rmSync(home, { recursive: true }));
  mkdirSync(path.join(home, 'bin'));
  const javac = path.join(home, 'bin', 'javac');
  if (version) writeFileSync(javac, `#!/bin/sh\necho javac ${version}\n`, { mode: 0o700 });
  const env = {
    ANDROID_HOME: home,
    JAVA_HOME: home,
    EXPO_PUBLIC_VINTO_URL: 'https://vinto.example',
    VINTO_KEYSTORE: path.join(home, 'keystore'),
    VINTO_KEYSTORE_PASSWORD: 'secret',
  };
  await expect(run('node scripts/android.mjs', { env })).rejects.toThrow(reason);
});
