import { Children, isValidElement, type PropsWithChildren } from 'react';
import { View } from 'react-native';
import { useUnseen } from '../../platform';

/** Rows that move up when others go: until there was time to see it, none takes a press that was meant for another. */
export function List({ label, children }: PropsWithChildren<{ label?: string }>) {
  const keys = Children.map(children, (row) => isValidElement(row) && row.key);
  const pointerEvents = useUnseen(keys?.join()) ? 'none' : 'auto';
  return (
    <View role="list" aria-label={label} style={{ pointerEvents }}>
      {children}
    </View>
  );
}
