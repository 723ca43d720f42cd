/*
 * Shows notifications in two ways: drawn directly as samples, and raised by buttons through the
 * notification API. The raised ones go to the list at the end, which shares a target provider with
 * the buttons. Samples are split by whether they are given a duration.
 */
import { StyleSheet, View } from 'react-native';
import {
  Button,
  Notification,
  NotificationList,
  NotificationTargetProvider,
  useNotificationApi,
} from '../../chat';
import type { NotificationOptions } from '../../clients/chat';
import { State, States } from '../States';

/**
 * The message stands beside the options because `addNotification` takes the two separately.
 */
type Sample = NotificationOptions & { message: string };

const origin = { emitter: 'Workbench' };
/**
 * The handler is empty, so pressing an action here has no effect of its own.
 */
const action = (label: string) => ({ handler() {}, label });

const TIMED: Sample[] = [
  { message: 'Message copied', severity: 'success' },
  { message: 'Send message request failed', severity: 'error' },
  { message: 'Hold to record', severity: 'info' },
  { message: 'Loading older messages', severity: 'loading' },
];

const PERSISTENT: Sample[] = [
  {
    message: 'The file could not be uploaded: no connection. Check your internet and try again.',
    severity: 'error',
  },
  {
    actions: [action('Open Settings')],
    message: 'Please allow Audio permissions in settings.',
    severity: 'warning',
  },
  { actions: [action('Undo'), action('Show')], message: 'Archived' },
];

/**
 * The message doubles as key and id, so it must be unique among the samples. `duration` comes
 * after the spread and therefore replaces a sample's own, even when it is undefined, as it is for
 * the persistent ones.
 */
function Pills({ duration, samples }: { duration?: number; samples: Sample[] }) {
  return samples.map((sample) => (
    <View key={sample.message} style={styles.centred}>
      <Notification notification={{ ...sample, createdAt: 0, duration, id: sample.message, origin }} />
    </View>
  ));
}

/**
 * Whatever is passed besides the label becomes the notification's options. The label also names
 * the message, so 'Left' raises "Left notification".
 */
function Raise({ label, ...options }: NotificationOptions & { label: string }) {
  const { addNotification } = useNotificationApi();
  return (
    <Button
      label={label}
      onPress={() => addNotification({ message: `${label} notification`, options, origin })}
      size="sm"
      style={styles.hug}
      type="outline"
      variant="secondary"
    />
  );
}

/**
 * The list stays outside `States` but within the provider, so it is not laid out as one of the
 * samples.
 */
export default function Notifications() {
  return (
    <NotificationTargetProvider hostId="workbench" panel="channel">
      <States>
        <State name="Timed">
          <Pills duration={3000} samples={TIMED} />
        </State>
        <State name="Persistent">
          <Pills samples={PERSISTENT} />
        </State>
        <State name="Raise one in the list" row>
          <Raise duration={3000} label="Timed" severity="success" />
          <Raise duration={3000} label="Left" metadata={{ entryDirection: 'left' }} />
          <Raise label="Persistent" severity="error" />
        </State>
      </States>
      <NotificationList />
    </NotificationTargetProvider>
  );
}

const styles = StyleSheet.create({ centred: { alignItems: 'center' }, hug: { width: 'auto' } });
