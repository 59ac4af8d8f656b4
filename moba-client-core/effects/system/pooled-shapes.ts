/*
 * Provides pooled ground rings, discs, domes and light pillars. Each spawn function takes a shape
 * from the stage, resets its motion with launch and then its colours with recolor. From then on
 * the kind's pose function changes scale, rotation and material progress each frame. Because
 * shapes are reused, whatever a spawn function may vary has to be written again each time.
 */
import { type BufferGeometry, type Color, type IUniform, Mesh, type ShaderMaterial } from 'three';
import { type EffectKind, ordered } from '#client/effects/system/effect-pool';
import type { EffectStage } from '#client/effects/system/effect-stage';
import { SHAPES, unhidden } from '#client/effects/system/shared-shapes';
import {
  createGroundRuneDiscMaterial,
  createScorchCraterMaterial,
  createSoftGlowDiscMaterial,
  createThinRingMaterial,
} from '#client/effects/toolkit/disc-materials';
import { deriveDeepColor } from '#client/effects/toolkit/effect-material';
import { createFlameCrownMaterial } from '#client/effects/toolkit/strip-materials';
import { createLightShaftMaterial } from '#client/effects/toolkit/volume-materials';
import { clamp, lerp } from '#core/kernel/geometry';

/**
 * Round shapes that grow, rotate and fade. Positions are in scene metres, and the scale is the radius in
 * metres.
 */

export const HOT_CORE_HEX = 0xfffbeb;

export function spawnGroundRipple(
  stage: EffectStage,
  x: number,
  z: number,
  groundY: number,
  colorHex: number,
  startScale: number,
  endScale: number,
  lifeSec: number,
  opacity: number,
): void {
  const ripple = stage.take(RIPPLE, lifeSec);
  launch(ripple, { x, y: groundY + 0.065, z, startScale, endScale, spinSpeed: 0.85 });
  // The opacity is strengthened and then limited: 0.5 becomes 0.625, 0.3 is raised to 0.55, and
  // 0.92 is held at 0.96.
  recolor(ripple.root.material, colorHex, clamp(1.25 * opacity, 0.55, 0.96));
}

/**
 * The height is limited apart from the radius, so small domes do not start flat and wide ones stay
 * low. From radius 0.32 to 4 the height scale goes from 0.55, not 0.27, to 2.1, not 2.88.
 */
export function spawnShockwaveDome(
  stage: EffectStage,
  x: number,
  z: number,
  colorHex: number,
  startRadiusM: number,
  endRadiusM: number,
  lifeSec = 0.44,
  opacity = 0.72,
  groundY = 0,
): void {
  const dome = stage.take(DOME, lifeSec);
  launch(dome, {
    x,
    y: groundY + 0.04,
    z,
    startScale: startRadiusM,
    endScale: endRadiusM,
    startScaleY: Math.max(0.55, 0.85 * startRadiusM),
    endScaleY: Math.min(2.1, 0.72 * endRadiusM),
    spinSpeed: 1.4,
  });
  // Must follow launch, which sets the rotation to 0. The random angle keeps domes from looking
  // alike.
  dome.root.rotation.y = 2 * Math.PI * Math.random();
  recolor(dome.root.material, colorHex, clamp(1.4 * opacity, 0.62, 0.94));
}

/**
 * The pillar becomes narrower while it stretches: its radius shrinks from 1.12 to 0.65 of the
 * given one.
 */
export function spawnSkyPillar(
  stage: EffectStage,
  x: number,
  z: number,
  colorHex: number,
  radiusM = 1.15,
  lifeSec = 0.65,
  groundY = 0,
  opacity = 0.78,
): void {
  const pillar = stage.take(PILLAR, lifeSec);
  launch(pillar, {
    x,
    y: groundY + 0.05,
    z,
    startScale: 1.12 * radiusM,
    endScale: 0.65 * radiusM,
    startScaleY: 0.85,
    endScaleY: 1.15,
    spinSpeed: 2.6,
  });
  recolor(pillar.root.material, colorHex, clamp(1.25 * opacity, 0.58, 0.86), 0.24);
}

