/*
 * Computes the height of a region's ground at any point straight from its layout. Features are
 * blended in a fixed order: rolling land, hills, rim, terraces, rivers, pools, roads and finally
 * building sites, so the order decides what shows where they overlap. Most blends take a signed
 * distance from beyondDisc or beyondCourses and turn it into a weight with cover. Building sites
 * and rounded courses are kept per layout or course object, so changing such an object after its
 * first use would leave them stale.
 */
import { REGION_FRAME, type Spot } from '#adventure/world/catalog/regions/populate';
import {
  type Course,
  type Disc,
  type Hill,
  PROP_FOOTPRINTS,
  type RegionLayout,
} from '#adventure/world/terrain/region-layout';
import { hypot } from '#core/kernel/deterministic-math';
import { clamp01, lerp, pointSegmentDistSq, smoothShare } from '#core/kernel/geometry';
import { mixSeed } from '#core/kernel/hashing';

const WADING_DEPTH = 0.55;
const CAUSEWAY_HEIGHT = 0.9;
/** Width of the transition between each feature and the land, in metres. */
const FADE = { bank: 5, well: 2.5, terrace: 9, causeway: 2.5, rim: 22, site: 6 };

/** The height of the ground at a point. The ground under buildings is level. */
export function landformHeight(layout: RegionLayout, x: number, z: number): number {
  let height = openLandHeight(layout, x, z);
  for (const site of buildingSites(layout)) {
    const reach = site.radius + FADE.site;
    // Only saves work: outside this square the point is also beyond the fade, where the site has
    // no weight.
    if (Math.abs(x - site.at[0]) < reach && Math.abs(z - site.at[1]) < reach)
      height = lerp(height, site.height, cover(beyondDisc(site, x, z), FADE.site));
  }
  return height;
}

const LEAST_BUILDING_RADIUS = 2;
const sites = new WeakMap<RegionLayout, Hill[]>();

function buildingSites(layout: RegionLayout): readonly Hill[] {
  let known = sites.get(layout);
  if (!known) {
    known = layout.landmarks.flatMap(({ type, at, scale = 1 }) => {
      const radius = PROP_FOOTPRINTS[type] * scale;
      if (radius < LEAST_BUILDING_RADIUS) return [];
      // Uses the height before any site is levelled. Calling landformHeight here would recurse
      // without end, as the sites are not stored yet.
      return at.map((spot): Hill => ({ at: spot, radius, height: openLandHeight(layout, ...spot) }));
    });
    sites.set(layout, known);
  }
  return known;
}

function openLandHeight(layout: RegionLayout, x: number, z: number): number {
  const { land, seed } = layout;
  const roll = 0.7 * noise(seed, x / 26, z / 26) + 0.3 * noise(seed + 1, x / 9, z / 9);
  let height = land.height + land.roughness * roll;
  // Adding the radius back gives the distance from the centre, so a hill is highest there and
  // fades to nothing at its edge. Overlapping hills add up.
  for (const hill of layout.hills)
    height += hill.height * cover(beyondDisc(hill, x, z) + hill.radius, hill.radius);
  const pastRim = hypot(x, z) - REGION_FRAME.playableRadius;
  height += layout.rimHeight * (1 + 0.3 * roll) * (1 - cover(pastRim, FADE.rim));
  for (const terrace of layout.terraces) {
    height = lerp(height, terrace.height, cover(beyondDisc(terrace, x, z), FADE.terrace));
  }
  height = lerp(height, -WADING_DEPTH, cover(beyondCourses(layout.rivers, x, z), FADE.bank));
  for (const pool of layout.pools) {
    const beyond = beyondDisc(pool, x, z);
    height = lerp(height, -WADING_DEPTH, cover(beyond, FADE.bank));
    // The well has its full depth from 5 metres inside the pool's edge and is gone 2.5 metres
    // inside it. With radius 8 that means full depth within 3 metres of the centre and none beyond
    // 5.5, which leaves a wading shelf around it.
    if (pool.depth) height = lerp(height, -pool.depth, cover(beyond + 2 * FADE.well, FADE.well));
  }
  // Roads only lift low ground, such as a river bed they cross; they never cut into higher land.
  if (height >= CAUSEWAY_HEIGHT) return height;
  return lerp(height, CAUSEWAY_HEIGHT, cover(beyondCourses(layout.roads, x, z), FADE.causeway));
}

/** How far outside the disc a point lies; negative inside. */
export function beyondDisc({ at, radius }: Disc, x: number, z: number): number {
  return hypot(x - at[0], z - at[1]) - radius;
}

/** How far from the nearest edge of these rivers or roads a point lies; negative on one. */
export function beyondCourses(courses: readonly Course[], x: number, z: number): number {
  // Stays infinite for an empty list, which cover turns into a weight of 0.
  let nearest = Infinity;
  for (const course of courses) {
    const line = courseLine(course);
    let least = Infinity;
    for (let i = 1; i < line.length; i++) {
      const from = line[i - 1]!;
      const to = line[i]!;
      least = Math.min(least, pointSegmentDistSq(x, z, from[0], from[1], to[0], to[1]));
    }
    nearest = Math.min(nearest, Math.sqrt(least) - course.width / 2);
  }
  return nearest;
}

const courseLines = new WeakMap<Course, Spot[]>();

/** The course with rounded corners. A corner that is listed twice stays sharp. */
function courseLine(course: Course): readonly Spot[] {
  let line = courseLines.get(course);
  if (!line) {
    const { through } = course;
    // Each stretch gives points at a quarter and three quarters of its length, so (0, 0), (8, 0),
    // (8, 8) turns from (6, 0) straight to (8, 2). A repeated corner forms a stretch of no length,
    // whose two points both lie on the corner and keep it.
    const cuts = through.slice(1).flatMap(([x, z], index) => {
      const [fromX, fromZ] = through[index]!;
      return [0.25, 0.75].map((share): Spot => [lerp(fromX, x, share), lerp(fromZ, z, share)]);
    });
    line = [through[0]!, ...cuts, through.at(-1)!];
    courseLines.set(course, line);
  }
  return line;
}

/** 1 up to a feature's edge, and smoothly less until `fade` metres beyond it. */
function cover(beyond: number, fade: number): number {
  return 1 - smoothShare(clamp01(beyond / fade));
}

/** Smooth, between -1 and 1, with features one unit wide. */
function noise(seed: number, x: number, z: number): number {
  const column = Math.floor(x);
  const row = Math.floor(z);
  const share = smoothShare(x - column);
  const near = lerp(lattice(seed, column, row), lattice(seed, column + 1, row), share);
  const far = lerp(lattice(seed, column, row + 1), lattice(seed, column + 1, row + 1), share);
  return lerp(near, far, smoothShare(z - row));
}

function lattice(seed: number, column: number, row: number): number {
  // Maps an unsigned 32-bit hash to the range from -1 to just below 1: 0 gives -1, and 0x80000000
  // gives 0.
  return mixSeed(mixSeed(seed, column), Math.imul(row, 0x9e3779b1)) / 0x80000000 - 1;
}
