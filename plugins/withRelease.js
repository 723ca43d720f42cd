const {
  AndroidConfig,
  withAndroidManifest,
  withAppBuildGradle,
  withGradleProperties,
} = require('expo/config-plugins');

// Gradle reads the key's place and password as it runs, so neither is written into the project.
const RELEASE = `
android {
    // It goes through every library for minutes, takes the most memory of all, and nobody reads it.
    lint {
        checkReleaseBuilds = false
    }
    signingConfigs {
        family {
            if (System.getenv('VINTO_KEYSTORE')) storeFile file(System.getenv('VINTO_KEYSTORE'))
            storePassword System.getenv('VINTO_KEYSTORE_PASSWORD')
            keyAlias 'vinto'
            keyPassword System.getenv('VINTO_KEYSTORE_PASSWORD')
        }
    }
    buildTypes {
        release {
            signingConfig signingConfigs.family
        }
    }
}
`;

/** The template signs a release with its debug key, which everybody has and could sign an "update" with. */
const withOwnKey = (config) =>
  withAppBuildGradle(config, (mod) => {
    if (!mod.modResults.contents.includes(RELEASE)) mod.modResults.contents += RELEASE;
    return mod;
  });

/** A release refuses plain HTTP, so that is allowed where the build is made for such a server. */
const withPlainHttp = (config) =>
  withAndroidManifest(config, (mod) => {
    const application = AndroidConfig.Manifest.getMainApplicationOrThrow(mod.modResults);
    application.$['android:usesCleartextTraffic'] = `${/^http:/i.test(process.env.EXPO_PUBLIC_VINTO_URL)}`;
    return mod;
  });

/** Expo's limit is too low for the classes of so many libraries, and Gradle fails by it after many minutes. */
const withMoreMemory = (config) =>
  withGradleProperties(config, (mod) => {
    const settings = mod.modResults.find(({ key }) => key === 'org.gradle.jvmargs');
    settings.value = settings.value.replace(/(?<=MaxMetaspaceSize=)\w+/, '1g');
    return mod;
  });

module.exports = (config) => withMoreMemory(withOwnKey(withPlainHttp(config)));
