/*
 * Checks when a walking hero's direction bends around other units and to which side. The early
 * cases ask for a single steering result along +x, where left is +y, so the sign of dirY tells the
 * side. The last one feeds the steering into walkStep until no waypoint is left.
 */
import { describe, expect, it } from 'vitest';
import { steerHeroAroundUnits } from '#core/collision/hero-steering';
import { SpatialHashGrid } from '#core/kernel/spatial-hash-grid';
import type { Unit } from '#core/model/unit';
import { NavGrid } from '#core/navigation/nav-grid';
import type { PathWalker, SteerResult } from '#core/navigation/path-follower';
import { walkStep } from '#core/navigation/path-follower';
import { makeUnit } from '#core/testing/fixtures';
import { boxWall, flatMap } from '#core/testing/flat-map';

const open = new NavGrid(flatMap());
const at = (kind: Unit['kind'], x: number, y: number, data: Partial<Unit> = {}): Unit =>
  makeUnit({ kind, x, y, set: { radius: 65, ...data } });

/** Steers a hero who walks along +x past the others. */
function steer(
  hero: Unit,
  others: Unit[],
  { goal = 1000, isFinal = false, grid = open }: { goal?: number; isFinal?: boolean; grid?: NavGrid } = {},
): SteerResult {
  const hash = new SpatialHashGrid(4000, 4000);
  hash.rebuildAlive([hero, ...others]);
  return { ...steerHeroAroundUnits(hero, 1, 0, goal, isFinal, null, hash, grid, []) };
}

describe('hero steering', () => {
  it('does not change the way of a hero if it is free', () => {
    // Starts with a remembered left side, so that the 0 below shows a free way clearing it.
    const hero = at('hero', 1000, 1000, { customState: { _minionSteerLatX: 0, _minionSteerLatY: 1 } });
    expect(steer(hero, [at('minion', 1100, 1200)])).toMatchObject({ dirX: 1, dirY: 0, steered: false });
    expect(hero.customState._minionSteerLatY).toBe(0);
  });

  it('passes on the nearer side, unless a wall stands there', () => {
    const toTheRight = at('minion', 1090, 985);
    expect(steer(at('hero', 1000, 1000), [toTheRight]).dirY).toBeGreaterThan(0.3);
    // At an offset of -15 the left gap is 30 smaller than the right one, but a closed side loses
    // whatever the gaps are.
    const grid = new NavGrid(flatMap([boxWall(500, 1070, 2000, 1200)]));
    expect(steer(at('hero', 1000, 1000), [toTheRight], { grid }).dirY).toBeLessThan(-0.3);
  });

  it('keeps the side it has chosen; otherwise, the side depends on its id', () => {
    const ahead = at('minion', 1090, 1000);
    const hero = at('hero', 1000, 1000);
    const side = Math.sign(steer(hero, [ahead]).dirY);
    expect(side).toBe(hero.id % 2 === 0 ? 1 : -1);
    // Needs the same hero, whose customState holds the side. Moving the body by 8 makes that
    // side's gap 16 larger; the bonus of 28 turns this into a lead of 12, above the 4 that
    // decides.
    expect(Math.sign(steer(hero, [at('minion', 1090, 1000 + side * 8)]).dirY)).toBe(side);
  });

  it('stops if its destination is occupied, and follows allies who walk in the same direction', () => {
    const ally = at('hero', 1070, 1000, { vx: 300 });
    expect(steer(at('hero', 1000, 1000), [ally]).steered).toBe(false);
    // The ally is 5 away from the goal at x 1075, and on the final leg walking the same way no
    // longer exempts it.
    expect(steer(at('hero', 1000, 1000), [ally], { goal: 75, isFinal: true }).stopAtGoal).toBe(true);
  });

  it('brings a hero around a group of minions to its goal', () => {
    const hero = at('hero', 1000, 1000);
    const crowd = [1000, 1045, 955].map((y) => at('minion', 1300, y, { radius: 48 }));
    const hash = new SpatialHashGrid(4000, 4000);
    const walker: PathWalker = {
      x: 1000,
      y: 1000,
      facing: 0,
      waypoints: [{ x: 1800, y: 1000 }],
      analogDir: null,
    };
    let steps = 0;
    for (; walker.waypoints.length > 0 && steps < 100; steps++) {
      // Steering reads the hero while walkStep moves the walker, so the position is copied before
      // the hash is rebuilt.
      Object.assign(hero, { x: walker.x, y: walker.y });
      hash.rebuildAlive([hero, ...crowd]);
      walkStep(walker, 345 / 30, {
        navGrid: open,
        team: 'blue',
        small: false,
        steer: (x, y, distance, isFinal) =>
          steerHeroAroundUnits(hero, x, y, distance, isFinal, null, hash, open, []),
      });
      for (const { x, y } of crowd) expect(Math.hypot(x - walker.x, y - walker.y)).toBeGreaterThan(50);
    }
    expect(walker).toMatchObject({ x: 1800, y: 1000 });
    // Walking 800 straight at 11.5 a step takes 70 steps, which leaves at most 9 for the detour.
    expect(steps).toBeLessThan(80);
  });
});
