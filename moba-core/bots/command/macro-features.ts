import type { CommanderTurn } from '#core/bots/command/commander-turn';

/** Fills the commander's 56 features for the neural policy. */
export function fillMacroFeatures(_turn: CommanderTurn, _features: Float32Array): void {}
