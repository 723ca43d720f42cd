import type { PropsWithChildren } from 'react';

/** Keeps the row that it stands in mounted. The phone's list keeps ten screens of rows each way by itself. */
export const KeptRow = ({ children }: PropsWithChildren) => children;
