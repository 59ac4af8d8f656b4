import type { AttackInstance } from '#core/model/auto-attacks';
import { type DamageType, type ResourceType, SKILL_KEYS, type SkillKey, type Vec2 } from '#core/model/basics';
import type { RunePage } from '#core/model/runes';
import type { SkillSlotState, Unit } from '#core/model/unit';
import type { RangeType, StatModifiers, UnitBaseStats } from '#core/model/unit-stats';
import type { World } from '#core/model/world-api';

// A hero's statistics, four skills and passive. Definitions are created once per hero id and shared by all
// worlds of the process. They are therefore read-only, and their hooks must store match state on the unit,
// never in a closure.

/** Used where no hero is chosen or known. */
export const DEFAULT_HERO_ID = 'pk_jianxian';

export interface HeroDefinition {
  readonly id: string;
  readonly name: string;
  readonly title: string;
  readonly roles: readonly string[];
  readonly resourceType: ResourceType;
  /** Values at level 1 and their growth per level. */
  readonly baseStats: UnitBaseStats;
  readonly skills: Readonly<Record<SkillKey, SkillDefinition>>;
  readonly passive?: HeroPassive | undefined;
  readonly defaultSpells: readonly [string, string];
  readonly defaultRunePage?: RunePage | undefined;
  /** Form in which a new unit starts; "default" when absent. */
  readonly defaultForm?: string | undefined;
  /** Attack profiles by form id. */
  readonly forms?: Readonly<Record<string, HeroForm>> | undefined;
  /** Skills that replace Q, W and E in a form; R never changes. */
  readonly formSkills?: Readonly<Record<string, FormSkills>> | undefined;
}

export type FormSkills = Readonly<Record<Exclude<SkillKey, 'R'>, SkillDefinition>>;

/** What the hero casts from a slot in that form. */
export function skillOfForm(
  hero: HeroDefinition | undefined,
  formId: string | undefined,
  slot: number,
): SkillDefinition | undefined {
  const key = SKILL_KEYS[slot];
  if (!hero || !key) return undefined;
  const ofForm = key !== 'R' && formId !== undefined ? hero.formSkills?.[formId]?.[key] : undefined;
  return ofForm ?? hero.skills[key];
}

/** Items give mana to every hero, even to those who have no use for it. */
export function resourceMaximum(
  { maxMp }: { maxMp: number },
  hero: { readonly resourceType?: string } | undefined,
): number {
  return hero?.resourceType === 'none' ? 0 : maxMp;
}

export interface HeroForm {
  readonly id: string;
  readonly rangeType: RangeType;
  readonly attackRange: number;
  readonly projectileSpeed: number;
  readonly attackWindupPct: number;
  readonly modifiers?: StatModifiers | undefined;
}

export type SkillTargetType =
  'enemyUnit' | 'allyUnit' | 'anyUnit' | 'self' | 'none' | 'direction' | 'ground' | 'vector';

/**
 * What happens if the target point is out of range at the end of the windup: it is moved to the edge of the
 * range, or the cast is cancelled.
 */
export type GroundPointPolicy = 'clamp' | 'cancel';

/** The skill of one slot. Absent flags are false. Lists per rank use their last entry for higher ranks. */
export interface SkillDefinition {
  /**
   * Must be unique among all heroes, because the keys of its damage, buffs, shields and crowd control
   * contain it.
   */
  readonly id: string;
  readonly slot: SkillKey;
  readonly name: string;
  readonly maxRank?: number | undefined;

  readonly targetType: SkillTargetType;
  /** A range for all ranks or one per rank; without it, range is not checked. */
  readonly castRange?: number | readonly number[] | undefined;
  readonly groundPointPolicy?: GroundPointPolicy | undefined;
  /** Targets the caster itself if no other target is given. */
  readonly selfTargetByDefault?: boolean | undefined;
  readonly indicator?: SkillIndicator | undefined;
  /** Key of the warning area shown during the windup. */
  readonly windupZoneKey?: string | undefined;

