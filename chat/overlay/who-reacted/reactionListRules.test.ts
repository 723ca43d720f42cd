/*
 * Runs the three list rules over a table of cases. Each case gives the rule, the filter, the list
 * before, the reaction and the list expected after, with lists written as user:type pairs in their
 * order.
 */
import { expect, test } from 'vitest';
import type { Reaction } from '../../../clients/chat';
import {
  reconcileUpdatedReactionInList as reconcile,
  removeReactionFromList as remove,
  upsertReactionInList as upsert,
} from './reactionListRules';

/**
 * "ben:like" becomes a reaction with just a type and a user_id, the two fields that the rules
 * read. An empty string would give one row without a type and not an empty list, so the cases
 * leave at least one row.
 */
const parse = (rows: string) =>
  rows.split(' ').map((row) => ({ type: row.split(':')[1], user_id: row.split(':')[0] }) as Reaction);

// The second reconcile case is a change of type: ann's like became sad, so her row leaves the list
// of likes although the new type does not match the filter.
test.each([
  [upsert, undefined, 'ben:like ann:like ann:sad', 'ann:like', 'ann:like ben:like ann:sad'],
  [upsert, 'like', 'ben:like', 'ann:sad', 'ben:like'],
  [upsert, 'like', 'ben:like ann:like', 'ann:like', 'ann:like ben:like'],
  [reconcile, undefined, 'ben:like ann:sad', 'ann:sad', 'ann:sad ben:like'],
  [reconcile, 'like', 'ben:like ann:like', 'ann:sad', 'ben:like'],
  [remove, undefined, 'ann:like ann:sad', 'ann:like', 'ann:sad'],
  [remove, 'like', 'ann:like', 'ann:sad', 'ann:like'],
  [remove, 'like', 'ann:like ben:like', 'ann:like', 'ben:like'],
])('%o with the filter %s on "%s" and %s gives "%s"', (rule, reactionType, before, reaction, after) => {
  expect(rule({ prevReactions: parse(before), reaction: parse(reaction)[0]!, reactionType })).toEqual(
    parse(after),
  );
});
