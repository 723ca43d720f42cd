/** Of browsers on a touch screen only an iPhone's and an iPad's know it. A Mac's may as well, and has no home screen. */
const isStandalone = () =>
  navigator.maxTouchPoints > 0 ? (navigator as { standalone?: boolean }).standalone : undefined;

/**
 * A page in an iPhone's browser: it gets no notifications, is signed out after a week without a visit, and shares no
 * sign-in with the app that is put on the home screen.
 */
export const belongsOnHomeScreen = () => isStandalone() === false;

/** The app on an iPhone's home screen. */
export const isOnHomeScreen = () => isStandalone() === true;
