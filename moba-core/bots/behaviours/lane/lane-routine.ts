import { botMemory } from '#core/bots/awareness/bot-memory';
import type { BotActionContext } from '#core/bots/behaviours/bot-contexts';
import { stepOutOfMinions, takePlace } from '#core/bots/behaviours/lane/lane-place';
import { tryLaneTrade } from '#core/bots/behaviours/lane/lane-trade';
import { findLastHits } from '#core/bots/behaviours/lane/last-hit-choice';
import { findCarry, supportCarry } from '#core/bots/behaviours/lane/support-lane';
import { clearWithSkill, findSpareTarget, takeWithSkill } from '#core/bots/behaviours/lane/wave-pressure';
import { chooseWaveState, type WaveState } from '#core/bots/behaviours/lane/wave-state';
import { lookAtWave } from '#core/bots/behaviours/lane/wave-view';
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
  if (hits.due) {
    if (!hits.second || !takeWithSkill(context, hits.second)) attackUnit(hits.due.id);
    return true;
  }
  if (stepOutOfMinions(context, view)) return true;
  if (hits.freeSec > TRADE_SEC && tryLaneTrade(context, view.crowd)) return true;
  if (clearWithSkill(context, view, state)) return true;
  const spare = findSpareTarget(context, view, state, hits);
  if (spare) attackUnit(spare.id);
  else takePlace(context, view, hits);
  return true;
}

/** A creep that is lost sooner matters more than a trade. */
const TRADE_SEC = 1;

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
