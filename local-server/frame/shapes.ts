import * as v from 'valibot';
import { SUMMONER_SPELLS } from '#core/catalogs/spell-catalog';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { refuse } from './refusal';

export const NOTHING = v.object({});
export const ID = v.pipe(v.string(), v.minLength(1), v.maxLength(64));
export const HERO_ID = v.picklist([...HERO_DATA_TABLE.keys()]);

/** The two summoner spells that a player takes into a match. */
export const SPELL_PAIR = v.pipe(
  v.array(v.picklist([...SUMMONER_SPELLS.keys()])),
  v.length(2),
  v.check(areDistinct),
);

export function areDistinct<Item>(items: Item[]): boolean {
  return new Set(items).size === items.length;
}

export function text(maxLength: number) {
  return v.pipe(v.string(), v.maxLength(maxLength));
}

export function wholeNumber(min = 0, max = Number.MAX_SAFE_INTEGER) {
  return v.pipe(v.number(), v.integer(), v.minValue(min), v.maxValue(max));
}

export function list<Item extends v.GenericSchema>(item: Item, maxLength: number) {
  return v.pipe(v.array(item), v.maxLength(maxLength));
}

/** Checks data from outside. Refuses it with the name of the first invalid field. */
export function readShape<Output>(shape: v.GenericSchema<unknown, Output>, input: unknown): Output {
  const result = v.safeParse(shape, input, { abortEarly: true });
  if (result.success) return result.output;
  return refuse('VALIDATION_FAILED', { field: v.getDotPath(result.issues[0]) ?? 'body' });
}

/** Query parameters are texts, so they are converted where a number or boolean is expected. */
export function fromAddress(shape: v.GenericSchema, texts: Record<string, string>): Record<string, unknown> {
  const { entries = {} } = shape as { entries?: v.ObjectEntries };
  const fields = Object.entries(texts).map(([name, value]) => {
    const entry = Object.hasOwn(entries, name) ? entries[name] : undefined;
    const type = entry && 'wrapped' in entry ? (entry.wrapped as v.GenericSchema).type : entry?.type;
    return [name, type === 'number' ? Number(value) : type === 'boolean' ? value === 'true' : value];
  });
  return Object.fromEntries(fields);
}
