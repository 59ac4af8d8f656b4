/*
 * Shows the attacks, skills and model clips of guest heroes as an optional picture plus shapes and
 * particles. Each entry point bundles the hero's palette, position and direction into a
 * PaletteCast, from which the swing and skill functions draw. Clip names are translated into the
 * same calls that match events use, so both look alike. The running effects belong to the base
 * class and progress only while update is called.
 */
import type { Object3D, Vector3 } from 'three';
import { COMMON_SKILLS, swing } from '#client/effects/heroes/guest-heroes/common-skills';
import { resolveNativeHeroVfxPalette } from '#client/effects/heroes/guest-heroes/effect-palettes';
import type { PaletteCast } from '#client/effects/heroes/guest-heroes/palette-bursts';
import { spawnGroundSigil } from '#client/effects/heroes/guest-heroes/palette-pieces';
import { spawnVuzNativeSprite } from '#client/effects/heroes/guest-heroes/sprite-images';
import { VEZORE_SKILLS } from '#client/effects/heroes/guest-heroes/vezore-skills';
import { HeroGpuParticles } from '#client/effects/heroes/point-particles';
import { ahead, type HeroEffectQuality, TimedEffects } from '#client/effects/heroes/timed-effects';

/**
 * Particles in the pool. A quality that is not listed gets 1300.
 */
const CAPACITIES: Partial<Record<HeroEffectQuality, number>> = { low: 750, studio: 1800 };

/** For each skill. `at` is the offset forward and upward. */
const SKILL_SPRITES = [
  [
    {
      slot: 'trail',
      at: [0.6, 1],
      sizeM: 2.2,
      durationSec: 0.48,
      tone: 'primaryHex',
      spinSpeed: 3.4,
      travelDist: 5.2,
    },
  ],
  [
    {
      slot: 'ring',
      at: [0, 0.1],
      sizeM: 3.6,
      durationSec: 0.85,
      tone: 'secondaryHex',
      spinSpeed: 2.1,
      ground: true,
    },
  ],
  [
    {
      slot: 'ring',
      at: [0, 0.12],
      sizeM: 4.4,
      durationSec: 0.56,
      tone: 'primaryHex',
      spinSpeed: -2.8,
      ground: true,
    },
  ],
  [
    {
      slot: 'ult',
      at: [0, 0.14],
      sizeM: 5.8,
      durationSec: 1.15,
      tone: 'primaryHex',
      spinSpeed: 1.6,
      ground: true,
    },
    { slot: 'burst', at: [0, 1.25], sizeM: 3.4, durationSec: 0.65, tone: 'secondaryHex', spinSpeed: -2.2 },
  ],
] as const;

/**
 * The generic names cast1 and cast2 stand for the first skill and the ultimate.
 */
const SKILL_CLIPS: ReadonlyMap<string, number> = new Map(
  Object.entries({ cast_q: 0, cast1: 0, cast_w: 1, cast_e: 2, cast_r: 3, cast2: 3 }),
);

/** One set of effects for all guest heroes, drawn in each hero's colours. */
export class NativeHeroVfx extends TimedEffects {
  /**
   * Flips with each basic attack so that successive swings mirror each other. It is shared by all
   * heroes drawn through this instance.
   */
  private swingToggle = false;

  constructor(parent: Object3D, quality: HeroEffectQuality = 'high') {
    super(
      parent,
      'native_hero_vfx_root',
      new HeroGpuParticles(CAPACITIES[quality] ?? 1300, 'native_hero_gpu_pool'),
    );
  }

  spawnBasicAttack(pos: Vector3, yaw: number, heroId: string, kind: 'normal' | 'crit' = 'normal'): void {
    const cast = this.castOf(pos, yaw, heroId);
    const isCrit = kind === 'crit';
    const [sizeM, tintHex] = isCrit ? [2.1, cast.palette.secondaryHex] : [1.55, cast.palette.primaryHex];
    // Adds nothing for a hero without pictures; the swing below is shown regardless.
    spawnVuzNativeSprite(this, ahead(pos, yaw, 1.15, 1.05), {
      heroId,
      slot: 'burst',
      sizeM,
      durationSec: 0.32,
      tintHex,
    });
    // Flipped before it is used, so the first attack swings with 1 and the second with -1.
    this.swingToggle = !this.swingToggle;
    swing(cast, isCrit, this.swingToggle ? 1 : -1);
  }

  /**
   * Shown at the caster, or at the target for the ultimate. Any slot after the first three is the ultimate.
   */
  spawnSkill(slot: number, pos: Vector3, yaw: number, heroId: string): void {
    const cast = this.castOf(pos, yaw, heroId);
    // This index picks both the sprites and the skill function, so the two skill tables must keep
    // the order of SKILL_SPRITES. Slot 4, for example, has no row and becomes 3.
    const skill = SKILL_SPRITES[slot] ? slot : 3;
    for (const sprite of SKILL_SPRITES[skill]!) {
      // The yaw matters only to a sprite with a travelDist, here the trail of the first skill; the
      // others stay in place.
      const own = { heroId, tintHex: cast.palette[sprite.tone], travelYaw: yaw };
      spawnVuzNativeSprite(this, ahead(pos, yaw, sprite.at[0], sprite.at[1]), { ...sprite, ...own });
    }
    // Matches 'vezore' and 'vezore_red', but not a longer word that merely begins the same way.
    (/^vezore(_|$)/.test(heroId) ? VEZORE_SKILLS : COMMON_SKILLS)[skill]!(cast);
  }

  /**
   * For views that play the model's clips but receive no events from a match. Returns false if the clip has
   * no effect.
   */
  triggerClipVfx(clipName: string, pos: Vector3, yaw: number, heroId: string): boolean {
    const slot = SKILL_CLIPS.get(clipName);
    // Compared with undefined because slot 0 is a valid skill.
    if (slot !== undefined) this.spawnSkill(slot, pos, yaw, heroId);
    else if (/^attack[1-4]$/.test(clipName)) this.spawnBasicAttack(pos, yaw, heroId);
    else if (clipName === 'attack_crit') this.spawnBasicAttack(pos, yaw, heroId, 'crit');
    else if (clipName === 'showcase' || clipName === 'recall')
      spawnGroundSigil(this.castOf(pos, yaw, heroId), pos, [2.2, 1.3, 0.25, 0.9]);
    else return false;
    return true;
  }

  /**
   * The position is cloned, so a caller may go on moving its own vector without shifting effects
   * that still hold the cast.
   */
  private castOf(pos: Vector3, yaw: number, heroId: string): PaletteCast {
    return { vfx: this, heroId, palette: resolveNativeHeroVfxPalette(heroId), pos: pos.clone(), yaw };
  }
}
