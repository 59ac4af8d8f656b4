import type { Object3D, Vector3 } from 'three';
import {
  createUnitAuraState,
  type JianxianAuraInput,
  type JianxianUnitAuraState,
  type Lasting,
  raiseBastion,
  unleashStorm,
} from '#client/effects/heroes/jianxian/bastion-and-storm';
import { drawSeal, dropSword } from '#client/effects/heroes/jianxian/falling-sword';
import { burstQi, gatherQi, raiseSword, strike } from '#client/effects/heroes/jianxian/sword-strokes';
import { HeroGpuParticles } from '#client/effects/heroes/point-particles';
import {
  ahead,
  type HeroEffectQuality,
  LONGEST_EFFECT_STEP_SEC,
  TimedEffects,
} from '#client/effects/heroes/timed-effects';
import type { CastKind } from '#client/effects/heroes/tracked-casts';
import { freeEffect } from '#client/effects/system/effect-pool';
import { clamp } from '#core/kernel/geometry';

type ByQuality = Partial<Record<HeroEffectQuality, number>>;

const CAPACITIES: ByQuality = { low: 320, medium: 600, studio: 1600 };
const PARTICLE_MULTS: ByQuality = { low: 0.55, medium: 0.8 };
/** Auras that were not shown for this long are released. */
const AURA_KEPT_SEC = 2;

/**
 * The effects of the sword saint: crimson and golden slashes, a ring of shields, a storm of blades, and a
 * sword that falls from the sky.
 */
export class JianxianVfx extends TimedEffects {
  private readonly unitAuras = new Map<number | undefined, JianxianUnitAuraState>();
  private particleMult: number;
  isEnemy = false;

  constructor(parent: Object3D, quality: HeroEffectQuality = 'high') {
    const pool = new HeroGpuParticles(CAPACITIES[quality] ?? 1000, 'pk_jianxian_gpu_particles');
    super(parent, 'pk_jianxian_vfx_group', pool);
    this.particleMult = PARTICLE_MULTS[quality] ?? 1;
  }

  override setQuality(quality: HeroEffectQuality): void {
    super.setQuality(quality);
    this.particleMult = PARTICLE_MULTS[quality] ?? 1;
  }

  override getActiveEffectCount(): number {
    return super.getActiveEffectCount() + this.unitAuras.size;
  }

  count(most: number): number {
    return Math.round(most * this.particleMult);
  }

  spawnWindupVfx(
    kind: CastKind,
    position: Vector3,
    yaw: number,
    targetPos = ahead(position, yaw, 2.2),
  ): void {
    if (kind === 'AA') raiseSword(this, position, yaw);
    else if (kind === 'R') drawSeal(this, targetPos.clone().setY(position.y));
    else gatherQi(this, position, kind);
  }

  /** Step 2 is the backhand, and steps from 3 on are the finisher. */
  spawnBasicAttack(position: Vector3, yaw: number, comboStep = 1): void {
    strike(this, position, yaw, comboStep);
  }

  spawnSkillQ(position: Vector3, yaw: number, followObject?: Object3D): void {
    burstQi(this, position, yaw, followObject);
  }

  spawnSkillW(position: Vector3, options: Lasting = {}): void {
    raiseBastion(this, position, options);
  }

  spawnSkillE(position: Vector3, options: Lasting & { radiusM?: number } = {}): void {
    unleashStorm(this, position, options);
  }

  /** `position` is the point that the sword hits. */
  spawnSkillR(position: Vector3, yaw: number): void {
    dropSword(this, position, yaw);
  }

  /** For views that play the model's clips but receive no events from a match. */
  triggerClipVfx(
    clipName: string,
    position: Vector3,
    yaw: number,
    targetPos?: Vector3,
    followObject?: Object3D,
  ): void {
    const clip = clipName.toLowerCase();
    if (/^attack[123]$/.test(clip)) this.spawnBasicAttack(position, yaw, Number(clip.at(-1)));
    else if (clip === 'cast_q') this.spawnSkillQ(position, yaw, followObject);
    else if (clip === 'cast_w') this.spawnSkillW(position, { durationSec: 2.2, followObject });
    else if (clip === 'cast_e') this.spawnSkillE(position, { followObject });
    else if (clip === 'cast_r') this.spawnSkillR(targetPos ?? ahead(position, yaw, 2.4), yaw);
  }

  /** Called every frame for each unit that may have an aura. */
  syncUnitAura(unitKey: number | undefined, position: Vector3, input: JianxianAuraInput): void {
    let aura = this.unitAuras.get(unitKey);
    if (input.spinning || input.courageActive) {
      aura ??= createUnitAuraState(this);
      this.unitAuras.set(unitKey, aura);
      aura.lastSeenSec = this.elapsedSec;
    }
    aura?.show(position, input, clamp(input.dtSec, 0.001, LONGEST_EFFECT_STEP_SEC));
  }

  override update(dtSec: number): void {
    // The frames leave out heroes who are out of sight, so nobody hides their auras.
    for (const { groups, lastSeenSec } of this.unitAuras.values())
      if (lastSeenSec < this.elapsedSec) for (const group of groups) group.visible = false;
    super.update(dtSec);
    this.dropAurasBefore(this.elapsedSec - AURA_KEPT_SEC);
  }

  override clear(): void {
    super.clear();
    this.dropAurasBefore(Infinity);
  }

  private dropAurasBefore(timeSec: number): void {
    for (const [key, { groups, lastSeenSec }] of this.unitAuras) {
      if (lastSeenSec >= timeSec) continue;
      groups.forEach(freeEffect);
      this.unitAuras.delete(key);
    }
  }
}
