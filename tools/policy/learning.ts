import { MACRO_ORDERS, type MacroOrder } from '#core/bots/policy/macro-orders';
import type { SeededRandom } from '#core/kernel/random-streams';
import { MACRO_OUTPUT_COUNT, MacroNet } from './macro-net';
import { LEAD_EVERY_SEC, type PlayedPolicyMatch } from './policy-match';
import { TRIAL_POINTS, type Trial } from './trial-policy';

/** A trial and the gold that its side gained afterwards, in thousands. */
export interface Lesson extends Pick<Trial, 'features' | 'favoured' | 'slighted'> {
  gained: number;
}

/**
 * The orders that each output of the network supports. The last one is about baits; it supports none and
 * learns nothing.
 */
const ORDERS_OF_OUTPUT: readonly (readonly MacroOrder[])[] = [
  ...MACRO_ORDERS.map((order) => [order]),
  ['GROUP_FIGHT', 'JOIN_SKIRMISH', 'BACKDOOR'],
  ['CONTEST_DRAGON', 'CONTEST_BARON', 'CONTEST_HERALD', 'PREPARE_DRAGON', 'PREPARE_BARON'],
  ['SPLIT_PUSH', 'CROSS_MAP_TRADE'],
  [],
];
/** Approximate number of points that a full output adds to a score, for the highest tier. */
const OUTPUT_POINTS = 0.6;

/**
 * The longer ago the trial, the less it influences a gain: each interval counts this much less than the one
 * before.
 */
const FADING = 0.94;
/** Winning ends the growth of a lead, so it must be worth more than continuing. */
const WIN_WORTH = 5000;

const EPOCHS = 4;
const BATCH = 64;
const RATE = 1e-3;
/** Outputs are limited to slightly more than this; moderately certain advice should reach it. */
const USUAL_OUTPUT = 1;

export function lessonsOf({ trials, leads, winner }: PlayedPolicyMatch): Lesson[] {
  const gains = leads.map(() => 0);
  if (winner) gains[leads.length - 1] = winner === 'blue' ? WIN_WORTH : -WIN_WORTH;
  for (let step = leads.length - 2; step >= 0; step--) {
    gains[step] = leads[step + 1]! - leads[step]! + FADING * gains[step + 1]!;
  }
  return trials.map(({ team, atSec, ...choice }) => ({
    ...choice,
    gained: ((team === 'blue' ? 1 : -1) * gains[Math.floor(atSec / LEAD_EVERY_SEC)]!) / 1000,
  }));
}

/**
 * Learns the expected gain of a situation whichever order is chosen. Returns a function that subtracts it
 * from a lesson.
 */
export function learnBaseline(lessons: readonly Lesson[], random: SeededRandom): (lesson: Lesson) => Lesson {
  const firstOutput = Array.from({ length: MACRO_OUTPUT_COUNT }, (_, output) => (output === 0 ? 1 : 0));
  const promise = regress(lessons, () => firstOutput, random);
  return (lesson) => ({ ...lesson, gained: lesson.gained - promise.run(lesson.features)[0]! });
}

/** Trains a network whose outputs tell, within their limits, whether their orders pay off in a situation. */
export function learnAdvice(lessons: readonly Lesson[], random: SeededRandom): MacroNet {
  const net = regress(lessons, sidesOfOutputs, random);
  const squares = lessons.flatMap((lesson) => {
    const advice = net.run(lesson.features);
    return sidesOfOutputs(lesson).flatMap((side, output) =>
      side === 0 ? [] : advice[output]! * advice[output]!,
    );
  });
  net.scaleOutputs(USUAL_OUTPUT / Math.sqrt(squares.reduce((sum, square) => sum + square) / squares.length));
  return net;
}

/**
 * Estimates what the network would have gained in these close calls. A gain counts positively if the network
 * agreed with the random choice and negatively if it disagreed, in proportion to the points it would have
 * added.
 */
export function gainOfAdvice(net: MacroNet, lessons: readonly Lesson[]): number {
  let sum = 0;
  for (const lesson of lessons) {
    const advice = net.run(lesson.features);
    for (const [output, side] of sidesOfOutputs(lesson).entries()) {
      sum += lesson.gained * side * Math.tanh(advice[output]!);
    }
  }
  return (sum * OUTPUT_POINTS) / TRIAL_POINTS;
}

/**
 * For each output: 1 if it supports the favoured order, -1 if it supports the other one, 0 for both or
 * neither.
 */
function sidesOfOutputs({ favoured, slighted }: Lesson): number[] {
  return ORDERS_OF_OUTPUT.map(
    (orders) => Number(orders.includes(favoured)) - Number(orders.includes(slighted)),
  );
}

/** Fits each gain as the sum of all outputs, each multiplied by its factor. */
function regress(
  lessons: readonly Lesson[],
  factorsOf: (lesson: Lesson) => readonly number[],
  random: SeededRandom,
): MacroNet {
  const net = new MacroNet(random);
  const steps = EPOCHS * Math.ceil(lessons.length / BATCH);
  let waiting: Lesson[] = [];
  for (let step = 0; step < steps; step++) {
    for (let i = 0; i < BATCH; i++) {
      if (waiting.length === 0) waiting = [...lessons];
      const lesson = waiting.splice(random.int(0, waiting.length), 1)[0]!;
      net.learn(lesson.features, factorsOf(lesson), lesson.gained);
    }
    net.step(RATE * (1 - step / steps), BATCH);
  }
  return net;
}
