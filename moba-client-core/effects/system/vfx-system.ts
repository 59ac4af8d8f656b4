import type { Scene, Texture } from 'three';
import { HeroEffects } from '#client/effects/heroes/hero-effects';
import { BuffParticleSystem } from '#client/effects/particles/buff-particle-system';
import { EffectStage } from '#client/effects/system/effect-stage';
import type { QualityName } from '#client/render/quality-presets';

/** The effects of one 3D view. */
export class VfxSystem {
  readonly stage: EffectStage;
  readonly heroes: HeroEffects;

  constructor(
    scene: Scene,
    quality: QualityName = 'high',
    _envMap: Texture | null = null,
    billboards?: BuffParticleSystem,
  ) {
    this.stage = new EffectStage(scene, quality, billboards ?? new BuffParticleSystem(scene, quality));
    this.heroes = new HeroEffects(this.stage);
  }
}
