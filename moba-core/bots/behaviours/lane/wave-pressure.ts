import type { BotActionContext } from '#core/bots/behaviours/bot-contexts';
import { estimateSkillDamage } from '#core/bots/behaviours/casting/skill-damage';
import type { LastHits } from '#core/bots/behaviours/lane/last-hit-choice';
import { castWaveClearSkill } from '#core/bots/behaviours/lane/wave-clear';
import type { WaveState } from '#core/bots/behaviours/lane/wave-state';
import type { WaveView } from '#core/bots/behaviours/lane/wave-view';
import { attackLandTime, heroAttackDamageOn } from '#core/bots/behaviours/toolkit/attack-damage';
import { isReady } from '#core/bots/behaviours/toolkit/loadout-slots';
import { getKitSkillRecord } from '#core/bots/behaviours/toolkit/skills';
import { dist, distSq } from '#core/kernel/geometry';
import { computeTurretDamageToMinion } from '#core/lanes/structures/turret-shots';
import type { Unit } from '#core/model/unit';

/** What a laner does to a wave beyond its last hits. */

// ---------------------------------------------------------------- skills

const SKILLED = 0.6;
const SURE = 0.95;

/** Takes a creep with a skill while the attack goes to another one. Only for those who know what their skill does. */
export function takeWithSkill({ world, hero, tier }: BotActionContext, minion: Unit): boolean {
  if (tier.lastHitRate < SKILLED) return false;
  const skill = hero.skills?.Q;
  if (!skill || skill.rank < 1 || !isReady(skill) || skill.def.isMobility) return false;
  const damage = estimateSkillDamage(hero, minion, skill, getKitSkillRecord(hero, 'Q'), tier);
  return damage * SURE >= minion.hp && castWaveClearSkill(world, hero, minion);
}

const CLUSTER_RADIUS_SQ = 280 * 280;
const CLUSTER = 3;
const LATE_SEC = 660;

/** Clears a dense wave with skills when it has to go. */
export function clearWithSkill(context: BotActionContext, view: WaveView, state: WaveState): boolean {
  const { world, hero } = context;
  if (state !== 'HARD_PUSH' && state !== 'SHOVE_BLIND') return false;
  if (view.enemies.length < CLUSTER || hero.castState) return false;
  let best: Unit | undefined;
  let most = CLUSTER - 1;
  for (const minion of view.enemies) {
    let neighbours = 0;
    for (const other of view.enemies) {
      if (distSq(minion.x, minion.y, other.x, other.y) <= CLUSTER_RADIUS_SQ) neighbours++;
    }
    if (neighbours <= most) continue;
    best = minion;
    most = neighbours;
  }
  return best !== undefined && castWaveClearSkill(world, hero, best, world.timeSec >= LATE_SEC);
}

// ---------------------------------------------------------------- attacks to spare

/** A minion to hit while no creep is due, as far as the wave should be pushed. */
export function findSpareTarget(
  context: BotActionContext,
  view: WaveView,
  state: WaveState,
  hits: LastHits,
): Unit | undefined {
  const { hero, telemetry } = context;
  if (hero.autoAttack.cooldownRemaining > READY_SEC) return undefined;
  // The attack must be ready again for the next creep.
  const period = 1 / Math.max(0.25, hero.stats.as);
  if (state !== 'SHOVE_BLIND' && hits.freeSec < period + attackLandTime(hero, view.front)) return undefined;
  const prepared = view.turret && findMinionToPrepare(context, view, view.turret);
  if (prepared) {
    telemetry.incHero(hero.id, 'towerCsPreps');
    return prepared;
  }
  const isPushing = state === 'HARD_PUSH' || state === 'SHOVE_BLIND';
  const isBuilding = state === 'SLOW_PUSH' && view.own.length <= view.enemies.length + 1;
  return isPushing || isBuilding ? findMinionToHit(context, view, state === 'SHOVE_BLIND') : undefined;
}

const READY_SEC = 0.1;
const STEP_UP = 320;

/** One that falls to few more hits and that the own minions leave alone meanwhile; blindly, just the nearest. */
function findMinionToHit(context: BotActionContext, view: WaveView, isBlind: boolean): Unit | undefined {
  const { hero, isUnsafeUnderEnemyTurret } = context;
  const period = 1 / Math.max(0.25, hero.stats.as);
  let best: Unit | undefined;
  let least = Number.POSITIVE_INFINITY;
  for (const minion of view.enemies) {
    const gap = dist(hero.x, hero.y, minion.x, minion.y) - hero.stats.range - hero.radius - minion.radius;
    if (gap > STEP_UP || isUnsafeUnderEnemyTurret(minion.x, minion.y)) continue;
    const cost = isBlind ? gap : hitsNeeded(hero, minion, period) + Math.max(0, gap) / 160;
    if (cost >= least) continue;
    best = minion;
    least = cost;
  }
  return best;
}

const STOLEN = 4;

/** Hits until the minion falls; more for one that others would finish between two of them. */
function hitsNeeded(hero: Unit, minion: Unit, period: number): number {
  const hit = heroAttackDamageOn(hero, minion);
  const hits = Math.ceil(minion.hp / hit);
  const lost = (minion.minionData?.incomingMinionDps ?? 0) * period;
  const rest = minion.hp - hit - lost;
  return hits + (rest <= 0 ? STOLEN : 0);
}

/**
 * Under the own turret: a minion that its last shot but one would leave too healthy for a single hit gets one
 * beforehand.
 */
function findMinionToPrepare(context: BotActionContext, view: WaveView, turret: Unit): Unit | undefined {
  const { hero } = context;
  for (const minion of view.enemies) {
    const reach = hero.stats.range + hero.radius + minion.radius;
    if (distSq(hero.x, hero.y, minion.x, minion.y) > reach * reach) continue;
    const shot = computeTurretDamageToMinion(turret, minion);
    const hit = heroAttackDamageOn(hero, minion);
    const left = minion.hp % Math.max(1, shot);
    if (left > hit && left <= 2 * hit) return minion;
  }
  return undefined;
}
