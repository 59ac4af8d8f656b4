/*
 * Builds the geometry of a barrier from an arc of the map: an upright veil, a flat ribbon on the
 * ground and a cloud of particles. Points are computed in map units, converted to scene metres at
 * height 0, and then lifted onto the terrain by a seat function. The seat functions are exported
 * and derive heights from attributes that never change, so they can be run again on a finished
 * geometry.
 */
import { BufferAttribute, BufferGeometry } from 'three';
import { coreToScene } from '#client/platform/scene-coordinates';
import { createBandGeometry, seatOnGround } from '#client/scenery/opening/ground-bands';
import { SPRITE } from '#client/scenery/sprite-shapes';
import { clamp } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { FountainBarrierArc } from '#core/model/map-layout';

/**
 * The particle vertex shader repeats this number as the climb of a rising particle, so change both
 * together.
 */
export const BARRIER_VEIL_HEIGHT_M = 3.05;
/**
 * Six rows make five strips, each 0.61 m high at the default height.
 */
const VEIL_ROWS = 6;
/**
 * Metres above the terrain. The seal lies a little higher than the foot of the veil.
 */
const LIFT_M = { veil: 0.03, seal: 0.055, bead: 0.08, mote: 0.05 };
/** The share of the particles that stay on the ground. They come first along the arc. */
const GROUND_BEADS = { sparkles: 0.48, motes: 0.18 };

/** A point of an arc in map units. */
export function pointOnArc(arc: FountainBarrierArc, share: number, radius = arc.innerR): Vec2 {
  // The share runs from 0 at the start to 1 at the end and is not limited here. For an arc from 0
  // to 2 radians, a share of 0.25 gives an angle of 0.5.
  const angle = arc.arcStartRad + (arc.arcEndRad - arc.arcStartRad) * share;
  return { x: arc.cx + Math.cos(angle) * radius, y: arc.cy + Math.sin(angle) * radius };
}

export function createCurvedVeilGeometry(
  arc: FountainBarrierArc,
  segments: number,
  height: number,
): BufferGeometry {
  // One more column than segments puts vertices exactly on both ends of the arc. `segments` must
  // be at least 1, since it is the divisor. All rows get the same x and z, so the grid has no
  // height until `seatVeil` spreads the rows.
  const geometry = createBandGeometry(segments + 1, VEIL_ROWS, (column) => sceneOf(arc, column / segments));
  seatVeil(geometry, height);
  return geometry;
}

export function createGroundRibbonGeometry(
  arc: FountainBarrierArc,
  segments: number,
  widthM: number,
): BufferGeometry {
  // The two rows lie half a width inside and outside `innerR`. With 100 map units to a metre, a
  // width of 2 m gives offsets of -100 and +100.
  const geometry = createBandGeometry(segments + 1, 2, (column, row) =>
    sceneOf(arc, column / segments, arc.innerR + (2 * row - 1) * 50 * widthM),
  );
  seatSeal(geometry);
  return geometry;
}

/**
 * Particles along an arc. `aArc` holds the position along the arc, a phase, cycles per second and whether the
 * particle stays on the ground; `aVisual` the size, shape, colour mix and rise; `aBurst` the outward
 * direction, speed and spin.
 */