export interface GroundDecalSpec {
  x: number;
  /**
   * Height of the ground, 0 if omitted; the decal itself lies 0.06 m higher.
   */
  y?: number;
  z: number;
  fillColor: number;
  rimColor: number;
  startScale: number;
  endScale: number;
  life: number;
  spinSpeed?: number;
  crackStrength?: number;
}

export function spawnGroundDecal(stage: EffectStage, spec: GroundDecalSpec): void {
  const { x, y = 0, z, startScale, endScale, spinSpeed = 1.2, crackStrength = 0 } = spec;
  const decal = stage.take(DECAL, spec.life);
  const { material } = decal.root;
  launch(decal, { x, y: y + 0.06, z, startScale, endScale, spinSpeed });
  recolor(material, spec.fillColor, 0.9);
  material.uniforms.uRim.value.setHex(spec.rimColor);
  // Written even when it is 0, because the reused material may still have the cracks of an earlier
  // decal.
  material.uniforms.uCrackStrength.value = crackStrength;
}

export function spawnSoftPulseRing(
  stage: EffectStage,
  x: number,
  z: number,
  groundY: number,
  colorHex: number,
  brightHex: number,
  startScale: number,
  endScale: number,
  lifeSec: number,
  opacity: number,
): void {
  const ring = stage.take(PULSE_RING, lifeSec);
  // Without a spin speed the ring does not rotate. Its opacity is used as given, unlike that of
  // ripples and domes.
  launch(ring, { x, y: groundY + 0.07, z, startScale, endScale });
  recolor(ring.root.material, colorHex, opacity);
  ring.root.material.uniforms.uCore.value.setHex(brightHex);
}

export function spawnSoftFootGlow(
  stage: EffectStage,
  x: number,
  z: number,
  groundY: number,
  colorHex: number,
  brightHex: number,
  scale: number,
  lifeSec: number,
  opacity: number,
): void {
  const glow = stage.take(FOOT_GLOW, lifeSec);
  // Start and end are equal, so the glow keeps its size and only its material progresses.
  launch(glow, { x, y: groundY + 0.06, z, startScale: scale, endScale: scale });
  recolor(glow.root.material, colorHex, opacity);
  glow.root.material.uniforms.uCore.value.setHex(brightHex);
}

/** Burnt ground with cracks that glow in the given colour. */
export function spawnScorchMark(stage: EffectStage, mark: ScorchMarkSpec): void {
  const { x, y, z, radiusM } = mark;
  const scorch = stage.take(SCORCH, mark.life);
  // Spreads only slightly, from 85 % of the radius to the full radius.
  launch(scorch, { x, y: y + 0.05, z, startScale: 0.85 * radiusM, endScale: radiusM });
  scorch.root.rotation.y = 2 * Math.PI * Math.random();
  recolor(scorch.root.material, mark.colorHex, 0.94);
}

export interface ScorchMarkSpec {
  x: number;
  y: number;
  z: number;
  colorHex: number;
  radiusM: number;
  life: number;
}

/**
 * A pooled shape with the motion it was last launched with. The scales without Y apply to both x
 * and z, so the shape stays round.
 */
interface Wave<Look extends ShaderMaterial = ShaderMaterial> {
  root: Mesh<BufferGeometry, Look>;
  startScale: number;
  endScale: number;
  startScaleY: number;
  endScaleY: number;
  spinSpeed: number;
}

/**
 * Starting colours for new materials. The primary one is replaced by recolor at each spawn, while
 * the core colour of domes and pillars is not changed here.
 */
const COLORS = { primaryHex: HOT_CORE_HEX, coreHex: HOT_CORE_HEX };
const RUNE_DISC = { primaryHex: HOT_CORE_HEX, rimHex: HOT_CORE_HEX, crackStrength: 0 };
const { decalQuadGeo, domeGeo, pillarGeo } = SHAPES;

/**
 * The number is the render order; higher ones are drawn later. Scorch marks at 14 thus come before
 * glows, decals, rings, ripples, domes and finally pillars at 23.
 */
const RIPPLE = wave(decalQuadGeo, 21, () =>
  createGroundRuneDiscMaterial({ ...RUNE_DISC, runeStrength: 0.42, ringWidth: 0.13 }),
);
/**
 * The spread comes first, so that the 16 spares replace the 12 set by wave.
 */
