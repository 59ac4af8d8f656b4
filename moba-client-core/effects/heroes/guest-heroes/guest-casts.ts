/*
 * Spawns extra or special cast effects for particular heroes, placed from the caster's position.
 * The flourishes are found by hero id in a map and decide for themselves, by slot and projectile
 * launch, whether a cast concerns them; the exported functions are called directly. Nothing is
 * stored here: each call reads the spec, converts the position with groundPoint and hands the
 * shapes to the stage.
 */
import { casterOf, type HeroAbilityVfxSpec, isUltimateCast } from '#client/effects/heroes/hero-ability';
import { BuffParticleShape } from '#client/effects/particles/buff-particle';
import { type EffectStage, groundPoint } from '#client/effects/system/effect-stage';
import { spawnEnergyBeam } from '#client/effects/system/energy-beam';
import { spawnGroundRipple, spawnShockwaveDome } from '#client/effects/system/pooled-shapes';
import { spawnSlashRibbon } from '#client/effects/system/slash-ribbon';
import { TURN } from '#core/kernel/geometry';

type Flourish = (stage: EffectStage, spec: HeroAbilityVfxSpec) => void;

/** By hero id: effects that are added to the normal ones in the hero's colours. */
export const CAST_FLOURISHES: ReadonlyMap<string, Flourish> = new Map([
  ['sujiuli', kindleFoxfires],
  ['lingfeng', raiseGale],
]);

const FOXFIRES = 6;
const GALE_HEX = 0x34f5b8;
const SUN = { amber: 0xd97706, gold: 0xfde047, red: 0xdc2626, lightRed: 0xef4444 };

/**
 * Places the flames every 60 degrees on a circle of radius 1.15. Each velocity is at right angles
 * to its offset, so the flames set off around the caster while they rise: the first one sits at +x
 * and moves toward +z.
 */
function kindleFoxfires(stage: EffectStage, spec: HeroAbilityVfxSpec): void {
  if (!spec.isProjectileLaunch || spec.slot !== 1) return;
  const { x, y, z } = feetOf(spec);
  for (let k = 0; k < FOXFIRES; k += 1) {
    const cos = Math.cos((TURN * k) / FOXFIRES);
    const sin = Math.sin((TURN * k) / FOXFIRES);
    // The two colour pairs alternate, so FOXFIRES should stay even, or two neighbours would match
    // where the circle closes.
    const [colorA, colorB] = k % 2 ? [0x0284c7, 0xbae6fd] : [0xe11d48, 0xfbcfe8];
    const motion = {
      x: x + 1.15 * cos,
      y: y + 1.38,
      z: z + 1.15 * sin,
      vx: -1.8 * sin,
      vy: 0.45,
      vz: 1.8 * cos,
      drag: 1.5,
    };
    const look = {
      sizeStart: 0.46,
      sizeEnd: 0.08,
      opacity: 0.96,
      shape: BuffParticleShape.FLAME,
      addMix: 0.34,
      aspect: 0.72,
    };
    stage.particlesNear(x, z)?.emit({ ...motion, ...look, life: 0.62, colorA, colorB });
  }
}

function raiseGale(stage: EffectStage, spec: HeroAbilityVfxSpec): void {
  const { angle, slot } = spec;
  // The ribbons need a direction, so a cast without an angle shows nothing, not even the dome. An
  // angle of 0 is valid, hence the comparison with undefined.
  if (spec.isProjectileLaunch || angle === undefined) return;
  const { x, y, z } = feetOf(spec);
  if (isUltimateCast(spec)) {
    // The outer ribbons are turned about 19 degrees to either side, and their last argument takes
    // the sign of the offset, so they mirror each other.
    for (const off of [-0.34, 0, 0.34])
      spawnSlashRibbon(stage, x, y + 1.25, z, angle + off, 3.6, 0.68, GALE_HEX, 0.38, 0.6 * off);
  } else if (slot === 1) spawnShockwaveDome(stage, x, z, GALE_HEX, 0.5, 2.75, 0.34, 0.58, y);
}

/** An archer of the sun. All effects are shown at the caster. */
export function spawnHouyiAbilityVfx(stage: EffectStage, spec: HeroAbilityVfxSpec): void {
  const { amber, gold, red, lightRed } = SUN;
  // Without an angle, the directed effects point along angle 0.
  const { slot, angle = 0 } = spec;
  const { x, y, z } = feetOf(spec);
  const particles = stage.particlesNear(x, z);
  if (slot === 0) {
    spawnGroundRipple(stage, x, z, y, amber, 0.45, 1.55, 0.3, 0.52);
    particles?.emitHeroMorphologyBurst('gold', x, y, z, amber, gold, 1.5, false);
  } else if (slot === 1)
    particles?.emitHeroMorphologyBurst('gold', x, y, z, amber, red, 1.6, false, angle, true);
  else if (slot === 2)
    particles?.emitHeroActionSparks('slash', 'gold', x, y + 1.38, z, angle, amber, lightRed, 0.85);
  else {
    // Reached by every slot other than 0, 1 and 2.
    spawnGroundRipple(stage, x, z, y, amber, 0.55, 2.25, 0.36, 0.58);
    spawnSlashRibbon(stage, x, y + 1.28, z, angle, 2.1, 0.26, gold, 0.24);
    particles?.emitHeroMorphologyBurst('flame', x, y, z, red, gold, 2.4, true, angle, true);
  }
}

/**
 * Draws two parallel beams, 26 units to either side of the core. The offset is at right angles to
 * the aim: for a core at (0, 0) and angle 0 they start at (0, -26) and (0, 26) and run 260 units
 * along x.
 */
export function spawnHouyiFlurryTracers(
  stage: EffectStage,
  coreX: number,
  coreY: number,
  angle: number,
): void {
  const cos = Math.cos(angle);
  const sin = Math.sin(angle);
  for (const aside of [-26, 26]) {
    const fromX = coreX - aside * sin;
    const fromY = coreY + aside * cos;
    // The beam takes the flat coordinates and a height, but the sparks need the converted point.
    const { x, y, z } = groundPoint(fromX, fromY, 1.24);
    spawnEnergyBeam(stage, fromX, fromY, 1.24, fromX + 260 * cos, fromY + 260 * sin, 1.24, SUN.gold, 0.13);
    stage
      .particlesNear(x, z)
      ?.emitHeroActionSparks('proj_trail', 'gold', x, y, z, angle, SUN.amber, SUN.gold, 0.95);
  }
}

function feetOf(spec: HeroAbilityVfxSpec) {
  const { x, y } = casterOf(spec);
  return groundPoint(x, y);
}