export function createBarrierParticleGeometry(
  arc: FountainBarrierArc,
  count: number,
  random: () => number,
  isSparkle: boolean,
): BufferGeometry {
  const position = new Float32Array(3 * count);
  const aArc = new Float32Array(4 * count);
  const aVisual = new Float32Array(4 * count);
  const aBurst = new Float32Array(4 * count);
  // The product may be a fraction: 20 sparkles give 9.6, so `k` from 0 to 9 makes ten beads.
  const beads = (isSparkle ? GROUND_BEADS.sparkles : GROUND_BEADS.motes) * count;
  for (let k = 0; k < count; k++) {
    // Each particle gets its own slot and varies only within the middle 70 percent of it, which
    // avoids clumps and gaps. With 10 particles, `k` 3 and a draw of 0.5, the share is 0.35. The
    // clamp keeps particles off the very ends.
    const share = clamp((k + 0.15 + 0.7 * random()) / count, 0.004, 0.996);
    const angle = arc.arcStartRad + (arc.arcEndRad - arc.arcStartRad) * share;
    const isBead = k < beads;
    const asideM = (random() - 0.5) * (isBead ? 0.14 : 0.3);
    const [x, z] = sceneOf(arc, share, arc.innerR + 100 * asideM);
    position.set([x, 0, z], 3 * k);
    // The draws happen in a fixed order. With a seeded generator, adding, removing or swapping one
    // changes the look of everything after it.
    const phase = random();
    const speed = isBead ? 0.55 + 0.65 * random() : 0.28 + 0.42 * random();
    aArc.set([share, phase, speed, isBead ? 1 : 0], 4 * k);
    const shape = drawShape(random, isBead, isSparkle);
    const size = drawSize(random, isBead, isSparkle);
    aVisual.set([size, shape, random(), isBead ? 0.16 + 0.24 * random() : 0.72 + 0.42 * random()], 4 * k);
    // The sine is negated because the scene's z axis runs against the map's y axis. Without it the
    // burst would not point away from the arc's centre.
    aBurst.set([Math.cos(angle), -Math.sin(angle), 1.6 + 2.8 * random(), (random() - 0.5) * 3.8], 4 * k);
  }
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new BufferAttribute(position, 3));
  // The object keys become the attribute names, so they must match the declarations in the vertex
  // shader.
  for (const [name, values] of Object.entries({ aArc, aVisual, aBurst }))
    geometry.setAttribute(name, new BufferAttribute(values, 4));
  // Has to follow the loop above, because the seat function reads `aArc`.
  seatParticles(geometry);
  return geometry;
}

/**
 * Height comes from `v`, not from the present position, so repeated calls do not add up. A veil
 * built with another height needs that height passed again, or it is reset to the default.
 */
export function seatVeil(geometry: BufferGeometry, height = BARRIER_VEIL_HEIGHT_M): void {
  const uv = geometry.getAttribute('uv');
  seatOnGround(geometry, (vertex) => LIFT_M.veil + uv.getY(vertex) * height);
}

export function seatSeal(geometry: BufferGeometry): void {
  seatOnGround(geometry, () => LIFT_M.seal);
}

export function seatParticles(geometry: BufferGeometry): void {
  const arc = geometry.getAttribute('aArc');
  seatOnGround(geometry, (vertex) => (arc.getW(vertex) > 0.5 ? LIFT_M.bead : LIFT_M.mote));
}

/**
 * A mote that is not a bead becomes an orb in 46 percent of cases, a petal in about 42 and a star
 * in about 12, as the second draw splits what the first leaves over.
 */
function drawShape(random: () => number, isBead: boolean, isSparkle: boolean): number {
  if (isBead) return random() < 0.5 ? SPRITE.orb : SPRITE.star;
  if (isSparkle) return random() < 0.68 ? SPRITE.star : SPRITE.orb;
  if (random() < 0.46) return SPRITE.orb;
  return random() < 0.78 ? SPRITE.petal : SPRITE.star;
}

function drawSize(random: () => number, isBead: boolean, isSparkle: boolean): number {
  if (isBead) return isSparkle ? 0.28 + 0.22 * random() : 0.34 + 0.24 * random();
  return isSparkle ? 0.28 + 0.28 * random() : 0.34 + 0.38 * random();
}

/**
 * An omitted radius stays undefined on the way through, so `pointOnArc` falls back to `innerR`.
 */
function sceneOf(arc: FountainBarrierArc, share: number, radius?: number): [x: number, z: number] {
  const at = pointOnArc(arc, share, radius);
  const { x, z } = coreToScene(at.x, at.y);
  return [x, z];
}
