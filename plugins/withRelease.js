const { AndroidConfig, withAndroidManifest, withAppBuildGradle } = require('expo/config-plugins');

// Gradle reads the key's place and password as it runs, so neither is written into the project.
const SIGNING = `
android {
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
    if (!mod.modResults.contents.includes(SIGNING)) mod.modResults.contents += SIGNING;
    return mod;
  });

/** A release refuses plain HTTP, so that is allowed where the build is made for such a server. */
const withPlainHttp = (config) =>
  withAndroidManifest(config, (mod) => {
    const application = AndroidConfig.Manifest.getMainApplicationOrThrow(mod.modResults);
    application.$['android:usesCleartextTraffic'] = `${/^http:/i.test(process.env.EXPO_PUBLIC_VINTO_URL)}`;
    return mod;
  });

module.exports = (config) => withOwnKey(withPlainHttp(config));
