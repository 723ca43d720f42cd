import { type PropsWithChildren, useLayoutEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { moveElement } from './moveElement';
import type { PortalHostProps, PortalProps } from './types';

interface Guest {
  content: Element;
  home: Element;
  hostName: string;
}

const hosts = new Map<string, Element>();
const guests = new Set<Guest>();

const place = ({ content, home, hostName }: Guest) => moveElement(content, hosts.get(hostName) ?? home);

function placeGuestsOf(hostName: string) {
  for (const guest of guests) if (guest.hostName === hostName) place(guest);
}

export const PortalProvider = ({ children }: PropsWithChildren) => children;

const NO_BOX = { display: 'contents' };

/**
 * The inner element is moved behind React's back, which is safe because it is an only child and is home again
 * before React removes it. React's own portal would add over a hundred listeners to every row of a list.
 * React hears events at its root, so a host must stand under the same root element, and not in a modal.
 */
export function Portal({ children, hostName }: PortalProps) {
  const homeRef = useRef<HTMLDivElement>(null);

  useLayoutEffect(() => {
    const home = homeRef.current;
    const content = hostName && home?.firstElementChild;
    if (!home || !content) return;
    const guest = { content, home, hostName };
    guests.add(guest);
    place(guest);
    return () => {
      guests.delete(guest);
      moveElement(content, home);
    };
  }, [hostName]);

  return (
    <div ref={homeRef} style={NO_BOX}>
      <div style={NO_BOX}>{children}</div>
    </div>
  );
}

export function PortalHost({ name, style }: PortalHostProps) {
  const ref = useRef<View>(null);

  // The clean-up of a layout effect runs while the host is still in the page, so its guests go home alive.
  useLayoutEffect(() => {
    const host = ref.current as unknown as Element;
    hosts.set(name, host);
    placeGuestsOf(name);
    return () => {
      if (hosts.get(name) === host) hosts.delete(name);
      placeGuestsOf(name);
    };
  }, [name]);

  return <View ref={ref} style={[styles.host, style]} />;
}

const styles = StyleSheet.create({ host: { pointerEvents: 'box-none' } });
