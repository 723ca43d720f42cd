import { buildHosts } from '../../scripts/buildHosts.mjs';
import { buildWeb } from '../../scripts/buildWeb.mjs';

export async function setup() {
  await Promise.all([buildWeb(), buildHosts()]);
}
