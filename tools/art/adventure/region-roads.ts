import { MathUtils } from 'three';
import type { RegionId } from '#adventure/world/catalog/region-records';
import { worldRegions } from '#adventure/world/catalog/regions';
import type { Spot } from '#adventure/world/catalog/regions/populate';
import { beyondCourses, beyondDisc } from '#adventure/world/terrain/landform';
import type { Course } from '#adventure/world/terrain/region-layout';
import { regionLayouts } from '#adventure/world/terrain/region-layouts';
import { wearAt } from './floors';

/** Width of the transition between paving and grass, in metres. */
export const PAINT_M = 1.5;
/** A road leads to whatever is this close to its end. */
const REACH_M = 5;
/** Over this distance a road that leads to nothing built becomes a path, and then grass. */
const TRAIL_M = 18;

interface Road {
  course: Course;
  /** Its ends that lead to nothing built. */
  looseEnds: readonly Spot[];
}

const roads = new Map<RegionId, readonly Road[]>();

export function roadsOf(regionId: RegionId): readonly Road[] {
  let known = roads.get(regionId);
  if (!known) {
    const { roads: courses, terraces } = regionLayouts[regionId];
    const { teleports, playableRadius } = worldRegions[regionId];
    known = courses.map((course) => {
      const others = courses.filter((other) => other !== course);
      const isLoose = ([x, z]: Spot) =>
        Math.hypot(x, z) < playableRadius &&
        beyondCourses(others, x, z) > 0 &&
        terraces.every((terrace) => !terrace.ground || beyondDisc(terrace, x, z) > REACH_M) &&
        teleports.every((gate) => Math.hypot(gate.x - x, gate.z - z) > REACH_M);
      return { course, looseEnds: [course.through[0]!, course.through.at(-1)!].filter(isLoose) };
    });
    roads.set(regionId, known);
  }
  return known;
}

/**
 * How much of the ground a road covers, and how much of that is a path that feet have trodden. `narrower` is how much
 * of its width is missing on each side.
 */
export function roadAt(
  { course, looseEnds }: Road,
  { x, z, narrower }: { x: number; z: number; narrower: number },
): { share: number; trodden: number } {
  const toEnd = Math.min(TRAIL_M, ...looseEnds.map((end) => Math.hypot(end[0] - x, end[1] - z)));
  const kept = toEnd / TRAIL_M;
  const beyond = beyondCourses([course], x, z) + narrower + (1 - kept) * (course.width / 2 + 0.3);
  return {
    share: MathUtils.smoothstep(kept, 0, 0.3) * (1 - MathUtils.smoothstep(beyond, 0, PAINT_M)),
    trodden: 1 - MathUtils.smoothstep(kept + 0.3 * wearAt(7 * x, 7 * z), 0.5, 0.8),
  };
}
