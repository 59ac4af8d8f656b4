/*
 * Sculpts the ruins of three structures from one recipe and three sets of measurements. `build`
 * runs the same four steps for each plan: base, wall, embers and wreckage. They share the plan,
 * the surfaces and the height of the base, on which the later parts stand. The irregularities come
 * from `randomAt`, whose first argument differs from use to use, so that sizes, tilts and colours
 * do not follow the same pattern.
 */
import { buildCrystalShardGeometry, buildStoneShardGeometry } from '#client/assets/fallback/debris-shards';
import { matte } from '#client/assets/fallback/figure-palette';
import type { FigureSculptor } from '#client/assets/fallback/figure-sculptor';
import type { Surface } from '#client/assets/fallback/figure-shape';
import { boulder, box, cylinder, hewn, plate, ring, sweptRoof } from '#client/assets/fallback/solids';
import { randomAt } from '#client/assets/tiling-noise';
import { dyes, type Shapes, sculpt } from './shapes';

/**
 * The remains of a destroyed structure: a cracked base, a broken wall around the glowing rest of its crystal,
 * and rubble.
 */
export function sculptRuins(): Shapes {
  const surfaces: RuinSurfaces = {
    ...dyes(['stone', 'rubble', 'tile', 'gilt'], ['ember']),
    ash: matte(0x201d20, 0.95),
  };
  const build = (plan: RuinPlan) =>
    sculpt(0.9, (s) => {
      for (const add of [addCrackedPlinth, addBrokenWall, addEmbers, addWreckage]) add(s, plan, surfaces);
    });
  return { turret: build(TURRET), inhibitor: build(INHIBITOR), nexus: build(NEXUS) };
}

/** Lengths in metres. */
interface RuinPlan {
  /**
   * Nominal edge of the base; slabs end at or inside it, while rubble may lie beyond it.
   */
  radius: number;
  /** Number of slabs in the base, and of stones in a row of the wall. */
  sides: number;
  /**
   * Also sets the size of the ember heap and its splinters, so these stay inside the wall.
   */
  wallRadius: number;
  /** Rows of stones where the wall is highest. */
  courses: number;
  /** Number of crystal splinters. */
  splinters: number;
  /** Radii of the fallen roofs; empty for an altar, which had none. */
  roofs: readonly number[];
}

const TURRET: RuinPlan = {
  radius: 1.5,
  sides: 8,
  wallRadius: 0.74,
  courses: 4,
  splinters: 2,
  roofs: [1.15, 0.8],
};
const INHIBITOR: RuinPlan = {
  radius: 1.65,
  sides: 8,
  wallRadius: 0.86,
  courses: 1,
  splinters: 5,
  roofs: [],
};
const NEXUS: RuinPlan = {
  radius: 2.55,
  sides: 12,
  wallRadius: 1.4,
  courses: 3,
  splinters: 8,
  roofs: [0.9, 0.7, 0.8],
};

const PLINTH_HEIGHT = 0.3;
const COURSE_HEIGHT = 0.3;
/** Multiples of this angle spread any number of things evenly around a centre. */
const SCATTER_TURN = 2.4;

type RuinSurfaces = Record<'stone' | 'rubble' | 'ash' | 'tile' | 'gilt' | 'ember', Surface>;

function addCrackedPlinth(
  s: FigureSculptor,
  { radius, sides }: RuinPlan,
  { stone, ash }: RuinSurfaces,
): void {
  // A core from the ground up to 0.18, lower and narrower than the slabs, which shows as ash in
  // the cracks.
  s.add(cylinder(radius * 0.85, radius * 0.9, PLINTH_HEIGHT * 0.6, sides), ash, {
    at: [0, PLINTH_HEIGHT * 0.3, 0],
  });
  // Half the width of a slab per unit of distance from the centre. The factor 0.93 leaves the
  // cracks: with 8 sides it gives 0.385, where 0.414 would close the ring.
  const spread = 0.93 * Math.tan(Math.PI / sides);
  const inner = radius * 0.4;
  for (let k = 0; k < sides; k += 1) {
    const outer = radius * (0.86 + 0.14 * randomAt(1, k));
    const outline = [
      [-inner * spread, inner],
      [inner * spread, inner],
      [outer * spread, outer],
      [-outer * spread, outer],
    ] as const;
    // The first angle lays the upright plate flat, with its long axis pointing outwards, and adds
    // a slight tilt. The turn around the centre is left to the group below, so the tilt is
    // relative to the slab's own direction.
    const turn = [Math.PI / 2 + 0.1 * randomAt(2, k), 0.2 * (randomAt(3, k) - 0.5), 0] as const;
    s.within({ turn: [0, (k / sides) * Math.PI * 2, 0] }, () => {
      s.add(hewn(plate(outline, PLINTH_HEIGHT)), stone, { at: [0, PLINTH_HEIGHT * 0.65, 0], turn });
    });
  }
}

