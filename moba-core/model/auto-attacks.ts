import type { Team, Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { RangeType } from '#core/model/unit-stats';

/** A unit's `autoAttack`: the timing of its attacks, and the orders that control them. */
export interface AutoAttackState {
  phase: 'idle' | 'windup' | 'backswing';
  /** Seconds left of the windup or backswing. */
  phaseRemaining: number;
  /** Seconds until a new windup may start. */
  cooldownRemaining: number;
  targetId: number | null;
  /** What the unit attacked before a taunt chose its target; undefined if none has. */
  targetBeforeTaunt: number | null | undefined;
  /** Length of one attack in seconds: windup plus backswing. */
  totalAttackPeriod: number;
  windupDuration: number;
  /** Attack speed for which the current timing was calculated; 0 before the first attack. */
  asAtCommit: number;
  /** Windups started so far. */
  attackSeq: number;

  // The fields below are managed by the order handling; attack timing ignores them.
  attackMovePos: Vec2 | null;
  attackMoveChampionsOnly: boolean;
  attackMoveNearestToSelf: boolean;
  holding: boolean;
  /** Keep attacking the ordered target. */
  sticky: boolean;
  /** Attack the ordered target only while it is in range, without following it. */
  noChase: boolean;
  /** Whom the unit was told to follow and attack, and where it last saw that target. */
  lastSeen: LastSeen | null;
}

export interface LastSeen extends Vec2 {
  targetId: number;
  /** Once the unit is there, it waits this long for the target to show up again. */
  untilSec?: number;
}

/** One attack that was carried out, with everything its hit needs to know when it lands later. */
export interface AttackInstance {
  id: number;
  attackerId: number;
  targetId: number;
  attackerRangeType: RangeType;
  /** Rolled when the attack is carried out, not when it lands. */
  isCrit: boolean;
  baseDamage: number;
  damageType: 'physical' | 'magical';
  bonusMagicDamage: number;
  bonusPhysicalDamage: number;
  bonusTrueDamage: number;
  appliesLifeSteal: boolean;
  splashRadius?: number;
  splashMagicDamage?: number;
  /** The attack's missile passes through barriers. */
  nonBlockable?: boolean;
  tags: string[];
}

/** Called when an attack is carried out or interrupted; the world decides what follows. */
export interface AutoAttackCallbacks {
  getUnit(id: number): Unit | undefined;
  isTargetVisible(team: Team, target: Unit): boolean;
  onBushAttackCommit(attacker: Unit, target: Unit): void;
  onBlindMiss(attacker: Unit, target: Unit): void;
  onMeleeCommit(attacker: Unit, target: Unit, instance: AttackInstance): void;
  onRangedCommit(attacker: Unit, target: Unit, instance: AttackInstance): void;
  onAttackWindupStart?(attacker: Unit, target: Unit): void;
}
