/*
 * Spawns the visuals of turrets, inhibitors, nexuses and fountains: shots, impacts, collapses,
 * smouldering damage and the fountain's laser. Each function turns map coordinates into a ground
 * point, picks the colours of the team and hands meshes and particles to the stage, which owns
 * them from then on. Nothing is remembered here between calls, so a caller that wants a lasting
 * effect, such as smoke over a ruin, has to call again. The particle recipes are constants
 * declared below the functions that use them, which works because those functions run only after
 * the module has loaded.
 */
import { Mesh, Vector3 } from 'three';
import { BuffParticleShape } from '#client/effects/particles/buff-particle';
import { ANY_ANGLE, form, type Layer, MIST, recipe, switched } from '#client/effects/particles/burst-recipe';
import { ordered } from '#client/effects/system/effect-pool';
import { type EffectStage, groundPoint } from '#client/effects/system/effect-stage';
import { spawnEnergyBeam } from '#client/effects/system/energy-beam';
import {
  setLife,
  spawnScorchMark,
  spawnShockwaveDome,
  spawnSkyPillar,
  spawnSoftPulseRing,
} from '#client/effects/system/pooled-shapes';
import { STRUCTURE_DEBRIS_PALETTE, type StructureKind } from '#client/effects/system/structure-debris';
import { createLightningBoltGeometry } from '#client/effects/toolkit/lightning-geometry';
import { createLightningStrikeMaterial } from '#client/effects/toolkit/strip-materials';
import type { Team } from '#core/model/basics';

/** Heights above the ground at which a turret's shots start and end. */
export const TURRET_MUZZLE_M = 3.85;
export const CHEST_M = 1.05;

/**
 * Only the lightning bolt of the fountain's laser uses the deep shade.
 */
const BLUE = { primary: 0x0ea5e9, core: 0xd8fcff, deep: 0x06355c };
const RED = { primary: 0xff3b18, core: 0xfff3b0, deep: 0x7c1204 };

/**
 * The angle is measured in map axes, not in the scene, so a target straight along positive map y
 * gives half pi. Without particles near the muzzle nothing is spawned.
 */
export function spawnTurretCastBurst(
  stage: EffectStage,
  fromCoreX: number,
  fromCoreY: number,
  toCoreX: number,
  toCoreY: number,
  team: Team,
  heat: number,
): void {
  const { x, y, z } = groundPoint(fromCoreX, fromCoreY, TURRET_MUZZLE_M);
  const angle = Math.atan2(toCoreY - fromCoreY, toCoreX - fromCoreX);
  stage.particlesNear(x, z)?.emitTurretVfx('cast', x, y, z, angle, team === 'red', heat);
}

/**
 * Heat widens the dome: its larger size is 1.05 at heat 0 and 1.35 at heat 2. The dome starts from
 * the ground, while the particles burst at chest height, where the shot ends.
 */
export function spawnTurretImpactBurst(
  stage: EffectStage,
  coreX: number,
  coreY: number,
  team: Team,
  heat: number,
): void {
  const { x, y, z } = groundPoint(coreX, coreY);
  // Out of range the dome is skipped together with the particles. A collapse has no such check, so
  // its meshes are spawned at any distance.
  if (!stage.isWithinBillboardRange(x, z)) return;
  const { primary } = team === 'red' ? RED : BLUE;
  spawnShockwaveDome(stage, x, z, primary, 0.3, 1.05 + 0.15 * heat, 0.28, 0.5, y);
  stage.billboards.emitTurretVfx('impact', x, y + CHEST_M, z, 0, team === 'red', heat);
}

/** How far the shock wave of a collapse spreads, in metres. */
const SHOCK_M: Readonly<Record<StructureKind, number>> = { turret: 4.6, inhibitor: 4.2, nexus: 9 };

