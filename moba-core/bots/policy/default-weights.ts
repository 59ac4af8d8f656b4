import type { NeuralWeightsBundle } from '#core/bots/policy/neural-weights';

/** No network is trained yet: the commander decides by its rules alone. */
export const DefaultNeuralWeights: NeuralWeightsBundle = {
  version: 10,
  trainedAt: '2026-12-10T15:18:35+00:00',
  trainedMatches: 0,
  proVideosUsed: 0,
  macroScale: 6.5,
  heroScale: 6.5,
};
