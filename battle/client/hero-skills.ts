import type { HeroDefinition } from '#core/model/hero-definition';

/** Value of `subType` while a hero is in its second form. */
const SECOND_FORM = 1;

/** The form that a hero's entity is in. */
export function formIdOf(def: HeroDefinition | undefined, subType: number): string | undefined {
  if (!def) return undefined;
  // Runs for every hero in every display frame; a loop avoids creating a list of keys.
  let first: string | undefined;
  for (const formId in def.forms) {
    if (first === undefined) first = formId;
    else if (subType === SECOND_FORM) return formId;
    else break;
  }
  return def.defaultForm ?? first;
}

/** The value for a rank; rank 0 uses the first value, ranks beyond the list the last one. */
export function atRank(
  values: number | readonly number[] | undefined,
  rank: number,
  fallback: number,
): number {
  if (typeof values === 'number') return values;
  if (!values || values.length === 0) return fallback;
  return values[Math.min(Math.max(0, rank - 1), values.length - 1)] ?? fallback;
}
