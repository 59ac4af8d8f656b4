/*
 * Checks the training chain on data whose right answer is known. The first test invents lessons,
 * removes the baseline, trains the advice, and then loads the exported weights into `NeuralPolicy`
 * to see that the advice survives the transfer. The second test checks by hand-computed numbers
 * how leads become gains.
 */
import { expect, test } from 'vitest';
import { DefaultNeuralWeights } from '#core/bots/policy/default-weights';
import { macroOrderIndex } from '#core/bots/policy/macro-orders';
import { MACRO_FEATURE_COUNT, NeuralPolicy } from '#core/bots/policy/neural-policy';
import { Xoshiro128Random } from '#core/kernel/random-streams';
import { gainOfAdvice, type Lesson, learnAdvice, learnBaseline, lessonsOf } from './learning';

const ORDERS = ['CONTEST_DRAGON', 'LANING'] as const;

test('finds an order that pays off in one situation and not in another, and passes that on to the commanders', () => {
  const random = new Xoshiro128Random(1);
  const sign = () => (random.chance(0.5) ? 1 : -1);
  // Two features carry information, the last one is constantly 1, and zeros fill the rest up to
  // the full count.
  const situation = (first: number, lead: number) => [
    first,
    lead,
    ...Array(MACRO_FEATURE_COUNT - 3).fill(0),
    1,
  ];
  const lessons = Array.from({ length: 1500 }, (): Lesson => {
    const [first, lead] = [sign(), random.range(-1, 1)];
    const coin = sign();
    const [favoured, slighted] = coin > 0 ? ORDERS : [ORDERS[1], ORDERS[0]];
    // With `first` at 1, favouring the dragon adds 0.3 and favouring the lane costs 0.3; with
    // `first` at -1 it is the reverse. The lead helps whichever order is chosen, so the baseline
    // has to remove it.
    const gained = 0.3 * first * coin + lead + random.range(-1, 1);
    return { features: situation(first, lead), favoured, slighted, gained };
  });
  // The gain is measured on 500 lessons that neither network was trained on.
  const [taught, heldOut] = [lessons.slice(0, 1000), lessons.slice(1000)];
  const beyondBaseline = learnBaseline(taught, random);
  const net = learnAdvice(taught.map(beyondBaseline), random);
  expect(gainOfAdvice(net, heldOut.map(beyondBaseline)) / heldOut.length).toBeGreaterThan(0.015);

  const policy = new NeuralPolicy({ ...DefaultNeuralWeights, macro: net.toSpec() });
  for (const first of [1, -1]) {
    const features = situation(first, 0.5);
    const { orderLogits, objCommit, baitProb } = policy.inferMacro(Float32Array.from(features), 1);
    const [dragon, laning] = ORDERS.map(macroOrderIndex) as [number, number];
    expect(first * (orderLogits[dragon]! - orderLogits[laning]!)).toBeGreaterThan(0.6);
    expect(first * objCommit).toBeGreaterThan(0.1);
    // No order supports the bait output, so its weights start at zero and get no gradient.
    expect(baitProb).toBe(0.5);
    // Only three digits are compared, since the exported weights are rounded to 16 bits.
    expect(orderLogits[dragon]).toBeCloseTo(net.run(features)[dragon]! * policy.macroScale, 3);
  }
});

test('a trial gets credit for what its side gains afterwards, and more for early gains', () => {
  const trial = (team: 'blue' | 'red', atSec: number) => ({
    team,
    atSec,
    features: [],
    favoured: ORDERS[0],
    slighted: ORDERS[1],
  });
  const trials = [trial('blue', 0), trial('blue', 5), trial('red', 5), trial('blue', 10)];
  // Backwards from the end, the steps gain 0, 0, 1000 and 0.94 * 1000 = 940. The trials fall on
  // steps 0, 1, 1 and 2, and the sign flips for red.
  const lessons = lessonsOf({ seed: 0, winner: null, leads: [0, 0, 1000, 1000], trials, overruledShare: 0 });
  expect(lessons.map(({ gained }) => gained)).toEqual([0.94, 1, -1, 0]);
});
