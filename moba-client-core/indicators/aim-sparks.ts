/*
 * Draws the sparks of a skill's aim as one cloud of points. Each step starts new sparks at a
 * steady rate, places them by the kind of aim, then moves the living ones and copies them into the
 * vertex buffers. The shaders turn each point into a glowing star. Places are worked out in map
 * units and converted once, at the start of a spark; from then on it moves in scene metres.
 */
import { BufferAttribute, BufferGeometry, type Color, Points, Vector3 } from 'three';
import {
  aimDirectionOf,
  areaRadiusOf,
  coneAngleOf,
  coneRadiusOf,
  corridorWidthOf,
  hasTargetPoint,
  highlightRadiusOf,
  type PointedSpec,
} from '#client/indicators/aim-measures';
import { INDICATOR_GROUND_LIFT_M } from '#client/indicators/ground-decal';
import { INDICATOR_TONE_PALETTES } from '#client/indicators/indicator-palettes';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import { GLOW_SPARKS } from '#client/render/glow-material';
import { clamp, TURN } from '#core/kernel/geometry';
import type { IndicatorSpec } from '#shared/view/aim-indicator';

const AIM_PARTICLE_COUNT = 56;
const PER_SECOND: Partial<Record<IndicatorSpec['kind'], number>> = { cone: 24, circle: 22 };

/** In scene metres. Its place in the pool is free again once `age` has reached `life`. */
interface AimParticle {
  place: Vector3;
  velocity: Vector3;
  /**
   * Shared with the palette, not a copy, so it must only be read.
   */
  color: Color;
  age: number;
  life: number;
  size: number;
}

/**
 * Sparks that rise from the aim and stream in its direction. The pool is fixed and has its own random
 * numbers; no frame allocates anything.
 */
export class AimSparks {
  readonly points = createPoints();
  /**
   * With a life of 0, an unused spark counts as spent in the first step and stays unseen until it
   * is emitted.
   */
  private readonly sparks: AimParticle[] = Array.from({ length: AIM_PARTICLE_COUNT }, () => ({
    place: new Vector3(),
    velocity: new Vector3(),
    color: INDICATOR_TONE_PALETTES.self.glow,
    age: 0,
    life: 0,
    size: 1,
  }));
  /**
   * The fraction of a spark carried over to the next frame. At 26 a second and 60 frames a second,
   * each frame adds about 0.43, so one starts every second or third frame.
   */
  private pendingSparks = 0;
  private cursor = 0;
  private randState = 1337;

  /** Without a spec no new sparks start, but those in the air fly on. */
  step(spec: IndicatorSpec | null, dtSec: number): void {
    if (!spec || spec.kind === 'rangeRing' || spec.tone === 'disabled') this.pendingSparks = 0;
    else {
      // The cap keeps a long pause from ending in a burst: at 26 a second, one frame adds at most
      // 2.6 sparks.
      this.pendingSparks += Math.min(0.1, dtSec) * (PER_SECOND[spec.kind] ?? 26);
      for (; this.pendingSparks >= 1; this.pendingSparks--) this.emit(spec);
    }
    // Runs after emitting, so new sparks already move and get their place in the buffers in this
    // same frame.
    this.fly(dtSec);
  }

  private emit(spec: IndicatorSpec): void {
    const spark = this.sparks[this.cursor]!;
    const { core, glow } = INDICATOR_TONE_PALETTES[spec.tone ?? 'self'];
    // Slots are reused in turn without a look at their age. That cuts no spark short: at no more
    // than 26 a second and 0.66 seconds of life, only about 17 of the 56 are in the air.
    this.cursor = (this.cursor + 1) % AIM_PARTICLE_COUNT;
    spark.age = 0;
    spark.color = this.draw() < 0.42 ? core : glow;
    // A target aim without a point has nothing to close in on, so it falls through to the stream.
    if (spec.kind === 'circle') this.swirl(spark, spec);
    else if (spec.kind === 'cone') this.spray(spark, spec);
    else if (spec.kind === 'target' && hasTargetPoint(spec)) this.converge(spark, spec);
    else this.stream(spark, spec);
  }

