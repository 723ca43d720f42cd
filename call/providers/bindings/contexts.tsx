import { createContext, type PropsWithChildren, use } from 'react';
import type { Call, DravelVideoClient } from '../../../clients/call';
import { I18nProvider, type I18nProviderProps } from '../i18n/I18nContext';
import { useObservable } from './useObservable';

const ClientContext = createContext<DravelVideoClient | undefined>(undefined);
const CallContext = createContext<Call | undefined>(undefined);

export interface DravelVideoProviderProps extends I18nProviderProps {
  client: DravelVideoClient;
}

export function DravelVideoProvider({ client, ...texts }: PropsWithChildren<DravelVideoProviderProps>) {
  return (
    <ClientContext value={client}>
      <I18nProvider {...texts} />
    </ClientContext>
  );
}

export function DravelCallProvider({ call, children }: PropsWithChildren<{ call?: Call }>) {
  return <CallContext value={call}>{children}</CallContext>;
}

export const useDravelVideoClient = () => use(ClientContext);

/** The call of the nearest provider; nothing outside one. */
export const useCall = () => use(CallContext);

export const useConnectedUser = () => useObservable(useDravelVideoClient()?.state.connectedUser$, undefined);

const NO_CALLS: Call[] = [];

/** The calls that ring or run, in the order of their arrival. */
export const useCalls = () => useObservable(useDravelVideoClient()?.state.calls$, NO_CALLS);
