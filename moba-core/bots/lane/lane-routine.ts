import { botMemory } from '#core/bots/awareness/bot-memory';
import { countWithin } from '#core/bots/awareness/enemies/heroes-around';
import { isLaningPhase } from '#core/bots/awareness/lanes/laning-phase';
import { partySize } from '#core/bots/awareness/team/party-size';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { gapTo } from '#core/bots/fight/attack-damage';
import { forecastCreeps } from '#core/bots/lane/creep-forecast';
import {
  giveWay,
  isSteppingBack,
  stepOutOfBrawl,
  stepOutOfMinions,
  takePlace,
} from '#core/bots/lane/lane-place';
import { pokeForFree, tryLaneTrade } from '#core/bots/lane/lane-trade';
import { findLastHits, type LastHits } from '#core/bots/lane/last-hit-choice';
import { takeWithSkill } from '#core/bots/lane/skill-last-hit';
import { findCarry, supportCarry } from '#core/bots/lane/support-lane';
import { clearWithSkill, findSpareTarget } from '#core/bots/lane/wave-pressure';
import { chooseWaveState, type WaveState } from '#core/bots/lane/wave-state';
import { isUnderEnemyTurret, lookAtWave, type WaveView } from '#core/bots/lane/wave-view';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import { isWithin, lerp } from '#core/kernel/geometry';
import type { HeroCounter } from '#core/match-facts/telemetry-records';

/**
 * Plays the wave of the current lane: last hits, trades with the opponent, pushing if necessary, and
 * positioning. Returns whether the hero got an order or should wait.
 */
export function runLaneWaveRoutine(context: BotActionContext): boolean {
  const { hero, role } = context;
  const view = lookAtWave(context);
  if (!view) return false;
  if (hero.autoAttack.phase === 'windup') return true;
  const carry = role === 'support' ? findCarry(context) : undefined;
  if (carry) {
    return keepSafeOrTrade(context, view, Number.POSITIVE_INFINITY) || supportCarry(context, view, carry);
  }

  const state = chooseWaveState(context);
  noteWaveState(context, state);
  const hits = findLastHits(context, forecastCreeps(context, view));
  if (!isGuest(context) && takeLastHit(context, view, hits)) return true;
  if (keepSafeOrTrade(context, view, hits.freeSec)) return true;
  if (clearWithSkill(context, view, state)) return true;
  if (!attackSpareTarget(context, view, state, hits)) {
    noteTurningBack(context);
    takePlace(context, view, hits);
  }
  return true;
}

const SETTLE_SEC = 1;

/** Whoever has just turned back from a minion leaves it alone for a moment, instead of swaying to and fro. */
function noteTurningBack({ world, hero }: BotActionContext): void {
  const { targetId, cooldownRemaining } = hero.autoAttack;
  if (targetId === null || cooldownRemaining > 0 || hero.moveWaypoints.length === 0) return;
  botMemory(hero)._settledUntil = world.timeSec + SETTLE_SEC;
}

function attackSpareTarget(
  context: BotActionContext,
  view: WaveView,
  state: WaveState,
  hits: LastHits,
): boolean {
  const { world, hero } = context;
  const spare = findSpareTarget(context, view, state, hits);
  if (!spare) return false;
  const { _settledUntil, _stepBackUntil } = botMemory(hero);
  const isSettled = world.timeSec < Math.max(_settledUntil, _stepBackUntil + SETTLE_SEC);
  if (isSettled && gapTo(hero, spare) > 0) return false;
  context.attackUnit(spare.id);
  return true;
}

/** In the early game, a jungler helps with the wave but leaves last hits to the lane's own player. */
function isGuest(context: BotActionContext): boolean {
  const { world, role } = context;
  const hasCamps = role === 'jungle' && world.map.camps.length > 0;
  return hasCamps && isLaningPhase(world) && findCarry(context) !== undefined;
}

/** An injured laner prefers skills to walking towards minions. */
const SHY = { health: 0.7, walkSec: 0.2 };

