import { type BufferGeometry, Mesh, type Vector3 } from 'three';
import { getHeroVfxProfile } from '#client/effects/heroes/hero-effect-profiles';
import type { Moment } from '#client/effects/heroes/style/hero-effect-style';
import { type Motion, showSolid } from '#client/effects/heroes/style/solids';
import { type EffectKind, ordered, shared } from '#client/effects/system/effect-pool';
import type { EffectStage } from '#client/effects/system/effect-stage';
import { spawnEnergyBeam } from '#client/effects/system/energy-beam';
import { HIT_FLASH } from '#client/effects/system/hit-impact';
import { spawnSkyLightningStrike } from '#client/effects/system/lightning-strike';
import { recolor, setLife, spawnShockwaveDome, spawnSkyPillar } from '#client/effects/system/pooled-shapes';
import { spawnSlashRibbon } from '#client/effects/system/slash-ribbon';
import { deriveDeepColor } from '#client/effects/toolkit/effect-material';
import { createSurface, stripIndices } from '#client/effects/toolkit/strip-geometries';
import { createSilkRibbonMaterial } from '#client/effects/toolkit/strip-materials';
import { SKILL_SHIELD_SEC } from '#core/heroes/data/hero-data';

/**
 * The effects from which the heroes' styles are composed. Each takes its colours and position from the
 * moment.
 */

export interface BodyOptions {
  /** Relative to the size of the hit: with 1, a shape that is one metre wide fills it. */
  size?: number;
  heightScale?: number;
  life?: number;
  fallSec?: number;
  yaw?: number;
  liftM?: number;
}

export function body(moment: Moment, shape: BufferGeometry, motion: Motion, options: BodyOptions = {}): void {
  const { stage, at, colorHex, accentHex } = moment;
  const { size = 1, life = 0.7, yaw = moment.yaw, liftM = 0, heightScale, fallSec } = options;
  const follow = () => {
    const place = moment.follow();
    return place && { x: place.x, y: place.y + liftM, z: place.z };
  };
  showSolid(stage, {
    body: shape,
    motion,
    x: at.x,
    y: at.y + liftM,
    z: at.z,
    yaw,
    size,
    heightScale,
    colorHex,
    accentHex,
    life,
    fallSec,
    ...(motion === 'guard' && { follow }),
  });
}

/** The same moment with the hero's second colour. */
export function accented(moment: Moment): Moment {
  return { ...moment, colorHex: moment.accentHex, accentHex: moment.colorHex };
}

/** Circles around the shielded unit for as long as the shield lasts. */
export function guard(moment: Moment, shape: BufferGeometry, size = 1): void {
  const { stage, follow, isShielded } = moment;
  const beganSec = stage.elapsedSec;
  const hold = () => (isShielded() || stage.elapsedSec - beganSec < SHIELD_LAG_SEC ? follow() : undefined);
  body({ ...moment, follow: hold }, shape, 'guard', { size, life: SKILL_SHIELD_SEC });
}

/** The frames may report a shield slightly later than its cast. */
const SHIELD_LAG_SEC = 0.25;

/** Particles in the hero's style. There are few of them on phones, so an effect must not depend on them. */
export function sparks({ stage, heroId, at, radiusM, isUltimate, angle }: Moment, isHeaded = false): void {
  const { morphology, color, secondaryColor } = getHeroVfxProfile(heroId);
  stage
    .particlesNear(at.x, at.z)
    ?.emitHeroMorphologyBurst(
      morphology,
      at.x,
      at.y,
      at.z,
      color,
      secondaryColor,
      radiusM,
      isUltimate,
      angle,
      isHeaded,
    );
}

/** A column of light. Its width is a share of the size of the hit. */
export function pillar({ stage, at, radiusM, colorHex }: Moment, share = 0.3, life = 0.7): void {
  spawnSkyPillar(stage, at.x, at.z, colorHex, share * radiusM, life, at.y);
}

/** Tongues of light that run outward to the edge of the hit. */
export function crown({ stage, at, radiusM, colorHex }: Moment, life = 0.45): void {
  spawnShockwaveDome(stage, at.x, at.z, colorHex, 0.3 * radiusM, radiusM, life, 0.5, at.y);
}

