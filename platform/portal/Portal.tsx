import type { ComponentType, PropsWithChildren } from 'react';
import { StyleSheet } from 'react-native';
import * as teleport from 'react-native-teleport';
import type { PortalHostProps, PortalProps } from './types';

/** Stands above all portals and hosts. */
export const PortalProvider = ({ children }: PropsWithChildren) => (
  <teleport.PortalProvider>{children}</teleport.PortalProvider>
);

/** Shows its content in the named host. A change of the name moves the content and never mounts it anew. */
export const Portal: ComponentType<PortalProps> = teleport.Portal;

export function PortalHost({ name, style }: PortalHostProps) {
  return <teleport.PortalHost name={name} style={StyleSheet.flatten(style) ?? undefined} />;
}
