/*
 * Draws one notification as a pill with an icon, the message, action buttons and, where needed, a
 * close button. It also brings the message to the screen reader, either through the pill's own
 * live region or through the announcer. The record belongs to the client and no copy is kept here.
 * Closing calls the caller's `onDismiss`, or else removes the record by its id, so a list can run
 * its own dismissal while a pill that stands alone still closes itself.
 */
import { type ComponentType, useEffect } from 'react';
import { Pressable, Text, useColorScheme, View } from 'react-native';
import type { NotificationAction, NotificationRecord } from '../../../clients/chat';
import { screenReader } from '../../../platform';
import { useAccessibilityAnnouncer } from '../../root/accessibility/AccessibilityAnnouncer';
import type { EntryDirection } from '../../root/animations/types';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { getNotificationDisplayMessage } from '../../root/notifications/displayMessage';
import { isPersistentNotification } from '../../root/notifications/listRules';
import { useNotificationApi } from '../../root/notifications/useNotificationApi';
import { createStyles } from '../../theme/createStyles';
import { shadowOf } from '../../theme/shadowOf';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { Button } from '../button/Button';
import { Reach } from '../Reach';
import { getSeverityIconName, NotificationIcon, type NotificationIconProps } from './NotificationIcon';
import { PILL_HEIGHT } from './presentation';

export interface NotificationProps {
  /** The side from which the list brings it in. */
  entryDirection?: EntryDirection;
  /** Replaces the registry's `NotificationIcon`. */
  Icon?: ComponentType<NotificationIconProps>;
  /**
   * Its severity decides icon and urgency, its id is what the close button removes, and its
   * actions become buttons.
   */
  notification: NotificationRecord;
  /** Without it, the close button removes the notification from the client. */
  onDismiss?: () => void;
  /** A persistent notification always has the close button. */
  showClose?: boolean;
}

export function Notification({ Icon: GivenIcon, notification, onDismiss, showClose }: NotificationProps) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const { removeNotification } = useNotificationApi();
  const components = useComponentsContext();
  const elevation = shadowOf(
    useColorScheme() === 'dark' ? primitives.darkElevation3 : primitives.lightElevation3,
  );

  const Icon = GivenIcon ?? components.NotificationIcon;
  // The default icon draws nothing for some severities, so the same lookup is asked beforehand.
  // For `info` it finds no name, `hasIcon` is false, and the text gets the `beforeText` padding.
  // Another component cannot be asked this way and counts as an icon that is there.
  const hasIcon = Icon === NotificationIcon ? Boolean(getSeverityIconName(notification)) : Boolean(Icon);
  const isError = notification.severity === 'error';
  // May differ from the record's own message: a failure of type `api:message:send:failed` with the
  // message "500" reads "Send message request failed". The same text is shown and announced.
  const message = getNotificationDisplayMessage({ notification, t });

  // An alert is always spoken. In a browser anything else has to go through a region that was there before.
  const politeness = screenReader.speaksNewRegions ? 'polite' : 'off';
  const announce = useAccessibilityAnnouncer();
  // Keeps the two ways of speaking apart: where the pill's own region is polite or assertive,
  // nothing is announced, so the message is not heard twice. The effect hangs on the text and not
  // on the record. When "Pinned again" replaces "Pinned" in the same mounted pill it speaks again,
  // but a new render with the same text stays silent.
  useEffect(() => {
    if (!isError && politeness === 'off') announce(message);
  }, [announce, isError, message, politeness]);

  return (
    <View
      aria-live={isError ? 'assertive' : politeness}
      role={isError ? 'alert' : 'summary'}
      style={[elevation, styles.pill]}
      testID="notification"
    >
      <View style={[hasIcon ? styles.beforeIcon : styles.beforeText, styles.content]}>
        {hasIcon && <Icon notification={notification} />}
        <Text style={styles.message}>{message}</Text>
      </View>
      <Actions actions={notification.actions} />
      {(showClose || isPersistentNotification(notification)) && (
        <CloseButton onPress={onDismiss ?? (() => removeNotification(notification.id))} />
      )}
    </View>
  );
}

