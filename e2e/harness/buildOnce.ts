import { buildWeb } from '../../scripts/buildWeb.mjs';

export async function setup() {
  await buildWeb();
}