  private swirl(spark: AimParticle, spec: IndicatorSpec): void {
    const angle = this.draw(0, TURN);
    // About 72 percent start near the rim, at 86 to 100 percent of the radius, the others within
    // the inner 55 percent.
    const away = areaRadiusOf(spec) * (this.draw() < 0.72 ? this.draw(0.86, 0.14) : this.draw(0, 0.55));
    const { targetX = spec.originX, targetY = spec.originY } = spec;
    startAt(spark, targetX + away * Math.cos(angle), targetY - away * Math.sin(angle), 0.06);
    // At right angles to the line from the centre, so the sparks circle while they rise. The y
    // offset above is subtracted because the scene's z runs against the map's y.
    spark.velocity.set(-0.45 * Math.sin(angle), this.draw(0.48, 0.42), 0.45 * Math.cos(angle));
    spark.life = this.draw(0.42, 0.24);
    spark.size = this.draw(0.82, 0.52);
  }

  private spray(spark: AimParticle, spec: IndicatorSpec): void {
    const radius = coneRadiusOf(spec);
    // Strays by at most 0.46 of the cone's angle to either side, which keeps the directions just
    // inside its edges.
    const angle = aimDirectionOf(spec) + this.draw(-0.5) * 0.92 * coneAngleOf(spec);
    const away = radius * this.draw(0.14, 0.52);
    // Grows with the radius, so that sparks cross large and small cones in about the same time.
    const speed = (radius / 100) * this.draw(0.72, 0.48);
    startAt(spark, spec.originX + away * Math.cos(angle), spec.originY + away * Math.sin(angle), 0.08);
    spark.velocity.set(speed * Math.cos(angle), this.draw(0.22, 0.28), -speed * Math.sin(angle));
    spark.life = this.draw(0.36, 0.22);
    spark.size = this.draw(0.78, 0.48);
  }

  private converge(spark: AimParticle, spec: PointedSpec): void {
    const angle = this.draw(0, TURN);
    const away = 0.92 * highlightRadiusOf(spec);
    startAt(spark, spec.targetX + away * Math.cos(angle), spec.targetY - away * Math.sin(angle), 0.08);
    // Points back to the target. At 0.55 m a second for at most 0.58 seconds they cover about 0.32
    // m, so even from the smallest ring, of about 0.78 m, they fade before the middle.
    spark.velocity.set(-0.55 * Math.cos(angle), this.draw(0.55, 0.35), -0.55 * Math.sin(angle));
    spark.life = this.draw(0.38, 0.2);
    spark.size = this.draw(0.85, 0.45);
  }

  /** Nearly half of them run along the edges of the corridor. */
  private stream(spark: AimParticle, spec: IndicatorSpec): void {
    const length = clamp(spec.range ?? 850, 100, 1200);
    const angle = aimDirectionOf(spec);
    const cos = Math.cos(angle);
    const sin = Math.sin(angle);
    const ahead = length * this.draw(0.06, 0.62);
    const isOnRail = this.draw() < 0.45;
    const side = this.draw(-0.5);
    // Positive is to the right of the direction. With the default width of 140, the edges lie 64.4
    // units from the middle line, and the others stay within 58.8.
    const right = corridorWidthOf(spec) * (isOnRail ? (side < 0 ? -0.46 : 0.46) : 0.84 * side);
    const speed = clamp((0.85 * length) / 100, 2.6, 7.5) * this.draw(0.85, 0.35);
    startAt(
      spark,
      spec.originX + ahead * cos + right * sin,
      spec.originY + ahead * sin - right * cos,
      this.draw(0.08, 0.06),
    );
    spark.velocity.set(speed * cos, this.draw(0.22, 0.28), -speed * sin);
    spark.life = this.draw(0.34, 0.2);
    spark.size = this.draw(0.82, 0.5);
  }

  /**
   * Yields least plus a random share of span. The state stays below 2 ** 32, so the product stays
   * below 2 ** 53 and is computed exactly. The start is fixed, so each instance draws the same
   * sequence.
   */
  private draw(least = 0, span = 1): number {
    this.randState = (this.randState * 1664525 + 1013904223) % 2 ** 32;
    return least + (span * this.randState) / 2 ** 32;
  }

