import { Alert } from 'react-native';
import type { SetAlertsAside, ShowAlert } from './types';

export const showAlert: ShowAlert = (title, message, buttons, options) =>
  Alert.alert(title, message, buttons, options);

/** A modal that opens later covers them by itself. */
export const setAlertsAside: SetAlertsAside = () => () => {};
