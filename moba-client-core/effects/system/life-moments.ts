/*
 * Composes the short effects for moments in a unit's life, such as a knock-up, a level-up or a
 * death. Each function turns map coordinates into a ground point once, so the shapes stay where
 * the event happened. The level-up column is built anew and given to the stage as a single-use
 * effect, while other parts come from shared spawn helpers. Particles depend on the distance from
 * the camera focus; the pulse and the dash trail are left out entirely when too far away.
 */
import { type Group, Mesh, Vector3 } from 'three';
import { ordered } from '#client/effects/system/effect-pool';
import { type EffectStage, groundPoint } from '#client/effects/system/effect-stage';
import { spawnEnergyBeam } from '#client/effects/system/energy-beam';
import { spawnSkyLightningStrike } from '#client/effects/system/lightning-strike';
import {
  setLife,
  spawnGroundRipple,
  spawnScorchMark,
  spawnShockwaveDome,
  spawnSkyPillar,
  spawnSoftFootGlow,
  spawnSoftPulseRing,
} from '#client/effects/system/pooled-shapes';
import { playSilkDance, silkOf } from '#client/effects/system/silk-ribbons';
import { createFlaredColumnGeometry } from '#client/effects/toolkit/body-geometries';
import { createSpiralRibbonGeometry } from '#client/effects/toolkit/strip-geometries';
import { createSilkRibbonMaterial } from '#client/effects/toolkit/strip-materials';
import { createLightShaftMaterial } from '#client/effects/toolkit/volume-materials';

/** Effects for events in the life of a unit, such as its death or a dash, at its position on the map. */

export const ALLY_DEATH_HEX = 0x0284c7;

export function spawnKnockupVfx(stage: EffectStage, coreX: number, coreY: number): void {
  const { x, y, z } = groundPoint(coreX, coreY);
  // The last argument sets the three helices a third of a turn apart, and the first two grow with
  // i so that the ribbons do not lie on each other.
  const helices = [0, 1, 2].map((i) =>
    createSpiralRibbonGeometry(0.44 + 0.08 * i, 1.12 + 0.12 * i, 2.3, 1.35, 0.28, 36, (2 * Math.PI * i) / 3),
  );
  const silk = (colorHex: number) => createSilkRibbonMaterial(colorHex, 0xf0f9ff, 0x082f49, 0.94);
  // The first helix gets a darker blue of its own, and the other two share one material.
  const ribbons = [silkOf(silk(0x0369a1), helices.slice(0, 1)), silkOf(silk(0x0284c7), helices.slice(1))];
  const pose = (root: Group, t: number) => {
    // The exponent below 1 makes the lift quick at first: at t = 0.25 about 37 % of the 1.15 m is
    // already done.
    root.position.y = y + 0.08 + 1.15 * t ** 0.72;
    root.scale.set(0.74 + 0.42 * t, 0.65 + 0.55 * t, 0.74 + 0.42 * t);
  };
  playSilkDance(stage, { ribbons, x, z, life: 0.56, spinSpeed: 8.2, flow: 2.2, pose });
  stage.particlesNear(x, z)?.emitCcOnsetBurst(x, y, z, 'airborne');
}

export function spawnLevelUpPillar(stage: EffectStage, coreX: number, coreY: number): void {
  const { x, y, z } = groundPoint(coreX, coreY);
  const life = 0.92;
  const colors = { primaryHex: 0xf59e0b, coreHex: 0xfffef0, deepHex: 0xd97706 };
  const material = createLightShaftMaterial({ ...colors, opacity: 0.68, scrollY: 1.8, twist: 0.45 });
  const root = ordered(new Mesh(createFlaredColumnGeometry(0.78, 0.96, 4.2, 36, 12), material), 30);
  root.position.set(x, y + 0.04, z);
  const update = (t: number) => {
    // The girth reaches its full 1.02 at t = 0.42 and then holds, while the height keeps growing
    // evenly from 0.78 to 1.1.
    const girth = 0.78 + 0.24 * Math.sin((Math.min(1, 2.4 * t) * Math.PI) / 2);
    // The stage passes a share of the life, so t * life gives the age in seconds. The column turns
    // at 1.4 radians per second, about 1.29 in all.
    root.rotation.y = 1.4 * t * life;
    root.scale.set(girth, 0.78 + 0.32 * t, girth);
    setLife(material, t, t * life);
  };
  stage.addTransientFx({ root, age: 0, life, update });
  spawnSoftPulseRing(stage, x, z, y, colors.primaryHex, colors.coreHex, 0.48, 2.25, 0.68, 0.88);
  stage.particlesNear(x, z)?.emitLevelUpBurst(x, y, z);
}

