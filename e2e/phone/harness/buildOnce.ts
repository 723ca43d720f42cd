import { buildAndroid } from '../../../scripts/buildAndroid.mjs';

export async function setup() {
  await buildAndroid();
}
