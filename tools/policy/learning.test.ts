import { expect, test } from 'vitest';
import { DefaultNeuralWeights } from '#core/bots/policy/default-weights';
import { MACRO_FEATURE_COUNT, NeuralPolicy } from '#core/bots/policy/neural-policy';
import { Xoshiro128Random } from '#core/kernel/random-streams';
import { gainOfAdvice, type Lesson, learnAdvice, learnBaseline, lessonsOf } from './learning';
import { MACRO_OUTPUT_COUNT } from './macro-net';

const ORDER = 4;

test('finds advice that pays in one situation and costs in another, and hands it to the commanders', () => {
  const random = new Xoshiro128Random(1);
  const sign = () => (random.chance(0.5) ? 1 : -1);
  const situation = (first: number, lead: number) => [
    first,
    lead,
    ...Array(MACRO_FEATURE_COUNT - 3).fill(0),
    1,
  ];
  const lessons = Array.from({ length: 1500 }, (): Lesson => {
    const [first, lead] = [sign(), random.range(-1, 1)];
    const coins = Array.from({ length: MACRO_OUTPUT_COUNT }, sign);
    const gained = 0.3 * first * coins[ORDER]! + lead + random.range(-1, 1);
    return { features: situation(first, lead), coins, gained };
  });
  const [taught, heldOut] = [lessons.slice(0, 1000), lessons.slice(1000)];
  const beyondBaseline = learnBaseline(taught, random);
  const net = learnAdvice(taught.map(beyondBaseline), random);
  expect(gainOfAdvice(net, heldOut.map(beyondBaseline)) / heldOut.length).toBeGreaterThan(0.2);

  const policy = new NeuralPolicy({ ...DefaultNeuralWeights, macro: net.toSpec() });
  for (const first of [1, -1]) {
    const features = situation(first, 0.5);
    const { orderLogits } = policy.inferMacro(Float32Array.from(features), 1);
    expect(orderLogits[ORDER]).toBeCloseTo(0.63 * first);
    expect(orderLogits[0]).toBeCloseTo(net.run(features)[0]! * policy.macroScale, 3);
  }
});

test('a trial is credited with what its side gains after it, the sooner the more', () => {
  const trial = (team: 'blue' | 'red', atSec: number) => ({ team, atSec, features: [], coins: [] });
  const trials = [trial('blue', 0), trial('blue', 5), trial('red', 5), trial('blue', 10)];
  const lessons = lessonsOf({ seed: 0, winner: null, leads: [0, 0, 1000, 1000], trials, overruledShare: 0 });
  expect(lessons.map(({ gained }) => gained)).toEqual([0.94, 1, -1, 0]);
});
