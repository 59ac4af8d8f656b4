import { botMemory } from '#core/bots/awareness/bot-memory';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { attackLandTime, lastHitDamageOn } from '#core/bots/fight/attack-damage';
import { LATE_BLOW_SEC, SURE } from '#core/bots/lane/creep-forecast';
import { predictIncomingDamage } from '#core/bots/lane/last-hit';
import { creepValue, seesLastHit } from '#core/bots/lane/last-hit-choice';
import { findTurretAt } from '#core/bots/lane/wave-view';
import { distSq } from '#core/kernel/geometry';
import type { PlayTeam } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

const REACH_SLACK = 6;
/** How many of the hero's own hits ahead a bot looks. */
const FORESIGHT = 5;

/**
 * The minion that a hero whose attack is ready should attack right now; the first one in a tie. Runs
 * between the turns of every laner, so it must not allocate.
 */
export function findQuickLastHit(
  world: World,
  hero: Unit,
  team: PlayTeam,
  profile: BotDifficultyProfile,
): Unit | undefined {
  const { units } = world;
  const visibleIds = world.vision.getTeamVisibleSet(team);
  const awaited = world.getUnit(botMemory(hero)._awaitedCreepId);
  let best: Unit | undefined;
  let bestScore = Number.NEGATIVE_INFINITY;
  for (let i = 0; i < units.length; i++) {
    const minion = units[i]!;
    if (minion.kind !== 'minion' || !minion.alive || minion.team === team) continue;
    if (awaited?.alive && minion !== awaited) continue;
    const reach = hero.stats.range + hero.radius + minion.radius + REACH_SLACK;
    if (distSq(hero.x, hero.y, minion.x, minion.y) > reach * reach || !visibleIds.has(minion.id)) continue;
    if (!falls(world, hero, team, minion, profile) || !world.isUnitVisibleToViewer(hero, minion)) continue;
    if (!seesLastHit(world, hero, minion, profile)) continue;
    const score = creepValue(minion) - minion.hp;
    if (score <= bestScore) continue;
    best = minion;
    bestScore = score;
  }
  return best;
}

/** Whether an attack started now kills the minion, including damage by others until it lands. */
function falls(
  world: World,
  hero: Unit,
  team: PlayTeam,
  minion: Unit,
  { lastHitRate }: BotDifficultyProfile,
): boolean {
  const { hp } = minion;
  const hit = lastHitDamageOn(hero, minion);
  if (hp > FORESIGHT * hit) return false;
  const landSec = attackLandTime(hero, minion);
  const turret = findTurretAt(world, team, minion.x, minion.y);
  const { blows } = predictIncomingDamage(world, minion, team, turret, landSec, world.units, lastHitRate);
  return (
    blows.timeOf(hp - SURE * hit) + LATE_BLOW_SEC <= landSec && blows.timeOf(hp) >= landSec - LATE_BLOW_SEC
  );
}
