import notifications, {
  type AndroidAction,
  AndroidCategory,
  AndroidGroupAlertBehavior,
  AndroidImportance,
  AndroidStyle,
  AndroidVisibility,
  AuthorizationStatus,
  type Event,
} from 'react-native-notify-kit';
import type { Notice, RingAnswer, RingNotice, Tray } from './types';

const NOTICE = 'notice ';
const RING = 'ring ';
const SOUNDS = { notice: 'default', ring: 'content://settings/system/ringtone' };
const OPEN_APP = { id: 'default' };
/** In a group of which only the summary may sound, and which has none. */
const SILENT = { groupId: 'silent', groupAlertBehavior: AndroidGroupAlertBehavior.SUMMARY };

/** Android fixes a channel's sound when it is first made. One without a sound stays in the list of notifications. */
async function basicsOf({ channel, smallIcon = 'notification_icon' }: Notice, sound?: string) {
  const importance = sound ? AndroidImportance.HIGH : AndroidImportance.LOW;
  const channelId = await notifications.createChannel({ ...channel, sound, importance });
  return { channelId, smallIcon, pressAction: OPEN_APP };
}

/** The library reads a text as HTML, and names are other people's. */
const plain = (text: string) => text.replace(/&/g, '&amp;').replace(/</g, '&lt;');

const actionsOf = ({ accept, decline }: NonNullable<RingNotice['buttons']>): AndroidAction[] => [
  { title: decline, pressAction: { id: 'decline' } },
  { title: accept, pressAction: { id: 'accept', launchActivity: 'default' } },
];

function answerOf({ notification, pressAction }: Event['detail']): RingAnswer | undefined {
  const action = pressAction?.id;
  const { cid, title } = notification?.data ?? {};
  if (typeof cid !== 'string') return undefined;
  if (action !== 'accept' && action !== 'decline' && action !== 'open') return undefined;
  return { action, cid, title: String(title) };
}

const noticeOf = ({ notification, pressAction }: Event['detail']) =>
  pressAction && notification?.id?.startsWith(NOTICE) ? notification.id.slice(NOTICE.length) : undefined;

/** The press that started the app can be asked for only once, so both kinds are followed in one place. */
let takeNoticePress: ((cid: string) => void) | undefined;

export const tray: Tray = {
  async isAllowed() {
    const { authorizationStatus } = await notifications.getNotificationSettings();
    return authorizationStatus === AuthorizationStatus.AUTHORIZED;
  },

  async show(notice) {
    if (!(await tray.isAllowed())) return;
    const id = NOTICE + notice.cid;
    const onShow = await notifications.getDisplayedNotifications();
    if (notice.isUpdate && !onShow.some((other) => other.id === id)) return;
    // Android plays one sound at a time, so this one's would end the ringtone.
    const isHeard = (await tray.ringing()).every((cid) => cid === notice.cid);
    await notifications.displayNotification({
      id,
      title: plain(notice.title),
      body: plain(notice.body),
      android: {
        ...(await basicsOf(notice, SOUNDS.notice)),
        // Unfolds to the whole text, with its lines.
        style: { type: AndroidStyle.BIGTEXT, text: plain(notice.body).replace(/\n/g, '<br>') },
        showTimestamp: true,
        timestamp: notice.at,
        onlyAlertOnce: notice.isUpdate ?? false,
        ...(isHeard ? {} : SILENT),
      },
    });
  },

  async showRing(notice) {
    const { cid, title, body, buttons, endsAfterMs } = notice;
    const ringing = buttons && {
      actions: actionsOf(buttons),
      pressAction: { id: 'open', launchActivity: 'default' },
      fullScreenAction: OPEN_APP,
      loopSound: true,
    };
    await notifications.displayNotification({
      id: RING + cid,
      title: plain(title),
      body: plain(body),
      data: { cid, title },
      android: {
        ...(await basicsOf(notice, buttons && SOUNDS.ring)),
        category: AndroidCategory.CALL,
        visibility: AndroidVisibility.PUBLIC,
        ongoing: true,
        // A press silences it at once, while the app may still have to start.
        autoCancel: true,
        timeoutAfter: endsAfterMs,
        ...ringing,
      },
    });
  },

  dismissRing: (cid) => notifications.cancelNotification(RING + cid),

  async ringing() {
    const shown = await notifications.getDisplayedNotifications();
    return shown.flatMap(({ notification: { android, data } }) =>
      android?.loopSound && typeof data?.cid === 'string' ? data.cid : [],
    );
  },

  async clear(options) {
    for (const { id } of await notifications.getDisplayedNotifications()) {
      if (id?.startsWith(NOTICE) || (options?.rings && id?.startsWith(RING)))
        await notifications.cancelNotification(id);
    }
  },

  onNoticePress(listener) {
    takeNoticePress = listener;
  },

  // Which of the three ways a press takes depends on how far the app has come with starting.
  onRingAnswer(listener) {
    const report = async (detail: Event['detail'] | null) => {
      const noticeCid = detail && noticeOf(detail);
      if (noticeCid) takeNoticePress?.(noticeCid);
      const answer = detail && answerOf(detail);
      if (answer) await listener(answer);
    };
    notifications.onBackgroundEvent(({ detail }) => report(detail));
    notifications.onForegroundEvent(({ detail }) => void report(detail));
    notifications.getInitialNotification().then(report, () => {});
  },
};
