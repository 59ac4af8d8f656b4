import type { BotActionContext } from '#core/bots/behaviours/bot-contexts';
import { estimateSkillDamage } from '#core/bots/behaviours/casting/skill-damage';
import { isAttackSafe, type LastHits } from '#core/bots/behaviours/lane/last-hit-choice';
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

/** The wave has to go, whoever gets the creeps. */
function mustClear({ world, forceHardPush }: BotActionContext): boolean {
  return forceHardPush === true || world.timeSec >= LATE_SEC;
}

/** Clears a dense wave with skills when it has to go; before that a skill would only leave the creeps to others. */
export function clearWithSkill(context: BotActionContext, view: WaveView, state: WaveState): boolean {
  const { world, hero } = context;
  const mustGo = state === 'HARD_PUSH' && mustClear(context);
  if (!mustGo && state !== 'SHOVE_BLIND') return false;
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
  return best !== undefined && castWaveClearSkill(world, hero, best, mustGo);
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
  if (state === 'SHOVE_BLIND') return findMinionToHit(context, view);
  // By then the attack can strike again: no creep must be lost before.
  const nextSec = 1 / Math.max(0.25, hero.stats.as) + attackLandTime(hero, view.front) + SAFETY_SEC;
  if (hits.freeSec < nextSec) return undefined;
  const prepared = view.turret && findMinionToPrepare(context, view, view.turret);
  if (prepared) {
    telemetry.incHero(hero.id, 'towerCsPreps');
    return prepared;
  }
  const isBuilding = state === 'SLOW_PUSH' && view.own.length <= view.enemies.length + 1;
  return state === 'HARD_PUSH' || isBuilding ? findMinionToHit(context, view) : undefined;
}

const READY_SEC = 0.1;
/** Minions strike together: one may fall that much earlier than its average loss says. */
const SAFETY_SEC = 0.4;
const STEP_UP = 320;
const STEP_COST = 160;

/** The one that falls to the fewest hits. */
function findMinionToHit(context: BotActionContext, view: WaveView): Unit | undefined {
  const { hero } = context;
  let best: Unit | undefined;
  let least = Number.POSITIVE_INFINITY;
  for (const minion of view.enemies) {
    const gap = dist(hero.x, hero.y, minion.x, minion.y) - hero.stats.range - hero.radius - minion.radius;
    if (gap > STEP_UP) continue;
    const hits = Math.ceil(minion.hp / heroAttackDamageOn(hero, minion));
    const cost = hits + Math.max(0, gap) / STEP_COST;
    if (cost >= least || !isAttackSafe(context, minion)) continue;
    best = minion;
    least = cost;
  }
  return best;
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