/**
 * An absent or empty list gives null rather than an empty box, which would add one more gap to the
 * pill's row. A handler is called without the press event, and running it does not close the
 * notification: the record stays until something else removes it.
 */
function Actions({ actions }: { actions?: NotificationAction[] }) {
  const styles = useStyles();
  if (!actions?.length) return null;
  return (
    <View style={styles.actions}>
      {actions.map(({ handler, label }, position) => (
        <Button
          accessibilityLabel={label}
          // biome-ignore lint/suspicious/noArrayIndexKey: two actions may share a label, and their order is fixed
          key={`${label}-${position}`}
          label={
            <Text numberOfLines={1} style={styles.actionLabel}>
              {label}
            </Text>
          }
          onPress={() => handler()}
          size="sm"
          style={styles.action}
          type="outline"
          variant="primary"
        />
      ))}
    </View>
  );
}

/**
 * The box of 24 points and a slop of 8 on each side make 40 to press. `pressed` stands before
 * `close` in the style list, so a background that the theme sets for the close button wins over
 * the pressed colour.
 */
function CloseButton({ onPress }: { onPress: () => void }) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const { NewClose } = useComponentsContext().icons;
  const color = useTheme().theme.semantics.textOnInverse;
  return (
    <Pressable
      aria-label={t('notifications.dismiss.accessibilityLabel', 'Dismiss notification')}
      hitSlop={8}
      onPress={() => onPress()}
      role="button"
      style={({ pressed }) => [pressed && styles.pressed, styles.close]}
      testID="notification-close-button"
    >
      <Reach x={8} />
      <NewClose height={20} stroke={color} width={20} />
    </Pressable>
  );
}

/**
 * Each spread of `notification` comes last in its style, so the theme wins over the values before
 * it. `content` and `message` may both shrink, and `minWidth: 0` lets the text become narrower
 * than its longest word. Without these a long address would push the actions and the close button
 * out of the pill.
 */
const useStyles = createStyles(({ notification, semantics }) => ({
  pill: {
    alignItems: 'center',
    backgroundColor: semantics.backgroundCoreInverse,
    borderRadius: primitives.radius3xl,
    flexDirection: 'row',
    gap: primitives.spacingXs,
    maxWidth: '100%',
    paddingHorizontal: primitives.spacingSm,
    ...notification.container,
  },
  beforeIcon: { paddingStart: primitives.spacingXxs },
  beforeText: { paddingStart: primitives.spacingXs },
  content: {
    alignItems: 'center',
    flexDirection: 'row',
    flexShrink: 1,
    gap: primitives.spacingXs,
    minHeight: PILL_HEIGHT,
    paddingEnd: primitives.spacingXs,
    paddingVertical: primitives.spacingSm,
    ...notification.contentContainer,
  },
  message: {
    color: semantics.textOnInverse,
    flexShrink: 1,
    fontSize: primitives.typographyFontSizeSm,
    fontWeight: primitives.typographyFontWeightRegular,
    lineHeight: primitives.typographyLineHeightNormal,
    minWidth: 0,
    ...notification.message,
  },
  actions: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    gap: primitives.spacingXs,
    justifyContent: 'flex-end',
    maxWidth: 180,
    paddingVertical: primitives.spacingXs,
    ...notification.actionsContainer,
  },
  action: { width: 'auto', ...notification.actionButton },
  // The button's own colour is made for the page, and cannot be read on the inverse pill.
  actionLabel: {
    color: semantics.textOnInverse,
    fontSize: primitives.typographyFontSizeSm,
    fontWeight: primitives.typographyFontWeightSemiBold,
    ...notification.actionButtonText,
  },
  close: {
    alignItems: 'center',
    borderRadius: primitives.radiusMax,
    height: 24,
    justifyContent: 'center',
    width: 24,
    ...notification.closeButton,
  },
  pressed: { backgroundColor: semantics.backgroundUtilityPressed },
}));
