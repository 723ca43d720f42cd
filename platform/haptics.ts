import { moduleOf } from './optionalModules';

async function play(kind: string) {
  const { ImpactFeedbackStyle, impactAsync, NotificationFeedbackType, notificationAsync, selectionAsync } =
    moduleOf('haptics');
  const feedback = new Map([
    ['impactHeavy', () => impactAsync(ImpactFeedbackStyle.Heavy)],
    ['impactLight', () => impactAsync(ImpactFeedbackStyle.Light)],
    ['impactMedium', () => impactAsync(ImpactFeedbackStyle.Medium)],
    ['notificationError', () => notificationAsync(NotificationFeedbackType.Error)],
    ['notificationSuccess', () => notificationAsync(NotificationFeedbackType.Success)],
    ['notificationWarning', () => notificationAsync(NotificationFeedbackType.Warning)],
  ]);
  await (feedback.get(kind) ?? selectionAsync)();
}

/** Any other kind gives the tick of a selection. A device that cannot vibrate stays silent. */
export function playHaptic(kind: string): void {
  play(kind).catch(() => undefined);
}
