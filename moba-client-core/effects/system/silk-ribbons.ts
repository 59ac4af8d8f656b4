/*
 * Builds ribbon meshes and plays them as short effects on the stage. The spawn functions shape the
 * bands, merge them into one mesh with one material, and pass it to `playSilkDance` together with
 * a `pose` function. From then on the stage calls the update with `t`, the share of the lifetime
 * that has passed. Each update turns the group, lets `pose` set height and scale, and then sets
 * the fade.
 */
import { type BufferGeometry, Group, Mesh, type ShaderMaterial } from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { ordered } from '#client/effects/system/effect-pool';
import type { EffectStage } from '#client/effects/system/effect-stage';
import { setLife } from '#client/effects/system/pooled-shapes';
import {
  createCurvedBandGeometry,
  createSpiralRibbonGeometry,
} from '#client/effects/toolkit/strip-geometries';
import { createSilkRibbonMaterial } from '#client/effects/toolkit/strip-materials';

/** Ribbons that rotate around a point. In scene metres. */

export type Silk = Mesh<BufferGeometry, ShaderMaterial>;

export interface SilkDance {
  ribbons: readonly Silk[];
  x: number;
  z: number;
  /**
   * In seconds. `spinSpeed` is in radians per second, since the angle is `spinSpeed * t * life`.
   */
  life: number;
  spinSpeed: number;
  /** Speed of the pattern on the ribbon. Defaults to 1. */
  flow?: number;
  /** Share of the duration after which they start to fade. Defaults to 0. */
  holds?: number;
  /** Sets their height and scale. */
  pose(root: Group, t: number): void;
}

export function playSilkDance(stage: EffectStage, dance: SilkDance): void {
  const { ribbons, life, spinSpeed, flow = 1, holds = 0 } = dance;
  const root = new Group().add(...ribbons);
  // The height starts at 0, and `pose` is expected to set it, so a pose that leaves it alone keeps
  // the ribbons at scene height 0 whatever the ground is.
  root.position.set(dance.x, 0, dance.z);
  const update = (t: number) => {
    root.rotation.y = spinSpeed * t * life;
    dance.pose(root, t);
    // Stays at 0 until `holds` and then runs to 1 at the end. With `holds` 0.12, `t` 0.56 gives
    // 0.44 / 0.88 = 0.5. `holds` must stay below 1, because 1 would divide by zero.
    const progress = Math.max(0, (t - holds) / (1 - holds));
    for (const { material } of ribbons) setLife(material, progress, flow * t * life);
  };
  stage.addTransientFx({ root, age: 0, life, update });
}

/** Bands of the same colours, which are drawn at once. */
export function silkOf(material: ShaderMaterial, bands: BufferGeometry[], renderOrder = 32): Silk {
  // Merging needs bands with the same set of attributes, and at least one band.
  return ordered(new Mesh(mergeGeometries(bands), material), renderOrder);
}

export interface SpiralRibbonsSpec {
  x: number;
  z: number;
  groundY: number;
  primaryHex: number;
  coreHex: number;
  deepHex?: number;
  count?: number;
  bottomR?: number;
  topR?: number;
  heightM?: number;
  ribbonW?: number;
  life?: number;
  spinSpeed?: number;
  /** They hang down from their height instead of rising up to it. */
  downward?: boolean;
}

/**
 * Winds `count` helices around the point, evenly spaced by their starting angle. With three, they
 * start at 0, 120 and 240 degrees. `count` must be at least 1, as there is nothing to merge
 * otherwise.
 */
export function spawnVuzSpiralRibbons(stage: EffectStage, spec: SpiralRibbonsSpec): void {
  const { x, z, count = 3, bottomR = 0.92, topR = 1.25, heightM = 2.6, ribbonW = 0.26 } = spec;
  const { life = 0.78, spinSpeed = 2.8 } = spec;
  const material = createSilkRibbonMaterial(spec.primaryHex, spec.coreHex, spec.deepHex, 0.94);
  const helices = Array.from({ length: count }, (_, i) => {
    // Odd helices are wider, so neighbours do not lie on the same surface. With the defaults, the
    // bottom radii are 0.92, 1.14 and 0.92.
    const bottom = bottomR + 0.22 * (i % 2);
    const top = topR + 0.18 * (i % 2);
    const helix = createSpiralRibbonGeometry(
      bottom,
      top,
      heightM,
      1.15,
      ribbonW,
      40,
      (2 * Math.PI * i) / count,
    );
    // The mirroring puts the helix below the ground, from 0 to `-heightM`, and the shift brings it
    // back up. Its start is then at the top.
    return spec.downward ? helix.scale(1, -1, 1).translate(0, heightM, 0) : helix;
  });
  const ribbons = [silkOf(material, helices)];
  const pose = (root: Group, t: number) => {
    const girth = 0.88 + 0.22 * t;
    root.position.y = spec.groundY + 0.06;
    // The height shoots up from 0.45 to 1.05 in the first 16% of the lifetime, then creeps on to
    // about 1.13. Both branches give 1.05 at `t` 0.16, so there is no jump.
    root.scale.set(girth, t < 0.16 ? 0.45 + (0.6 * t) / 0.16 : 1.05 + 0.1 * (t - 0.16), girth);
  };
  playSilkDance(stage, { ribbons, x, z, life, spinSpeed, holds: 0.12, pose });
}

/**
 * `radius` is a multiple of the effect's radius, `height` is in metres, and `tilt` holds radians
 * around x, y and z. The second band is turned by half a circle and leans the other way, so the
 * two cross.
 */
const WAVE_BANDS = [
  { radius: 0.85, rise: 0.28, height: 0.55, tilt: [0.22, 0, 0.2] },
  { radius: 1.07, rise: -0.24, height: 1.1, tilt: [-0.22, Math.PI, -0.2] },
] as const;

export function spawnCurvedWaveBands(
  stage: EffectStage,
  x: number,
  z: number,
  groundY: number,
  primaryHex: number,
  coreHex: number,
  radiusM: number,
  lifeSec = 0.62,
): void {
  const material = createSilkRibbonMaterial(primaryHex, coreHex, undefined, 0.9);
  // The shift comes last because the rotations turn around the origin and would otherwise swing
  // the raised band sideways. For a `radiusM` of 1.05, the radii are about 0.89 and 1.12.
  const bands = WAVE_BANDS.map(({ radius, rise, height, tilt }) =>
    createCurvedBandGeometry(radius * radiusM, 0.28, 1.45 * Math.PI, 42, rise)
      .rotateZ(tilt[2])
      .rotateY(tilt[1])
      .rotateX(tilt[0])
      .translate(0, height, 0),
  );
  const ribbons = [silkOf(material, bands)];
  const pose = (root: Group, t: number) => {
    root.position.y = groundY + 0.08 + 0.72 * t;
    root.scale.setScalar(0.82 + 0.34 * t);
  };
  playSilkDance(stage, { ribbons, x, z, life: lifeSec, spinSpeed: 3.8, pose });
}
