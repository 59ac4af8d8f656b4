import { SUMMONER_SPELLS } from '#core/content/catalogs/spell-catalog';
import type { SummonerSpellDefinition } from '#core/model/spells';
import { areRegularSpells } from '#core/sessions/pve-combat-session';

/** What a hero's pair of spells may have in a slot. */
export function choosableSpells(spells: readonly [string, string], slot: number): SummonerSpellDefinition[] {
  return [...SUMMONER_SPELLS.values()].filter(({ id }) => areRegularSpells(withSpell(spells, slot, id)));
}

/** A spell that the other slot has changes places. */
export function withSpell(
  [first, second]: readonly [string, string],
  slot: number,
  id: string,
): [string, string] {
  if (slot === 0) return id === second ? [second, first] : [id, second];
  return id === first ? [second, first] : [first, id];
}
