export const ANDROID_BUNDLE: string;
export const ANDROID_HOST_BUNDLE: string;
export const BUILT_FOR: string;
export function buildAndroid(): Promise<string>;
export function buildAndroidHost(): Promise<void>;
