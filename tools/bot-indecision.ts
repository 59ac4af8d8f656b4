import { parseArgs } from 'node:util';
import { BRAIN_STEPS } from '#core/bots/turn/brain-steps';
import type { BrainTurn } from '#core/bots/turn/brain-turn';
import { dist } from '#core/kernel/geometry';
import { MODE_IDS } from '#core/map/mode-rules';
import type { Unit } from '#core/model/unit';
import { MatchWorld } from '#core/world/match-world';
import { BOT_TIERS, seatBots } from './matches/match-seats';
import { known, orFail, wholeNumber } from './terminal/cli-options';
import { print } from './terminal/report-text';

/*
 * Finds bots that keep changing their mind:
 *
 *   npx tsx tools/bot-indecision.ts --seed 7 --minutes 25
 *
 * Counts how often a bot returns to a destination that it gave up seconds before, and lists the pairs of
 * steps, intents and orders that caused it, each with an example to follow with bot-diary.
 */

const { seed, minutes, mode, tier } = orFail(
  () =>
    parseArgs({
      options: {
        seed: { type: 'string', default: '1' },
        minutes: { type: 'string', default: '25' },
        mode: { type: 'string', default: 'classic_5v5' },
        tier: { type: 'string', default: 'hard' },
      },
    }).values,
);

interface Walk {
  atSec: number;
  fromX: number;
  fromY: number;
  x: number;
  y: number;
  reason: string;
}

const WITHIN_SEC = 5;
const SAME_GOAL = 350;
const OTHER_GOAL = 500;
const SHOWN = 25;

const world = new MatchWorld({ modeId: known('mode', mode, MODE_IDS), seed: wholeNumber('seed', seed) });
const playedTier = known('tier', tier, BOT_TIERS);
const players = seatBots(world, { tiers: { blue: playedTier, red: playedTier } });
const reasons = new Map<Unit, string>();
const walks = new Map<Unit, Walk[]>(players.map(({ hero }) => [hero, []]));
const wavers = new Map<string, { count: number; example: string }>();
/** Walks ordered in this tick. The step that decided on them is known only after the turn. */
const fresh: [Unit, Walk][] = [];

BRAIN_STEPS.forEach((step, index) => {
  BRAIN_STEPS[index] = (turn: BrainTurn) => {
    const isOver = step(turn);
    if (isOver) reasons.set(turn.context.hero, `${step.name} ${turn.seat.currentIntent} ${turn.order}`);
    return isOver;
  };
});
const applyUnitCommand = world.applyUnitCommand.bind(world);
world.applyUnitCommand = (unit, command) => {
  const result = applyUnitCommand(unit, command);
  if (command.type === 'Move' && !command.queue && result.ok && walks.has(unit)) {
    const { x, y } = command;
    fresh.push([unit, { atSec: world.timeSec, fromX: unit.x, fromY: unit.y, x, y, reason: '' }]);
  }
  return result;
};

const lastSec = 60 * wholeNumber('minutes', minutes);
while (!world.winner && world.timeSec < lastSec) {
  world.stepTick();
  world.drainEvents();
  for (const [hero, walk] of fresh) {
    walk.reason = reasons.get(hero) ?? '-';
    noteWalk(hero, walk);
  }
  fresh.length = 0;
}

const total = [...wavers.values()].reduce((sum, { count }) => sum + count, 0);
print(`${total} times back and forth`);
for (const [pair, { count, example }] of [...wavers]
  .sort((a, b) => b[1].count - a[1].count)
  .slice(0, SHOWN)) {
  print(`${String(count).padStart(5)}  ${pair}, as ${example}`);
}

function noteWalk(hero: Unit, walk: Walk): void {
  const before = walks.get(hero)!;
  const [first, second] = before;
  if (first && second && isBackAgain(first, second, walk)) {
    const pair = [second.reason, walk.reason].sort().join(' / ');
    const { team, role } = players.find((player) => player.hero === hero)!.seat;
    const count = (wavers.get(pair)?.count ?? 0) + 1;
    wavers.set(pair, { count, example: `${team}_${role} at ${Math.floor(walk.atSec)} s` });
  }
  before.push(walk);
  if (before.length > 2) before.shift();
}

/** Whether a walk leads to the first destination again, away from the second. */
function isBackAgain(first: Walk, second: Walk, walk: Walk): boolean {
  const turn =
    (second.x - second.fromX) * (walk.x - walk.fromX) + (second.y - second.fromY) * (walk.y - walk.fromY);
  return (
    turn < 0 &&
    walk.atSec - first.atSec < WITHIN_SEC &&
    dist(first.x, first.y, walk.x, walk.y) < SAME_GOAL &&
    dist(first.x, first.y, second.x, second.y) > OTHER_GOAL
  );
}
