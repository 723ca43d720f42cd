import { useEffect, useRef } from 'react';

/**
 * Runs `end` once the view has gone, or has another `subject`. An effect's own cleanup also runs when strict mode tries
 * a new view's effects, and would empty what that view goes on showing.
 */
export function useAtTheEnd<Subject extends object>(
  subject: Subject | undefined,
  end: (subject: Subject) => void,
) {
  const current = useRef<Subject>(undefined);
  useEffect(() => {
    current.current = subject;
    return () => {
      current.current = undefined;
      queueMicrotask(() => subject && current.current !== subject && end(subject));
    };
  }, [end, subject]);
}
