import type { NeuralWeightsBundle } from '#core/bots/policy/neural-weights';

/**
 * No trained network is included: none was better than the rules alone. The one trained with
 * `tools/train-policy.ts` (seed 20261226, 200 matches) won 47.5 ± 7.3 % of 100 matches against the rules.
 * It changed only one decision in 400, and only where the rules rated two orders almost equally.
 */
export const DefaultNeuralWeights: NeuralWeightsBundle = {
  version: 10,
  trainedAt: '2026-12-10T15:18:35+00:00',
  trainedMatches: 0,
  proVideosUsed: 0,
  macroScale: 6.5,
  heroScale: 6.5,
};