/** Light rises from the structure, a wall of dust spreads outward, and the ground stays burnt for a while. */
export function spawnTowerCollapseVfx(
  stage: EffectStage,
  coreX: number,
  coreY: number,
  team: Team,
  structure: StructureKind,
): void {
  const { x, y, z } = groundPoint(coreX, coreY);
  const isRed = team === 'red';
  const { primary, core } = isRed ? RED : BLUE;
  // Every size below is a share of this one length, so the parts keep their proportions. A
  // turret's 4.6 gives a dome from 0.92 to 3.22 and a scorch mark of 3.91 m; a nexus's 9 gives 1.8
  // to 6.3 and 7.65 m.
  const shockM = SHOCK_M[structure];
  spawnSkyPillar(stage, x, z, primary, 0.3 * shockM, 0.9, y);
  spawnShockwaveDome(stage, x, z, primary, 0.2 * shockM, 0.7 * shockM, 0.55, 0.6, y);
  spawnSoftPulseRing(stage, x, z, y, primary, core, 1, 1.4 * shockM, 0.7, 0.94);
  spawnScorchMark(stage, { x, y, z, colorHex: primary, radiusM: 0.85 * shockM, life: 3.2 });
  const particles = stage.particlesNear(x, z);
  particles?.emitTowerCollapseBurst(x, y, z, isRed, structure === 'nexus', structure === 'inhibitor');
  particles
    ?.at(x, y, z)
    .colored(STRUCTURE_DEBRIS_PALETTE[isRed ? 'red' : 'blue'].dust, 0xcfc8bc)
    .scaled(shockM)
    .play(DUST_WALL);
}

/**
 * Has no colours of its own, because the caller sets them from the debris palette of the team.
 */
const DUST_WALL = recipe({
  count: [14, 22],
  jitter: 0.3,
  form: MIST,
  spin: [-0.6, 0.6],
  opacity: 0.6,
  addMix: 0.04,
  life: [1.2, 1.9],
  size: 1.3,
  sizeEnd: 3,
  radius: 1.2,
  height: [0.3, 1.2],
  // The speed grows with the caller's scale, so a nexus throws its dust about twice as far out as
  // a turret: 8.1 to 14.4 against 4.14 to 7.36.
  out: (mote) => mote.scale * mote.between(0.9, 1.6),
  vy: [0.2, 0.7],
  drag: 2.2,
});

/**
 * Lowest and highest start of a wisp, in metres above the ground. The ruin's entry replaces that
 * of the structure once it is destroyed.
 */
const WISP_HEIGHTS = {
  turret: [1.95, 4.15],
  nexus: [1.95, 4.15],
  inhibitor: [0.95, 2],
  ruin: [0.32, 0.8],
} as const;

/** One ember or puff of smoke above a damaged or destroyed structure. */
export function spawnTurretDamageWisp(
  stage: EffectStage,
  coreX: number,
  coreY: number,
  team: Team,
  isDestroyed: boolean,
  structure: StructureKind = 'turret',
): void {
  const { x, y, z } = groundPoint(coreX, coreY);
  // The kind of structure no longer matters for the height of a ruin, but it still does for the
  // scale below: a destroyed nexus gets 1.15 * 0.75 = 0.8625, anything else 0.54.
  const [lowest, highest] = WISP_HEIGHTS[isDestroyed ? 'ruin' : structure];
  const isEmber = Math.random() < (isDestroyed ? 0.44 : 0.5);
  stage
    .particlesNear(x, z)
    ?.at(x, y + lowest + (highest - lowest) * Math.random(), z)
    .scaled((structure === 'nexus' ? 1.15 : 0.72) * (isDestroyed ? 0.75 : 1))
    .play(isEmber ? ember(isDestroyed, team === 'red', Math.random() < 0.45) : smoke(isDestroyed));
}

/**
 * The scale of the caller is also the largest distance from the centre at which a wisp starts.
 */
const WISP: Layer = { angle: ANY_ANGLE, radius: (mote) => mote.between(0, mote.scale), drift: 0.38 };

/**
 * Depends on its three flags alone, so at most eight different recipes exist. The random choice
 * between flame and spark is therefore made by the caller and passed in.
 */
