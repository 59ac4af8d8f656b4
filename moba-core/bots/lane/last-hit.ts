import { flightTime, minionAttackDamage, wholeTicks } from '#core/bots/fight/attack-damage';
import { HitTimeline } from '#core/bots/lane/hit-timeline';
import { dist } from '#core/kernel/geometry';
import { computeTurretDamageToMinion } from '#core/lanes/structures/turret-shots';
import { timeToNextShot } from '#core/lanes/structures/turret-threat';
import { type Team, TICK_DT } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** The damage that a minion will take within a short time, excluding the bot's own. */
export interface IncomingDamagePrediction {
  /** Total damage. */
  exactDmg: number;
  /** Damage of minion projectiles already in flight. */
  inFlightDmg: number;
  towerDmg: number;
  /** The same damage as individual hits. */
  readonly blows: HitTimeline;
}

/**
 * Minimum skills at which a bot considers turret shots in flight, the turret's next shot, and minion
 * attacks.
 */
const SHOT_SKILL = 0.3;
const NEXT_SHOT_SKILL = 0.35;
const BLOW_SKILL = 0.45;

/** Reused as the result of every call. */
const prediction: IncomingDamagePrediction = {
  exactDmg: 0,
  inFlightDmg: 0,
  towerDmg: 0,
  blows: new HitTimeline(),
};

/**
 * With higher skill (0 to 1), more sources of damage are considered. Runs for every minion in range on
 * every turn, so it allocates nothing; the result is reused by the next call.
 */
export function predictIncomingDamage(
  world: World,
  unit: Unit,
  attackingTeam: Team,
  turret: Unit | undefined,
  horizonSec: number,
  units: readonly Unit[],
  predictionSkill: number,
): IncomingDamagePrediction {
  prediction.inFlightDmg = 0;
  prediction.towerDmg = 0;
  prediction.blows.clear();
  addMissiles(world, unit, attackingTeam, predictionSkill >= SHOT_SKILL ? turret : undefined, horizonSec);
  const blows = predictionSkill >= BLOW_SKILL ? addMinionHits(unit, attackingTeam, horizonSec, units) : 0;
  if (turret?.alive && predictionSkill >= NEXT_SHOT_SKILL && prediction.towerDmg === 0)
    addNextShot(world, turret, unit, horizonSec);
  prediction.exactDmg = prediction.inFlightDmg + blows + prediction.towerDmg;
  return prediction;
}

const MISSILE_SLACK_SEC = 0.035;

function addMissiles(
  { primitives, getUnit }: World,
  unit: Unit,
  team: Team,
  turret: Unit | undefined,
  horizonSec: number,
): void {
  const { missiles } = primitives;
  for (let i = 0; i < missiles.length; i++) {
    const missile = missiles[i]!;
    if (missile.targetId !== unit.id || missile.team !== team || !missile.alive) continue;
    const flight = flightTime(missile, unit, missile.speed) + TICK_DT;
    if (flight > horizonSec + MISSILE_SLACK_SEC) continue;
    const owner = getUnit(missile.ownerId);
    if (missile.isTurretShot && turret) {
      const damage = computeTurretDamageToMinion(turret, unit);
      prediction.towerDmg += damage;
      prediction.blows.add(flight, damage);
    } else if (owner?.kind === 'minion') {
      const damage = minionAttackDamage(owner, unit);
      prediction.inFlightDmg += damage;
      prediction.blows.add(flight, damage);
    }
  }
}

const REACH_SLACK = 85;
const BLOW_SLACK_SEC = 0.025;
const DEFAULT_WINDUP = 0.25;
const DEFAULT_MISSILE_SPEED = 960;

/** Future hits by minions, whose attack timing is completely regular. */
function addMinionHits(unit: Unit, team: Team, horizonSec: number, units: readonly Unit[]): number {
  let damage = 0;
  for (let i = 0; i < units.length; i++) {
    const minion = units[i]!;
    const { autoAttack, stats } = minion;
    if (autoAttack.targetId !== unit.id || minion.kind !== 'minion' || minion.team !== team) continue;
    if (!minion.alive) continue;
    const gap = Math.max(0, dist(minion.x, minion.y, unit.x, unit.y) - minion.radius - unit.radius);
    if (gap > stats.range + REACH_SLACK) continue;
    const period = 1 / Math.max(0.4, stats.as);
    const windup = period * (stats.attackWindupPct || DEFAULT_WINDUP);
    const speed = stats.projectileSpeed > 0 ? stats.projectileSpeed : DEFAULT_MISSILE_SPEED;
    const flight = stats.rangeType === 'ranged' ? flightTime(minion, unit, speed) : 0;
    const release =
      autoAttack.phase === 'windup'
        ? Math.max(0, autoAttack.phaseRemaining)
        : Math.max(0, autoAttack.cooldownRemaining) + windup;
    const last = horizonSec + BLOW_SLACK_SEC;
    const blow = minionAttackDamage(minion, unit);
    for (let at = release; at + flight <= last; at += period) {
      damage += blow;
      prediction.blows.add(wholeTicks(at) + flight, blow);
    }
  }
  return damage;
}

const SHOT_SLACK_SEC = 0.03;
const DEFAULT_SHOT_SPEED = 1200;

/** Turrets have no windup: the next shot is fired as soon as they have reloaded. */
function addNextShot({ timeSec }: World, turret: Unit, unit: Unit, horizonSec: number): void {
  const data = turret.turretData;
  if (data?.currentTargetId !== unit.id) return;
  const { projectileSpeed } = turret.stats;
  const flight = flightTime(turret, unit, projectileSpeed > 0 ? projectileSpeed : DEFAULT_SHOT_SPEED);
  const damage = computeTurretDamageToMinion(turret, unit);
  const at = timeToNextShot(turret, data, timeSec);
  if (at + flight > horizonSec + SHOT_SLACK_SEC) return;
  prediction.towerDmg += damage;
  prediction.blows.add(wholeTicks(at) + flight + TICK_DT, damage);
}
