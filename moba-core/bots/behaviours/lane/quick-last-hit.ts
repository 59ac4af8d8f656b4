import { predictIncomingDamage } from '#core/bots/behaviours/lane/last-hit';
import { creepValue, LATE_BLOW_SEC, SURE, seesLastHit } from '#core/bots/behaviours/lane/last-hit-choice';
import { findTurretAt } from '#core/bots/behaviours/lane/wave-view';
import { attackLandTime, heroAttackDamageOn } from '#core/bots/behaviours/toolkit/attack-damage';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { distSq } from '#core/kernel/geometry';
import type { PlayTeam } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

const REACH_SLACK = 6;
/** How much too late an attack may come, and how far ahead a bot looks, in own hits. */
const TOO_LATE = -0.25;
const FORESIGHT = 3;

/**
 * The creep that a hero with its attack ready should take at this very moment; the first of equals. It runs between
 * the turns of every laner: no allocation.
 */
export function findQuickLastHit(
  world: World,
  hero: Unit,
  team: PlayTeam,
  profile: BotDifficultyProfile,
): Unit | undefined {
  const { units } = world;
  const visibleIds = world.vision.getTeamVisibleSet(team);
  let best: Unit | undefined;
  let bestScore = Number.NEGATIVE_INFINITY;
  for (let i = 0; i < units.length; i++) {
    const minion = units[i]!;
    if (minion.kind !== 'minion' || !minion.alive || minion.team === team) continue;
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

/** Whether an attack that begins now kills the minion, with what others do to it until then. */
function falls(
  world: World,
  hero: Unit,
  team: PlayTeam,
  minion: Unit,
  { lastHitRate }: BotDifficultyProfile,
): boolean {
  const { hp } = minion;
  const hit = heroAttackDamageOn(hero, minion);
  if (hp > FORESIGHT * hit) return false;
  const landSec = attackLandTime(hero, minion);
  const turret = findTurretAt(world, team, minion.x, minion.y);
  const early = predictIncomingDamage(
    world,
    minion,
    team,
    turret,
    landSec - LATE_BLOW_SEC,
    world.units,
    lastHitRate,
  ).exactDmg;
  if (hp - early > SURE * hit) return false;
  const late = predictIncomingDamage(world, minion, team, turret, landSec, world.units, lastHitRate).exactDmg;
  return hp - late >= TOO_LATE * hit;
}
