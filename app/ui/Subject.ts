import { createContext, useId } from 'react';

/** What a row's buttons are about. It is read out after their labels, which are the same in every row. */
export const Subject = createContext<{ id?: string; name?: string }>({});

/** The id goes to the text that shows the name. */
export function useSubject(name: string) {
  const id = useId();
  return { id, name };
}
