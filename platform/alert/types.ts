export interface AlertButton {
  text: string;
  style?: 'default' | 'cancel' | 'destructive';
  onPress?: () => unknown;
}

export interface AlertOptions {
  /** Whether a tap outside closes the alert without a choice. Off unless given. */
  cancelable?: boolean;
  /** Runs when the alert was closed without a choice. */
  onDismiss?: () => void;
  /** Closes it without a word once it has nothing more to say. A phone does not follow it. */
  signal?: AbortSignal;
}

/** Shows the system alert. Without buttons it has a single "OK". */
export type ShowAlert = (
  title: string,
  message?: string,
  buttons?: AlertButton[],
  options?: AlertOptions,
) => void;

/** Takes away the alerts that are open, for something that cannot wait. Returns the undo: they ask again, unanswered. */
export type SetAlertsAside = () => () => void;
