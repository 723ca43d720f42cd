import { useEffect, useState } from 'react';
import { debounceTime } from 'rxjs';
import type { CallParticipant } from '../../../clients/call';
import { useCall } from '../../providers/bindings/contexts';

const SETTLE_MS = 300;
const NOBODY: CallParticipant[] = [];

type ListName = 'participants' | 'remoteParticipants';

/**
 * Follows a list of the call, but takes it only once it has stood still, so that a burst of joins and leaves
 * redraws once. `summarize` must keep its identity, and spares the redraw by giving back `before`.
 */
export function useSettledSummary<Summary>(
  list: ListName,
  summarize: (participants: CallParticipant[], before?: Summary) => Summary,
): Summary {
  const call = useCall();
  const [summary, setSummary] = useState(() => summarize(call?.state[list] ?? NOBODY));
  useEffect(() => {
    const take = (participants: CallParticipant[]) => setSummary((before) => summarize(participants, before));
    take(call?.state[list] ?? NOBODY);
    const subscription = call?.state[`${list}$`].pipe(debounceTime(SETTLE_MS)).subscribe(take);
    return () => subscription?.unsubscribe();
  }, [call, list, summarize]);
  return summary;
}

const whole = (participants: CallParticipant[]) => participants;

export const useSettledParticipants = (list: ListName) => useSettledSummary(list, whole);
