/*
 * Composes a skill effect from shared shapes, coloured and sized by the hero's profile. The entry
 * function merges the profile with the radius, the team's rim colour and the ultimate flag, then
 * passes the result to one of two branches. The launch branch draws at the caster, and the arrival
 * branch draws at the target with an optional slash from the caster. Neither keeps any state here
 * once the shapes have been spawned.
 */
import { casterOf, type HeroAbilityVfxSpec, isUltimateCast } from '#client/effects/heroes/hero-ability';
import { getHeroVfxProfile, type HeroVfxProfile } from '#client/effects/heroes/hero-effect-profiles';
import { type EffectStage, groundPoint } from '#client/effects/system/effect-stage';
import { spawnSkyLightningStrike } from '#client/effects/system/lightning-strike';
import { spawnGroundDecal, spawnShockwaveDome } from '#client/effects/system/pooled-shapes';
import { spawnVuzSpiralRibbons } from '#client/effects/system/silk-ribbons';
import { spawnSlashRibbon } from '#client/effects/system/slash-ribbon';
import { deriveDeepColor } from '#client/effects/toolkit/effect-material';

/**
 * Indexed by skill slot. A slot outside the list uses the first scale, and an ultimate ignores the
 * list.
 */
const SLOT_SCALES = [0.92, 1.02, 1.12];
const ULTIMATE_SCALE = 1.48;

interface ProfileCast extends HeroVfxProfile {
  isUltimate: boolean;
  radiusM: number;
  rimColor: number;
}

/**
 * The effect of a skill for heroes without their own controller, in the hero's colours: either when it is
 * released or when it hits.
 */
export function spawnProfileCast(stage: EffectStage, spec: HeroAbilityVfxSpec): void {
  const { slot, radiusCore } = spec;
  const profile = getHeroVfxProfile(spec.heroId);
  const isUltimate = isUltimateCast(spec);
  const scale = isUltimate ? ULTIMATE_SCALE : (SLOT_SCALES[slot] ?? SLOT_SCALES[0]!);
  // A given radius is only converted, so 350 becomes 3.5 metres, and the scale plays no part.
  // Without one, or with 0, a profile radius of 2 metres becomes 2.96 for an ultimate.
  const radiusM = radiusCore ? radiusCore / 100 : profile.groundRingRadiusM * scale;
  const cast = { ...profile, isUltimate, radiusM, rimColor: stage.rimColorOf(spec.team) };
  (spec.isProjectileLaunch ? launch : arrive)(stage, spec, cast);
}

/**
 * A missing angle counts as 0 here, so a launch always has its slash, unlike an arrival.
 */
function launch(stage: EffectStage, spec: HeroAbilityVfxSpec, cast: ProfileCast): void {
  const { color, secondaryColor, morphology, isUltimate, rimColor } = cast;
  const { angle = 0 } = spec;
  const caster = casterOf(spec);
  const { x, y, z } = groundPoint(caster.x, caster.y);
  const [reachM, width, life] = isUltimate ? [2.4, 1.35, 0.28] : [1.75, 0.95, 0.22];
  spawnSlashRibbon(stage, x, y + 1.15, z, angle, reachM, width * cast.ribbonWidth, color, life, 0.16);
  if (isUltimate)
    spawnGroundDecal(stage, {
      x,
      y,
      z,
      fillColor: color,
      rimColor,
      startScale: 0.9,
      endScale: 2.1,
      life: 0.45,
      spinSpeed: 3,
    });
  // The burst is skipped when `particlesNear` returns nothing, while the shapes above are still
  // drawn.
  stage
    .particlesNear(x, z)
    ?.emitHeroMorphologyBurst(
      morphology,
      x,
      y,
      z,
      color,
      secondaryColor,
      cast.radiusM,
      isUltimate,
      angle,
      true,
    );
}

function arrive(stage: EffectStage, spec: HeroAbilityVfxSpec, cast: ProfileCast): void {
  const { color, secondaryColor, morphology, isUltimate, rimColor, radiusM, ribbonWidth } = cast;
  const { angle, casterCoreX, casterCoreY } = spec;
  const target = groundPoint(spec.coreX, spec.coreY);
  const { x, y, z } = target;
  // The hurricane speed takes precedence over the ultimate one.
  const spinSpeed = morphology === 'hurricane' ? 4.8 : isUltimate ? 2.4 : 1.6;
  const disc = {
    x,
    y,
    z,
    fillColor: color,
    rimColor,
    startScale: 0.35 * radiusM,
    endScale: radiusM,
    spinSpeed,
  };
  spawnGroundDecal(stage, { ...disc, life: isUltimate ? 1.35 : 0.78 });
  if (isUltimate) {
    spawnShockwaveDome(stage, x, z, color, 0.22 * radiusM, 1.05 * radiusM, 0.52, 0.26, y);
    spawnSkyLightningStrike(stage, x, z, y, color, secondaryColor, deriveDeepColor(color).getHex(), 0.3, 6.4);
    const whirl = { count: 4, bottomR: 0.42 * radiusM, topR: 0.85 * radiusM, heightM: 3.8, life: 0.72 };
    spawnVuzSpiralRibbons(stage, { x, z, groundY: y, primaryHex: color, coreHex: secondaryColor, ...whirl });
  } else spawnShockwaveDome(stage, x, z, secondaryColor, 0.22 * radiusM, 0.7 * radiusM, 0.34, 0.16, y);
  stage
    .particlesNear(x, z)
    ?.emitHeroMorphologyBurst(morphology, x, y, z, color, secondaryColor, radiusM, isUltimate, angle);
  // Without a direction there is nothing to align a slash with. The disc, dome and particles have
  // already been spawned by now.
  if (angle === undefined) return;

  // Compared with undefined because 0 is a valid coordinate. If either one is missing, the slash
  // starts at the target.
  const hand =
    casterCoreX === undefined || casterCoreY === undefined ? target : groundPoint(casterCoreX, casterCoreY);
  // The reach grows with the radius up to 3.8 metres, which is reached at a radius of about 4.13.
  const reachM = Math.min(3.8, 0.92 * radiusM);
  const [width, life] = isUltimate ? [1.7, 0.36] : [1.25, 0.26];
  spawnSlashRibbon(
    stage,
    hand.x,
    hand.y + 1.15,
    hand.z,
    angle,
    reachM,
    width * ribbonWidth,
    color,
    life,
    0.22,
  );
  // An ultimate adds a second slash at the target, at right angles to the first and 15 percent
  // longer.
  if (isUltimate)
    spawnSlashRibbon(
      stage,
      x,
      y + 1.35,
      z,
      angle + Math.PI / 2,
      1.15 * reachM,
      1.4 * ribbonWidth,
      secondaryColor,
      0.38,
      -0.32,
    );
}
