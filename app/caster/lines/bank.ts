import type { LineTemplate } from '#app/caster/memory/discourse-memory';

/** Ways to say one thing, from these facts; the second list names those that may be missing. */
export function bank<Known extends string, Missing extends string = never>(
  ...templates: LineTemplate<Record<Known, string | number> & Partial<Record<Missing, string | number>>>[]
) {
  return templates;
}

/** A further clause, if there is one. */
export function and(clause: string | number | undefined): string {
  return clause ? `，${clause}` : '';
}
