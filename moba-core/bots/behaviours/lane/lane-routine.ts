import { botMemory } from '#core/bots/awareness/bot-memory';
import type { BotActionContext } from '#core/bots/behaviours/bot-contexts';
import { giveWay, stepOutOfMinions, takePlace } from '#core/bots/behaviours/lane/lane-place';
import { tryLaneTrade } from '#core/bots/behaviours/lane/lane-trade';
import { findLastHits, type LastHits } from '#core/bots/behaviours/lane/last-hit-choice';
import { findCarry, supportCarry } from '#core/bots/behaviours/lane/support-lane';
import { clearWithSkill, findSpareTarget, takeWithSkill } from '#core/bots/behaviours/lane/wave-pressure';
import { chooseWaveState, type WaveState } from '#core/bots/behaviours/lane/wave-state';
import { lookAtWave, type WaveView } from '#core/bots/behaviours/lane/wave-view';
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
  if (carry) return supportCarry(context, view, carry);

  const state = chooseWaveState(context);
  noteWaveState(context, state);
  const hits = findLastHits(context, view);
  if (hits.lost && takeWithSkill(context, hits.lost)) return true;
  if (hits.due) {
    attackUnit(hits.due.id);
    return true;
  }
  if (giveWay(context, view) || stepOutOfMinions(context, view)) return true;
  if (mayTrade(context, view, hits) && tryLaneTrade(context, view.crowd)) return true;
  if (clearWithSkill(context, view, state)) return true;
  const spare = findSpareTarget(context, view, state, hits);
  if (spare) attackUnit(spare.id);
  else takePlace(context, view, hits);
  return true;
}

/** A creep that is lost sooner matters more than a trade. */
const TRADE_SEC = 1;
/** Every minion that would join in makes a laner wait longer before it trades again. */
const PAUSE_PER_MINION_SEC = 2.5;

function mayTrade({ world, hero }: BotActionContext, { crowd }: WaveView, { freeSec }: LastHits): boolean {
  if (freeSec < TRADE_SEC) return false;
  return world.timeSec - botMemory(hero)._lastLanePokeAt >= PAUSE_PER_MINION_SEC * crowd;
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
