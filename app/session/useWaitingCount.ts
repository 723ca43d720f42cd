import { useEffect, useState } from 'react';
import { server } from '../circle/circle';
import { poll } from '../poll';
import type { Screen } from './screen';

const RECOUNT_MS = 30_000;

/** For the admin: how many people wait to be let in. */
export function useWaitingCount(admin: boolean, at: Screen['at']): number {
  const [count, setCount] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: every change of screen counts anew
  useEffect(() => {
    if (!admin) return;
    const recount = async () => {
      const people = await server.people().catch(() => undefined);
      if (people) setCount(people.filter(({ status }) => status === 'waiting').length);
    };
    return poll(recount, { everyMs: RECOUNT_MS, onlyInFront: true });
  }, [admin, at]);
  return admin ? count : 0;
}
