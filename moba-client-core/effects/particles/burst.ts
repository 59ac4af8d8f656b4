/*
 * Turns a recipe, which is a list of layers, into particles of one pool. A caller chains setters
 * for origin, colours, target and direction, and `play` then picks a look for each particle, draws
 * its values and hands them to the pool through one reused spec. The object passes itself to
 * values that are functions, so they can read what has been drawn so far. A chain must begin with
 * `at`, because options stay set after a burst.
 */
import type { BillboardParticles } from '#client/effects/particles/billboard-particles';
import { type BuffParticleEmitSpec, BuffParticleShape } from '#client/effects/particles/buff-particle';
import {
  type LevelValue,
  type Look,
  type Mote,
  type ReadyLayer,
  type Recipe,
  WHITE,
} from '#client/effects/particles/burst-recipe';

/**
 * Plays recipes: `burst.at(x, y, z).colored(hex).play(RECIPE)`. Each particle pool has one, which is
 * configured again for each burst.
 */
export class Burst implements Mote {
  i = 0;
  n = 0;
  x = 0;
  y = 0;
  z = 0;
  toX = 0;
  toY = 0;
  toZ = 0;
  heading = 0;
  directionX = 0;
  directionY = 0;
  directionZ = 0;
  scale = 1;
  primary = WHITE;
  secondary = WHITE;
  accent = WHITE;
  /**
   * Drawn once for each `play`, so that values reading it agree across all layers and particles of
   * the burst.
   */
  roll = 0;
  /**
   * Life, angle, along, radius and height are drawn in this order. A function that reads one too
   * early gets the previous particle's number.
   */
  life = 0;
  angle = 0;
  along = 0;
  radius = 0;
  height = 0;
  /**
   * Refilled for each particle, so the pool must take the values out before `emit` returns.
   */
  private readonly spec: Required<BuffParticleEmitSpec> = {
    x: 0,
    y: 0,
    z: 0,
    vx: 0,
    vy: 0,
    vz: 0,
    gravity: 0,
    drag: 0,
    life: 0,
    sizeStart: 0,
    sizeEnd: 0,
    colorA: 0,
    colorB: 0,
    opacity: 0,
    shape: BuffParticleShape.ORB,
    addMix: 0,
    stretch: 0,
    aspect: 0,
    rot: 0,
    rotSpeed: 0,
    anchorUnitId: 0,
    followStrength: 0,
    orbitSpeed: 0,
    orbitRadius: 0,
    orbitExpand: 0,
    orbitAngle: 0,
    wobbleAmp: 0,
    wobbleFreq: 0,
  };

  constructor(readonly pool: BillboardParticles) {}

  get timeSec(): number {
    return this.pool.elapsedSec;
  }

  /** Starts a new burst and resets all options. */
  at(x: number, y: number, z: number): this {
    this.x = this.toX = x;
    this.y = this.toY = y;
    this.z = this.toZ = z;
    // Without a direction, `forward`, `aside` and `ahead` have no effect.
    this.heading = this.directionX = this.directionY = this.directionZ = 0;
    return this.colored(WHITE).scaled(1).anchored(0);
  }

  colored(primary: number, secondary = WHITE, accent = WHITE): this {
    this.primary = primary;
    this.secondary = secondary;
    this.accent = accent;
    return this;
  }

  scaled(scale: number): this {
    // Changes nothing by itself; only values that read `scale` react to it.
    this.scale = scale;
    return this;
  }

  anchored(unitId: number): this {
    this.spec.anchorUnitId = unitId;
    return this;
  }

  /** `heading` is in the plane of the map, whose y axis points against the scene's z axis. */
  headed(heading: number): this {
    this.heading = heading;
    this.directionX = Math.cos(heading);
    this.directionZ = -Math.sin(heading);
    return this;
  }

  to(x: number, y: number, z: number): this {
    this.toX = x;
    this.toY = y;
    this.toZ = z;
    // Uses the same flipped z as `headed`, but leaves the direction alone; that needs `aimed` or
    // `headed`.
    this.heading = Math.atan2(this.z - z, x - this.x);
    return this;
  }

  /**
   * Points the burst toward its target. If the target is closer than `leastM`, the direction has less effect
   * the closer it is.
   */
  aimed(leastM: number, way: 'level' | 'straight' = 'level'): this {
    const dx = this.toX - this.x;
    const dy = way === 'level' ? 0 : this.toY - this.y;
    const dz = this.toZ - this.z;
    // With `leastM` 2, a target 1 away gives a direction of length 0.5, and one 5 away gives
    // length 1. A `leastM` of 0 would divide by zero for a target at the origin.
    const length = Math.max(leastM, Math.sqrt(dx * dx + dy * dy + dz * dz));
    this.directionX = dx / length;
    this.directionY = dy / length;
    this.directionZ = dz / length;
    return this;
  }

