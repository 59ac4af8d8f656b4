/*
 * Runs 600 rounds of five damaged inputs each from a fixed seed and expects more than half to be
 * refused.
 */
import { expect, it } from 'vitest';
import { WireFuzzer } from '#shared/testing/wire-fuzz';

const ROUNDS = 600;

it('refuses spoiled messages and files without a crash or a hang', async () => {
  const fuzzer = new WireFuzzer(20261213);
  for (let i = 0; i < ROUNDS; i++) await fuzzer.round();
  const { inputs, refused } = fuzzer.report;
  expect(inputs).toBe(ROUNDS * 5);
  expect(refused).toBeGreaterThan(inputs / 2);
});
