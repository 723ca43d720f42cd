import { buildAndroid, buildAndroidHost } from '../../../scripts/buildAndroid.mjs';

export async function setup() {
  await buildAndroid();
  await buildAndroidHost();
}
