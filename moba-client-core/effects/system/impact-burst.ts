/*
 * Composes the impact of a skill shot from pooled shapes and particles. One hero id has a fixed
 * look and returns early, while other heroes take their colours and particle shape from their
 * profile. In both cases the decal's rim tells friend from foe and its fill belongs to the hero.
 */
import { getHeroVfxProfile } from '#client/effects/heroes/hero-effect-profiles';
import { type EffectStage, groundPoint } from '#client/effects/system/effect-stage';
import {
  spawnGroundDecal,
  spawnGroundRipple,
  spawnShockwaveDome,
  spawnSkyPillar,
} from '#client/effects/system/pooled-shapes';
import type { Team } from '#core/model/basics';

const SMALLEST_M = 1.6;
const FROST = { heroId: 'sushuang', color: 0x38bdf8, bright: 0xe0f2fe, fillColor: 0x0284c7 };

/** Shown where a hero's skill shot has hit. */
export function spawnProjectileImpactBurst(
  stage: EffectStage,
  coreX: number,
  coreY: number,
  heroId: string,
  team: Team,
  radiusCore = 220,
  strong = true,
): void {
  const { x, y, z } = groundPoint(coreX, coreY);
  // A hundred map units make one metre. The default of 220 gives 2.2 m, while 100 would be raised
  // to 1.6 m.
  const radius = Math.max(SMALLEST_M, radiusCore / 100);
  const disc = { x, y, z, rimColor: stage.rimColorOf(team), endScale: radius };
  const particles = stage.particlesNear(x, z);
  if (heroId === FROST.heroId) {
    const { color, bright, fillColor } = FROST;
    // This look is the same for strong and weak hits. The ripple in the team colour reaches the
    // full radius, the one in the hero's colour 82 % of it.
    spawnGroundRipple(stage, x, z, y, disc.rimColor, 0.4, radius, 0.45, 0.62);
    spawnGroundRipple(stage, x, z, y, color, 0.25, 0.82 * radius, 0.36, 0.54);
    spawnGroundDecal(stage, { ...disc, fillColor, startScale: 0.35 * radius, life: 0.55, spinSpeed: 2.2 });
    particles?.emitHeroMorphologyBurst('frost', x, y, z, color, bright, radius, true);
    return;
  }
  const { color, secondaryColor, morphology } = getHeroVfxProfile(heroId);
  const life = strong ? 0.95 : 0.55;
  const [domeSec, domeOpacity] = strong ? [0.44, 0.28] : [0.3, 0.18];
  spawnGroundDecal(stage, { ...disc, fillColor: color, startScale: 0.3 * radius, life, spinSpeed: 2.6 });
  spawnShockwaveDome(stage, x, z, color, 0.25 * radius, 1.12 * radius, domeSec, domeOpacity, y);
  if (strong) spawnSkyPillar(stage, x, z, color, 0.18 * radius, 0.4, y, 0.22);
  particles?.emitHeroMorphologyBurst(morphology, x, y, z, color, secondaryColor, radius, strong);
}
