/*
 * Turns the sampled frames of a path into a flat ribbon and into point clouds whose attributes
 * feed the stream vertex shader. Random traits are drawn once, when a cloud is created, while
 * positions and directions are written by a separate step that can run again after the frames
 * change. That step reads each particle's path position and circling flag back from the geometry,
 * so re-seating keeps every particle's size, phase and shape. The frames must number at least two
 * and be spaced evenly in path position.
 */
import { BufferAttribute, BufferGeometry } from 'three';
import { createBandGeometry, seatOnGround } from '#client/scenery/opening/ground-bands';
import type { LaneGuideFrame } from '#client/scenery/opening/lane-path';
import { SPRITE } from '#client/scenery/sprite-shapes';
import { clamp, TURN } from '#core/kernel/geometry';

/**
 * Half of the width, so the ribbon is 2.16 m wide.
 */
const LANE_GUIDE_HALF_WIDTH_M = 1.08;
const LANE_GUIDE_LIFT_M = 0.11;
const LIFT_M = { sparkle: 0.22, mote: 0.14, beacon: 0.14 };

export function createRibbonGeometry(frames: readonly LaneGuideFrame[]): BufferGeometry {
  const geometry = createBandGeometry(frames.length, 2, (column, row) => {
    const { x, z, rightX, rightZ } = frames[column]!;
    // Row 0 gives -1.08 and row 1 gives +1.08, one vertex on each side of the centre line.
    const aside = (2 * row - 1) * LANE_GUIDE_HALF_WIDTH_M;
    return [x + rightX * aside, z + rightZ * aside];
  });
  // The callback supplies only x and z; the height comes from this pass, which is repeated with
  // the same lift when the ground changes.
  seatRibbon(geometry);
  return geometry;
}

export function seatRibbon(geometry: BufferGeometry): void {
  seatOnGround(geometry, () => LANE_GUIDE_LIFT_M);
}

/** How many of the particles circle around the beacon. The others move along the path. */
function orbitCount(count: number, isSparkle: boolean): number {
  // Of 420 motes, 8 percent would be 33, so the cap leaves 28; of 200 sparkles, 16 percent is 32,
  // which stays below its cap of 36.
  return isSparkle ? Math.min(36, Math.floor(0.16 * count)) : Math.min(28, Math.floor(0.08 * count));
}

/**
 * Particles along the path, followed by those around its end. `aPath` holds the position along the path, a
 * phase, cycles per second and the distance to the side; `aTangent` the direction and whether the particle
 * circles; `aVisual` the size, shape, colour mix and rise.
 */
