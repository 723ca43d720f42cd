import { Notification, type NotificationProps } from '../../../chat';
import { CORE_NOTIFICATION_TYPE, RequestError } from '../../../clients/chat';

const { messageSendFailed, messageUpdateFailed } = CORE_NOTIFICATION_TYPE;

/** Of a message that was refused the kit says only that it failed. The server's sentence says why, and what helps. */
export function Notice(props: NotificationProps) {
  const { notification } = props;
  const isMessage = notification.type === messageSendFailed || notification.type === messageUpdateFailed;
  if (!isMessage || !(notification.originalError instanceof RequestError)) return <Notification {...props} />;
  return <Notification {...props} notification={{ ...notification, type: undefined }} />;
}
