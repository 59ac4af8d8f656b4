import { creepValue, seesLastHit } from '#core/bots/behaviours/lane/last-hit-choice';
import { attackLandTime, heroAttackDamageOn } from '#core/bots/behaviours/toolkit/attack-damage';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { distSq } from '#core/kernel/geometry';
import type { PlayTeam } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

const REACH_SLACK = 6;
const SURE = 0.985;
/** What an attack in time may leave, how much too late it may come, and how far ahead a bot looks, in own hits. */
const SURE_IN_TIME = 0.98;
const LATE = -0.25;
const FORESIGHT = 1.75;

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
    if (!falls(world, hero, team, minion) || !world.isUnitVisibleToViewer(hero, minion)) continue;
    if (!seesLastHit(world, hero, minion, profile)) continue;
    const score = creepValue(minion) - minion.hp;
    if (score <= bestScore) continue;
    best = minion;
    bestScore = score;
  }
  return best;
}

/** Whether an attack that begins now kills the minion, with what others do to it until then. */
function falls(world: World, hero: Unit, team: PlayTeam, minion: Unit): boolean {
  const { hp, minionData } = minion;
  const hit = heroAttackDamageOn(hero, minion);
  if (hp <= SURE * hit) return true;
  if (hp > FORESIGHT * hit) return false;
  const landSec = attackLandTime(hero, minion);
  const byMinions = (minionData?.incomingMinionDps ?? 0) * landSec;
  const loss = Math.max(byMinions, sumMissiles(world, team, minion, landSec));
  const rest = hp - loss;
  return loss > 0 && rest <= SURE_IN_TIME * hit && rest >= LATE * hit;
}

const MISSILE_SLACK_SEC = 0.03;

function sumMissiles({ primitives, getUnit }: World, team: PlayTeam, minion: Unit, landSec: number): number {
  const { missiles } = primitives;
  let damage = 0;
  for (let i = 0; i < missiles.length; i++) {
    const missile = missiles[i]!;
    if (missile.targetId !== minion.id || missile.team !== team || !missile.alive) continue;
    const range = (landSec + MISSILE_SLACK_SEC) * Math.max(1, missile.speed);
    if (distSq(missile.x, missile.y, minion.x, minion.y) > range * range) continue;
    const owner = getUnit(missile.ownerId);
    if (owner?.kind !== 'minion' && owner?.kind !== 'turret') continue;
    damage += (owner.stats.ad * 100) / (100 + Math.max(0, minion.stats.armor));
  }
  return damage;
}
