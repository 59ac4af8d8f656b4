/*
 * Runs the separation of overlapping units on a flat map with one wall. Each call of the helper
 * resolves a single tick with a freshly built hash, and positions are changed in place, so
 * repeated calls carry a crowd forward. The tests go from exact distances for one pair, through
 * who yields to whom, to crowds that must settle, stay out of the wall and end up in the same
 * places on every run.
 */
import { describe, expect, it } from 'vitest';
import { resolveUnitSeparation } from '#core/collision/unit-separation';
import { dist } from '#core/kernel/geometry';
import { Mulberry32Random } from '#core/kernel/random-streams';
import { SpatialHashGrid } from '#core/kernel/spatial-hash-grid';
import type { Unit } from '#core/model/unit';
import { NavGrid } from '#core/navigation/nav-grid';
import { makeUnit } from '#core/testing/fixtures';
import { boxWall, flatMap } from '#core/testing/flat-map';

const field = new NavGrid(flatMap([boxWall(1000, 500, 1100, 3500)]));

/**
 * All units share one y, so a pair overlaps along x alone and any change of y comes from a
 * sidestep.
 */
const at = (kind: Unit['kind'], x: number, data: Partial<Unit> = {}): Unit =>
  makeUnit({ kind, x, y: 2000, mass: kind === 'hero' ? 3 : 1, set: { radius: 50, ...data } });

function separate(...units: Unit[]): boolean {
  // The hash is rebuilt from the current positions, since neighbours are looked up in it. With one
  // pass, that pass is also the last, so pairs decided by priority are parted in full.
  const hash = new SpatialHashGrid(4000, 4000);
  hash.rebuildAlive(units);
  return resolveUnitSeparation(units, hash, field, [], 1);
}

describe('unit separation', () => {
  it('reduces the overlap of equal units, half by moving each', () => {
    const [a, b] = [at('minion', 2000), at('minion', 2040)];
    expect(separate(a, b)).toBe(true);
    // Two minions of this size must be 70 apart.
    expect(2000 - a.x).toBeCloseTo((0.65 * 30) / 2, 9);
    expect(b.x - 2040).toBeCloseTo((0.65 * 30) / 2, 9);
    // Exactly 70 apart is no overlap, so nothing moves and the result is false.
    expect(separate(at('minion', 2000), at('minion', 2070))).toBe(false);
  });

  it.each([
    ['a standing hero holds its ground against a minion', {}, at('minion', 2020), 'second'],
    ['a walking hero steps around a minion', { vx: 300 }, at('minion', 2020), 'first'],
    ['a standing hero holds its ground against a walking one', {}, at('hero', 2020, { vx: -300 }), 'second'],
  ] as const)('%s', (_, heroData, other, mover) => {
    const hero = at('hero', 2000, heroData);
    separate(hero, other);
    const stayed = mover === 'first' ? other : hero;
    expect([stayed.x, stayed.y]).toEqual([mover === 'first' ? 2020 : 2000, 2000]);
    // Both collision radii are 28, so 56 is the distance at which the bodies just touch. The push
    // adds 0.001 to the overlap of 36, which puts the mover beyond it even without its sidestep.
    expect(dist(hero.x, hero.y, other.x, other.y)).toBeGreaterThan(56);
  });

  it('never moves structures, nor great monsters for smaller units', () => {
    const epic = at('monster', 2000, { mass: 10, monsterData: { isEpic: true } as Unit['monsterData'] });
    const turret = at('turret', 3000, { mass: Number.POSITIVE_INFINITY });
    separate(epic, at('hero', 2030, { vx: -300 }), turret, at('monster', 3020, { mass: 6 }));
    expect([epic.x, epic.y, turret.x, turret.y]).toEqual([2000, 2000, 3000, 2000]);
  });

  // Each push closes only 65% of a minion pair's overlap, so the rest shrinks without reaching
  // zero. The pack can come to rest only because tiny overlaps are ignored.
  it('lets a group of minions come to rest', () => {
    const pack = Array.from({ length: 12 }, (_, i) => at('minion', 2000 + 20 * (i % 4), { y: 2000 + 5 * i }));
    for (let tick = 0; tick < 150; tick++) separate(...pack);
    expect(separate(...pack)).toBe(false);
  });

  it('separates a crowd on one point in the same way every time, without pushing anyone into a wall', () => {
    const run = (): number[] => {
      const rng = new Mulberry32Random(4);
      const kinds = ['hero', 'minion', 'monster', 'minion'] as const;
      const units = Array.from({ length: 40 }, (_, i) => {
        const unit = at(kinds[i % 4]!, 940, { vx: rng.range(-300, 300) });
        // Units on the same point are parted at an angle computed from their ids, so both runs
        // need the same ids. They go up to 5071, past the initial table size of 2048, which makes
        // the tables grow in the middle of a pass.
        return { ...unit, id: i * 130 + 1 };
      });
      for (let tick = 0; tick < 300; tick++) separate(...units);
      expect(
        units.filter((unit) => !field.isWalkable(unit.x, unit.y, unit.team, unit.kind !== 'hero')),
      ).toEqual([]);
      // Comparing ids lists each pair once. The limit of 25 is well below the 56 that the closest
      // pairs here should keep, as a crowd may still be a little compressed.
      const near = units.flatMap((a) => units.filter((b) => a.id < b.id && dist(a.x, a.y, b.x, b.y) < 25));
      expect(near).toHaveLength(0);
      return units.flatMap(({ x, y }) => [x, y]);
    };
    expect(run()).toEqual(run());
  });
});
