export const ANDROID_BUNDLE: string;
export const BUILT_FOR: string;
export function buildAndroid(): Promise<string>;
