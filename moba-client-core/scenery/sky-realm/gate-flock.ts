/*
 * Moves cranes and petals before the gate as two crowds of instances. The constructor draws every
 * path once from a generator with a fixed seed; `update` then works out each pose from the time
 * alone, so frames may be skipped or repeated without any drift. Each pose is composed in one
 * shared scratch object, and its matrix is handed to the crowd.
 */
import { Object3D } from 'three';
import type { Crowd, RealmBatches } from '#client/scenery/sky-realm/realm-batches';
import { GATE_VISTA } from '#client/scenery/sky-realm/realm-places';
import type { SculptedRealm } from '#client/scenery/sky-realm/sculpt-realm';
import { Mulberry32Random } from '#core/kernel/random-streams';

/** A crane that flies in an ellipse around the heavenly gate. The sign of its speed gives the direction. */
interface GateFlyer {
  /**
   * Centre of the ellipse. `cx` and `cz` are offsets from the gate's position, while `cy` is used
   * as the height itself.
   */
  cx: number;
  cy: number;
  cz: number;
  rx: number;
  rz: number;
  speed: number;
  phase: number;
  scale: number;
}

/** A petal that drifts in front of the gate. */
interface GateDrifter {
  x0: number;
  y0: number;
  z0: number;
  driftX: number;
  driftY: number;
  phase: number;
  scale: number;
}

const FLYERS = 8;
const DRIFTERS = 44;

/** The cranes and petals in front of the heavenly gate. They move in the same way in every match. */
export class GateFlock {
  private readonly flyers: GateFlyer[];
  private readonly drifters: GateDrifter[];
  private readonly cranes: Crowd;
  private readonly petals: Crowd;

  constructor({ crane, petal }: SculptedRealm, batches: RealmBatches) {
    // The order of the draws is part of the result: another field or one more flyer shifts every
    // number drawn after it, petals included.
    const rng = new Mulberry32Random(330);
    this.flyers = Array.from({ length: FLYERS }, (_, k) => ({
      cx: rng.range(-30, 30),
      cy: rng.range(18, 46),
      cz: rng.range(-30, 20),
      rx: rng.range(28, 60),
      rz: rng.range(16, 34),
      speed: rng.range(0.12, 0.24) * (k % 2 === 0 ? 1 : -1),
      phase: rng.range(0, 2 * Math.PI),
      scale: rng.range(1.4, 2.2),
    }));
    this.drifters = Array.from({ length: DRIFTERS }, () => ({
      x0: rng.range(-54, 54),
      y0: rng.range(2, 42),
      z0: rng.range(10, 40),
      driftX: rng.range(0.8, 2.4),
      driftY: rng.range(-0.9, -0.2),
      phase: rng.range(0, 2 * Math.PI),
      scale: rng.range(0.35, 0.8),
    }));
    // The crowd sizes equal the array lengths, so an array index is also a valid instance index.
    this.cranes = batches.addCrowd(crane, FLYERS);
    this.petals = batches.addCrowd(petal, DRIFTERS);
  }

  /** All positions depend only on the realm's time. Allocates nothing. */
  update(t: number): void {
    for (const [index, flyer] of this.flyers.entries()) {
      const { cx, cy, cz, rx, rz, speed, phase, scale } = flyer;
      const angle = speed * t + phase;
      const bank = 0.22 * Math.sin(angle) * Math.sign(speed);
      // The derivative of the position below, as atan2(x speed, z speed), so the crane looks along
      // its path. At angle 0 with a positive speed the motion is purely along +z and the heading
      // is 0. Change it together with the ellipse.
      const heading = Math.atan2(-rx * speed * Math.sin(angle), rz * speed * Math.cos(angle));
      pose.position.set(
        GATE_VISTA.x + cx + rx * Math.cos(angle),
        cy + 2.2 * Math.sin(2 * angle),
        GATE_VISTA.z + cz + rz * Math.sin(angle),
      );
      pose.rotation.set(0.08 * Math.sin(3.8 * t + phase), heading, bank);
      // The height swings between 0.57 and 1.13 of `scale`; width and length stay fixed.
      pose.scale.set(scale, scale * (0.85 + 0.28 * Math.sin(5.2 * t + phase)), scale);
      pose.updateMatrix();
      this.cranes.placeAt(index, pose.matrix);
    }
    for (const [index, drifter] of this.drifters.entries()) {
      const { x0, y0, z0, driftX, driftY, phase, scale } = drifter;
      // The limits repeat the ranges from which `x0` and `y0` were drawn. A petal that sinks below
      // 2 reappears near 42.
      pose.position.set(
        GATE_VISTA.x + wrap(x0 + driftX * t, -54, 54),
        wrap(y0 + driftY * t, 2, 42),
        GATE_VISTA.z + z0 + 3.4 * Math.sin(0.9 * t + phase),
      );
      pose.rotation.set(1.1 * t + phase, 0.8 * t + 1.4 * phase, 1.3 * t - phase);
      pose.scale.setScalar(scale);
      pose.updateMatrix();
      this.petals.placeAt(index, pose.matrix);
    }
  }
}

/**
 * Needs `to` above `from`. `%` keeps the sign of its left side, so negative rests are shifted up
 * by one span: wrap(1, 2, 42) has the rest -1, which becomes 39 and gives 41. A value equal to
 * `to` comes back as `from`.
 */
function wrap(value: number, from: number, to: number): number {
  const span = to - from;
  const rest = (value - from) % span;
  return from + (rest < 0 ? rest + span : rest);
}

/**
 * Scratch object for both loops. Position, rotation and scale are all set anew for each instance,
 * so nothing carries over, but `placeAt` must have taken the matrix before the next one is
 * composed.
 */
const pose = new Object3D();
