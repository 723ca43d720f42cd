const TYPE_PREFIX = 'messaging:';

export const cidOfId = (id: string): string => TYPE_PREFIX + id;
export const idOfCid = (cid: string): string => cid.slice(TYPE_PREFIX.length);

/** The one channel of exactly its members, which the service names itself. */
export const isDistinctId = (id?: string): boolean => Boolean(id?.startsWith('!members-'));
