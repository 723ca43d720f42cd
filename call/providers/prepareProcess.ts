import './keep-alive/keepCallAliveTask';
import { setCallMedia, setDeviceInfo, setOSInfo, setSdkInfo, setWebRTCInfo } from '../../clients/call';
import { mediaLayer, quietenMediaLog, registerGlobals, systemDetails } from '../../platform';

const KIT_VERSION = '1.0.0';

/** Every client of this process then calls with the device's media. */
const registerSDKGlobals = () => setCallMedia(mediaLayer);

function setClientDetails() {
  const [major = '', minor = '', patch = ''] = KIT_VERSION.split('.');
  const { os, device, mediaVersion } = systemDetails();
  setSdkInfo({ type: 'react-native', major, minor, patch });
  setOSInfo({ ...os, architecture: '' });
  setDeviceInfo({ name: device, version: '' });
  setWebRTCInfo({ version: mediaVersion });
}

// Runs as the kit loads, before any client exists.
registerGlobals();
registerSDKGlobals();
quietenMediaLog();
setClientDetails();
