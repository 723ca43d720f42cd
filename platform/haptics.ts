import {
  ImpactFeedbackStyle,
  impactAsync,
  NotificationFeedbackType,
  notificationAsync,
  selectionAsync,
} from 'expo-haptics';

const FEEDBACK = new Map([
  ['impactHeavy', () => impactAsync(ImpactFeedbackStyle.Heavy)],
  ['impactLight', () => impactAsync(ImpactFeedbackStyle.Light)],
  ['impactMedium', () => impactAsync(ImpactFeedbackStyle.Medium)],
  ['notificationError', () => notificationAsync(NotificationFeedbackType.Error)],
  ['notificationSuccess', () => notificationAsync(NotificationFeedbackType.Success)],
  ['notificationWarning', () => notificationAsync(NotificationFeedbackType.Warning)],
]);

/** Any other kind gives the tick of a selection. A device that cannot vibrate stays silent. */
export function playHaptic(kind: string): void {
  (FEEDBACK.get(kind) ?? selectionAsync)().catch(() => undefined);
}