const DECAL = {
  ...wave(decalQuadGeo, 16, () =>
    createGroundRuneDiscMaterial({ ...RUNE_DISC, runeStrength: 0.85, ringWidth: 0.12, hasBroadRim: true }),
  ),
  spares: 16,
};
export const DOME = wave(domeGeo, 22, () => createFlameCrownMaterial(COLORS));
export const PILLAR = wave(pillarGeo, 23, () =>
  createLightShaftMaterial({ ...COLORS, scrollY: 2.6, twist: 1.85 }),
);
const PULSE_RING = {
  ...wave(decalQuadGeo, 20, () => unhidden(createThinRingMaterial(HOT_CORE_HEX))),
  most: 96,
  isCrowd: true,
};
/** Dashing heroes create dozens of these, so they are pooled. */
const FOOT_GLOW = {
  ...wave(decalQuadGeo, 15, () => createSoftGlowDiscMaterial(HOT_CORE_HEX)),
  spares: 32,
  most: 48,
  isCrowd: true,
};
const SCORCH = wave(decalQuadGeo, 14, createScorchCraterMaterial);

export const WAVE_KINDS = [RIPPLE, DECAL, DOME, PILLAR, PULSE_RING, FOOT_GLOW, SCORCH];

function wave<Look extends ShaderMaterial>(
  geometry: BufferGeometry,
  renderOrder: number,
  createMaterial: () => Look,
): EffectKind<Wave<Look>> {
  return {
    spares: 12,
    // Shapes of a kind share the geometry, but each has its own material, since colour, opacity
    // and progress differ between them.
    create: () => ({
      root: ordered(new Mesh(geometry, createMaterial()), renderOrder),
      startScale: 1,
      endScale: 1,
      startScaleY: 1,
      endScaleY: 1,
      spinSpeed: 0,
    }),
    pose({ root, startScale, endScale, startScaleY, endScaleY, spinSpeed, age }, t, dtSec) {
      // Fast at first and slowing towards the end. Halfway through its life a ring from 0.4 to 1.5
      // m has covered 75 % of the growth and measures 1.225 m.
      const eased = 1 - (1 - t) * (1 - t);
      const radius = lerp(startScale, endScale, eased);
      root.scale.set(radius, lerp(startScaleY, endScaleY, eased), radius);
      // Added to the current angle, so a random start angle is preserved.
      root.rotation.y += spinSpeed * dtSec;
      setLife(root.material, t, age);
    },
  };
}

type Launch = Pick<Wave, 'startScale' | 'endScale'> & Partial<Wave> & { x: number; y: number; z: number };

/**
 * Omitted values are set back to their defaults, or a reused shape would keep the height and spin
 * of its previous use.
 */
function launch(wave: Wave, plan: Launch): void {
  wave.root.position.set(plan.x, plan.y, plan.z);
  wave.root.rotation.y = 0;
  wave.startScale = plan.startScale;
  wave.endScale = plan.endScale;
  wave.startScaleY = plan.startScaleY ?? 1;
  wave.endScaleY = plan.endScaleY ?? 1;
  wave.spinSpeed = plan.spinSpeed ?? 0;
}

interface Tinted {
  uniforms: { uPrimary: IUniform<Color>; uOpacity: IUniform<number>; uDeep?: IUniform<Color> };
}

/**
 * Changes the existing colour objects of the material. The deep colour is derived from the main
 * one, and deepScale has no effect on materials without it.
 */
export function recolor({ uniforms }: Tinted, colorHex: number, opacity: number, deepScale = 0.22): void {
  uniforms.uPrimary.value.setHex(colorHex);
  uniforms.uOpacity.value = opacity;
  if (uniforms.uDeep) deriveDeepColor(colorHex, deepScale, uniforms.uDeep.value);
}

/** Sets an effect material's progress, and its time if it has one. */
export function setLife({ uniforms }: ShaderMaterial, progress: number, timeSec: number): void {
  // Materials without one of these uniforms are accepted, so callers need not know which kind they
  // have.
  if (uniforms.uProgress) uniforms.uProgress.value = progress;
  if (uniforms.uTime) uniforms.uTime.value = timeSec;
}
