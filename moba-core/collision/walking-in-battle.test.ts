/*
 * Sends heroes across real maps and compares the distance they could have walked with the length
 * of their planned paths. Each round gives every hero an order first and then runs the match tick
 * by tick until all have stopped, so the heroes are under way together. In calm rows they pass
 * through each other and get random destinations; in battle rows they collide, spawners are on and
 * destinations lie near lanes. The trips of all rounds are judged one by one and then as a sum.
 */
import { expect, test } from 'vitest';
import { dist } from '#core/kernel/geometry';
import { Mulberry32Random } from '#core/kernel/random-streams';
import type { Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import { type Scenario, scenario } from '#core/testing/scenario';

const HEROES = 6;
const ROUNDS = 3;
/** If others stand on a destination, heroes stop next to it, within this distance. */
const BESIDE = 130;

interface Trip {
  hero: Unit;
  goal: Vec2;
  /** Length of the planned path. */
  planned: number;
  /** Distance that the hero could have walked in the same time. */
  spent: number;
  /** Number of steps in the opposite direction of the previous one. */
  reversals: number;
}

test.each([
  ['classic_5v5', 'calm'],
  ['classic_3v3', 'calm'],
  ['aram', 'calm'],
  ['classic_5v5', 'battle'],
  ['aram', 'battle'],
])('on %s heroes arrive wherever they are sent: %s', (modeId, mood) => {
  const isBattle = mood === 'battle';
  const match = scenario({ map: 'real', modeId, structures: true, spawners: isBattle });
  const rng = new Mulberry32Random(11);
  const pickGoal = isBattle ? placeOnLane : anyPlace;
  const heroes = Array.from({ length: HEROES }, (_, i) =>
    match.hero(i % 2 ? 'red' : 'blue', {
      ...anyPlace(match, rng),
      base: { hp: 1e9, collisionRadius: 65 },
      // Heroes block each other only during a battle.
      set: isBattle ? {} : { customState: { _unwedgeTicks: Number.POSITIVE_INFINITY } },
    }),
  );
  // Gives the spawners time to fill the map before the first orders.
  if (isBattle) match.run(90);
  const trips: Trip[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    const orders = heroes.map((hero) => setOut(match, hero, pickGoal(match, rng)));
    walkAll(match, orders);
    trips.push(...orders);
  }

  for (const { hero, goal, planned, spent } of trips) {
    const name = `hero ${hero.id} to ${goal.x}, ${goal.y}`;
    // One trip may lose much to a detour or a crowd: a path of 5000 allows 6700. The sum below is
    // far stricter, at 1% over the plan when calm and 6% in battle.
    expect(spent, name).toBeLessThan(planned * 1.1 + 1200);
  }
  const sum = (of: (trip: Trip) => number): number => trips.reduce((total, trip) => total + of(trip), 0);
  const length = sum((trip) => trip.planned);
  expect(sum((trip) => trip.spent)).toBeLessThan(length * (isBattle ? 1.06 : 1.01));
  // With 6 heroes and 3 rounds there are 18 trips, so a battle may have 9 reversals in all and a
  // calm match none.
  expect(sum((trip) => trip.reversals)).toBeLessThanOrEqual(isBattle ? trips.length / 2 : 0);
});

function setOut(match: Scenario, hero: Unit, goal: Vec2): Trip {
  match.order(hero, { type: 'Move', ...goal });
  let planned = 0;
  // The path starts where the hero stands. This has to be measured before any tick runs, because
  // walking changes both the position and the waypoints.
  let from: Vec2 = hero;
  for (const to of hero.moveWaypoints) {
    planned += dist(from.x, from.y, to.x, to.y);
    from = to;
  }
  return { hero, goal, planned, spent: 0, reversals: 0 };
}

/** Runs the match until all units stand still, and records their steps. */
function walkAll(match: Scenario, trips: readonly Trip[]): void {
  // Holds the direction of each hero's last real step as a unit vector. It starts at zero, so the
  // first step can't count as a reversal.
  const walking = new Map(trips.map((trip) => [trip, { x: 0, y: 0 }]));
  for (let tick = 0; walking.size > 0; tick++) {
    const before = [...walking.keys()].map(({ hero: { x, y } }) => ({ x, y }));
    match.ticks(1);
    // Iterates over a copy, because finished trips are deleted on the way and the index must keep
    // matching the positions taken before the tick.
    for (const [i, [trip, last]] of [...walking].entries()) {
      const { hero, goal } = trip;
      const x = hero.x - before[i]!.x;
      const y = hero.y - before[i]!.y;
      const length = Math.hypot(x, y);
      // One tick is 1/30 second. The distance is added even if the hero is blocked, so waiting
      // costs as much as a detour.
      trip.spent += hero.stats.ms / 30;
      if (length > 1) {
        // True when the step turns more than about 101 degrees from the last one. Steps of length
        // 1 or less are skipped and leave the remembered direction alone.
        if (x * last.x + y * last.y < -0.2 * length) trip.reversals++;
        walking.set(trip, { x: x / length, y: y / length });
      }
      // After 3000 ticks, or 100 seconds, a hero still on its way is checked as well, so one that
      // is stuck fails the test instead of running it forever.
      if (hero.moveWaypoints.length > 0 && tick < 3000) continue;
      walking.delete(trip);
      expect(dist(hero.x, hero.y, goal.x, goal.y), `hero ${hero.id} on its way`).toBeLessThan(BESIDE);
    }
  }
}

function anyPlace({ world: { map, navGrid } }: Scenario, rng: Mulberry32Random): Vec2 {
  for (;;) {
    const [x, y] = [rng.range(0, map.width), rng.range(0, map.height)];
    const cell = navGrid.worldToGridY(y) * navGrid.cols + navGrid.worldToGridX(x);
    // Draws again until the point is walkable and its cell belongs to the main hero region, since
    // a walkable pocket cut off from it could not be reached.
    if (navGrid.heroCompId[cell] === navGrid.mainHeroComp && navGrid.isWalkable(x, y)) return { x, y };
  }
}

function placeOnLane({ world: { map, navGrid } }: Scenario, rng: Mulberry32Random): Vec2 {
  const lanes = Object.values(map.lanes).filter((lane) => lane.length > 1);
  const lane = lanes[rng.int(0, lanes.length - 1)]!;
  const { x, y } = lane[rng.int(0, lane.length - 1)]!;
  // The offset may land inside a wall, so the point is moved to walkable ground.
  return navGrid.clampToWalkable(x + rng.range(-150, 150), y + rng.range(-150, 150));
}