  /** Seconds between the start of the cast and its commit. */
  readonly castTime: number;
  readonly recovery?: number | undefined;
  /** Delay after the commit from which a move or attack order cancels the recovery. */
  readonly moveCancelableAfter?: number | undefined;
  readonly skillCancelableBy?: readonly SkillKey[] | undefined;
  readonly cancelable?: boolean | undefined;
  /** If false, casting does not interrupt a running attack. */
  readonly interruptsAA?: boolean | undefined;
  readonly moveCancelResetsAA?: boolean | undefined;

  readonly cooldown: readonly number[];
  readonly cost: readonly number[];
  readonly costType?: string | undefined;
  readonly ignoreCdr?: boolean | undefined;

  /** Using Flash during the windup does not cancel the cast; it then starts from the new position. */
  readonly flashBufferable?: boolean | undefined;
  readonly castableWhileDashing?: boolean | undefined;
  readonly castableWhileCC?: boolean | undefined;
  readonly canCastWhileSilenced?: boolean | undefined;
  readonly isMobility?: boolean | undefined;
  readonly isEscapeMobility?: boolean | undefined;
  readonly isFormSwitch?: boolean | undefined;
  readonly resetsAA?: boolean | undefined;
  readonly revealsFromBush?: boolean | undefined;
  /** Seconds after the commit in which the caster may double-cast. */
  readonly opensDoublecastWindowSec?: number | undefined;
  readonly doublecastable?: boolean | undefined;
  readonly doublecastFollowup?: boolean | undefined;

  /** Executes the skill; its cost is paid and its cooldown started before. */
  readonly onCommit: (ctx: SkillCommitContext) => void;
  /** Returns false if the skill must not be cast at that target now. */
  readonly canCast?: ((ctx: SkillCommitContext) => boolean) | undefined;
}

export type SkillIndicatorShape =
  'line' | 'cone' | 'selfAoe' | 'target' | 'circle' | 'rect' | 'ring' | 'global';

/** The aiming shape for the client and bots; the simulation does not use it. */
export interface SkillIndicator {
  readonly shape: SkillIndicatorShape;
  readonly range?: number | undefined;
  readonly width?: number | undefined;
  readonly radius?: number | undefined;
  /** Full opening angle. */
  readonly coneAngleRad?: number | undefined;
}

/** Passed to the hooks of a skill. */
export interface SkillCommitContext {
  world: World;
  caster: Unit;
  skill: SkillSlotState;
  def: SkillDefinition;
  /** At least 1. */
  rank: number;
  targetId?: number | undefined;
  /** The final target point: the target's position, or the aimed point limited to the range. */
  targetPos?: Vec2 | undefined;
  targetPos2?: Vec2 | undefined;
  /** The final direction, in which the caster already faces. */
  angle: number;
}

/** Hooks of a hero's passive, called by the world at fixed points of a tick. */
export interface HeroPassive {
  readonly id: string;
  readonly name: string;
  /** Called once when the hero is created, not after respawns. */
  readonly onSpawn?: ((world: World, hero: Unit) => void) | undefined;
  /** Called after the cost is paid, before the "Cast" event and the skill's effect. */
  readonly onCast?: ((world: World, hero: Unit, slot: SkillKey) => void) | undefined;
  readonly onDeadTick?: ((world: World, hero: Unit, dt: number) => void) | undefined;
  readonly onTick?: ((world: World, hero: Unit, dt: number) => void) | undefined;
  /** An auto attack landed. */
  readonly onHit?: ((world: World, attacker: Unit, target: Unit, attack: AttackInstance) => void) | undefined;
  /** Magic damage that `onHit` adds to every attack, for estimates. */
  readonly magicPerHit?: ((attacker: Unit) => number) | undefined;
  /** The hero dealt damage directly, not through a reaction. */
  readonly onDamage?:
    | ((world: World, source: Unit, target: Unit, amount: number, type: DamageType) => void)
    | undefined;
  /** The hero took damage directly, not through a reaction. */
  readonly onTakeDamage?:
    | ((world: World, target: Unit, source: Unit, amount: number, type: DamageType) => void)
    | undefined;
  /** The hero got the last hit on an enemy minion or jungle monster. */
  readonly onKill?: ((world: World, killer: Unit, victim: Unit) => void) | undefined;
  /** The hero killed an enemy hero or assisted. */
  readonly onTakedown?: ((world: World, hero: Unit, victim: Unit, isKiller: boolean) => void) | undefined;
}
