/*
 * Declares the records with which the simulation reports what happened in a match. Each event
 * extends `EventHead` with its own literal as `type`, and the `MatchEvent` union joins them, so a
 * check of `type` gives access to the fields of that one kind. Units appear as numeric ids rather
 * than objects, so a reader has to look them up. A new event must also be added to the union,
 * because the two helper types at the end are derived from it.
 */
import type { DamageType, LaneId, PlayTeam, SkillKey, Team, Vec2 } from '#core/model/basics';
import type { DotKind, LethalCauseKind, ShieldType } from '#core/model/damage';
import type { DoctrineAction } from '#core/model/doctrine';
import type { ObjectiveEvidence } from '#core/model/objective-evidence';
import type { DragonElement } from '#core/model/systems';
import type { WardKind } from '#core/model/unit';

/** Fields of every event. */
interface EventHead<Type extends string> {
  type: Type;
  /**
   * Sort by tick first and by `seqInTick` within it: tick 12 with number 4 comes before tick 13
   * with number 0.
   */
  tick: number;
  timeSec: number;
  /** Number within the tick, in order of emission; set by the event bus. */
  seqInTick?: number;
}

// ---------------------------------------------------------------- combat

export interface DamageEvent extends EventHead<'Damage'> {
  /** 0 for damage without a source. */
  sourceId: number;
  targetId: number;
  /** Health lost. */
  amount: number;
  /** Damage after resistances and modifiers, before shields. */
  rawAmount: number;
  /**
   * Completes the sum of a hit: if `rawAmount` is 100 and shields absorb 30, at most 70 is left
   * for `amount`.
   */
  shieldAbsorbed: number;
  damageType: DamageType;
  isCrit: boolean;
  /**
   * Optional flags are undefined when not set, so test them for truth; a comparison with false
   * would miss the absent ones.
   */
  isDoT?: boolean;
  isAutoAttack?: boolean;
  isAbility?: boolean;
  isFountainLaser?: boolean;
  dotKind?: DotKind;
  isExecute?: boolean;
  causeId?: string;
  preHp?: number;
  isMiss?: boolean;
  isInvulnerableBlocked?: boolean;
  isBlockedBySpellShield?: boolean;
}

export interface HealEvent extends EventHead<'Heal'> {
  sourceId: number;
  targetId: number;
  amount: number;
  isVamp?: boolean;
  /**
   * Tells mana from health, since both are reported through the same `amount`. Sums of healing
   * have to check it.
   */
  isMana?: boolean;
  grievousReduced?: boolean;
}

export interface ShieldGainEvent extends EventHead<'ShieldGain'> {
  sourceId: number;
  targetId: number;
  amount: number;
  shieldType: ShieldType;
}

export interface ShieldBreakEvent extends EventHead<'ShieldBreak'> {
  unitId: number;
  /**
   * `ShieldGainEvent` has no such id, so a gain and a break cannot be matched by shield from the
   * events alone.
   */
  shieldId: number;
  shieldType: ShieldType;
}

export type GoldReason =
  | 'minion_lasthit'
  | 'monster_kill'
  | 'hero_kill'
  | 'hero_assist'
  | 'tower_lasthit'
  | 'tower_team'
  | 'turret_plate'
  | 'first_tower_local'
  | 'inhibitor_team'
  | 'dragon_team'
  | 'elder_team'
  | 'baron_team'
  | 'pioneer_team'
  | 'support_tribute'
  | 'ward_kill'
  | 'ambient'
  | 'pve';

export interface GoldEvent extends EventHead<'Gold'> {
  unitId: number;
  amount: number;
  reason: GoldReason;
}

export interface LevelUpEvent extends EventHead<'LevelUp'> {
  unitId: number;
  level: number;
}

export interface KillEvent extends EventHead<'Kill'> {
  /**
   * Null stands for no killer here, whereas `DamageEvent.sourceId` uses 0.
   */
  killerId: number | null;
  victimId: number;
  /**
   * A null killer with one id in this list is still not an execution, because `isExecuted` needs
   * both to be missing.
   */
  assisterIds: number[];
  bountyGold: number;
  isFirstBlood: boolean;
  isShutdown: boolean;
  /** Whether the victim died without a killer or assists. */
  isExecuted: boolean;
  multiKill: number;
  lethalCauseKind: LethalCauseKind;
  lethalCauseId?: string;
  /**
   * Just a number, unlike `CastEvent.slot`, which may be a skill key. Compare with undefined,
   * because slot 0 is falsy.
   */
  lethalSkillSlot?: number;
}

export interface AssistEvent extends EventHead<'Assist'> {
  assisterId: number;
  victimId: number;
  goldAwarded: number;
}

export interface CastEvent extends EventHead<'Cast'> {
  casterId: number;
  /** A skill key, or a number for summoner spells (4, 5) and items (6 and up). */
  slot: SkillKey | number;
  skillId: string;
  x?: number;
  y?: number;
  /**
   * An angle of 0 is a valid direction, so test for undefined rather than for truth.
   */
  angle?: number;
  targetId?: number;
}

export interface MissileSpawnEvent extends EventHead<'MissileSpawn'> {
  missileId: number;
  ownerId: number;
  team: Team;
  key: string;
  x: number;
  y: number;
  vx: number;
  vy: number;
  maxDist: number;
  radius: number;
  targetId?: number;
}

export interface MissileHitEvent extends EventHead<'MissileHit'> {
  missileId: number;
  ownerId: number;
  /** 0 for none. */
  targetId: number;
  x: number;
  y: number;
  /**
   * Includes 'expired', so the event alone does not prove that a unit was struck.
   */
  reason: 'hit' | 'pierced' | 'blocked' | 'expired';
}