  /** For a stream, `due` is the number of particles to emit now, and replaces the counts of the layers. */
  play(recipe: Recipe, due?: number): void {
    if (due === 0) return;
    this.roll = this.pool.nextRand();
    for (let k = 0; k < recipe.length; k += 1) {
      const layer = recipe[k]!;
      // `due` counts for each layer, so two layers emit twice as many.
      this.n = due ?? this.countOf(layer);
      for (let i = 0; i < this.n; i += 1) {
        // A stream may emit one particle per call, whose index would always be 0. The pool's
        // running number lets such layers still alternate.
        this.i = layer.takesTurns ? this.pool.emitSeq++ : i;
        this.emit(this.lookOf(layer));
      }
    }
  }

  between(from: number, to: number): number {
    return from + (to - from) * this.pool.nextRand();
  }

  private countOf({ count }: ReadyLayer): number {
    // A pair is the minimum and the count at density 1: [8, 12] gives 8 at density 0.5 and 18 at
    // 1.5. A plain number ignores density.
    return typeof count === 'number'
      ? count
      : Math.max(count[0], Math.round(count[1] * this.pool.densityScale));
  }

  private lookOf({ choices, looks }: ReadyLayer): Look {
    // Each choice that holds sets its bit, so `looks` needs an entry for every combination. If
    // only the second of two holds, the index is 2.
    let bits = 0;
    for (let k = 0; k < choices.length; k += 1) if (choices[k]!(this.i, this.n)) bits |= 1 << k;
    return looks[bits]!;
  }

  private emit(look: Look): void {
    const { spec } = this;
    spec.life = this.life = this.draw(look.life);
    // Jitter is only ever added, from 0 up to `jitter`, and is not centred on the angle.
    spec.orbitAngle = this.angle = this.draw(look.angle) + this.between(0, look.jitter);
    this.place(look);
    this.launch(look);
    spec.shape = look.form.shape;
    spec.stretch = look.form.stretch;
    spec.aspect = look.form.aspect;
    spec.sizeStart = this.draw(look.size);
    spec.sizeEnd = this.draw(look.sizeEnd);
    spec.colorA = this.draw(look.colorA);
    spec.colorB = this.draw(look.colorB);
    spec.opacity = look.opacity;
    spec.addMix = look.addMix;
    spec.rot = this.draw(look.rot);
    spec.rotSpeed = this.draw(look.spin ?? look.form.spin);
    this.pool.emit(spec);
  }

  private place(look: Look): void {
    const { spec, angle, directionX, directionZ } = this;
    this.along = this.draw(look.along);
    spec.orbitRadius = this.radius = this.draw(look.radius);
    this.height = this.draw(look.height);
    const aside = this.draw(look.aside);
    // `aside` is at right angles to the direction: for direction (1, 0) it moves the particle
    // along z.
    const offsetX = Math.cos(angle) * this.radius + directionX * look.forward - directionZ * aside;
    const offsetZ =
      Math.sin(angle) * this.drawForZ(look.radius, this.radius) +
      directionZ * look.forward +
      directionX * aside;
    spec.x = this.x + (this.toX - this.x) * this.along + offsetX + this.stray(look.scatter);
    spec.y = this.y + (this.toY - this.y) * this.along + this.height;
    spec.z = this.z + (this.toZ - this.z) * this.along + offsetZ + this.stray(look.scatter);
  }

  private launch(look: Look): void {
    const { spec } = this;
    const cos = Math.cos(this.angle);
    const sin = Math.sin(this.angle);
    const out = this.draw(look.out);
    const swirl = this.draw(look.swirl);
    const ahead = this.draw(look.ahead);
    // `out` points away from the centre and `swirl` along the circle. At angle 0, an `out` of 2
    // and a `swirl` of 1 give vx 2 and vz 1.
    spec.vx = cos * out - sin * swirl + this.directionX * ahead + this.stray(look.drift);
    spec.vy = this.draw(look.vy) + this.directionY * ahead;
    spec.vz =
      sin * this.drawForZ(look.out, out) +
      cos * swirl +
      this.directionZ * this.drawForZ(look.ahead, ahead) +
      this.stray(look.drift);
    spec.gravity = look.gravity;
    spec.drag = look.drag;
    spec.wobbleAmp = look.wobble[0];
    spec.wobbleFreq = look.wobble[1];
    spec.followStrength = look.follow;
    spec.orbitSpeed = look.orbit;
  }

  private draw(value: LevelValue): number {
    if (typeof value === 'number') return value;
    return typeof value === 'function' ? value(this) : this.between(value[0], value[1]);
  }

  private drawForZ(value: LevelValue, drawnForX: number): number {
    // A third item in a range, such as 'each axis', draws z separately, so particles no longer
    // keep to a circle.
    return typeof value === 'object' && value.length > 2 ? this.draw(value) : drawnForX;
  }

  private stray(width: number): number {
    return width === 0 ? 0 : this.between(-width / 2, width / 2);
  }
}
