// Builds the app that a family installs: a release for one server, signed with the builder's own key.
import { chmodSync, copyFileSync, existsSync, mkdirSync } from 'node:fs';
import { homedir } from 'node:os';
import path from 'node:path';
import { JDK } from './androidProject.mjs';
import { installPackages } from './install.mjs';
import { fail, ROOT, run } from './run.mjs';

const USUAL_PLACES = ['Android/Sdk', 'Android/sdk', 'Library/Android/sdk', 'AppData/Local/Android/Sdk'];
const PHONE_PROCESSORS = 'armeabi-v7a,arm64-v8a';
const SHORTEST_PASSWORD = 6;
const RESULT = path.join(ROOT, 'dist', 'vinto.apk');

const { EXPO_PUBLIC_VINTO_URL = '', VINTO_KEYSTORE, VINTO_KEYSTORE_PASSWORD = '' } = process.env;
const keystore = path.resolve(VINTO_KEYSTORE || path.join(homedir(), '.vinto', 'android.keystore'));

function findSdk() {
  const folder = [
    process.env.ANDROID_HOME,
    process.env.ANDROID_SDK_ROOT,
    ...USUAL_PLACES.map((place) => path.join(homedir(), place)),
  ].find((candidate) => candidate && existsSync(candidate));
  if (!folder) throw new Error('No Android SDK was found. Install it, or name its folder in ANDROID_HOME.');
  return folder;
}

const javaTool = (name) => (process.env.JAVA_HOME ? path.join(process.env.JAVA_HOME, 'bin', name) : name);

/** Gradle says it only after minutes, and in other words. */
async function checkJdk() {
  const answer = await run([javaTool('javac'), '-version']).catch(() => '');
  const version = answer.match(/javac ([\d.]+)/)?.[1];
  if (version?.split('.')[0] === `${JDK}`) return;
  const found = version ? `JDK ${version}` : 'none';
  throw new Error(
    `The app is built with JDK ${JDK}, and ${found} was found. Install ${JDK}, and name its folder in JAVA_HOME.`,
  );
}

function checkSettings() {
  if (!/^https?:\/\/[^/]/.test(EXPO_PUBLIC_VINTO_URL)) {
    throw new Error('Name your server in EXPO_PUBLIC_VINTO_URL, such as https://vinto.example.');
  }
  if (VINTO_KEYSTORE_PASSWORD.length < SHORTEST_PASSWORD) {
    throw new Error(
      `Give the signing key's password in VINTO_KEYSTORE_PASSWORD: at least ${SHORTEST_PASSWORD} characters.`,
    );
  }
}

/** Makes the key at the first build. Later it tries the password, which Gradle would do only at its very end. */
async function prepareKey() {
  const keytool = javaTool('keytool');
  const key = ['-keystore', keystore, '-storepass:env', 'VINTO_KEYSTORE_PASSWORD', '-alias', 'vinto'];
  if (existsSync(keystore)) return run([keytool, '-list', ...key]);
  mkdirSync(path.dirname(keystore), { recursive: true });
  const kind = '-storetype PKCS12 -keyalg RSA -keysize 4096 -validity 36500 -dname CN=Vinto'.split(' ');
  await run([keytool, '-genkeypair', ...key, ...kind]);
  chmodSync(keystore, 0o600);
  console.log(`Made a signing key in ${keystore}. Keep it and its password: every update needs them.`);
}

async function build() {
  const sdk = findSdk();
  checkSettings();
  await checkJdk();
  await prepareKey();
  await installPackages();
  // Anew each time: Gradle would not notice that the server's address has changed.
  await run('expo prebuild --platform android --clean --no-install', { env: { CI: '1' } });
  const gradle = path.join('android', 'gradlew');
  await run(`${gradle} -p android assembleRelease -PreactNativeArchitectures=${PHONE_PROCESSORS}`, {
    live: true,
    env: { ANDROID_HOME: sdk, NODE_ENV: 'production', VINTO_KEYSTORE: keystore },
  });
  mkdirSync(path.dirname(RESULT), { recursive: true });
  copyFileSync(path.join(ROOT, 'android/app/build/outputs/apk/release/app-release.apk'), RESULT);
  console.log(`The app for ${EXPO_PUBLIC_VINTO_URL} is ${RESULT}. Copy it to each phone and open it there.`);
}

await build().catch(fail);
