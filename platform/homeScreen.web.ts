/** Only an iPhone and an iPad know it. */
const isStandalone = () => (navigator as { standalone?: boolean }).standalone;

/**
 * A page in an iPhone's browser: it gets no notifications, is signed out after a week without a visit, and shares no
 * sign-in with the app that is put on the home screen.
 */
export const belongsOnHomeScreen = () => isStandalone() === false;

/** The app on an iPhone's home screen. */
export const isOnHomeScreen = () => isStandalone() === true;