export function spawnDeathBurst(stage: EffectStage, coreX: number, coreY: number, colorHex: number): void {
  const { x, y, z } = groundPoint(coreX, coreY);
  // The allied death colour is swapped for a lighter blue on the ribbons only; the particles below
  // get the colour as passed.
  const material = createSilkRibbonMaterial(
    colorHex === ALLY_DEATH_HEX ? 0x7dd3fc : colorHex,
    0xf8fafc,
    undefined,
    0.62,
  );
  const helices = [0, 1].map((i) =>
    createSpiralRibbonGeometry(0.42 + 0.08 * i, 0.78 + 0.1 * i, 2.05, 0.85, 0.1, 32, i * Math.PI),
  );
  const ribbons = [silkOf(material, helices, 30)];
  const pose = (root: Group, t: number) => root.position.setY(y + 0.16 + 0.82 * t);
  playSilkDance(stage, { ribbons, x, z, life: 0.76, spinSpeed: 1.4, pose });
  stage.particlesNear(x, z)?.emitDeathBurst(x, y, z, colorHex);
}

export function spawnBuffAcquireBurst(
  stage: EffectStage,
  coreX: number,
  coreY: number,
  colorHex: number,
  secondaryHex: number,
  large = false,
): void {
  const { x, y, z } = groundPoint(coreX, coreY);
  spawnGroundRipple(stage, x, z, y, colorHex, 0.45, large ? 3.2 : 2.35, large ? 0.56 : 0.42, 0.88);
  // A small buff shows just the ripple and the particles.
  if (large) {
    spawnSkyPillar(stage, x, z, colorHex, 1.1, 0.62, y);
    spawnShockwaveDome(stage, x, z, secondaryHex, 0.35, 2.6, 0.42, 0.62, y);
  }
  stage.particlesNear(x, z)?.emitBuffAcquireBurst(x, y, z, colorHex, secondaryHex, large);
}

export function spawnStatusAmbientPulse(
  stage: EffectStage,
  coreX: number,
  coreY: number,
  kind: string,
): void {
  const { x, y, z } = groundPoint(coreX, coreY);
  const particles = stage.particlesNear(x, z);
  // The pulse consists of particles alone, so out of range there is nothing left to do.
  if (!particles) return;
  // Kinds that are not listed end in the last branch and look like a weakening, so a new kind
  // needs its own branch to be told apart.
  if (kind === 'burn') particles.emitBurnTickBurst(x, y, z);
  else if (kind === 'poison') particles.emitPoisonTickBurst(x, y, z);
  else if (kind === 'freeze' || kind === 'slow') particles.emitSlowBurst(x, y, z, 1);
  else if (kind === 'haste') particles.emitHasteBurst(x, y, z, 0x0ea5e9, 0xe0f2fe, 0.9);
  else if (kind === 'as_buff') particles.emitHasteBurst(x, y, z, 0xf59e0b, 0xfff4b0, 0.9);
  else particles.emitWeakenBurst(x, y, z, 'cripple');
}

/** If the direction is known, sparks are left behind as well. */
export function spawnDashTrail(
  stage: EffectStage,
  coreX: number,
  coreY: number,
  colorHex: number,
  angle?: number,
): void {
  const { x, y, z } = groundPoint(coreX, coreY);
  if (!stage.isWithinBillboardRange(x, z)) return;
  // Compared with undefined because 0 is a valid angle.
  if (angle !== undefined)
    stage.billboards.emitHeroActionSparks('dash', '', x, y + 0.9, z, angle, colorHex, 0xffffff);
  spawnSoftFootGlow(stage, x, z, y, colorHex, colorHex, 1.1, 0.42, 0.7);
  // The direction has length 1 and its y part is dropped, so the sideways speed varies between 0
  // and 1 while the rise stays at 1.2.
  const { x: vx, z: vz } = new Vector3().randomDirection();
  stage.spheres.spawnParticle({
    x,
    y: y + 0.5,
    z,
    vx,
    vy: 1.2,
    vz,
    life: 0.36,
    sizeStart: 0.55,
    color: colorHex,
  });
}

export function spawnElderExecuteVfx(
  stage: EffectStage,
  coreX: number,
  coreY: number,
  sourceCoreX: number,
  sourceCoreY: number,
): void {
  const { x, y, z } = groundPoint(coreX, coreY);
  // The beam takes map coordinates, the strike and the scorch mark scene coordinates. Mixing them
  // up would misplace a shape by a factor of 100 and mirror it in z.
  spawnEnergyBeam(stage, sourceCoreX, sourceCoreY, 2.4, coreX, coreY, 1.1, 0xa855f7, 0.3, 1.2);
  spawnSkyLightningStrike(stage, x, z, y, 0x9333ea, 0xfde68a, 0x2e1065, 0.38);
  spawnScorchMark(stage, { x, y, z, colorHex: 0xa855f7, radiusM: 1.8, life: 1.4 });
  stage.particlesNear(x, z)?.emitElderExecuteBurst(x, y, z);
}
