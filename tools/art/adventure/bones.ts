/*
 * Assembles skeletons from a few low-sided solids. `addBack` strings vertebrae along a list of
 * points, and two of the props compute such a list with sines and pass it in, while the skull is
 * built directly. Parts reach below y = 0 on purpose, so heights near or under zero are part of
 * the design. The order of the points matters: the first gets the largest vertebra.
 */
import { matte } from '#client/assets/fallback/figure-palette';
import type { FigureSculptor, Triple } from '#client/assets/fallback/figure-sculptor';
import { ball, cone, crystal, tube } from '#client/assets/fallback/solids';
import { range } from '../modelling/shapes';
import { OLD_BONE, type Prop } from './prop-parts';

const { sin, cos } = Math;
const HOLLOW = matte(0x1c1214);

/** A back that lies along a course on the ground and tapers towards its end. Serpents have ribs all along it. */
function addBack(s: FigureSculptor, size: number, course: readonly Triple[], ribs = 0): void {
  for (const [k, at] of course.entries()) {
    // Takes the direction from both neighbours. The ends have only one, so the point itself stands
    // in for the other.
    const [before, after] = [course[Math.max(0, k - 1)]!, course[k + 1] ?? at];
    // Turns local +z along the course. Height is left out, so vertebrae stay upright where the
    // course dips.
    const yaw = Math.atan2(after[0] - before[0], after[2] - before[2]);
    // The taper stops a little above half the size: the last of 17 vertebrae has 1 - 8 / 17 = 0.53
    // of it.
    s.within({ at, turn: [0, yaw, 0], scale: size * (1 - (0.5 * k) / course.length) }, () => {
      s.add(crystal(1), OLD_BONE, { scale: [0.7, 0.75, 1.1] });
      s.add(cone(0.34, 1.4, 3), OLD_BONE, { at: [0, 0.95, 0], turn: [0.5, 0, 0] });
      // `ribs` is both switch and length. At 0 the list is empty and no ribs are added.
      for (const side of ribs > 0 ? [-1, 1] : [])
        s.add(cone(0.26, ribs, 3), OLD_BONE, {
          at: [0.42 * ribs * side, -0.12 * ribs, 0.3],
          turn: [0.3, 0, -1.85 * side],
        });
    });
  }
}

/** What lived in the wastes. Each lies half buried, so that slopes don't lift it off the ground. */
export const BONES = {
  // A heavy beast on its side: ribs arch over from a sunken back, some of them broken.
  prop_ribcage: {
    shadeM: 1.2,
    sculpt(s) {
      addBack(
        s,
        0.2,
        range(9).map((k): Triple => [-0.78 + 0.05 * sin(k), 0.16 - 0.012 * (k - 3) ** 2, 0.4 * (k - 4)]),
      );
      // `reach` is the share of the arch that is left. At 1 a rib ends at 0.2 + 0.62 * 4 = 2.68
      // radians, well over the top; at 0.5 it ends at 1.44, still on its way up.
      for (const [k, reach] of [0.7, 0.95, 1, 0.5, 1.02, 0.9, 0.62].entries()) {
        const [z, size] = [0.4 * (k - 3), 1.2 - 0.05 * (k - 2) ** 2];
        const arch = range(5).map((n): Triple => {
          const angle = 0.2 + 0.62 * n * reach;
          return [
            -0.1 - 0.72 * size * cos(angle),
            1.02 * size * sin(angle) - 0.1,
            z + 0.09 * n * (1 + 0.4 * sin(5 * k)),
          ];
        });
        // Multiplying by `reach` keeps broken ends blunt: the factor at the tip is 0.4 for a whole
        // rib but 0.775 for one with a reach of 0.5.
        s.add(
          tube(arch, 0.095, (t) => 1.15 - 0.75 * t * reach, { along: 6, around: 4 }),
          OLD_BONE,
        );
      }
    },
  },
  // The skull of a horned bull, tipped to one side.
  prop_horned_skull: {
    shadeM: 1,
    sculpt(s) {
      s.within({ at: [0, 0.28, 0.2], turn: [0.3, 0, 0.28], scale: 1.15 }, () => {
        s.add(ball(0.4, 8, 5), OLD_BONE, { at: [0, 0.06, -0.12], scale: [1, 0.78, 0.95] });
        // The sixth power matters only near the end. The snout narrows to about 0.82 at t = 0.8
        // and widens again to 0.9 at the muzzle.
        s.add(
          tube(
            [
              [0, 0.04, 0],
              [0, -0.02, 0.45],
              [0, -0.1, 0.95],
            ],
            0.27,
            (t) => 1.15 - 0.5 * t + 0.25 * t ** 6,
            { along: 4, around: 6 },
          ),
          OLD_BONE,
        );
        s.add(crystal(0.12), HOLLOW, { at: [0, 0.04, 0.98], scale: [0.8, 0.7, 1] });
        for (const side of [-1, 1]) {
          s.add(crystal(0.15), HOLLOW, { at: [0.27 * side, 0.12, 0.14], scale: [0.7, 0.8, 1] });
          const horn: Triple[] = [
            [0.26 * side, 0.14, -0.2],
            [0.78 * side, 0.2, -0.3],
            [1.12 * side, 0.5, -0.1],
            [1.1 * side, 0.85, 0.22],
          ];
          s.add(
            tube(horn, 0.13, (t) => 1.1 - 1.02 * t, { along: 6, around: 5 }),
            OLD_BONE,
          );
        }
      });
    },
  },
  // A serpent whose winding back dips into the ash.
  prop_serpent_bones: {
    shadeM: 0.9,
    sculpt(s) {
      // `along` ends at 5.92, just short of a full sine wave. Heights stay between 0.01 and 0.27,
      // so at the low points half of a vertebra is underground. The course starts beside the
      // skull, which makes the back taper away from it.
      const course = range(17).map((k): Triple => {
        const along = 0.37 * k;
        return [1.05 * sin(along), 0.14 + 0.13 * cos(1.5 * along), 1.75 - 0.2 * k];
      });
      addBack(s, 0.23, course, 2);
      s.within({ at: [-0.28, 0.2, 2.05], turn: [0.15, -0.5, 0.1] }, () => {
        s.add(crystal(0.3, 1), OLD_BONE, { scale: [0.85, 0.55, 1.5] });
        for (const side of [-1, 1]) {
          s.add(crystal(0.09), HOLLOW, { at: [0.17 * side, 0.08, 0.08] });
          s.add(cone(0.045, 0.3, 3), OLD_BONE, { at: [0.1 * side, -0.16, 0.32], turn: [3, 0, 0] });
        }
      });
    },
  },
} satisfies Record<string, Prop>;
