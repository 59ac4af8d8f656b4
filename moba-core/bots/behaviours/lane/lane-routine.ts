import { botMemory } from '#core/bots/awareness/bot-memory';
import { isBehindInFarm } from '#core/bots/awareness/farm-pace';
import type { BotActionContext } from '#core/bots/behaviours/bot-contexts';
import { forecastCreeps } from '#core/bots/behaviours/lane/creep-forecast';
import { giveWay, stepOutOfMinions, takePlace } from '#core/bots/behaviours/lane/lane-place';
import { tryLaneTrade } from '#core/bots/behaviours/lane/lane-trade';
import { findLastHits } from '#core/bots/behaviours/lane/last-hit-choice';
import { takeWithSkill } from '#core/bots/behaviours/lane/skill-last-hit';
import { findCarry, supportCarry } from '#core/bots/behaviours/lane/support-lane';
import { clearWithSkill, findSpareTarget } from '#core/bots/behaviours/lane/wave-pressure';
import { chooseWaveState, type WaveState } from '#core/bots/behaviours/lane/wave-state';
import { lookAtWave, type WaveView } from '#core/bots/behaviours/lane/wave-view';
import { healthRatio } from '#core/bots/behaviours/toolkit/unit-ratios';
import type { HeroCounter } from '#core/match-facts/telemetry-records';

/**
 * Plays the wave of the context's lane: last hits, trades, pressure as the wave needs it, and a place to stand. True
 * when the hero got an order or is to wait.
 */
export function runLaneWaveRoutine(context: BotActionContext): boolean {
  const { hero, role, attackUnit } = context;
  const view = lookAtWave(context);
  if (!view) return false;
  if (hero.autoAttack.phase === 'windup') return true;
  const carry = role === 'support' ? findCarry(context) : undefined;
  if (carry)
    return keepSafeOrTrade(context, view, Number.POSITIVE_INFINITY) || supportCarry(context, view, carry);

  const state = chooseWaveState(context);
  noteWaveState(context, state);
  const hits = findLastHits(context, forecastCreeps(context, view));
  if (hits.due) {
    attackUnit(hits.due.minion.id);
    return true;
  }
  if (hits.lost && takeWithSkill(context, view, hits.lost.minion)) return true;
  if (keepSafeOrTrade(context, view, hits.freeSec)) return true;
  if (clearWithSkill(context, view, state)) return true;
  const spare = findSpareTarget(context, view, state, hits);
  if (spare) attackUnit(spare.id);
  else takePlace(context, view, hits);
  return true;
}

function keepSafeOrTrade(context: BotActionContext, view: WaveView, freeSec: number): boolean {
  if (giveWay(context, view) || stepOutOfMinions(context, view)) return true;
  return mayTrade(context, view, freeSec) && tryLaneTrade(context, view.crowd);
}

/** A creep that is lost sooner matters more than a trade. */
const TRADE_SEC = 0.8;
/** Share of its health that a laner lets minions take for a trade; more to finish somebody. */
const TRADE_PRICE = 0.05;
const FINISH_PRICE = 0.3;
const WEAK = 0.3;

/** An exchange lasts this long, and the next one has to wait. */
const EXCHANGE_SEC = 1.6;
const PAUSE_SEC = 12;
const LONG_PAUSE_SEC = 25;
const SUPPORT_PAUSE_SEC = 5;

/** Minions come to help their hero: where they are many, they win every trade. */
function mayTrade(context: BotActionContext, view: WaveView, freeSec: number): boolean {
  if (freeSec < TRADE_SEC) return false;
  const { world, hero, role, visibleEnemies } = context;
  const { _lastLanePokeAt, _punishEnemyUntil } = botMemory(hero);
  const isFinishing = visibleEnemies.some((enemy) => healthRatio(enemy) < WEAK);
  const sinceLast = world.timeSec - _lastLanePokeAt;
  const pause = role === 'support' ? SUPPORT_PAUSE_SEC : isBehindInFarm(context) ? LONG_PAUSE_SEC : PAUSE_SEC;
  const isResting = sinceLast > EXCHANGE_SEC && sinceLast < pause;
  if (isResting && !isFinishing && world.timeSec >= _punishEnemyUntil) return false;
  return view.helpDamage <= (isFinishing ? FINISH_PRICE : TRADE_PRICE) * hero.hp;
}

const STATE_COUNTERS: Readonly<Partial<Record<WaveState, HeroCounter>>> = {
  FREEZE: 'waveFreezes',
  SLOW_PUSH: 'waveSlowPushes',
  HARD_PUSH: 'waveHardPushes',
};

/** Each change counts once. */
function noteWaveState({ hero, telemetry }: BotActionContext, state: WaveState): void {
  const memory = botMemory(hero);
  if (memory._waveState === state) return;
  memory._waveState = state;
  const counter = STATE_COUNTERS[state];
  if (counter) telemetry.incHero(hero.id, counter);
}
