import type { Ref } from 'react';
import type { View, ViewProps } from 'react-native';

export interface BoxProps
  extends Pick<
    ViewProps,
    | 'accessible'
    | 'aria-hidden'
    | 'aria-label'
    | 'children'
    | 'collapsable'
    | 'onPointerDown'
    | 'role'
    | 'style'
    | 'testID'
  > {
  accessibilityRole?: 'text';
  /** Only for `getBoundingClientRect`. */
  ref?: Ref<View>;
}
