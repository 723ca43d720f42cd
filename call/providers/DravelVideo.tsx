import { type PropsWithChildren, useEffect } from 'react';
import type { DravelVideoClient } from '../../clients/call';
import { appState, deviceUse, followNetwork, onNetworkSwitch, PageDirection } from '../../platform';
import { BusyTonePlayer } from './audio/BusyTonePlayer';
import { DravelVideoProvider, type DravelVideoProviderProps } from './bindings/contexts';
import { translations } from './i18n/translations';
import { usePushRegisterEffect } from './push/usePushRegisterEffect';
import { ScreenshotIosContextProvider } from './ScreenshotIosContext';
import type { CallThemeStyle } from './theme/defaultTheme';
import { DravelTheme } from './theme/ThemeContext';

export interface DravelVideoProps extends DravelVideoProviderProps {
  /** Laid over the default call theme. */
  style?: CallThemeStyle;
}

/** A client starts from online, and is told only of changes. */
function reportNetwork({ dravelClient }: DravelVideoClient) {
  let wasOnline = true;
  const report = (isOnline: boolean) => {
    if (isOnline === wasOnline) return;
    wasOnline = isOnline;
    dravelClient.updateNetworkConnectionStatus({ type: isOnline ? 'online' : 'offline' });
  };
  const stopFollowing = followNetwork(report);
  return () => {
    stopFollowing();
    // Nobody will tell it of the next network, so it has to look for one by itself.
    report(true);
  };
}

/** A phone sleeps while the app is out of sight, and a computer while nobody touches it. */
function reportWaking(client: DravelVideoClient) {
  const wake = () => client.onWake();
  const undos = [appState.onActive(wake), deviceUse.onReturn(wake)];
  return () => {
    for (const undo of undos) undo();
  };
}

/** The root of the call kit: everything that shows a call stands inside it. */
export function DravelVideo({
  children,
  client,
  style,
  translationsOverrides = translations,
  ...texts
}: PropsWithChildren<DravelVideoProps>) {
  useEffect(() => reportNetwork(client), [client]);
  useEffect(() => onNetworkSwitch(() => client.onNetworkSwitch()), [client]);
  useEffect(() => reportWaking(client), [client]);
  return (
    <DravelVideoProvider {...texts} client={client} translationsOverrides={translationsOverrides}>
      <PushRegister />
      <BusyTonePlayer />
      <DravelTheme style={style}>
        <PageDirection>
          <ScreenshotIosContextProvider>{children}</ScreenshotIosContextProvider>
        </PageDirection>
      </DravelTheme>
    </DravelVideoProvider>
  );
}

function PushRegister() {
  usePushRegisterEffect();
  return null;
}
