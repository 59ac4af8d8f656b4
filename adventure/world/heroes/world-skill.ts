import type { PveCc } from '#adventure/common/pve-records';
import type { SkillKey } from '#core/model/basics';

export type WorldSkillKind =
  'skillshot' | 'cone_volley' | 'dash' | 'aoe_ground' | 'aoe_self' | 'targeted' | 'buff_heal';

/** Used if the skill's behaviour does not determine the kind. */
export const KIND_BY_SLOT = { Q: 'skillshot', W: 'dash', E: 'aoe_self', R: 'aoe_ground' } as const;

/**
 * A summary of a skill for aiming, display and style points. Its effects are simulated by the sandbox. Units
 * are metres and seconds.
 */
export interface WorldSkill {
  readonly slot: SkillKey;
  readonly id: string;
  readonly nameZh: string;
  readonly nameEn: string;
  readonly descZh: string;
  readonly kind: WorldSkillKind;
  readonly cooldownSec: number;
  readonly manaCost: number;
  readonly rangeM: number;
  readonly radiusM: number;
  readonly widthM: number;
  readonly projectileSpeed: number;
  readonly volleyCount: number;
  readonly dashDistanceM: number;
  readonly damageMult: number;
  readonly damageType: 'magic' | 'physical';
  readonly cc: PveCc;
  readonly ccDurationSec: number;
  readonly healPctMaxHp: number;
  readonly shieldPctMaxHp: number;
  readonly buffSpeedPct: number;
  readonly buffDurationSec: number;
  readonly color: string;
  readonly vfxShape: string;
  /** Whether a flash directly after this skill counts as a special combination. */
  readonly flashBufferable: boolean;
  /** 1 for a skill without a recast. */
  readonly recastStages: number;
  readonly recastWindowSec: number;
  readonly recastNamesZh?: readonly string[];
  readonly resetsAutoAttack: boolean;
  readonly deploysBanner?: boolean;
  readonly transformsStance?: boolean;
}
