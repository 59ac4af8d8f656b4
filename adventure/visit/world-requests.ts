import type { PveCombatEvent } from '#adventure/common/pve-records';
import type { WorldRequest } from '#adventure/visit/world-messages';
import type { ActivitySummary, WorldPlayer } from '#adventure/world/state/world-records';
import type { WorldActivityRecord } from '#shared/account-api/world';

/* Converts actions of the local world to messages for the world server. */

/** The server refuses the record of an activity with a longer name. */
export const LONGEST_NAME = 24;

/** Returns the message for a "combat_command" event. `givenSec`: the time on the device's clock. */
export function combatRequestOf(event: PveCombatEvent, givenSec: number): WorldRequest {
  const { targetId, targetX: aimX, targetZ: aimZ, spellIndex, itemIndex, slot } = event;
  const aim = { targetId, aimX, aimZ };
  if (spellIndex !== undefined) return { t: 'cast_spell', index: spellIndex, ...aim };
  if (itemIndex !== undefined) return { t: 'use_item', index: itemIndex, ...aim };
  if (slot) return { t: 'cast_skill', slot, givenSec, ...aim };
  return { t: 'attack', ...aim };
}

export function activityRecordOf(
  { kind, score, rank }: ActivitySummary,
  { heroId, name }: WorldPlayer,
): WorldActivityRecord {
  return { kind, heroId, score, rank, playerName: name.slice(0, LONGEST_NAME) };
}
