/*
 * Checks where dashes and blinks end on flat maps with a few box walls or one ring wall. All
 * motions run along y = 2000, so the expected results reduce to x positions. Many limits are
 * ranges, because the code under test samples a motion in steps and stops at the last free sample.
 */
import { describe, expect, it } from 'vitest';
import type { Vec2 } from '#core/model/basics';
import { NavGrid } from '#core/navigation/nav-grid';
import { boxWall, flatMap } from '#core/testing/flat-map';

/** Returns x, and checks that the point is on the line of all motions in these tests. */
function onLine({ x, y }: Vec2): number {
  expect(y).toBeCloseTo(2000, 6);
  return x;
}

describe('dashes', () => {
  const thin = new NavGrid(flatMap([boxWall(1000, 500, 1080, 3500, true), boxWall(2000, 500, 2080, 3500)]));

  it('stop before walls, and cross thin ones when granted', () => {
    const stopped = thin.raycastWall(800, 2000, 1200, 2000, 'blue', 'none', 48);
    expect(stopped).toMatchObject({ hit: true, isThinOnly: true, isDynamic: false });
    // Samples are 18 apart: 944 is still free and 962 is too close to the wall, so the motion
    // stops at 944, less than one step short of 952.
    expect(onLine(stopped)).toBeGreaterThan(1000 - 48 - 18);
    expect(onLine(stopped)).toBeLessThanOrEqual(1000 - 48);
    expect(thin.raycastWall(800, 2000, 1200, 2000, 'blue', 'thin', 48, true)).toMatchObject({
      hit: false,
      x: 1200,
    });
    expect(thin.raycastWall(1800, 2000, 2200, 2000, 'blue', 'thin', 48, true)).toMatchObject({
      isThinOnly: false,
    });
    // This mode skips walls and structures, but not the bounds check that stops the last motion
    // below.
    expect(thin.raycastWall(1800, 2000, 2200, 2000, 'blue', 'all', 48)).toMatchObject({
      hit: false,
      dist: 400,
    });
    expect(thin.raycastWall(3800, 2000, 4800, 2000, 'blue', 'all', 48).x).toBeLessThan(4000 - 35 - 48);
  });

  it('land beyond a thin wall that they end in, unless it is too far', () => {
    expect(thin.resolveThinWallDashTarget(800, 2000, 1200, 2000, 'blue', 48)).toEqual({
      canCrossThin: true,
      targetX: 1200,
      targetY: 2000,
    });
    // The search beyond the target goes in steps of 16. At 1118 the wall's far side at 1080 is
    // only 38 away; 1134 is the first point with 48 of room.
    expect(thin.resolveThinWallDashTarget(800, 2000, 1070, 2000, 'blue', 48)).toMatchObject({
      canCrossThin: true,
      targetX: 1070 + 64,
    });
    // From 1010 the first free step would be 128 further, which is too far; 900 meets no thin
    // wall; the way to 2200 leads through the thick one; NaN gives no valid length.
    for (const end of [1010, 900, 2200, Number.NaN]) {
      expect(thin.resolveThinWallDashTarget(800, 2000, end, 2000, 'blue', 48).canCrossThin, `to ${end}`).toBe(
        false,
      );
    }
  });

  it('stop at ring walls but always get out of them', () => {
    const grid = new NavGrid(flatMap());
    grid.addDynamicCircleWall(2000, 2000, 300, 50, 'blue');
    const blocked = (ax: number, bx: number, team: 'blue' | 'red' | 'neutral' = 'blue'): number | null =>
      grid.findDynamicRingBlock(ax, 2000, bx, 2000, team)?.x ?? null;
    // Samples are 15 apart here: 1625 is the first one inside the ring's reach, so the motion goes
    // back to 1610 and then 2 more, to 1608.
    const before = blocked(1400, 2000)!;
    expect(before).toBeGreaterThan(2000 - 385 - 20);
    expect(before).toBeLessThan(2000 - 385);
    expect(blocked(2000, 3000)).toBeLessThan(2265);
    // Both motions start inside the wall and leave it towards the side they are on: 300 from the
    // centre goes inwards, 380 goes outwards.
    expect(blocked(1700, 2000)).toBeNull();
    expect(blocked(1620, 1500)).toBeNull();
    // This one starts in the inner half but heads outwards and ends in the wall, so it gets
    // nowhere.
    expect(blocked(1700, 1640)).toBe(1700);
    expect([blocked(1400, 2000, 'red'), blocked(1400, 2000, 'neutral')]).toEqual([null, null]);
    expect(grid.raycastWall(1400, 2000, 2000, 2000)).toMatchObject({ hit: true, isDynamic: true, x: before });
    // This must end quickly, however far the motion aims.
    expect(blocked(1400, 1e15)).not.toBeNull();
  });

  it('always end on the map, even for invalid points', () => {
    for (const bad of [Number.NaN, Number.POSITIVE_INFINITY]) {
      expect(thin.raycastWall(800, 2000, bad, 2000)).toMatchObject({ hit: true, x: 800, y: 2000, dist: 0 });
      expect(thin.resolveBlinkPoint(800, 2000, bad, 2000, 400, 48)).toEqual({ x: 800, y: 2000 });
    }
    const far = thin.resolveBlinkPoint(3500, 2000, 1e300, 2000, 1e300, 48);
    expect(thin.isWalkable(far.x, far.y)).toBe(true);
    const lost = thin.resolveBlinkPoint(Number.NaN, 2000, 900, 2000, 400, 48);
    expect(thin.isWalkable(lost.x, lost.y)).toBe(true);
  });
});

describe('blinks', () => {
  const grid = new NavGrid(flatMap([boxWall(1000, 500, 1100, 3500)]));
  const landing = (aim: number, range = 400): number =>
    onLine(grid.resolveBlinkPoint(800, 2000, aim, 2000, range, 48));

  it.each([
    ['open ground', 900, 400, 900],
    ['beyond range', 100, 400, 400],
    ['less than half into a wall', 1040, 400, 952],
    ['more than half into a wall', 1060, 400, 1148],
    ['through the wall', 1160, 400, 1160],
  ])('land rightly when aimed at %s', (_, aim, range, expected) => {
    // With a clearance of 48, the free positions beside the wall are 952 and 1148. Its middle is
    // at 1050, so aiming at 1040 falls back and 1060 goes through.
    expect(Math.abs(landing(aim, range) - expected)).toBeLessThanOrEqual(0.5);
  });

  it('stop at ring walls', () => {
    const ringed = new NavGrid(flatMap());
    ringed.addDynamicCircleWall(2000, 2000, 300, 50, 'all');
    const { x } = ringed.resolveBlinkPoint(2000, 2000, 2500, 2000, 500, 48);
    expect(x).toBeLessThan(2300 - 48);
    expect(x).toBeGreaterThan(2200);
  });
});
