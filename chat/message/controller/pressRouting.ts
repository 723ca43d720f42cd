/*
 * Turns presses on a message into either the app's handler or a built-in action such as opening
 * the overlay or the bounce dialog. Each press reads the current scene, then `route` picks who
 * handles it, and the app's handler gets a payload through which it can still run the default.
 * Messages with an error skip that choice on a plain press, and press-in has no built-in action.
 */
import type { Message } from '../../../clients/chat';
import type { MessageActionHandlers } from '../../root/contexts/MessageContext';
import type { MessagesContextValue } from '../../root/contexts/MessagesContext';
import type { MessagePressEvent, MessagePressPayload } from '../../root/contexts/messagePress';
import { NativeHandlers } from '../../root/native/NativeHandlers';
import { isBlockedMessage, isBouncedMessage, isErrorMessage } from '../helpers/messageTraits';
import type { MessageOverlay } from './useMessageOverlay';

/** All that decides what a press on a message does. */
export interface PressScene {
  /**
   * Checked only in the default action; an app's long press handler is called regardless.
   */
  canLongPress: boolean;
  dismissKeyboard: () => void;
  handlers: MessageActionHandlers;
  message: Message;
  openBounceDialog: () => void;
  overlay: Pick<MessageOverlay, 'show' | 'showUnderFinger'>;
  settings: Pick<
    MessagesContextValue,
    | 'dismissKeyboardOnMessageTouch'
    | 'handleThreadReply'
    | 'onLongPressMessage'
    | 'onPressInMessage'
    | 'onPressMessage'
  >;
}

/**
 * The pressed part's own action comes before `fallback` as the default handler. Pinning and
 * unpinning share one toggle, and the thread reply comes from the settings, so it may be
 * undefined.
 */
function toPayload(
  { handlers, message, settings }: PressScene,
  press: MessagePressEvent,
  fallback?: () => void,
): MessagePressPayload {
  return {
    actionHandlers: {
      copyMessage: handlers.handleCopyMessage,
      deleteForMeMessage: handlers.handleDeleteForMeMessage,
      deleteMessage: handlers.handleDeleteMessage,
      editMessage: handlers.handleEditMessage,
      flagMessage: handlers.handleFlagMessage,
      markUnread: handlers.handleMarkUnreadMessage,
      pinMessage: handlers.handleTogglePinMessage,
      quotedReply: handlers.handleQuotedReplyMessage,
      resendMessage: handlers.handleResendMessage,
      threadReply: settings.handleThreadReply,
      toggleBanUser: handlers.handleToggleBanUser,
      toggleMuteUser: handlers.handleToggleMuteUser,
      toggleReaction: handlers.handleToggleReaction,
      unpinMessage: handlers.handleTogglePinMessage,
    },
    additionalInfo: press.additionalInfo,
    defaultHandler: press.defaultHandler ?? fallback,
    emitter: press.emitter ?? 'message',
    event: press.event,
    message,
  };
}

/**
 * `opens` defaults to whether the message has an error, so a press on an ordinary message at most
 * dismisses the keyboard. An app that calls the default handler with true opens the overlay for an
 * ordinary message too.
 */
function defaultPress(scene: PressScene, opens = isErrorMessage(scene.message)) {
  // Comes before the early return, so the keyboard goes away even when nothing opens.
  if (scene.settings.dismissKeyboardOnMessageTouch) scene.dismissKeyboard();
  if (!opens || isBlockedMessage(scene.message)) return;
  // A bounced message gets its own dialog in place of the overlay.
  if (isBouncedMessage(scene.message)) scene.openBounceDialog();
  else void scene.overlay.show();
}

/**
 * The haptic comes after the checks, so neither a refused long press nor the bounce dialog
 * triggers it.
 */
function defaultLongPress(scene: PressScene) {
  if (!scene.canLongPress || isBlockedMessage(scene.message)) return;
  if (isBouncedMessage(scene.message)) return scene.openBounceDialog();
  NativeHandlers.triggerHaptic?.('impactMedium');
  void scene.overlay.showUnderFinger();
}

/** The app's handler takes a press; without one the pressed part's own action runs, else `fallback`. */
function route(
  scene: PressScene,
  press: MessagePressEvent,
  appHandler: ((payload: MessagePressPayload) => void) | undefined,
  fallback: () => void,
) {
  // Nothing else runs once the app has a handler; it must call `defaultHandler` from the payload
  // if it wants the usual action.
  if (appHandler) appHandler(toPayload(scene, press, fallback));
  else (press.defaultHandler ?? fallback)();
}

/**
 * Takes a getter, not a scene, so the returned handlers can stay the same object while the scene
 * changes.
 */
export function createPressRouting(getScene: () => PressScene) {
  return {
    onLongPress(press: MessagePressEvent = {}) {
      const scene = getScene();
      // The scene is fetched again inside the fallback, because an app may call it some time after
      // the press.
      route(scene, press, scene.settings.onLongPressMessage, () => defaultLongPress(getScene()));
    },
    onPress(press: MessagePressEvent) {
      const scene = getScene();
      // Whatever part was hit, the person must get to the ways of mending the message.
      if (isErrorMessage(scene.message)) return defaultPress(scene);
      // The optional argument passes through to `defaultPress`; left undefined, the default there
      // applies.
      route(scene, press, scene.settings.onPressMessage, (opens?: boolean) =>
        defaultPress(getScene(), opens),
      );
    },
    onPressIn(press: MessagePressEvent) {
      const scene = getScene();
      // The payload is built only when the app has a handler, and without a fallback its
      // `defaultHandler` may be undefined.
      return scene.settings.onPressInMessage?.(toPayload(scene, press));
    },
  };
}
