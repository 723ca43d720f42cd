import type { Ref } from 'react';
import type { View } from 'react-native';

/** The ref of a button that is disabled while its press is at work. A phone leaves the focus where it is. */
export const useFocusWhileDisabled = (_isDisabled?: boolean): Ref<View> | undefined => undefined;
