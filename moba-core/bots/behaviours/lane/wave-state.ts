import type { BotActionContext } from '#core/bots/behaviours/bot-contexts';

/** How a bot handles the wave of its lane. */
export type WaveState = 'HARD_PUSH' | 'SHOVE_BLIND' | 'BASIC_LH' | 'FREEZE' | 'SLOW_PUSH';

/** Decided anew on every turn from the wave, the match time and what the team is about. */
export function chooseWaveState({ forceHardPush }: BotActionContext): WaveState {
  return forceHardPush ? 'HARD_PUSH' : 'BASIC_LH';
}