const ember = switched((isDestroyed: boolean, isRed: boolean, isFlame: boolean) =>
  recipe({
    ...WISP,
    form: form(isFlame ? BuffParticleShape.FLAME : BuffParticleShape.SPARK, { stretch: 0.55, aspect: 0.54 }),
    colorA: isRed ? 0xff5a20 : 0x38bdf8,
    colorB: isRed ? 0xfef08a : 0xe0f2fe,
    opacity: 0.94,
    addMix: 0.44,
    life: [0.58, 0.82],
    size: [0.16, 0.24],
    sizeEnd: 0.02,
    vy: isDestroyed ? [1.15, 1.9] : [1.55, 2.3],
    gravity: -0.4,
    drag: 1.2,
    wobble: [0.06, 4.5],
  }),
);

/**
 * Over a ruin the smoke rises more slowly, lasts longer and swells further than over a damaged
 * structure.
 */
const smoke = switched((isDestroyed: boolean) =>
  recipe({
    ...WISP,
    form: MIST,
    spin: [-0.6, 0.6],
    colorA: 0x475569,
    colorB: 0x94a3b8,
    opacity: 0.34,
    addMix: 0.06,
    life: isDestroyed ? 1.15 : 0.92,
    size: [0.42, 0.6],
    sizeEnd: isDestroyed ? 1.18 : 0.96,
    vy: isDestroyed ? [0.75, 1.2] : [1.05, 1.5],
    gravity: 0.08,
    drag: 1.6,
    wobble: [0.09, 2.1],
  }),
);

const LASER = { fromM: 4.6, toM: 1.1, shortestBoltM: 0.35, boltSec: 0.34 };
const UP = new Vector3(0, 1, 0);

/**
 * The beams take map coordinates and heights, while the particles and the bolt need the scene
 * positions from and to. Both describe the same two end points.
 */
export function spawnFountainLaserVfx(
  stage: EffectStage,
  fromCoreX: number,
  fromCoreY: number,
  toCoreX: number,
  toCoreY: number,
  isBlue: boolean,
): void {
  const { primary, core, deep } = isBlue ? BLUE : RED;
  const from = groundPoint(fromCoreX, fromCoreY, LASER.fromM);
  const to = groundPoint(toCoreX, toCoreY, LASER.toM);
  spawnEnergyBeam(stage, fromCoreX, fromCoreY, LASER.fromM, toCoreX, toCoreY, LASER.toM, primary, 0.42, 1.15);
  spawnEnergyBeam(
    stage,
    fromCoreX,
    fromCoreY,
    LASER.fromM,
    toCoreX,
    toCoreY,
    LASER.toM,
    0xffffff,
    0.28,
    0.52,
  );
  // The target point already includes its height, so subtracting it gives the ground below, where
  // the ring belongs.
  spawnSoftPulseRing(stage, to.x, to.z, to.y - LASER.toM, primary, core, 0.32, 2.25, 0.36, 0.92);
  // Particles appear if either end of the laser is near enough, with the source tried first.
  const particles = stage.particlesNear(from.x, from.z) ?? stage.particlesNear(to.x, to.z);
  particles?.emitFountainLaserParticles(from.x, from.y, from.z, to.x, to.y, to.z, isBlue);

  const lengthM = from.distanceTo(to);
  // A bolt of almost no length has no usable direction. On level ground the ends differ by 3.5 m
  // in height alone, so this needs a target standing more than 3 m higher than the fountain.
  if (lengthM <= LASER.shortestBoltM) return;
  // The last argument changes sixty times a second, so bolts fired at different moments differ in
  // shape: at 2 s it is 127.
  const bolt = createLightningBoltGeometry(lengthM, 0.16, Math.floor(60 * stage.elapsedSec) + 7);
  const root = ordered(new Mesh(bolt, createLightningStrikeMaterial(primary, core, deep)), 29);
  root.position.copy(to);
  // The mesh stands at the target and its own y axis is turned towards the source. The subtraction
  // overwrites the source vector, so this must stay after its last use.
  root.quaternion.setFromUnitVectors(UP, from.sub(to).normalize());
  const update = (t: number, dtSec: number) => {
    setLife(root.material, t, 4 * t * LASER.boltSec);
    // Turns the bolt about its own length, which leaves its direction unchanged. In 0.34 s that is
    // about half a turn.
    root.rotateY(9 * dtSec);
  };
  stage.addTransientFx({ root, age: 0, life: LASER.boltSec, update });
}
