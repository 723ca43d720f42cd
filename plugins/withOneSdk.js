const { withProjectBuildGradle } = require('expo/config-plugins');

// Libraries finish their own settings first, so this has the last word.
const ONE_SDK = `
subprojects { library ->
    library.plugins.withId('com.android.library') {
        library.androidComponents.finalizeDsl({ android ->
            android.compileSdk = library.rootProject.ext.compileSdkVersion
        } as Action)
    }
}
`;

/** Some libraries name an older SDK than the app's, and whatever they use that needs a newer one stops the build. */
module.exports = (config) =>
  withProjectBuildGradle(config, (mod) => {
    if (!mod.modResults.contents.includes(ONE_SDK)) mod.modResults.contents += ONE_SDK;
    return mod;
  });