  private fly(dtSec: number): void {
    const { position, aColor, aSize, aAlpha } = this.points.geometry.attributes as Record<
      SparkAttribute,
      BufferAttribute
    >;
    let isAnyAlive = false;
    for (let slot = 0; slot < AIM_PARTICLE_COUNT; slot++) {
      const spark = this.sparks[slot]!;
      spark.age += dtSec;
      if (spark.age >= spark.life) {
        // The slot keeps its old place and colour; zero alpha alone makes the fragment shader
        // discard it.
        aAlpha.setX(slot, 0);
        continue;
      }
      const spent = spark.age / spark.life;
      const { x, y, z } = spark.place.addScaledVector(spark.velocity, dtSec);
      position.setXYZ(slot, x, y, z);
      aColor.setXYZ(slot, spark.color.r, spark.color.g, spark.color.b);
      aSize.setX(slot, spark.size * (1 - 0.45 * spent));
      // Fades in from nothing, peaks at 0.92 halfway through its life and fades out again, while
      // the size shrinks steadily to 55 percent.
      aAlpha.setX(slot, 0.92 * Math.sin(Math.PI * spent));
      isAnyAlive = true;
    }
    this.points.visible = isAnyAlive;
    if (isAnyAlive) position.needsUpdate = aColor.needsUpdate = aSize.needsUpdate = aAlpha.needsUpdate = true;
  }
}

/**
 * 100 map units are a metre. The ground's height is taken only here; later the spark just rises by
 * its own velocity.
 */
function startAt({ place }: AimParticle, x: number, y: number, aboveDecalM: number): void {
  place.set(x / 100, terrainElevationAtCore(x, y) + INDICATOR_GROUND_LIFT_M + aboveDecalM, -y / 100);
}

/**
 * The names must match what the vertex shader reads, and the numbers are the floats per spark.
 */
const ATTRIBUTE_SIZES = { position: 3, aColor: 3, aSize: 1, aAlpha: 1 };
type SparkAttribute = keyof typeof ATTRIBUTE_SIZES;

function createPoints(): Points {
  const geometry = new BufferGeometry();
  for (const [name, size] of Object.entries(ATTRIBUTE_SIZES))
    geometry.setAttribute(name, new BufferAttribute(new Float32Array(size * AIM_PARTICLE_COUNT), size));
  const points = new Points(geometry, makeSparks({}));
  points.name = 'SkillIndicatorAimParticles';
  // Three.js would cull by bounds that it computes once and that don't follow the moving sparks.
  points.frustumCulled = false;
  points.renderOrder = 29;
  points.visible = false;
  return points;
}

/**
 * Points shrink with distance within limits: size 1 gives 11 pixels at a depth of 15, and 22 from
 * 7.5 inwards.
 */
const VERTEX = /* glsl */ `
attribute vec3 aColor;
attribute float aSize;
attribute float aAlpha;
varying vec4 vSpark;
void main() {
  vec4 seen = modelViewMatrix * vec4(position, 1.0);
  vSpark = vec4(aColor, aAlpha);
  gl_PointSize = clamp(aSize * 165.0 / max(1.0, -seen.z), 2.5, 22.0);
  gl_Position = projectionMatrix * seen;
}`;

/** A small star of four rays. */
const FRAGMENT = /* glsl */ `
varying vec4 vSpark;
void main() {
  vec2 p = abs(2.0 * gl_PointCoord - 1.0);
  float r = length(p);
  if (vSpark.a <= 0.01 || r > 1.0) discard;
  float diamond = exp(-2.9 * (p.x + p.y));
  float centre = exp(-6.5 * r * r);
  float rays = exp(-7.5 * p.x - 1.9 * p.y) + exp(-7.5 * p.y - 1.9 * p.x);
  float alpha = vSpark.a * min(1.0, 0.82 * centre + 0.52 * diamond + 0.34 * rays) * (1.0 - smoothstep(0.25, 1.0, r));
  gl_FragColor = vec4(mix(vSpark.rgb, vec3(1.0), 0.65 * centre) * alpha, 0.0);
  #include <colorspace_fragment>
  gl_FragColor.rgb *= alpha;
}`;

/**
 * Defined after createPoints, which works because that is only called when an AimSparks is
 * constructed. Constructing one while this module still loads, above this line, would throw.
 */
const makeSparks = GLOW_SPARKS.add({ name: 'AimSparks', vertex: VERTEX, fragment: FRAGMENT });
