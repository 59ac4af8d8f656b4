import type { NeuralWeightsBundle } from '#core/bots/policy/neural-weights';

/**
 * No network has earned its place: the commander decides by its rules alone. The one that `tools/train-policy.ts`
 * trained (seed 20261226, 200 matches) won 47.5 ± 7.3 % of 100 matches against the rules. It overruled one decision in
 * 400, and where the rules rate two orders almost alike, it hardly matters which of them a team follows.
 */
export const DefaultNeuralWeights: NeuralWeightsBundle = {
  version: 10,
  trainedAt: '2026-12-10T15:18:35+00:00',
  trainedMatches: 0,
  proVideosUsed: 0,
  macroScale: 6.5,
  heroScale: 6.5,
};
