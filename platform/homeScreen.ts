export const belongsOnHomeScreen = () => false;
export const isOnHomeScreen = () => false;