/**
 * Repeats the payload of `MissileSpawnEvent` and adds the viewing team, so that side can draw the
 * missile without having received its spawn event.
 */
export interface ProjectileAppearEvent extends EventHead<'ProjectileAppear'> {
  viewerTeam: PlayTeam;
  missileId: number;
  ownerId: number;
  team: Team;
  key: string;
  x: number;
  y: number;
  vx: number;
  vy: number;
  maxDist: number;
  radius: number;
  targetId?: number;
}

// ---------------------------------------------------------------- vision

export interface EnterVisionEvent extends EventHead<'EnterVision'> {
  viewerTeam: PlayTeam;
  unitId: number;
  x: number;
  y: number;
  facing: number;
  hp: number;
  maxHp: number;
  ccMask: number;
}

export interface LeaveVisionEvent extends EventHead<'LeaveVision'> {
  viewerTeam: PlayTeam;
  unitId: number;
  lastX: number;
  lastY: number;
  /**
   * Only 'dead' means that the unit is gone; for the other reasons it still exists out of sight.
   */
  reason: 'dead' | 'fog' | 'bush' | 'stealth';
}

export interface StealthAlertEvent extends EventHead<'StealthAlert'> {
  unitId: number;
  state: 'revealed';
}

export interface CampClearedEvent extends EventHead<'CampCleared'> {
  viewerTeam: PlayTeam;
  campId: string;
  /**
   * May be absent, unlike the time in `InhibitorDestroyEvent`; calculating with it unchecked would
   * give NaN.
   */
  respawnAt?: number;
}

export interface WardDisabledEvent extends EventHead<'WardDisabled'> {
  wardId: number;
  disabled: boolean;
}

// ---------------------------------------------------------------- lanes and jungle

export interface TowerDestroyEvent extends EventHead<'TowerDestroy'> {
  turretId: number;
  mapId: string;
  team: Team;
  killerId: number | null;
}

export interface InhibitorDestroyEvent extends EventHead<'InhibitorDestroy'> {
  inhibitorId: number;
  mapId: string;
  team: Team;
  respawnAt: number;
}

export interface InhibitorRespawnEvent extends EventHead<'InhibitorRespawn'> {
  inhibitorId: number;
  mapId: string;
  team: Team;
}

export type ObjectiveType = 'crab' | 'dragon' | 'elder_dragon' | 'pioneer' | 'baron';

export interface ObjectiveKillEvent extends EventHead<'ObjectiveKill'> {
  objectiveType: ObjectiveType;
  killerId: number | null;
  /**
   * Required even when `killerId` is null, so the objective is credited to a team in either case.
   */
  killerTeam: PlayTeam;
  objectiveUnitId: number;
  lethalCauseId?: string;
  lethalIsSmite?: boolean;
  element?: DragonElement;
  dragonSoulGranted?: DragonElement;
  /** Both are added by the contest tracker. */
  objectivePosition?: Vec2;
  objectiveEvidence?: ObjectiveEvidence;
}

// ---------------------------------------------------------------- world

export interface MinionDoctrineUpdatedEvent extends EventHead<'MinionDoctrineUpdated'> {
  team: PlayTeam;
  actorId: number;
  actorName: string;
  /**
   * A filter for a single lane must accept 'all' too, or it misses orders that cover every lane.
   */
  lane: LaneId | 'all';
  action: DoctrineAction;
  summary: string;
  nextWaveSec: number;
}

export interface WardPlaceEvent extends EventHead<'WardPlace'> {
  wardId: number;
  ownerId: number;
  team: Team;
  wardKind: WardKind;
  x: number;
  y: number;
  maxHp: number;
  stealthInSec: number;
}

export interface WardDestroyEvent extends EventHead<'WardDestroy'> {
  wardId: number;
  team: Team;
  x: number;
  y: number;
  killerId: number | null;
  reason: 'killed' | 'replaced' | 'expired';
  goldAwarded: number;
}

export interface RecallEvent extends EventHead<'Recall'> {
  unitId: number;
  /**
   * Recalls have no id of their own, so a start is matched with its end by `unitId`.
   */
  state: 'start' | 'complete' | 'interrupted';
}

export interface GameOverEvent extends EventHead<'GameOver'> {
  winner: PlayTeam;
  /**
   * Free text, so the compiler cannot check that a reader handles every value.
   */
  reason: string;
}

export interface PingEvent extends EventHead<'Ping'> {
  senderId: number;
  team: Team;
  pingType: number;
  x: number;
  y: number;
  targetId?: number;
}

export interface EmoteEvent extends EventHead<'Emote'> {
  senderId: number;
  team: Team;
  emoteId: number;
}

/** All events of the simulation. */
export type MatchEvent =
  | DamageEvent
  | HealEvent
  | ShieldGainEvent
  | ShieldBreakEvent
  | GoldEvent
  | LevelUpEvent
  | KillEvent
  | AssistEvent
  | CastEvent
  | MissileSpawnEvent
  | MissileHitEvent
  | ProjectileAppearEvent
  | EnterVisionEvent
  | LeaveVisionEvent
  | StealthAlertEvent
  | CampClearedEvent
  | WardDisabledEvent
  | TowerDestroyEvent
  | InhibitorDestroyEvent
  | InhibitorRespawnEvent
  | ObjectiveKillEvent
  | MinionDoctrineUpdatedEvent
  | WardPlaceEvent
  | WardDestroyEvent
  | RecallEvent
  | GameOverEvent
  | PingEvent
  | EmoteEvent;

export type MatchEventType = MatchEvent['type'];
/**
 * `MatchEventOf<'Kill'>` is `KillEvent`; a union of two names gives the union of both interfaces.
 */
export type MatchEventOf<Type extends MatchEventType> = Extract<MatchEvent, { type: Type }>;
