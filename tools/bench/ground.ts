/*
 * Measures time and allocated memory on one navigation grid, prints each time beside its budget,
 * and turns the exit code to 1 when a limit is exceeded. Trips, points and the crowd of units all
 * draw from one seeded generator, so a change in the order of the top-level steps changes the data
 * of every later one. The grid has to hold its structures before places are drawn on it, and the
 * crowd is built from the same list of structures.
 */
import { performance } from 'node:perf_hooks';
import { resolveUnitSeparation } from '#core/collision/unit-separation';
import { copyPoint } from '#core/kernel/geometry';
import { Mulberry32Random } from '#core/kernel/random-streams';
import { SpatialHashGrid } from '#core/kernel/spatial-hash-grid';
import { buildMapLayout } from '#core/map/map-layouts';
import type { Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import { NavGrid } from '#core/navigation/nav-grid';
import { makeUnit } from '#core/testing/fixtures';
import { allocatedPerRound, NOTHING_BYTES } from './allocated-bytes';

/**
 * The cost of the terrain on the classic map: baking it, checking positions, finding paths and keeping units
 * apart. Each figure is the best of several rounds, because other processes can only make a round slower.
 *
 *   npx tsx tools/bench/ground.ts
 */

const map = buildMapLayout('classic_5v5');
const random = new Mulberry32Random(3);

const bakeMs = bestOf(15, () => new NavGrid(map));
const grid = new NavGrid(map);
const structures = [...map.turrets, ...map.inhibitors].map(({ pos }) => pos);
structures.push(map.nexus.blue, map.nexus.red);
// Added before any trip is drawn, so that the choice of places, the searches and the walkable
// checks all use the same grid.
structures.forEach(({ x, y }, id) => {
  grid.addStructureObstacle(id, x, y, 150);
});

const { blue, red } = map.fountain;
const across = { from: blue, to: red };
const pairs = Array.from({ length: 300 }, () => ({ from: placeInReach(), to: placeInReach() }));
const findWay = ({ from, to }: Trip): unknown => grid.findPath(from.x, from.y, to.x, to.y);
const acrossMs = bestOf(60, () => findWay(across));
const medianMs = medianOver(pairs, 7, findWay);

let trips = 0;
/**
 * Goes round the pairs, so the pair after the 300th is the first again.
 */
const nextTrip = (): Trip => pairs[trips++ % pairs.length]!;
const pathBytes = allocatedPerRound(() => findWay(nextTrip()));
// Bytes needed for the results alone: the same paths, copied point by point.
const paths = pairs.map(findWay) as Vec2[][];
// Starts again at the first pair, so that the copies follow the same order as the searches they
// are compared with.
trips = 0;
const answerBytes = allocatedPerRound(() => {
  const copy: Vec2[] = [];
  for (const waypoint of paths[trips++ % paths.length]!) copy.push(copyPoint(waypoint));
  return copy;
});

const points = Float64Array.from({ length: 2_000_000 }, () => random.range(0, map.width));
const walkableMs = bestOf(40, () => countWalkable(grid, points));
/**
 * A view on the same memory: 20,000 numbers are 10,000 points, as x and y alternate.
 */
const fewPoints = points.subarray(0, 20_000);
const walkableBytes = allocatedPerRound(() => countWalkable(grid, fewPoints));
const separation = separationCost();

const rows: [what: string, ms: number, budget: number, note?: string][] = [
  ['bake', bakeMs, 50],
  ['path from fountain to fountain', acrossMs, 1.5],
  [
    'median path of 300 random pairs',
    medianMs,
    0.5,
    `${pathBytes} bytes allocated, a copy of the path takes ${answerBytes}`,
  ],
  ['1,000,000 times isWalkable', walkableMs, 15, `${walkableBytes} bytes allocated by 10,000`],
  ['separation of 250 units', separation.ms, 0.08, `${separation.bytes} bytes allocated`],
];
for (const [what, ms, budget, note = ''] of rows) {
  // A time equal to its budget is already over. Setting `exitCode` instead of exiting lets the
  // remaining rows still be printed.
  const verdict = ms < budget ? 'within' : 'OVER';
  console.log(what.padEnd(34), ms.toFixed(3).padStart(8), 'ms', verdict.padStart(7), budget, 'ms ', note);
  if (ms >= budget) process.exitCode = 1;
}
// Only these two loops have a limit on memory; the bytes of a path search are just reported.
if (Math.max(walkableBytes, separation.bytes) > NOTHING_BYTES) process.exitCode = 1;

interface Trip {
  from: Vec2;
  to: Vec2;
}

/**
 * The minimum also drops the slow first rounds, before the engine has optimised the code.
 */
function bestOf(rounds: number, run: () => unknown): number {
  let best = Number.POSITIVE_INFINITY;
  for (let i = 0; i < rounds; i++) {
    const start = performance.now();
    run();
    best = Math.min(best, performance.now() - start);
  }
  return best;
}

/**
 * Each trip counts with its own best round, so one disturbed round can't shift the median. For 300
 * trips, index 150 is the upper of the two middle times.
 */
function medianOver(trips: Trip[], rounds: number, search: (trip: Trip) => unknown): number {
  const times = trips.map((trip) => bestOf(rounds, () => search(trip))).sort((a, b) => a - b);
  return times[Math.floor(times.length / 2)]!;
}

function cellOf({ x, y }: Vec2): number {
  return grid.worldToGridY(y) * grid.cols + grid.worldToGridX(x);
}

/**
 * Draws until a point is walkable and its cell belongs to the main hero component. Both ends of a
 * trip come from here, so they lie in the same component. The number of draws varies.
 */
function placeInReach(): Vec2 {
  for (;;) {
    const place = { x: random.range(0, map.width), y: random.range(0, map.height) };
    if (grid.heroCompId[cellOf(place)] === grid.mainHeroComp && grid.isWalkable(place.x, place.y))
      return place;
  }
}

function countWalkable(ground: NavGrid, coordinates: Float64Array): number {
  let walkable = 0;
  for (let i = 0; i < coordinates.length; i += 2) {
    if (ground.isWalkable(coordinates[i]!, coordinates[i + 1]!)) walkable++;
  }
  return walkable;
}

/** A late fight: ten heroes, groups of minions on the lanes, monsters in their camps, and all structures. */
function separationCost(): { ms: number; bytes: number } {
  const units: Unit[] = structures.map((pos) =>
    makeUnit({ kind: 'turret', mass: Number.POSITIVE_INFINITY, ...pos, set: { radius: 88 } }),
  );
  const near = (spot: Vec2, spread: number): Vec2 =>
    grid.clampToWalkable(spot.x + random.range(-spread, spread), spot.y + random.range(-spread, spread));
  const lanes = Object.values(map.lanes);
  // Takes points at a quarter, half and three quarters of each lane: for a lane of 20 points, the
  // indices 5, 10 and 15.
  const spots = lanes.flatMap((lane) => [1, 2, 3].map((part) => lane[Math.floor((lane.length * part) / 4)]!));
  for (let i = 0; i < 10; i++)
    units.push(makeUnit({ mass: 3, ...near(spots[i % 3]!, 300), set: { radius: 65 } }));
  for (const { pos } of map.camps) {
    for (let i = 0; i < 3; i++) {
      units.push(makeUnit({ kind: 'monster', mass: 2, ...near(pos, 120), set: { radius: 60 } }));
    }
  }
  // Minions fill whatever heroes, monsters and structures leave free, so the total stays 250 as
  // long as those are fewer.
  while (units.length < 250) {
    const spot = spots[units.length % spots.length]!;
    units.push(makeUnit({ kind: 'minion', mass: 1, ...near(spot, 250), set: { radius: 48, vx: 300 } }));
  }
  const homes = units.map(({ x, y }) => ({ x, y }));
  const hash = new SpatialHashGrid(map.width, map.height);
  const scratch: Unit[] = [];
  // Puts all units back to their starting places. The hash is rebuilt afterwards, because it would
  // otherwise still hold the positions from before.
  const press = (): void => {
    for (let i = 0; i < units.length; i++) {
      units[i]!.x = homes[i]!.x;
      units[i]!.y = homes[i]!.y;
    }
    hash.rebuildAlive(units);
  };
  let steps = 0;
  // For the memory figure, the same cycle as below in single steps: calls 0, 10, 20 and so on
  // press the units together first.
  const step = (): void => {
    if (steps++ % 10 === 0) press();
    resolveUnitSeparation(units, hash, grid, scratch, 1);
    hash.rebuildAlive(units);
  };
  // The groups start pressed together, spread out for ten ticks, and are then pressed together again.
  let ms = Number.POSITIVE_INFINITY;
  for (let i = 0; i < 1000; i++) {
    press();
    let spent = 0;
    // Only the separation is timed; pressing and rebuilding the hash stay outside. The result is
    // the mean tick of the best cycle of ten.
    for (let tick = 0; tick < 10; tick++) {
      const start = performance.now();
      resolveUnitSeparation(units, hash, grid, scratch, 1);
      spent += performance.now() - start;
      hash.rebuildAlive(units);
    }
    ms = Math.min(ms, spent / 10);
  }
  return { ms, bytes: allocatedPerRound(step) };
}
