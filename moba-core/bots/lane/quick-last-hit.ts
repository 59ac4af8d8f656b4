import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { heroAttackDamageOn, physicalDamageOn } from '#core/bots/fight/attack-damage';
import { creepValue, seesLastHit } from '#core/bots/lane/last-hit-choice';
import { dist, distSq } from '#core/kernel/geometry';
import type { PlayTeam } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

const REACH_SLACK = 6;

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
  let best: Unit | undefined;
  let bestScore = Number.NEGATIVE_INFINITY;
  for (let i = 0; i < units.length; i++) {
    const minion = units[i]!;
    if (minion.kind !== 'minion' || !minion.alive || minion.team === team) continue;
    const reach = hero.stats.range + hero.radius + minion.radius + REACH_SLACK;
    if (distSq(hero.x, hero.y, minion.x, minion.y) > reach * reach || !visibleIds.has(minion.id)) continue;
    if (!world.isUnitVisibleToViewer(hero, minion) || !falls(world, hero, team, minion)) continue;
    if (!seesLastHit(world, hero, minion, profile)) continue;
    const score = creepValue(minion) - minion.hp;
    if (score <= bestScore) continue;
    best = minion;
    bestScore = score;
  }
  return best;
}

/** Shares of the hero's own hit. */
const SURE = 0.985;
const WITH_HELP = { most: 0.98, least: -0.25, mostNow: 1.75 };

/** Whether an attack started now probably kills the minion, with the help of others until it lands. */
function falls(world: World, hero: Unit, team: PlayTeam, minion: Unit): boolean {
  const { hp, minionData } = minion;
  const hit = heroAttackDamageOn(hero, minion);
  if (hp <= SURE * hit) return true;
  if (hp > WITH_HELP.mostNow * hit) return false;
  const landSec = landTime(hero, minion);
  const blows = (minionData?.incomingMinionDps ?? 0) * landSec;
  const loss = Math.max(damageInFlight(world, team, minion, landSec), blows);
  const rest = hp - loss;
  return loss > 0 && rest <= WITH_HELP.most * hit && rest >= WITH_HELP.least * hit;
}

function landTime(hero: Unit, minion: Unit): number {
  const { as, attackWindupPct, rangeType, projectileSpeed } = hero.stats;
  const windup = attackWindupPct / Math.max(0.25, as);
  if (rangeType !== 'ranged' || projectileSpeed <= 0) return windup;
  const gap = dist(hero.x, hero.y, minion.x, minion.y) - hero.radius - minion.radius;
  return windup + Math.max(0, gap) / projectileSpeed;
}

const FLIGHT_SLACK_SEC = 0.03;

/** Damage of the shots of minions and turrets that arrive before the hero's own attack. */
function damageInFlight(
  { primitives, getUnit }: World,
  team: PlayTeam,
  minion: Unit,
  landSec: number,
): number {
  const { missiles } = primitives;
  let damage = 0;
  for (let i = 0; i < missiles.length; i++) {
    const missile = missiles[i]!;
    if (!missile.alive || missile.team !== team || missile.targetId !== minion.id) continue;
    const reach = (landSec + FLIGHT_SLACK_SEC) * Math.max(1, missile.speed);
    if (distSq(missile.x, missile.y, minion.x, minion.y) > reach * reach) continue;
    const owner = getUnit(missile.ownerId);
    if (owner?.kind === 'minion' || owner?.kind === 'turret') damage += physicalDamageOn(owner, minion);
  }
  return damage;
}
