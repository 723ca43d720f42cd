import { saved, server } from '../circle/circle';

let asked: ReturnType<typeof server.config> | undefined;

/** As the app starts, beside the question who the user is: on a poor line each request takes its time. */
export async function askForConfig(): Promise<void> {
  if (!(await saved.session().catch(() => undefined))) return;
  asked = server.config();
  asked.catch(() => {});
}

/** That answer serves once, and a failure not at all. */
export function config(): ReturnType<typeof server.config> {
  const answer = asked?.catch(() => server.config()) ?? server.config();
  asked = undefined;
  return answer;
}
