import * as haptics from 'expo-haptics';

/** A browser's services are twins of our own, which tell themselves what they lack. */
export const hasModule = () => true;

/** The one module that serves a browser as it is. */
export const moduleOf = (_name: 'haptics') => haptics;
