import type { MeRecord } from '../../clients/protocol';

export const ANN: MeRecord = { id: 'ann', name: 'Ann', status: 'member', admin: true };
export const BEN: MeRecord = { id: 'ben', name: 'Ben', status: 'member', admin: false };
export const CLEO: MeRecord = { id: 'cleo', name: 'Cleo', status: 'waiting', admin: false };
