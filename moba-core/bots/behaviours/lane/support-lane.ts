import { botMemory } from '#core/bots/awareness/bot-memory';
import type { BotActionContext } from '#core/bots/behaviours/bot-contexts';
import { tryLaneTrade } from '#core/bots/behaviours/lane/lane-trade';
import { chooseWaveState } from '#core/bots/behaviours/lane/wave-state';
import type { WaveView } from '#core/bots/behaviours/lane/wave-view';
import { attackLandTime, heroAttackDamageOn } from '#core/bots/behaviours/toolkit/attack-damage';
import { findSupportItem, getSupportCharges } from '#core/content/items/support-quest';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { dist, distSq } from '#core/kernel/geometry';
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
 * Harasses, saves creeps for the carry that it would lose, and helps to push. Every last hit is the carry's, and where
 * to stand is up to the caller: false when there is nothing else to do.
 */
export function supportCarry(context: BotActionContext, view: WaveView, carry: Unit): boolean {
  if (tryLaneTrade(context, view.crowd)) return true;
  const { world, hero, attackUnit } = context;
  if (hero.autoAttack.cooldownRemaining > READY_SEC) return false;
  const minion = findMinionToSave(context, view, carry) ?? findMinionToTrim(context, view, carry);
  if (!minion) return false;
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
    const isCarryOnIt = carry.autoAttack.targetId === minion.id;
    const carryTime = carry.autoAttack.cooldownRemaining + attackLandTime(carry, minion);
    if (!isCarryOnIt && (carryTime > life || !isInReach(carry, minion))) return minion;
  }
  return undefined;
}

/** Hits of the support and one of the carry that a minion must have left to be hit. */
const HEALTHY_HITS = 2;

function findMinionToTrim(context: BotActionContext, view: WaveView, carry: Unit): Unit | undefined {
  if (chooseWaveState(context) !== 'HARD_PUSH') return undefined;
  const { hero } = context;
  let healthiest: Unit | undefined;
  let most = 0;
  for (const minion of view.enemies) {
    const rest =
      minion.hp - HEALTHY_HITS * heroAttackDamageOn(hero, minion) - heroAttackDamageOn(carry, minion);
    if (rest <= most || !isInReach(hero, minion)) continue;
    healthiest = minion;
    most = rest;
  }
  return healthiest;
}

function isInReach({ x, y, radius, stats }: Unit, minion: Unit): boolean {
  return dist(x, y, minion.x, minion.y) <= stats.range + radius + minion.radius;
}
