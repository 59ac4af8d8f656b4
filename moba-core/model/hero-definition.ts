import type { AttackInstance } from '#core/model/auto-attacks';
import type { DamageType, ResourceType, SkillKey, Vec2 } from '#core/model/basics';
import type { RunePage } from '#core/model/runes';
import type { SkillSlotState, Unit } from '#core/model/unit';
import type { RangeType, StatModifiers, UnitBaseStats } from '#core/model/unit-stats';
import type { World } from '#core/model/world-api';

// What a hero is: its statistics, its four skills and its passive. Definitions are built once per
// hero id and shared by every world of the process, so they are read-only and their hooks keep all
// match state on the unit, never in a closure.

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
  /** Skills that take the place of Q, W and E in a form; R never changes. */
  readonly formSkills?: Readonly<Record<string, FormSkills>> | undefined;
}

export type FormSkills = Readonly<Record<Exclude<SkillKey, 'R'>, SkillDefinition>>;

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

/** A ground point out of range at commit is moved onto the range circle, or drops the cast. */
export type GroundPointPolicy = 'clamp' | 'cancel';

/** One skill of one slot. Absent flags count as false; lists by rank repeat their last entry. */
export interface SkillDefinition {
  /** Unique among all heroes: damage, buff, shield and crowd-control keys are made from it. */
  readonly id: string;
  readonly slot: SkillKey;
  readonly name: string;
  readonly maxRank?: number | undefined;

  readonly targetType: SkillTargetType;
  /** One range, or one per rank; no range test is made without it. */
  readonly castRange?: number | readonly number[] | undefined;
  readonly groundPointPolicy?: GroundPointPolicy | undefined;
  /** Falls to the caster itself when no other target is given. */
  readonly selfTargetByDefault?: boolean | undefined;
  readonly indicator?: SkillIndicator | undefined;
  /** Key of the warning area that the world shows while the cast winds up. */
  readonly windupZoneKey?: string | undefined;

  /** Seconds between the start of the cast and its commit. */
  readonly castTime: number;
  readonly recovery?: number | undefined;
  /** From this long after the commit on, a move or attack order ends the recovery. */
  readonly moveCancelableAfter?: number | undefined;
  readonly skillCancelableBy?: readonly SkillKey[] | undefined;
  readonly cancelable?: boolean | undefined;
  /** False: casting it leaves a running auto attack alone. */
  readonly interruptsAA?: boolean | undefined;
  readonly moveCancelResetsAA?: boolean | undefined;

  readonly cooldown: readonly number[];
  readonly cost: readonly number[];
  readonly costType?: string | undefined;
  readonly ignoreCdr?: boolean | undefined;

  /** A flash during the windup keeps the cast, which then commits from the new place. */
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

  /** Carries the skill out; cost and cooldown are already paid. */
  readonly onCommit: (ctx: SkillCommitContext) => void;
  /** False: the skill must not be cast at that target now. */
  readonly canCast?: ((ctx: SkillCommitContext) => boolean) | undefined;
}

export type SkillIndicatorShape =
  'line' | 'cone' | 'selfAoe' | 'target' | 'circle' | 'rect' | 'ring' | 'global';

/** Aiming shape for the client and the bots; the simulation takes no notice of it. */
export interface SkillIndicator {
  readonly shape: SkillIndicatorShape;
  readonly range?: number | undefined;
  readonly width?: number | undefined;
  readonly radius?: number | undefined;
  /** Full opening angle. */
  readonly coneAngleRad?: number | undefined;
}

/** What the hooks of a skill are told about its cast. */
export interface SkillCommitContext {
  world: World;
  caster: Unit;
  skill: SkillSlotState;
  def: SkillDefinition;
  /** At least 1. */
  rank: number;
  targetId?: number | undefined;
  /** The resolved point: the target unit's position, or the point clamped to the range. */
  targetPos?: Vec2 | undefined;
  targetPos2?: Vec2 | undefined;
  /** The resolved facing, to which the caster has already turned. */
  angle: number;
}

/** Hooks of a hero's passive; the world calls them at fixed points of a tick. */
export interface HeroPassive {
  readonly id: string;
  readonly name: string;
  /** Once, at the end of spawning; not on a respawn. */
  readonly onSpawn?: ((world: World, hero: Unit) => void) | undefined;
  /** A skill's cost was paid; comes before the "Cast" event and the skill's own effect. */
  readonly onCast?: ((world: World, hero: Unit, slot: SkillKey) => void) | undefined;
  readonly onDeadTick?: ((world: World, hero: Unit, dt: number) => void) | undefined;
  readonly onTick?: ((world: World, hero: Unit, dt: number) => void) | undefined;
  /** An auto attack landed. */
  readonly onHit?: ((world: World, attacker: Unit, target: Unit, attack: AttackInstance) => void) | undefined;
  /** Magic damage that `onHit` adds to every attack, for whoever reckons with it beforehand. */
  readonly magicPerHit?: ((attacker: Unit) => number) | undefined;
  /** The hero dealt damage that was no proc. */
  readonly onDamage?:
    | ((world: World, source: Unit, target: Unit, amount: number, type: DamageType) => void)
    | undefined;
  /** The hero took damage that was no proc. */
  readonly onTakeDamage?:
    | ((world: World, target: Unit, source: Unit, amount: number, type: DamageType) => void)
    | undefined;
  /** Last hit on an enemy minion or a jungle monster. */
  readonly onKill?: ((world: World, killer: Unit, victim: Unit) => void) | undefined;
  /** An enemy hero died by this hero's hand or with its help. */
  readonly onTakedown?: ((world: World, hero: Unit, victim: Unit, isKiller: boolean) => void) | undefined;
}
