import type { RealmPart, SculptingRules } from '#client/scenery/sky-realm/realm-parts';

/** The heavenly gate: halls and towers on spires of rock, before a rising sun. */
export function buildNantianmenVista(_: SculptingRules): RealmPart {
  return { name: 'NantianmenVista' };
}
