import { SUMMONER_SPELLS } from '#core/content/catalogs/spell-catalog';
import type { SummonerSpellDefinition } from '#core/model/spells';
import { areRegularSpells } from '#core/sessions/pve-combat-session';

/** The spells that can be chosen for a slot. */
export function choosableSpells(spells: readonly [string, string], slot: number): SummonerSpellDefinition[] {
  return [...SUMMONER_SPELLS.values()].filter(({ id }) => areRegularSpells(withSpell(spells, slot, id)));
}

/** If the other slot already has the spell, the two slots are swapped. */
export function withSpell(
  [first, second]: readonly [string, string],
  slot: number,
  id: string,
): [string, string] {
  if (slot === 0) return id === second ? [second, first] : [id, second];
  return id === first ? [second, first] : [first, id];
}
