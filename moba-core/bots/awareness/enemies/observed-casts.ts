/*
 * Passes a hero's cast on to the opposing team's tactical map, stamped with the current time,
 * provided that team sees the caster during this call.
 */
import type { BotAgent } from '#core/bots/agent/bot-agent';
import { enemyTeam } from '#core/model/basics';
import type { ObservedCastKind } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Lets the opposing team remember the cooldown of an ability it saw. */
export function onObservedHeroCast(
  { tacticalMaps }: BotAgent,
  world: World,
  caster: Unit,
  kind: ObservedCastKind,
  cooldownSec: number,
): void {
  // A neutral caster has no opposing team, so it leaves before the lookup.
  if (caster.kind !== 'hero' || caster.team === 'neutral') return;
  const observers = enemyTeam(caster.team);
  if (!world.isUnitVisibleToTeam(observers, caster)) return;
  tacticalMaps[observers].recordObservedEnemyCast(caster.id, kind, cooldownSec, world.timeSec);
}
