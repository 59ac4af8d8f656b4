import { manaRatio } from '#core/bots/awareness/unit-ratios';
import { type Creep, dropsWithinOneHit, NARROW_SEC } from '#core/bots/lane/creep-forecast';
import type { LastHits } from '#core/bots/lane/last-hit-choice';
import { castWaveClearSkill } from '#core/bots/lane/wave-clear';
import { PUSHING_FROM_SEC, type WaveState } from '#core/bots/lane/wave-state';
import type { WaveView } from '#core/bots/lane/wave-view';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import { distSq } from '#core/kernel/geometry';
import { computeTurretDamageToMinion } from '#core/lanes/structures/turret-shots';
import type { Unit } from '#core/model/unit';

/** How a laner pushes a wave beyond taking last hits. */

// ---------------------------------------------------------------- skills

const CLUSTER_RADIUS_SQ = 280 * 280;
const CLUSTER = 3;

/** The wave must be cleared, no matter who gets the last hits. */
function mustGoAtOnce({ world, forceHardPush }: BotActionContext): boolean {
  return forceHardPush === true || world.timeSec >= PUSHING_FROM_SEC;
}

const SPARE_MANA = 0.7;
const OUTNUMBERED = 3;

/**
 * Last hits are harder under a turret. Mana that would otherwise be unused prevents a growing wave from
 * getting there.
 */
function isPushedIn({ hero }: BotActionContext, { enemies, own }: WaveView): boolean {
  return enemies.length >= own.length + OUTNUMBERED && manaRatio(hero) >= SPARE_MANA;
}

/** Uses skills to clear a large wave if necessary. Earlier, that would only cost last hits. */
export function clearWithSkill(context: BotActionContext, view: WaveView, state: WaveState): boolean {
  const { world, hero } = context;
  const mustGo = state === 'HARD_PUSH' && mustGoAtOnce(context);
  if (!mustGo && state !== 'SHOVE_BLIND' && !isPushedIn(context, view)) return false;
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

// ---------------------------------------------------------------- attacks without a last hit

/**
 * A minion to attack while no last hit is available: one that would be missed otherwise, or any if the wave
 * should be pushed.
 */
export function findSpareTarget(
  context: BotActionContext,
  view: WaveView,
  state: WaveState,
  { creeps, freeSec }: LastHits,
): Unit | undefined {
  const { hero, tier, telemetry } = context;
  if (hero.autoAttack.cooldownRemaining > READY_SEC) return undefined;
  if (state === 'SHOVE_BLIND') return findSturdiest(creeps);
  const period = 1 / Math.max(0.25, hero.stats.as);
  if (freeSec < period + SAFETY_SEC) return undefined;
  const prepared =
    tier.lastHitRate >= PREPARING_SKILL ? findMinionToPrepare(view, creeps, period) : undefined;
  if (prepared) {
    if (view.turret) telemetry.incHero(hero.id, 'towerCsPreps');
    return prepared;
  }
  const isBuilding = state === 'SLOW_PUSH' && view.own.length <= view.enemies.length + 1;
  // Close to the own base, a stronger opponent is less dangerous.
  if ((state !== 'HARD_PUSH' && !isBuilding) || (view.bully && !mustGoAtOnce(context))) return undefined;
  return findMinionToHit(creeps, period + SPARE_SEC, mustGoAtOnce(context) || view.enemies.length < CLUSTER);
}

const READY_SEC = 0.1;
const PREPARING_SKILL = 0.45;
/** Minions may change targets, so a minion may die this much earlier than expected. */
const SAFETY_SEC = 0.2;
const SPARE_SEC = 0.8;
const STEP_UP_SEC = 0.9;
const HITS_PER_WALKED_SEC = 2;

/** Beginners attack the minion with the most health; their last hits depend on a separate skill. */
function findSturdiest(creeps: readonly Creep[]): Unit | undefined {
  let best: Unit | undefined;
  for (const { minion, walkSec, isSafe } of creeps) {
    if (isSafe && walkSec <= STEP_UP_SEC && minion.hp > (best?.hp ?? 0)) best = minion;
  }
  return best;
}

/** The minion that dies with the fewest hits, among those that live at least this long after the first. */
function findMinionToHit(creeps: readonly Creep[], outliveSec: number, isBold: boolean): Unit | undefined {
  let best: Unit | undefined;
  let least = Number.POSITIVE_INFINITY;
  for (const { minion, hit, walkSec, landSec, ripeSec, isSafe, isExposed } of creeps) {
    if (!isSafe || (isExposed && !isBold) || walkSec > STEP_UP_SEC || ripeSec < landSec + outliveSec)
      continue;
    const cost = Math.ceil(minion.hp / hit) + HITS_PER_WALKED_SEC * walkSec;
    if (cost >= least) continue;
    best = minion;
    least = cost;
  }
  return best;
}

const STEP_SEC = 0.3;

/**
 * A minion is attacked in advance if it would drop from too much health to dead within one hit, or at the
 * same time as another one.
 */
function findMinionToPrepare(
  { turret }: WaveView,
  creeps: readonly Creep[],
  period: number,
): Unit | undefined {
  for (const creep of creeps) {
    const { minion, hit, walkSec, landSec, ripeSec, softenedRipeSec, isSafe } = creep;
    if (!isSafe || walkSec > (turret ? STEP_UP_SEC : STEP_SEC)) continue;
    const softenedWindow = ripeSec - Math.max(softenedRipeSec, landSec + period);
    if (ripeSec === Number.POSITIVE_INFINITY) {
      const left = turret ? minion.hp % Math.max(1, computeTurretDamageToMinion(turret, minion)) : 0;
      if (left > hit && left <= 2 * hit) return minion;
    } else if (
      softenedWindow > NARROW_SEC &&
      (dropsWithinOneHit(creep) || isCrowded(creep, creeps, period))
    ) {
      return minion;
    }
  }
  return undefined;
}

/** Whether taking this last hit means missing the next one. */
function isCrowded(creep: Creep, creeps: readonly Creep[], period: number): boolean {
  for (const other of creeps) {
    if (other !== creep && other.deadSec >= creep.deadSec && other.deadSec < creep.ripeSec + period)
      return true;
  }
  return false;
}
