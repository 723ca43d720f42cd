import { existsSync } from 'node:fs';
import path from 'node:path';

/** The first of `names` that is on the path, or else the first of `places` that exists. */
export function findProgram(names, places = []) {
  const folders = (process.env.PATH ?? '').split(path.delimiter);
  const onPath = names.flatMap((name) => folders.map((folder) => path.join(folder, name)));
  return [...onPath, ...places].find((file) => existsSync(file));
}
