import { SUMMONER_SPELLS } from '#core/catalogs/spell-catalog';
import type { SummonerSpellDefinition } from '#core/model/spells';
import { areRegularSpells } from '#core/sessions/pve-combat-session';
import { withSpell } from '#shared/lobby/mode-spells';

/** The spells that can be chosen for a slot. In the open world, there is nothing to teleport to. */
export function choosableSpells(spells: readonly [string, string], slot: number): SummonerSpellDefinition[] {
  return [...SUMMONER_SPELLS.values()].filter(
    ({ id }) => id !== 's_tp' && areRegularSpells(withSpell(spells, slot, id)),
  );
}
