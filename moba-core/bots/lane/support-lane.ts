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

/** What a support does with a wave that belongs to somebody else. */

const CARRY_RADIUS = 1250;

/** The nearest ally who lives on minions. */
export function findCarry({ hero, allies }: BotActionContext): Unit | undefined {
  let nearest: Unit | undefined;
  let leastSq = CARRY_RADIUS * CARRY_RADIUS;
  for (const ally of allies) {
    if (ally === hero || !ally.alive) continue;
    const distanceSq = distSq(ally.x, ally.y, hero.x, hero.y);
    if (distanceSq > leastSq || getBotHeroProfile(ally.heroId ?? '').archetype === 'support') continue;
    nearest = ally;
    leastSq = distanceSq;
  }
  return nearest;
}

const READY_SEC = 0.1;

/**
 * Saves creeps for the carry that it would lose, and helps to push. Every last hit is the carry's, and where
 * to stand is up to the caller: false when there is nothing else to do.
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

/** Health under which the support item ends a minion and pays the ally, too. */
const MELEE_EXECUTE = 0.5;
const RANGED_EXECUTE = 0.3;

/** One that dies before the carry could hit it; the support item shares its gold. */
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

/** Hits of the support and one of the carry that a minion must have left to be hit. */
const HEALTHY_HITS = 3;

function findMinionToTrim(context: BotActionContext, view: WaveView, carry: Unit): Unit | undefined {
  if (chooseWaveState(context) !== 'HARD_PUSH') return undefined;
  const { hero } = context;
  let healthiest: Unit | undefined;
  let most = 0;
  for (const minion of view.enemies) {
    const rest =
      minion.hp - HEALTHY_HITS * heroAttackDamageOn(hero, minion) - heroAttackDamageOn(carry, minion);
    // Where minions fight, a blow of the support would only upset the carry's timing.
    if (rest <= most || !isInReach(hero, minion) || minion.minionData?.incomingMinionDps) continue;
    healthiest = minion;
    most = rest;
  }
  return healthiest;
}

function isInReach(hero: Unit, minion: Unit): boolean {
  return gapTo(hero, minion) <= 0;
}
