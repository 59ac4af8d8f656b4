import type { WireEventType } from '#shared/wire/wire-enums';

type Types = typeof WireEventType;

/** An event of the match to be displayed. Ids are those of snapshot entities, 0 = none. */
export type WireEvent =
  | WireDamageEvent
  | { type: Types['Crit']; targetId: number; sourceId: number; amount: number; damageType: number }
  | WireKillEvent
  | { type: Types['Assist']; victimId: number; killerId: number; assistIds: number[] }
  | WireCastEvent
  | WireMissileSpawnEvent
  | { type: Types['MissileHit']; missileId: number; targetId: number; reason: number; x: number; y: number }
  | WireWardPlaceEvent
  | WireWardDestroyEvent
  | WireObjectiveKillEvent
  | WireTowerDestroyEvent
  | { type: Types['LevelUp']; entityId: number; level: number }
  | { type: Types['Gold']; entityId: number; amount: number; reason: number; x: number; y: number }
  | WirePingEvent
  /** `phase` is a `RecallPhase`. */
  | { type: Types['Recall']; entityId: number; phase: number; x: number; y: number }
  /** `winner` is a `WireTeam`, `reason` a `GameOverReason`; the time is in tenths of a second. */
  | { type: Types['GameOver']; winner: number; reason: number; durationDeci: number }
  | WireHealEvent
  | { type: Types['Emote']; senderId: number; emoteId: number };

export type WireEventOf<Type extends WireEventType> = Extract<WireEvent, { type: Type }>;

export interface WireEventRecord {
  /** Number of the event, counted by the host from 1. */
  eventSeq: number;
  tick: number;
  event: WireEvent;
}

export interface WireDamageEvent {
  type: Types['Damage'];
  targetId: number;
  sourceId: number;
  amount: number;
  /** `WireDamageType`. */
  damageType: number;
  /** `DamageFlags`. */
  flags: number;
}

export interface WireKillEvent {
  type: Types['Kill'];
  victimId: number;
  killerId: number;
  multiKill: number;
  streak: number;
  /** `KillFlags`. */
  flags: number;
  /** (0, 0) if the receiver may not know the position. */
  x: number;
  y: number;
}

export interface WireCastEvent {
  type: Types['Cast'];
  casterId: number;
  /** Slot + 1 for skills, else `castWireId` of the summoner spell or item. */
  skillId: number;
  slot: number;
  x: number;
  y: number;
  angle: number;
}

export interface WireMissileSpawnEvent {
  type: Types['MissileSpawn'];
  missileId: number;
  ownerId: number;
  /** 1 turret shot, 2 minion shot, 3 basic attack, else template + 10, style << 8 and radius / 8 << 11. */
  vfxId: number;
  x: number;
  y: number;
  angle: number;
  speed: number;
  maxRange: number;
  /** Only for homing missiles. */
  targetId?: number;
}

export interface WireWardPlaceEvent {
  type: Types['WardPlace'];
  wardId: number;
  ownerId: number;
  /** `WireWardKind`. */
  wardKind: number;
  team: number;
  x: number;
  y: number;
}

export interface WireWardDestroyEvent {
  type: Types['WardDestroy'];
  wardId: number;
  killerId: number;
  /** `WardDestroyReason`. */
  reason: number;
  gold: number;
  x: number;
  y: number;
}

export interface WireObjectiveKillEvent {
  type: Types['ObjectiveKill'];
  /** `ObjectiveKind`. */
  objectiveKind: number;
  /** Team of the killer. */
  team: number;
  killerId: number;
  /** `ObjectiveContestFlags`. */
  subKind: number;
  x: number;
  y: number;
}

/** What an inhibitor has as its tier, beside those of turrets. */
export const INHIBITOR_TIER = 4;

export interface WireTowerDestroyEvent {
  type: Types['TowerDestroy'];
  towerId: number;
  /** Team of the destroyed structure. */
  team: number;
  killerId: number;
  /** 0 top, 1 middle, 2 bottom. */
  lane: number;
  /** 1 to 3 for turrets from the outside in, 4 for an inhibitor, 5 for a nexus turret. */
  tier: number;
  x: number;
  y: number;
}

export interface WirePingEvent {
  type: Types['Ping'];
  senderId: number;
  pingType: number;
  flags: number;
  x: number;
  y: number;
  targetId: number;
}

export interface WireHealEvent {
  type: Types['Heal'];
  targetId: number;
  sourceId: number;
  amount: number;
  /** `HealFlags`. */
  flags: number;
}
