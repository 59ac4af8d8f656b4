/*
 * Plays whole waves on four real maps without heroes and checks how they march, where they meet
 * and how far one side pushes. Each test builds its own match through `leftAlone` and steps it
 * forward. Fronts are compared as a fraction of lane length, so one limit fits lanes of different
 * lengths.
 */
import { describe, expect, test } from 'vitest';
import { dist, pointSegmentDistSq } from '#core/kernel/geometry';
import { createLaneProjection, projectOntoLane } from '#core/lanes/lane-geometry';
import type { LaneId, PlayTeam, Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import { laneMinion, livingMinions } from '#core/testing/lane-scenario';
import { type Scenario, scenario } from '#core/testing/scenario';

/* Complete waves on the real maps, without heroes. */

const leftAlone = (modeId: string) =>
  scenario({ modeId, map: 'real', structures: true, spawners: true, fog: true });

/**
 * Scratch result that each `progressOf` call overwrites; read it before projecting another unit.
 */
const onLane = createLaneProjection();

/** Position of a unit along its lane: 0 is the blue base, 1 the red one. */
function progressOf(unit: Unit, lane: readonly Vec2[]): number {
  projectOntoLane(unit.x, unit.y, lane, 'blue', onLane);
  let walked = 0;
  let length = 0;
  for (let i = 1; i < lane.length; i++) {
    const [from, to] = [lane[i - 1]!, lane[i]!];
    // The projected point lies on the segment that ends at the next waypoint, so the walked
    // distance is all earlier segments plus the part up to that point. On a lane (0,0), (100,0),
    // (100,300), a unit beside (100,100) has walked 100 + 100 of 400, which gives 0.5.
    if (i === onLane.nextWaypointIndex) walked = length + dist(from.x, from.y, onLane.projX, onLane.projY);
    length += dist(from.x, from.y, to.x, to.y);
  }
  return walked / length;
}

/** Position of a team's foremost minion. */
function frontOf(match: Scenario, team: PlayTeam, lane: LaneId): number {
  const places = livingMinions(match, team, lane).map((unit) =>
    progressOf(unit, match.world.map.lanes[lane]),
  );
  // The extra 0 or 1 puts the front of a team without minions at its own base instead of at
  // infinity.
  return team === 'blue' ? Math.max(0, ...places) : Math.min(1, ...places);
}

describe.each(['classic_5v5', 'classic_3v3', 'classic_1v1', 'aram'])('on the map of %s', (modeId) => {
  test('waves march in columns without a halt and meet in the middle', () => {
    const match = leftAlone(modeId);
    const { map, mode } = match.world;
    const lanes = (['top', 'mid', 'bot'] as const).filter((lane) => map.lanes[lane].length > 0);
    const met = new Set<LaneId>();
    match.run(mode.firstWaveSec + 5);
    // Last sampled position by minion id. A minion seen for the first time has no entry, so its
    // speed is checked from the next sample on.
    const places = new Map<number, Vec2>();
    match.runUntil(() => {
      for (const lane of lanes) {
        if (met.has(lane)) continue;
        const column = livingMinions(match, undefined, lane);
        // One minion with a target is enough to count the lane as met. It is skipped from then on,
        // because fighting minions no longer keep marching speed.
        if (column.some(({ autoAttack }) => autoAttack.targetId !== null)) {
          met.add(lane);
          for (const team of ['blue', 'red'] as const) expect(frontOf(match, team, lane)).toBeCloseTo(0.5, 1);
        } else {
          expectTidy(column, map.lanes[lane], places);
        }
      }
      match.run(0.5);
      return met.size === lanes.length;
    }, 60);
  });
});

/** Checks marching minions every half second. */
function expectTidy(column: readonly Unit[], lane: readonly Vec2[], places: Map<number, Vec2>): void {
  for (const minion of column) {
    const { id, x, y, stats, radius } = minion;
    // Samples are half a second apart, in which a minion covers 0.5 * ms. The limit of 0.4 leaves
    // a fifth for detours: at 325 it must get more than 130 of 162.5 away.
    const before = places.get(id);
    // Around a structure the path is longer than the lane, but the speed is the same.
    if (before) expect(dist(x, y, before.x, before.y)).toBeGreaterThan(0.4 * stats.ms);
    places.set(id, { x, y });
    const offLaneSq = Math.min(
      ...lane.slice(1).map((to, i) => pointSegmentDistSq(x, y, lane[i]!.x, lane[i]!.y, to.x, to.y)),
    );
    expect(offLaneSq).toBeLessThan(330 * 330);
    for (const other of column) {
      // Comparing ids tests each pair once and skips the minion itself.
      if (other.id > id) expect(dist(x, y, other.x, other.y)).toBeGreaterThan(0.9 * radius);
    }
  }
}

test('two even sides hold each other for ten minutes: no turret falls, and fights stay between them', () => {
  const match = leftAlone('classic_5v5');
  const { world } = match;
  for (let minute = 1; minute <= 10; minute++) {
    match.run(60);
    match.events.length = 0;
    // The first two minutes only warm the match up; fronts are checked from the third on.
    if (minute < 3) continue;
    for (const lane of ['top', 'mid', 'bot'] as const) {
      expect(frontOf(match, 'blue', lane)).toBeLessThan(0.72);
      expect(frontOf(match, 'red', lane)).toBeGreaterThan(0.28);
    }
  }
  const turrets = world.allStructures.filter(({ kind }) => kind === 'turret');
  expect(Math.min(...turrets.map(({ hp, stats }) => hp / stats.maxHp))).toBeGreaterThan(0.5);
});

test('a lane with one more cannon pushes, up to the turret and into its walls', () => {
  const match = leftAlone('classic_1v1');
  const { map, minions, allStructures } = match.world;
  const fronts: number[] = [];
  for (let wave = 1; wave <= 6; wave++) {
    match.runUntil(() => minions.getWaveNumber() === wave, 66);
    laneMinion(match, 'blue', 'cannon', map.lanes.mid[0]!);
    match.run(25);
    fronts.push(frontOf(match, 'blue', 'mid'));
  }
  // The average over six waves counts, so a single wave may fall short of the middle.
  expect(fronts.reduce((sum, front) => sum + front) / fronts.length).toBeGreaterThan(0.51);
  const [own, enemy] = ['tw_mid_1_b', 'tw_mid_1_r'].map(
    (id) => allStructures.find(({ name }) => name === id)!,
  );
  expect(own!.hp).toBe(own!.stats.maxHp);
  expect(enemy!.hp).toBeLessThan(0.95 * enemy!.stats.maxHp);
});
