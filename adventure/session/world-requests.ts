import type { PveCombatEvent } from '#adventure/pve-records';
import type { WorldBuild, WorldRequest } from '#adventure/session/world-messages';
import type { WorldPlayer } from '#adventure/world/state/world-records';

/* What the local world did, in the words of the world socket. */

export function buildOf({ heroId, level, items, keystone, skillRanks, spells }: WorldPlayer): WorldBuild {
  return { heroId, level, items, keystone, skillRanks, spells };
}

/** The order that a "combat_command" tells of. */
export function combatRequestOf(event: PveCombatEvent): WorldRequest {
  const { targetId, targetX: aimX, targetZ: aimZ, spellIndex, itemIndex, slot } = event;
  const aim = { targetId, aimX, aimZ };
  if (spellIndex !== undefined) return { t: 'cast_spell', index: spellIndex, ...aim };
  if (itemIndex !== undefined) return { t: 'use_item', index: itemIndex, ...aim };
  if (slot) return { t: 'cast_skill', slot, ...aim };
  return { t: 'attack', ...aim };
}