function takeLastHit(context: BotActionContext, view: WaveView, { due, lost }: LastHits): boolean {
  if (!due) return lost !== undefined && takeWithSkill(context, view, lost.minion);
  if (due.walkSec > 0 && isSteppingBack(context)) return false;
  const isShy = due.walkSec > SHY.walkSec && healthRatio(context.hero) < SHY.health;
  if (!isShy || !takeWithSkill(context, view, due.minion)) context.attackUnit(due.minion.id);
  return true;
}

function keepSafeOrTrade(context: BotActionContext, view: WaveView, freeSec: number): boolean {
  if (isSteppingBack(context)) return true;
  const standsFirm = view.isInOwnBase || isInPushingParty(context);
  if (!standsFirm && (giveWay(context, view) || stepOutOfMinions(context, view))) return true;
  if (stepOutOfBrawl(context, view)) return true;
  if (mayTrade(context, view, freeSec) && tryLaneTrade(context, view.crowd)) return true;
  return pokeForFree(context, view);
}

const PARTY_RADIUS = 1000;
/** In smaller teams, a party is only a pair, which gives way to a wave unless it has orders to push. */
const LEAST_TEAM = 5;

/** Whether several heroes push the wave together, which kills it before it becomes dangerous. */
function isInPushingParty({ world, forceHardPush, allies, hero }: BotActionContext): boolean {
  const { teamSize } = world.mode;
  if (!forceHardPush && (isLaningPhase(world) || teamSize < LEAST_TEAM)) return false;
  return countWithin(allies, hero, PARTY_RADIUS) >= partySize(teamSize);
}

/**
 * For cautious and for bold laners: the share of health they accept as damage from minions during a trade,
 * and the minimum time until the next last hit.
 */
const TIMID = { price: 0.04, freeSec: 1.5 };
const BOLD = { price: 0.17, freeSec: 0.8 };
/** Supports need not care about last hits. */
const SUPPORT_BOLDNESS = 1;
const FINISH_PRICE = 0.3;
const FINISH_RADIUS = 1000;
const WEAK = 0.3;

/** Minions defend their hero; if there are many of them, the hero loses every trade. */
function mayTrade(context: BotActionContext, view: WaveView, freeSec: number): boolean {
  const { world, hero, role, tier, visibleEnemies } = context;
  if (isUnderEnemyTurret(view, hero, hero.x, hero.y)) return false;
  if (visibleEnemies.some((enemy) => healthRatio(enemy) < WEAK && isWithin(hero, enemy, FINISH_RADIUS))) {
    return view.helpDamage <= FINISH_PRICE * hero.hp;
  }
  if (mayAnswer(context, view, freeSec)) return true;
  const boldness = role === 'support' ? SUPPORT_BOLDNESS : tier.tradeAwareness;
  if (freeSec < lerp(TIMID.freeSec, BOLD.freeSec, boldness)) return false;
  if (view.bully && world.timeSec >= botMemory(hero)._punishEnemyUntil) return false;
  return view.helpDamage <= lerp(TIMID.price, BOLD.price, boldness) * hero.hp;
}

const ANSWER = { withinSec: 2, price: 0.25 };

/**
 * A laner that never fights back is attacked repeatedly, so even cautious ones accept some damage for a
 * counter-attack.
 */
function mayAnswer({ world, hero }: BotActionContext, { helpDamage }: WaveView, freeSec: number): boolean {
  const isJustHit = world.timeSec - hero.lastHeroDamageTakenAt < ANSWER.withinSec;
  return isJustHit && freeSec >= BOLD.freeSec && helpDamage <= ANSWER.price * hero.hp;
}

const STATE_COUNTERS: Readonly<Partial<Record<WaveState, HeroCounter>>> = {
  FREEZE: 'waveFreezes',
  SLOW_PUSH: 'waveSlowPushes',
  HARD_PUSH: 'waveHardPushes',
};

/** Counts every change of the wave state once. */
function noteWaveState({ hero, telemetry }: BotActionContext, state: WaveState): void {
  const memory = botMemory(hero);
  if (memory._waveState === state) return;
  memory._waveState = state;
  const counter = STATE_COUNTERS[state];
  if (counter) telemetry.incHero(hero.id, counter);
}