export function createParticleGeometry(
  frames: readonly LaneGuideFrame[],
  count: number,
  random: () => number,
  isSparkle: boolean,
): BufferGeometry {
  const aPath = new Float32Array(4 * count);
  const aTangent = new Float32Array(4 * count);
  const aVisual = new Float32Array(4 * count);
  const orbiting = orbitCount(count, isSparkle);
  const streaming = count - orbiting;
  // `aTangent` is not written here. Its zero `w` marks the particle as streaming, and
  // placeParticles fills in the direction.
  for (let k = 0; k < streaming; k++) {
    // Each particle gets its own slot and a random place within it, which avoids gaps and
    // clusters. With 392 streaming, k = 196 and a draw of 0.5 give 196.5 / 392, about 0.501. The
    // clamp keeps the first and last few off the very ends.
    const u0 = clamp((k + 0.15 + 0.7 * random()) / streaming, 0.008, 0.992);
    // The sum of two draws favours the middle of the path, and the factors keep the offset within
    // the ribbon's half width.
    const lateral = (random() + random() - 1) * (isSparkle ? 0.92 : 1.05);
    // The order of the draws is part of the result: adding, removing or moving one changes every
    // later particle from the same generator.
    const phase = random();
    aPath.set([u0, phase, isSparkle ? 0.48 + 0.52 * random() : 0.42 + 0.48 * random(), lateral], 4 * k);
    const shape = drawStreamShape(random, isSparkle);
    const size = isSparkle ? 0.28 + 0.28 * random() : 0.34 + 0.36 * random();
    const mix = random();
    aVisual.set([size, shape, mix, isSparkle ? 0.42 + 0.95 * random() : 0.22 + 0.78 * random()], 4 * k);
  }
  for (let k = streaming; k < count; k++) {
    const angle = ((k - streaming) / Math.max(1, orbiting)) * TURN + 0.35 * random();
    const radius = 0.75 + 1.45 * random();
    const phase = random();
    aPath.set([1, phase, 0.32 + 0.42 * random(), radius], 4 * k);
    // The tangent holds the start angle as cosine and sine, which the shader recovers with `atan`;
    // the 1 in `w` marks the particle as circling.
    aTangent.set([Math.cos(angle), 0, Math.sin(angle), 1], 4 * k);
    const size = isSparkle ? 0.28 + 0.24 * random() : 0.34 + 0.28 * random();
    const moteShape = () => (random() < 0.55 ? SPRITE.orb : SPRITE.petal);
    const shape = isSparkle ? SPRITE.star : moteShape();
    const mix = 0.35 + 0.65 * random();
    aVisual.set([size, shape, mix, 1.45 + 1.65 * random()], 4 * k);
  }
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new BufferAttribute(new Float32Array(3 * count), 3));
  for (const [name, values] of Object.entries({ aPath, aTangent, aVisual }))
    geometry.setAttribute(name, new BufferAttribute(values, 4));
  // Has to follow the attributes, because it reads `aPath` and `aTangent` from the geometry and
  // fills the zeroed positions.
  placeParticles(geometry, frames, isSparkle);
  return geometry;
}

/** Moves every particle to its position on the path and turns it in the path's direction. */
export function placeParticles(
  geometry: BufferGeometry,
  frames: readonly LaneGuideFrame[],
  isSparkle: boolean,
): void {
  const position = geometry.getAttribute('position') as BufferAttribute;
  const tangent = geometry.getAttribute('aTangent') as BufferAttribute;
  const path = geometry.getAttribute('aPath');
  const end = frames.at(-1)!;
  const liftM = isSparkle ? LIFT_M.sparkle : LIFT_M.mote;
  for (let k = 0; k < position.count; k++) {
    // Circling particles all sit at the end of the path. Their tangent must stay untouched, since
    // it stores an angle and not a direction.
    if (tangent.getW(k) > 0.5) {
      position.setXYZ(k, end.x, end.y + LIFT_M.beacon, end.z);
      continue;
    }
    // With 112 frames, a path position of 0.5 gives 55.5, halfway between frames 55 and 56.
    const place = path.getX(k) * (frames.length - 1);
    // Leaves room for `at + 1`: at position 1 the pair is the last two frames and the blend
    // reaches the last one exactly.
    const at = Math.min(frames.length - 2, Math.floor(place));
    const [from, to] = [frames[at]!, frames[at + 1]!];
    const blend = (a: number, b: number) => a + (b - a) * (place - at);
    position.setXYZ(k, blend(from.x, to.x), blend(from.y, to.y) + liftM, blend(from.z, to.z));
    const x = blend(from.tanX, to.tanX);
    const y = blend(from.tanY, to.tanY);
    const z = blend(from.tanZ, to.tanZ);
    // Falls back to 1 when the blended direction has no length, so the division cannot yield NaN.
    const length = Math.hypot(x, y, z) || 1;
    tangent.setXYZ(k, x / length, y / length, z / length);
  }
  position.needsUpdate = tangent.needsUpdate = true;
}

/**
 * Motes come out as 44 percent orbs, 0.56 * 0.8 = 44.8 percent petals and 11.2 percent stars. A
 * second number is drawn only when the first does not give an orb.
 */
function drawStreamShape(random: () => number, isSparkle: boolean): number {
  if (isSparkle) return random() < 0.72 ? SPRITE.star : SPRITE.orb;
  if (random() < 0.44) return SPRITE.orb;
  return random() < 0.8 ? SPRITE.petal : SPRITE.star;
}