/** Lightning from the sky. */
export function bolt({ stage, at, colorHex, accentHex }: Moment, life = 0.35): void {
  const deepHex = deriveDeepColor(colorHex).getHex();
  spawnSkyLightningStrike(stage, at.x, at.z, at.y, colorHex, accentHex, deepHex, life);
}

/** A blade that sweeps around the position. */
export function sweep(
  { stage, at, angle, colorHex }: Moment,
  reachM: number,
  { turn = 0, tilt = 0.2, widthM = 0.7 } = {},
): void {
  spawnSlashRibbon(stage, at.x, at.y + 1.1, at.z, angle + turn, reachM, widthM, colorHex, 0.34, tilt);
}

/** The muzzle flash of a shot. */
export function muzzle({ stage, from, yaw, accentHex }: Moment, sideM = 1.2, life = 0.16): void {
  const at = from.clone().add({ x: 0.9 * Math.sin(yaw), y: 1.2, z: 0.9 * Math.cos(yaw) });
  flash(stage, at, { sideM, life, colorHex: accentHex, coreHex: 0xffffff });
}

/** A star on the unit that is hit. */
export function burst({ stage, at, colorHex }: Moment, sideM = 1.5, life = 0.28): void {
  flash(stage, at.clone().setY(at.y + 1.1), { sideM, life, colorHex, coreHex: colorHex });
}

interface FlashOptions {
  sideM: number;
  life: number;
  colorHex: number;
  coreHex: number;
}

function flash(stage: EffectStage, at: Vector3, { sideM, life, colorHex, coreHex }: FlashOptions): void {
  const star = stage.take(HIT_FLASH, life);
  star.sideM = sideM;
  star.root.position.copy(at);
  recolor(star.root.material, colorHex, 0.96, 0.24);
  star.root.material.uniforms.uCore.value.setHex(coreHex);
  star.root.material.uniforms.uIsCrit.value = 1;
}

/** A thread from the caster's hand to the target. */
export function thread({ stage, from, at, colorHex }: Moment, width = 0.8, life = 0.25): void {
  const [heightM, toHeightM] = [1.2, 1.1];
  const [x, y, toX, toY] = [100 * from.x, -100 * from.z, 100 * at.x, -100 * at.z];
  spawnEnergyBeam(stage, x, y, heightM, toX, toY, toHeightM, colorHex, life, width);
}

const LEAP_SEC = 0.5;

/** The path of a leap as an arc in the air, which fades from its start. */
export function leapTrail({ stage, from, at, colorHex, accentHex }: Moment, heightM = 1.6): void {
  const wayM = Math.hypot(at.x - from.x, at.z - from.z);
  if (wayM < 0.5) return;
  const { root } = stage.take(BOW, LEAP_SEC);
  root.position.set(from.x, Math.min(from.y, at.y) + 0.5, from.z);
  root.rotation.y = Math.atan2(at.x - from.x, at.z - from.z);
  root.scale.set(1, heightM, wayM);
  recolor(root.material, colorHex, 0.95);
  root.material.uniforms.uCore.value.setHex(accentHex);
}

/** An arc that is one metre long, one metre high and as wide as a body. */
export const BOW: EffectKind<{ root: Mesh<BufferGeometry, ReturnType<typeof createSilkRibbonMaterial>> }> = {
  spares: 6,
  create: () => ({ root: ordered(new Mesh(BOW_STRIP, createSilkRibbonMaterial(0xffffff, 0xffffff)), 23) }),
  pose: ({ root, age }, t) => setLife(root.material, t, age),
};

const BOW_SEGMENTS = 18;
const BOW_STRIP = shared(createBow());

function createBow(): BufferGeometry {
  const stations = Array.from({ length: BOW_SEGMENTS + 1 }, (_, k) => k / BOW_SEGMENTS);
  const places = stations.flatMap((t) => {
    const y = 4 * t * (1 - t);
    const half = 0.15 + 0.4 * t;
    return [-half, y, t, half, y, t];
  });
  const bow = createSurface(
    places,
    stations.flatMap((t) => [t, 0, t, 1]),
    stripIndices(BOW_SEGMENTS),
  );
  bow.computeVertexNormals();
  return bow;
}
