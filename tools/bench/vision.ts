/*
 * Measures what VisionSystem.update costs in time and memory while a crowd walks back and forth,
 * then what a single look around costs. The crowd and the cells looked at come from one seeded
 * random stream, so they repeat from run to run. The crowd draws from that stream first, so a
 * change to the number of its draws also moves the cells. Only the time and the allocation of the
 * update decide the exit code; the other figures are just printed.
 */
import { performance } from 'node:perf_hooks';
import { EventBus } from '#core/kernel/event-bus';
import { Mulberry32Random } from '#core/kernel/random-streams';
import { buildMapLayout } from '#core/map/map-layouts';
import type { Unit } from '#core/model/unit';
import { makeUnit } from '#core/testing/fixtures';
import { lightFromCell } from '#core/vision/cell-sight';
import { castSight, type SightCast } from '#core/vision/shadowcast';
import { visionGridsOf } from '#core/vision/vision-grids';
import { VisionSystem } from '#core/vision/vision-system';
import { allocatedPerRound, NOTHING_BYTES } from './allocated-bytes';

/**
 * The cost of the fog of war: an update in a late fight (10 heroes, 120 minions, 22 turrets) should take
 * under 0.4 ms. The field of view of a single unit is measured separately.
 *
 *   npx tsx tools/bench/vision.ts
 */

const map = buildMapLayout('classic_5v5');
const random = new Mulberry32Random(3);

function fight(): Unit[] {
  const units = map.turrets.map(({ team, pos }) =>
    makeUnit({ kind: 'turret', team, ...pos, base: { visionRadius: 1095, collisionRadius: 88 } }),
  );
  // Lanes repeat every three heroes and teams change after five, so both sides meet in each lane:
  // heroes 0 and 3 are blue in the top lane, 6 and 9 red. The offsets keep heroes of one lane from
  // sharing a spot.
  for (let i = 0; i < 10; i++) {
    const lane = map.lanes[(['top', 'mid', 'bot'] as const)[i % 3]!];
    const spot = lane[Math.floor(lane.length / 2)]!;
    units.push(makeUnit({ team: i < 5 ? 'blue' : 'red', x: spot.x + i * 60, y: spot.y - i * 45 }));
  }
  // Lane follows i % 3 and team i % 2, so each of the six combinations gets 20 minions.
  for (let i = 0; i < 120; i++) {
    const lane = map.lanes[(['top', 'mid', 'bot'] as const)[i % 3]!];
    const spot = lane[random.int(1, lane.length - 2)]!;
    const x = spot.x + random.range(-300, 300);
    const y = spot.y + random.range(-300, 300);
    units.push(
      makeUnit({ kind: 'minion', team: i % 2 ? 'red' : 'blue', x, y, base: { visionRadius: 1200 } }),
    );
  }
  return units;
}

/** All units except turrets move at 325 units per second; there are ten updates per second. */
function updateCost(): { ms: number; bytes: number; bytesWithEvents: number; eventCount: number } {
  const units = fight();
  const byId = new Map(units.map((unit) => [unit.id, unit]));
  const getUnit = (id: number) => byId.get(id);
  const vision = new VisionSystem(map);
  const events = new EventBus();
  let updates = 0;
  // The clock passed to the update advances by 0.1 s per call, whatever the stride, so it keeps
  // rising through all the measurements.
  const update = (stride: number) => {
    for (const unit of units) if (unit.kind !== 'turret') unit.x += stride;
    vision.update(units, updates / 10, updates * 3, events, getUnit);
    updates++;
  };
  let reported = 0;
  const walk = () => {
    // Updates 0 to 39 move the units 1300 to the left in steps of 32.5, and 40 to 79 bring them
    // back. Any 80 updates in a row thus cover one full cycle, wherever they begin.
    update(Math.floor(updates / 40) % 2 ? 32.5 : -32.5);
    // Draining after each update also keeps events from piling up in the bus.
    reported += events.drain().length;
  };
  const bytesWithEvents = allocatedPerRound(walk);
  // This must be read before the tiny steps below, which raise the number of updates without
  // counting their events.
  const eventCount = reported / updates;
  // Walking there and back takes 80 updates. The best round counts, because other processes can only make a
  // round slower.
  let ms = Number.POSITIVE_INFINITY;
  for (let round = 0; round < 40; round++) {
    const start = performance.now();
    for (let i = 0; i < 80; i++) walk();
    ms = Math.min(ms, (performance.now() - start) / 80);
  }
  // These steps are too small to change who is visible, so only the update itself allocates.
  const bytes = allocatedPerRound(() => update(updates % 2 ? 0.001 : -0.001));
  return { ms, bytes, bytesWithEvents, eventCount };
}

function castCost(): { first: number; again: number } {
  const grids = visionGridsOf(map);
  const bitmap = new Uint32Array(grids.wordCount);
  // One cast and one bitmap serve all looks, so creating them is not part of the measured time.
  const cast: SightCast = {
    grids,
    bitmap,
    col: 0,
    row: 0,
    radius: 13,
    layer: 1,
    bushId: 0,
    ignoreWalls: false,
    litLo: -1,
    litHi: -1,
    litBushes: undefined,
  };
  // Both measurements visit the same 2000 cells, which makes their figures comparable.
  const spots = Array.from({ length: 2000 }, () => [random.int(20, 128), random.int(20, 128)] as const);
  // Returns microseconds per look in the fastest of 60 passes: a pass of 10 ms over 2000 spots
  // gives 5 µs.
  const measure = (look: (col: number, row: number) => void) => {
    const times = Array.from({ length: 60 }, () => {
      const start = performance.now();
      for (const [col, row] of spots) look(col, row);
      return ((performance.now() - start) / spots.length) * 1000;
    });
    return Math.min(...times);
  };
  const look = (see: (cast: SightCast) => void) => (col: number, row: number) => {
    cast.col = col;
    cast.row = row;
    see(cast);
  };
  const first = measure(look(castSight));
  // If a cell needs extra work on its first visit, that falls into the first pass, and the minimum
  // leaves it out.
  const again = measure(look((from) => lightFromCell(from, 0)));
  return { first, again };
}

const { ms, bytes, bytesWithEvents, eventCount } = updateCost();
console.log(
  `update with 10 heroes, 120 minions, ${map.turrets.length} turrets: ${ms.toFixed(3)} ms (budget 0.4), ${bytes} bytes allocated`,
);
console.log(
  `with the ${eventCount.toFixed(1)} events that it reports of walking units: ${bytesWithEvents} bytes`,
);
const { first, again } = castCost();
console.log(
  `a look around from a new cell: ${first.toFixed(2)} µs; from one that a unit stood in before: ${again.toFixed(2)} µs`,
);
// A time of exactly 0.4 ms fails, whereas an allocation of exactly NOTHING_BYTES still passes. The
// bytes measured with events do not count here.
if (ms >= 0.4 || bytes > NOTHING_BYTES) process.exitCode = 1;