/** A wall that is highest on one side and has a gap on the other. */
function addBrokenWall(
  s: FigureSculptor,
  { sides, wallRadius, courses }: RuinPlan,
  { stone, rubble }: RuinSurfaces,
): void {
  // 95 per cent of the side of a polygon around the wall's circle, which leaves narrow joints.
  const length = 1.9 * wallRadius * Math.tan(Math.PI / sides);
  for (let course = 0; course < courses; course += 1) {
    // Stones that remain in this row. The turret keeps 7 of 8 in the lowest row, 4 in the third
    // and 2 in the highest.
    const left = Math.round(sides * (0.9 - (0.85 * course) / courses));
    for (let k = 0; k < left; k += 1) {
      // Rows are centred on π, the rear, so the missing stones open the gap at the front. Odd rows
      // shift by half a stone, as in a real bond.
      const angle = Math.PI + ((k - (left - 1) / 2 + 0.5 * (course % 2)) / sides) * Math.PI * 2;
      // One draw decides both colour and twist. The index is unique within the wall, since a row
      // never holds more than `sides` stones.
      const chance = randomAt(4, course * sides + k);
      const at = [
        Math.sin(angle) * wallRadius,
        PLINTH_HEIGHT + (course + 0.5) * COURSE_HEIGHT,
        Math.cos(angle) * wallRadius,
      ] as const;
      s.add(hewn(box(length, COURSE_HEIGHT * 0.94, 0.3)), chance < 0.35 ? rubble : stone, {
        at,
        turn: [0, angle + 0.3 * (chance - 0.5), 0],
      });
    }
  }
}

function addEmbers(
  s: FigureSculptor,
  { wallRadius, splinters }: RuinPlan,
  { ash, ember }: RuinSurfaces,
): void {
  s.add(boulder(wallRadius * 0.8, 1, 1), ash, { at: [0, PLINTH_HEIGHT, 0], scale: [1, 0.25, 1] });
  for (let k = 0; k < splinters; k += 1) {
    // Splinters move outwards and shrink as `k` grows. For the inhibitor the distance goes from
    // 0.15 to 0.63 of the wall radius, and the size from 0.3 to 0.16.
    const out = wallRadius * (0.15 + (0.6 * k) / splinters);
    const size = wallRadius * (0.3 - (0.17 * k) / splinters);
    s.within({ turn: [0, k * SCATTER_TURN, 0] }, () => {
      s.add(buildCrystalShardGeometry(), ember, {
        at: [0, PLINTH_HEIGHT + 0.2, out],
        turn: [0.4 + 0.5 * randomAt(5, k), k, 0],
        scale: size * 20,
      });
    });
  }
}

function addWreckage(
  s: FigureSculptor,
  { radius, sides, roofs }: RuinPlan,
  { stone, rubble, tile, gilt }: RuinSurfaces,
): void {
  for (let k = 0; k < sides * 2; k += 1) {
    const out = radius * (0.68 + 0.48 * randomAt(6, k));
    const size = 0.1 + 0.14 * randomAt(7, k);
    // Pieces within 93 per cent of the radius rest on the base, the others on the ground. For the
    // turret the limit is about 1.4.
    const at = [
      Math.sin(k * SCATTER_TURN) * out,
      (out < radius * 0.93 ? PLINTH_HEIGHT : 0) + size * 0.4,
      Math.cos(k * SCATTER_TURN) * out,
    ] as const;
    // Half of the pieces are rubble, with stone and tile at a quarter each; all plans have a
    // multiple of four pieces.
    s.add(buildStoneShardGeometry(), [stone, rubble, rubble, tile][k % 4]!, {
      at,
      turn: [0.3, k, 0],
      scale: [size * 17, size * 24, size * 17],
    });
  }
  // An empty list skips this step, as for the inhibitor.
  for (const [k, outerRadius] of roofs.entries()) {
    const roof = sweptRoof({
      sides: 8,
      sidesLeft: 3,
      innerRadius: 0.2,
      outerRadius,
      height: 0.42,
      lift: 0.2,
    });
    s.within({ turn: [0, k * SCATTER_TURN - 0.9, 0] }, () => {
      // Large roofs lie closer to the centre, so their size does not carry them far past the edge:
      // radius 1.15 is placed at 0.58 on the turret, radius 0.8 at 0.86.
      s.add(roof, tile, { at: [0, PLINTH_HEIGHT + 0.1, radius - outerRadius * 0.8], turn: [0.15, -1.2, 0] });
    });
  }
  // An arc of 0.8π, or 144 degrees, leaves a piece of a broken hoop.
  s.add(ring(radius * 0.6, radius * 0.04, Math.PI * 0.8), gilt, {
    at: [radius * 0.2, PLINTH_HEIGHT + 0.22, radius * 0.15],
    turn: [1.7, 0.1, -0.5],
  });
}
