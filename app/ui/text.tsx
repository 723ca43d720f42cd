import type { PropsWithChildren } from 'react';
import { Text } from 'react-native';
import { useRenewal } from '../../platform';
import { s } from './styles';

export function Title({ children }: PropsWithChildren) {
  return (
    <Text role="heading" aria-level={1} textBreakStrategy="balanced" style={s.title}>
      {children}
    </Text>
  );
}

export function Heading({ children }: PropsWithChildren) {
  return (
    <Text role="heading" aria-level={2} style={s.name}>
      {children}
    </Text>
  );
}

export function P({ center, children }: PropsWithChildren<{ center?: boolean }>) {
  return (
    <Text textBreakStrategy={center ? 'balanced' : undefined} style={[s.p, center && s.centredText]}>
      {children}
    </Text>
  );
}

/** The error line; takes no room while it is empty. */
export function Err({ children }: { children?: string }) {
  // It moves what stands under it.
  useRenewal(children || false);
  if (!children) return null;
  return (
    <Text role="alert" aria-live="assertive" textBreakStrategy="balanced" style={s.err}>
      {children}
    </Text>
  );
}
