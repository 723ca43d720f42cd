import { randomUUID } from 'node:crypto';
import { z } from 'zod';

type Json = z.core.JSONSchema.BaseSchema;

/** Values that mean something to the service, by the name of the field that takes one or a list of them. */
export type Known = Record<string, unknown[]>;

export interface Choice {
  /** Which of several allowed forms or values. */
  at: number;
  /** The optional field of the request that is left out, by its place, or all of them. */
  without?: number | 'all';
  /** How long the lists are, as a share of what the schema allows. */
  share: number;
  /** Of a text for which the schema names no limit. */
  letters: number;
}

/** Where the schema names no limit. */
const MAX_ITEMS = 200;
const MAX_KEYS = 20;

/** Words that are hard to look for among others of their kind. */
export const hardText = (letters: number) =>
  Array.from({ length: Math.ceil(letters / 2400) }, (_, at) => `${'a'.repeat(2396)}${100 + at} `)
    .join('')
    .slice(0, letters);

function textFor({ pattern = '', maxLength, format }: Json, { letters }: Choice) {
  if (format === 'date-time') return new Date(0).toISOString();
  if (pattern.includes('\\d')) return '999999999999';
  if (pattern) return randomUUID();
  return hardText(Math.min(maxLength ?? letters, letters));
}

function listFor({ items, maxItems = MAX_ITEMS }: Json, name: string, choice: Choice, known: Known) {
  const length = Math.ceil(maxItems * choice.share);
  if (known[name]) return known[name].slice(0, length);
  return Array.from({ length }, () => valueFor(items as Json, name, choice, known));
}

function objectFor(schema: Json, { without, ...choice }: Choice, known: Known) {
  const { properties = {}, required = [], additionalProperties: rest } = schema;
  const optional = Object.keys(properties).filter((name) => !required.includes(name));
  const left = without === 'all' ? optional : [optional[without ?? -1]];
  const inside = { ...choice, without: without === 'all' ? without : undefined };
  const entries = Object.entries(properties)
    .filter(([name]) => !left.includes(name))
    .map(([name, field]) => [name, valueFor(field as Json, name, inside, known)]);
  const further = typeof rest === 'object' && rest.type ? Math.ceil(MAX_KEYS * choice.share) : 0;
  for (let at = 0; at < further; at++) entries.push([`key ${at}`, valueFor(rest as Json, '', inside, known)]);
  return Object.fromEntries(entries);
}

function valueFor(schema: Json, name: string, choice: Choice, known: Known): unknown {
  const pick = <Item>(items: Item[]) => items[choice.at % items.length] as Item;
  const forms = (schema.anyOf ?? schema.oneOf)?.filter(({ type }) => type !== 'null');
  if (forms) return valueFor(pick(forms) as Json, name, choice, known);
  if (schema.enum) return pick(schema.enum);
  if (schema.const !== undefined) return schema.const;
  const [type] = [schema.type].flat();
  if (type === 'object') return objectFor(schema, choice, known);
  if (type === 'array') return listFor(schema, name, choice, known);
  if (type === 'string') return known[name] ? pick(known[name]) : textFor(schema, choice);
  return type === 'boolean' ? choice.at % 2 === 0 : (schema.maximum ?? 1);
}

/** Gives a request that this schema allows, as large as the choice says. */
export function requestsOf(schema: z.ZodType): (choice: Choice, known: Known) => object {
  const json = z.toJSONSchema(schema, { io: 'input', unrepresentable: 'any' }) as Json;
  return (choice, known) => objectFor(json, choice, known);
}
