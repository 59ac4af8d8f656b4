import type { Team, Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { RangeType } from '#core/model/unit-stats';

/** A unit's `autoAttack`: timing of its attacks, and the orders that steer them. */
export interface AutoAttackState {
  phase: 'idle' | 'windup' | 'backswing';
  /** Seconds left of the windup or backswing. */
  phaseRemaining: number;
  /** Seconds until a new windup may start. */
  cooldownRemaining: number;
  targetId: number | null;
  /** Length of one attack in seconds: windup plus backswing. */
  totalAttackPeriod: number;
  windupDuration: number;
  /** Attack speed when the current timing was fixed; 0 before the first attack. */
  asAtCommit: number;
  /** Windups started so far. */
  attackSeq: number;

  // The orders below are kept here by the order handling; the timing ignores them.
  attackMovePos: Vec2 | null;
  attackMoveChampionsOnly: boolean;
  attackMoveNearestToSelf: boolean;
  holding: boolean;
  /** Keep the ordered target. */
  sticky: boolean;
  /** Attack the ordered target only while it is in reach, without walking after it. */
  noChase: boolean;
}

/** One committed attack: what a hit needs to know however late it arrives. */
export interface AttackInstance {
  id: number;
  attackerId: number;
  targetId: number;
  attackerRangeType: RangeType;
  /** Rolled when the attack commits, not when it lands. */
  isCrit: boolean;
  baseDamage: number;
  damageType: 'physical' | 'magical';
  bonusMagicDamage: number;
  bonusPhysicalDamage: number;
  bonusTrueDamage: number;
  appliesLifeSteal: boolean;
  splashRadius?: number;
  splashMagicDamage?: number;
  /** The attack's missile passes line barriers. */
  nonBlockable?: boolean;
  tags: string[];
}

/** What a committed attack does is the world's business; these tell it. */
export interface AutoAttackCallbacks {
  getUnit(id: number): Unit | undefined;
  isTargetVisible(team: Team, target: Unit): boolean;
  onBushAttackCommit(attacker: Unit, target: Unit): void;
  onBlindMiss(attacker: Unit, target: Unit): void;
  onMeleeCommit(attacker: Unit, target: Unit, instance: AttackInstance): void;
  onRangedCommit(attacker: Unit, target: Unit, instance: AttackInstance): void;
  onAttackWindupStart?(attacker: Unit, target: Unit): void;
}
