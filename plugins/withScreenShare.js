const { AndroidConfig, withMainApplication, withStringsXml } = require('expo/config-plugins');

const START = 'super.onCreate()';
const SERVICE_ON =
  'com.oney.WebRTCModule.WebRTCModuleOptions.getInstance().enableMediaProjectionService = true';
const ICON = { $: { name: 'ic_notification', type: 'drawable' }, _: '@drawable/notification_icon' };

/** Android captures the screen only under this service, which the media library leaves off. */
const withService = (config) =>
  withMainApplication(config, (mod) => {
    const { contents } = mod.modResults;
    if (!contents.includes(START)) throw new Error('MainApplication has no onCreate.');
    if (!contents.includes(SERVICE_ON))
      mod.modResults.contents = contents.replace(START, `${START}\n    ${SERVICE_ON}`);
    return mod;
  });

/** The service's notification looks its icon up under a fixed name. */
const withIcon = (config) =>
  withStringsXml(config, (mod) => {
    const { resources } = mod.modResults;
    resources.item = [...(resources.item ?? []).filter(({ $ }) => $.name !== ICON.$.name), ICON];
    return mod;
  });

const withPermission = (config) =>
  AndroidConfig.Permissions.withPermissions(config, [
    'android.permission.FOREGROUND_SERVICE_MEDIA_PROJECTION',
  ]);

module.exports = (config) => withPermission(withIcon(withService(config)));
