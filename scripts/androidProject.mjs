// What would stop the first build, or only show on a real phone, as far as the generated project and the sources tell.
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { ROOT } from './run.mjs';
import { filesBelow } from './sources.mjs';

/** The toolkit has every library compiled with this one, and the project lets Gradle fetch none. */
export const JDK = 17;
const TOOLCHAIN =
  'node_modules/@react-native/gradle-plugin/react-native-gradle-plugin/src/main/kotlin/com/facebook/react/utils/JdkConfiguratorUtils.kt';

const ONE_SDK = 'android.compileSdk = library.rootProject.ext.compileSdkVersion';
const PERMISSIONS = [
  'ACCESS_NETWORK_STATE',
  'BLUETOOTH_CONNECT',
  'CAMERA',
  'FOREGROUND_SERVICE',
  'FOREGROUND_SERVICE_MEDIA_PROJECTION',
  'INTERNET',
  'MODIFY_AUDIO_SETTINGS',
  'POST_NOTIFICATIONS',
  'RECORD_AUDIO',
  'USE_FULL_SCREEN_INTENT',
  'VIBRATE',
  'WAKE_LOCK',
];

const source = (file) => readFileSync(path.join(ROOT, file), 'utf8');
function demand(isMet, complaint) {
  if (!isMet) throw new Error(complaint);
}

/** As the manifest writes what the code calls MEDIA_PLAYBACK. */
const serviceType = (name) => name.toLowerCase().replace(/_(\w)/g, (_, letter) => letter.toUpperCase());

function checkManifest(manifest) {
  const tags = manifest
    .match(/<uses-permission [^>]*>/g)
    .filter((tag) => !tag.includes('tools:node="remove"'));
  const allowed = tags.map((tag) => tag.match(/android\.permission\.(\w+)/)?.[1]);
  const [, declared = ''] =
    manifest.match(/core\.ForegroundService"[^>]*foregroundServiceType="(.*?)"/) ?? [];
  const types = source('platform/calls/keepAlive.ts').match(/(?<=FOREGROUND_SERVICE_TYPE_)\w+/g);

  for (const type of types)
    demand(
      declared.split('|').includes(serviceType(type)),
      `The calls' service lacks the type ${serviceType(type)}.`,
    );
  for (const name of [...PERMISSIONS, ...types.map((type) => `FOREGROUND_SERVICE_${type}`)])
    demand(allowed.includes(name), `The manifest lacks the permission ${name}.`);
  demand(manifest.includes('supportsPictureInPicture="true"'), 'A call could not shrink to a small window.');
}

/** Only the numbers that stand there: a library that names none takes the project's. */
function sdksIn(text) {
  const found = text.matchAll(/\b(compileSdk|minSdk)(?:Version)?"?\s*[=:]?\s*"?(\d+)/g);
  return Object.fromEntries([...found].map(([, name, version]) => [name, Number(version)]));
}

function checkSdks(read) {
  const project = sdksIn(
    source('node_modules/react-native/gradle/libs.versions.toml') + read('gradle.properties'),
  );
  const isCommon = read('build.gradle').includes(ONE_SDK);
  for (const library of Object.keys(JSON.parse(source('package.json')).dependencies)) {
    const folder = `node_modules/${library}`;
    if (!existsSync(path.join(ROOT, folder, 'android/build.gradle'))) continue;
    const own = sdksIn(source(`${folder}/package.json`) + source(`${folder}/android/build.gradle`));
    const { compileSdk, minSdk } = { ...project, ...own };
    demand(
      isCommon ? compileSdk <= project.compileSdk : compileSdk === project.compileSdk,
      `${library} is made for SDK ${compileSdk}, and the app is compiled with ${project.compileSdk}.`,
    );
    demand(
      minSdk <= project.minSdk,
      `${library} runs from API level ${minSdk} on, and the app from ${project.minSdk}.`,
    );
  }
}

/** Android keeps a channel's first sound, and the library leaves out one that it doesn't find. */
function checkSounds(resources) {
  const files = readdirSync(path.join(resources, 'raw')).map((file) => path.parse(file).name);
  const isFound = (sound) =>
    /^(default$|content:\/\/settings\/system\/)/.test(sound) || files.includes(path.parse(sound).name);
  const [, sounds] = source('platform/push/tray.ts').match(/ SOUNDS = \{(.*?)\}/s);
  for (const [, sound] of sounds.matchAll(/'(.*?)'/g))
    demand(isFound(sound), `A channel's sound "${sound}" is neither the system's nor in the project.`);

  const code = ['app', 'call'].flatMap(filesBelow).filter((file) => /(?<!\.test)\.tsx?$/.test(file));
  const channels = code
    .map(source)
    .join('')
    .match(/(?<= id: ')vinto_\w+/g);
  const twice = channels.find((id, at) => channels.indexOf(id) !== at);
  demand(!twice, `Two kinds of notification share the channel ${twice}, and so its sound.`);
}

function checkScreenShare(read, resources) {
  const application = read('app/src/main/java/app/vinto/MainApplication.kt');
  const texts = read('app/src/main/res/values/strings.xml');
  const [, icon] = texts.match(/"ic_notification".*@drawable\/(\w+)/) ?? [];
  demand(
    application.includes('enableMediaProjectionService = true'),
    'Sharing the screen needs its service.',
  );
  demand(
    existsSync(path.join(resources, `drawable-mdpi/${icon}.png`)),
    'The notification of a shared screen has no icon.',
  );
}

function checkRelease(gradle, usesFirebase) {
  const hasFirebase = gradle.includes('google-services');
  demand(hasFirebase === usesFirebase, 'A build must use Firebase if its file is named, and only then.');
  const lastKey = gradle.match(/(?<=signingConfig signingConfigs\.)\w+/g)?.at(-1);
  demand(lastKey === 'family', "A release would not be signed with the family's key.");
}

/** Throws with the first fault of a generated project. */
export function checkProject(project, { allowsPlainHttp, usesFirebase }) {
  const read = (file) => readFileSync(path.join(project, file), 'utf8');
  const resources = path.join(project, 'app/src/main/res');
  const manifest = read('app/src/main/AndroidManifest.xml');
  const httpRule = `usesCleartextTraffic="${allowsPlainHttp}"`;
  demand(manifest.includes(httpRule), 'The build has the wrong rule for plain HTTP.');
  const isEncrypted = read('gradle.properties').includes('expo.sqlite.useSQLCipher=true');
  demand(isEncrypted, 'The offline store could not be encrypted.');
  const hasMemory =
    read('gradle.properties').includes('MaxMetaspaceSize=1g') &&
    read('app/build.gradle').includes('checkReleaseBuilds = false');
  demand(hasMemory, 'Gradle would run out of memory.');
  demand(source(TOOLCHAIN).includes(`jvmToolchain(${JDK})`), `The toolkit no longer asks for JDK ${JDK}.`);
  checkManifest(manifest);
  checkSdks(read);
  checkSounds(resources);
  checkScreenShare(read, resources);
  checkRelease(read('app/build.gradle'), usesFirebase);
}
