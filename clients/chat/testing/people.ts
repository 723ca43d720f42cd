import { picture } from './picture';

/** The made-up family. Anna is the one whose phone it is. */
export const people = {
  anna: { id: 'anna', name: 'Anna Berg', image: picture(1, 1, 1) },
  ben: { id: 'ben', name: 'Ben Berg', image: picture(2, 1, 1) },
  rose: { id: 'rose', name: 'Grandma Rose', image: picture(3, 1, 1) },
  otto: { id: 'otto', name: 'Grandpa Otto' },
  zoe: { id: 'zoe', name: "Zoë O'Neill-Berg" },
  max: { id: 'max', name: 'Max' },
};

export const ME = people.anna;

/** The group of everybody. */
export const FAMILY_CID = 'messaging:family';

/** The direct chat of Anna and that person. */
export const directCid = (userId: string): string => `messaging:!members-${userId}`;
