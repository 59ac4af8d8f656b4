import type { SeededRandom } from '#core/kernel/random-streams';
import { MACRO_OUTPUT_COUNT, MacroNet } from './macro-net';
import { LEAD_EVERY_SEC, type PlayedPolicyMatch } from './policy-match';
import type { Trial } from './trial-policy';

/** A trial, and what its side gained afterwards in thousands of gold. */
export interface Lesson extends Pick<Trial, 'features' | 'coins'> {
  gained: number;
}

/** What is gained later owes less and less to the trial: each step of the lead counts this much of the one before. */
const FADING = 0.94;
/** A win ends the growth of a lead, and must be worth more than going on. */
const WIN_WORTH = 5000;

const EPOCHS = 4;
const BATCH = 64;
const RATE = 1e-3;
/** The network's outputs are cut off a little above this; advice of middling certainty is to reach it. */
const USUAL_OUTPUT = 1;

export function lessonsOf({ trials, leads, winner }: PlayedPolicyMatch): Lesson[] {
  const gains = leads.map(() => 0);
  if (winner) gains[leads.length - 1] = winner === 'blue' ? WIN_WORTH : -WIN_WORTH;
  for (let step = leads.length - 2; step >= 0; step--) {
    gains[step] = leads[step + 1]! - leads[step]! + FADING * gains[step + 1]!;
  }
  return trials.map(({ team, atSec, features, coins }) => ({
    features,
    coins,
    gained: ((team === 'blue' ? 1 : -1) * gains[Math.floor(atSec / LEAD_EVERY_SEC)]!) / 1000,
  }));
}

/** Learns what a situation promises whatever the coins say; gives lessons that hold only the rest. */
export function learnBaseline(lessons: readonly Lesson[], random: SeededRandom): (lesson: Lesson) => Lesson {
  const firstOutput = Array.from({ length: MACRO_OUTPUT_COUNT }, (_, output) => (output === 0 ? 1 : 0));
  const promise = regress(
    lessons.map((lesson) => ({ ...lesson, coins: firstOutput })),
    random,
  );
  return (lesson) => ({ ...lesson, gained: lesson.gained - promise.run(lesson.features)[0]! });
}

/** A network whose every output says whether more of it pays in a situation, as loudly as it is allowed to. */
export function learnAdvice(lessons: readonly Lesson[], random: SeededRandom): MacroNet {
  const net = regress(lessons, random);
  let squares = 0;
  for (const { features } of lessons) for (const output of net.run(features)) squares += output * output;
  net.scaleOutputs(USUAL_OUTPUT / Math.sqrt(squares / (lessons.length * MACRO_OUTPUT_COUNT)));
  return net;
}

/**
 * What following the network would have gained in these trials, at their loudness: a gain counts for it as far as the
 * coins agreed with it, and against it as far as they did not.
 */
export function gainOfAdvice(net: MacroNet, lessons: readonly Lesson[]): number {
  let sum = 0;
  for (const { features, coins, gained } of lessons) {
    const advice = net.run(features);
    for (const [output, coin] of coins.entries()) sum += gained * coin * Math.tanh(advice[output]!);
  }
  return sum;
}

/** Explains each gain as the sum of the outputs, each with the sign of its coin. */
function regress(lessons: readonly Lesson[], random: SeededRandom): MacroNet {
  const net = new MacroNet(random);
  const steps = EPOCHS * Math.ceil(lessons.length / BATCH);
  const waiting: Lesson[] = [];
  for (let step = 0; step < steps; step++) {
    for (let i = 0; i < BATCH; i++) {
      if (waiting.length === 0) for (const lesson of lessons) waiting.push(lesson);
      const { features, coins, gained } = waiting.splice(random.int(0, waiting.length), 1)[0]!;
      net.learn(features, coins, gained);
    }
    net.step(RATE * (1 - step / steps), BATCH);
  }
  return net;
}
