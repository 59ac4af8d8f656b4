import type { BotWorld } from '#core/bots/agent/bot-world';
import { botMemory } from '#core/bots/awareness/bot-memory';
import { attackLandTime, gapTo, heroAttackDamageOn } from '#core/bots/fight/attack-damage';
import { chooseWaveState } from '#core/bots/lane/wave-state';
import type { WaveView } from '#core/bots/lane/wave-view';
import { holdFire } from '#core/bots/movement/standing';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import { findSupportItem, getSupportCharges } from '#core/content/items/support-quest';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { distSq } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';

/** How a support treats a wave whose last hits belong to an ally. */

const CARRY_RADIUS = 1250;

/**
 * The role decides, not the hero: two tanks may support the same lane, and a player may farm with a healer.
 */
function isSupport({ ai }: BotWorld, { id, heroId = '' }: Unit): boolean {
  return (ai.roleByUnitId.get(id) ?? getBotHeroProfile(heroId).archetype) === 'support';
}

/** The nearest ally that needs last hits. */
export function findCarry({ world, hero, allies }: BotActionContext): Unit | undefined {
  let nearest: Unit | undefined;
  let leastSq = CARRY_RADIUS * CARRY_RADIUS;
  for (const ally of allies) {
    if (ally === hero || !ally.alive) continue;
    const distanceSq = distSq(ally.x, ally.y, hero.x, hero.y);
    if (distanceSq > leastSq || isSupport(world, ally)) continue;
    nearest = ally;
    leastSq = distanceSq;
  }
  return nearest;
}

const READY_SEC = 0.1;

/**
 * Takes minions that the ally would miss, and helps to push. All other last hits are left to the ally.
 * Returns false when there is nothing to do; the caller then chooses the position.
 */
export function supportCarry(context: BotActionContext, view: WaveView, carry: Unit): boolean {
  const { world, hero, attackUnit } = context;
  const isReady = hero.autoAttack.cooldownRemaining <= READY_SEC;
  const minion =
    isReady && (findMinionToSave(context, view, carry) ?? findMinionToTrim(context, view, carry));
  if (!minion) {
    holdFire(context);
    return false;
  }
  botMemory(hero)._lastWaveTrimAt = world.timeSec;
  attackUnit(minion.id);
  return true;
}

/** Share of health below which the support item kills a minion and also pays the ally. */
const MELEE_EXECUTE = 0.5;
const RANGED_EXECUTE = 0.3;

/** A minion that would die before the ally could hit it; the support item shares its gold. */
function findMinionToSave({ hero }: BotActionContext, view: WaveView, carry: Unit): Unit | undefined {
  if (getSupportCharges(hero) < 1 || !findSupportItem(hero)) return undefined;
  const share = hero.stats.rangeType === 'melee' ? MELEE_EXECUTE : RANGED_EXECUTE;
  for (const minion of view.enemies) {
    if (!isInReach(hero, minion)) continue;
    if (minion.hp - heroAttackDamageOn(hero, minion) > share * minion.stats.maxHp) continue;
    const life = minion.hp / Math.max(1, minion.minionData?.incomingMinionDps ?? 0);
    if (life < attackLandTime(hero, minion)) continue;
    const walkSec = Math.max(0, gapTo(carry, minion)) / Math.max(1, carry.stats.ms);
    const carrySec = Math.max(walkSec, carry.autoAttack.cooldownRemaining) + attackLandTime(carry, minion);
    if (carry.autoAttack.targetId !== minion.id && carrySec > life) return minion;
  }
  return undefined;
}

/** Health that a minion must have left, in hits of the support plus one of the ally. */
const HEALTHY_HITS = 3;

function findMinionToTrim(context: BotActionContext, view: WaveView, carry: Unit): Unit | undefined {
  if (chooseWaveState(context) !== 'HARD_PUSH') return undefined;
  const { hero } = context;
  let healthiest: Unit | undefined;
  let most = 0;
  for (const minion of view.enemies) {
    const rest =
      minion.hp - HEALTHY_HITS * heroAttackDamageOn(hero, minion) - heroAttackDamageOn(carry, minion);
    // Attacking a minion that is being fought would only disturb the ally's timing.
    if (rest <= most || !isInReach(hero, minion) || minion.minionData?.incomingMinionDps) continue;
    healthiest = minion;
    most = rest;
  }
  return healthiest;
}

function isInReach(hero: Unit, minion: Unit): boolean {
  return gapTo(hero, minion) <= 0;
}
