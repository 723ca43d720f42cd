import './keep-alive/keepCallAliveTask';
import { setCallMedia, setDeviceInfo, setOSInfo, setSdkInfo, setWebRTCInfo } from '../../clients/call';

import { mediaLayer, prepareMedia, systemDetails } from '../../platform';

const KIT_VERSION = '1.0.0';

function setClientDetails() {
  const [major = '', minor = '', patch = ''] = KIT_VERSION.split('.');
  const { os, device, mediaVersion } = systemDetails();
  setSdkInfo({ type: 'react-native', major, minor, patch });
  setOSInfo({ ...os, architecture: '' });
  setDeviceInfo({ name: device, version: '' });
  setWebRTCInfo({ version: mediaVersion });
}

// Runs as the kit loads, before any client exists.
prepareMedia();
setCallMedia(mediaLayer);
setClientDetails();
