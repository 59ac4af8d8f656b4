import { type PlayTeam, TICKS_PER_SECOND } from '#core/model/basics';
import { MatchWorld } from '#core/world/match-world';
import { usedHeapMb } from '../bench/used-heap';
import { seatBots } from '../matches/match-seats';
import { GrowthWatch } from './growth';
import { type MatchPlan, planMatch } from './match-plan';
import { RandomOrders } from './random-orders';
import { SightWatch } from './sight-watch';
import { type Fault, WorldWatch } from './world-watch';

export interface SteadyRequest {
  seed: number;
  /** The heroes get random orders instead of being played by bots. */
  hasRandomPlayers: boolean;
  /** Ends the match early. */
  minutes: number | undefined;
  /** Whether to also check the frames sent to a player of each team. */
  sight: boolean;
}

export interface SteadyReport {
  plan: MatchPlan;
  minutes: number;
  winner: string | null;
  faults: Fault[];
  /** Highest number of units at any time, and size of the heap at the end in megabytes. */
  units: number;
  heapMb: number;
}

/** If bots have not won by then, they are stuck. */
const LONGEST_MINUTES = 90;
/** Length of a match that does not have to end. */
const OPEN_END_MINUTES = 10;
const GROWTH_EVERY_SEC = 60;
/**
 * By then, everything that a match creates at its start exists, so the heap should stay about the same size.
 */
const HEAP_FROM_SEC = 300;
const HEAP_GROWTH_MB = 30;

/** Plays and checks the match with the given seed. Calls `showLife` after each minute of the match. */
export function playSteadyMatch(
  { seed, hasRandomPlayers, minutes, sight }: SteadyRequest,
  showLife: () => void,
): SteadyReport {
  showLife();
  const plan = planMatch(seed);
  const world = new MatchWorld({ modeId: plan.modeId, seed });
  const watch = new WorldWatch(world);
  const growth = new GrowthWatch(world);
  const orders = hasRandomPlayers ? new RandomOrders(world, plan) : undefined;
  if (!orders) seatBots(world, plan);
  const report = watch.report.bind(watch);
  const teams = new Set(sight ? world.heroes.map(({ team }) => team as PlayTeam) : []);
  const sights = [...teams].map((team) => new SightWatch(world, team, report));
  const mustEnd = !hasRandomPlayers && !world.mode.isTrainingMode && minutes === undefined;
  const lastTick = (minutes ?? (mustEnd ? LONGEST_MINUTES : OPEN_END_MINUTES)) * 60 * TICKS_PER_SECOND;
  let units = 0;
  let settledHeapMb = 0;
  try {
    while (!world.winner && world.tick < lastTick) {
      orders?.give();
      world.stepTick();
      const events = world.drainEvents();
      watch.hear(events);
      for (const sightWatch of sights) sightWatch.look(events);
      if (world.tick % TICKS_PER_SECOND !== 0) continue;
      watch.look();
      units = Math.max(units, world.units.length);
      const second = world.tick / TICKS_PER_SECOND;
      if (second === HEAP_FROM_SEC) settledHeapMb = usedHeapMb();
      if (second % GROWTH_EVERY_SEC !== 0) continue;
      growth.look();
      showLife();
    }
    if (mustEnd && !world.winner) report('endless', 'the match does not end');
  } catch (error) {
    report('exception', describe(error));
  }
  for (const place of growth.findGrowing()) report(place, `only ever grows: ${place}`);
  const heapMb = usedHeapMb();
  if (settledHeapMb > 0 && heapMb > settledHeapMb + HEAP_GROWTH_MB) {
    report('heap', `the heap grew from ${settledHeapMb} to ${heapMb} MB`);
  }
  return { plan, minutes: world.timeSec / 60, winner: world.winner, faults: watch.faults, units, heapMb };
}

/** An error with the relevant lines of its stack, on one line. */
function describe(error: unknown): string {
  const { message, stack = '' } = error as Error;
  const places = [...stack.matchAll(/at (?:async )?(\S+) \(?.*?([\w-]+\.ts:\d+)/g)].slice(0, 4);
  return `${message} in ${places.map(([, name, place]) => `${name} (${place})`).join(' < ')}`;
}
