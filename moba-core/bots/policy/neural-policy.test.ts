/*
 * Covers the decoding of weights and the limits on a macro network's influence. The networks are
 * built by hand with zero weights, so features cannot change the outputs, and each expected number
 * follows from one bias passed through clamping, gain, tanh or sigmoid.
 */
import { expect, it } from 'vitest';
import { MACRO_FEATURE_COUNT, NeuralPolicy } from '#core/bots/policy/neural-policy';
import {
  dequantizeInt16,
  type NeuralWeightsBundle,
  type QuantizedLayer,
} from '#core/bots/policy/neural-weights';

it('unpacks weights', () => {
  // The encoded numbers are 1, -1, -32768 and 0.
  expect([...dequantizeInt16('AQD//wCA', 0.5, 4)]).toEqual([0.5, -0.5, -16384, 0]);
  // Two numbers are stored but one is requested, so the second is ignored.
  expect([...dequantizeInt16('AQD//w==', 1, 1)]).toEqual([1]);
});

/** A network without weights, so its outputs are the biases of the last layer. */
function bundleWith(outputs: number[], macroScale = 10): NeuralWeightsBundle {
  const layer = (inDim: number, outDim: number, biases: number[] = []): QuantizedLayer => ({
    inDim,
    outDim,
    wScale: 1,
    bScale: 1,
    wB64: 'AAA=',
    bB64: Buffer.from(Int16Array.from(biases).buffer).toString('base64'),
  });
  const l1 = layer(MACRO_FEATURE_COUNT, 4);
  const macro = { inputDim: MACRO_FEATURE_COUNT, hidden1: 4, hidden2: 4, outputDim: 18, l1, l2: layer(4, 4) };
  const training = { trainedAt: '', trainedMatches: 0, proVideosUsed: 0 };
  return {
    version: 1,
    ...training,
    macroScale,
    heroScale: 1,
    macro: { ...macro, l3: layer(4, 18, outputs) },
  };
}

it('influences teams of higher tiers within limits', () => {
  // 14 order scores, then the three style values and the bait value, 18 in all.
  const outputs = [3, -3, ...Array(12).fill(0), 50, 0, -50, 50];
  const policy = new NeuralPolicy(bundleWith(outputs));
  const features = new Float32Array(MACRO_FEATURE_COUNT).fill(Number.NaN);
  const best = policy.inferMacro(features, 1);
  expect([...features]).toEqual([...Array(MACRO_FEATURE_COUNT - 1).fill(0), 1]);
  expect(best.active).toBe(true);
  // 3 is clamped to 1.4. The gain of 10 * 0.07 is capped at 0.45, and 1.4 * 0.45 = 0.63.
  expect(best.orderLogits[0]).toBeCloseTo(0.63);
  expect(best.orderLogits[1]).toBeCloseTo(-0.63);
  expect([best.aggression, best.objCommit, best.splitBias]).toEqual([0.18, 0, -0.18]);
  expect(best.baitProb).toBeCloseTo(0.99966, 4);

  // The skill factor is (0.65 / 0.85) ^ 1.45, about 0.678, and 0.63 * 0.678 = 0.427.
  expect(policy.inferMacro(features, 0.8).orderLogits[0]).toBeCloseTo(0.427, 3);
  expect(policy.inferMacro(features, 0.15).orderLogits[0]).toBe(0);
});

it('has no effect without a suitable network', () => {
  const neutral = { active: false, aggression: 0, baitProb: 0.5 };
  const features = new Float32Array(MACRO_FEATURE_COUNT).fill(Number.NaN);
  expect(new NeuralPolicy().inferMacro(features, 1)).toMatchObject(neutral);
  // 55 features do not fit an input of 56, so this network does not run either.
  expect(new NeuralPolicy(bundleWith([1])).inferMacro(new Float32Array(55), 1)).toMatchObject(neutral);
  expect(features[0]).toBeNaN();
});
