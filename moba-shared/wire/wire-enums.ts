import { PingKind } from '#core/model/unit-command';
/**
 * Numbers of the network format. External game servers and stored replays use them as well, so existing
 * values must never be changed or reordered.
 */

/** Version sent in the client's first message. */
export const HELLO_VERSION = 2;
export const MAX_BATCH_COMMANDS = 8;

export const WireCommandType = {
  Move: 1,
  AttackUnit: 2,
  AttackMove: 3,
  Stop: 4,
  Hold: 5,
  Cast: 6,
  LevelUp: 7,
  UseItem: 8,
  Buy: 9,
  Sell: 10,
  Undo: 11,
  Recall: 12,
  Ping: 13,
  Emote: 14,
  BuyWard: 15,
  SwapItem: 16,
  Surrender: 17,
  Activity: 18,
} as const;
export type WireCommandType = ValueOf<typeof WireCommandType>;

export const CastTargetKind = { Self: 0, Unit: 1, Point: 2, Direction: 3, Vector: 4 } as const;
export type CastTargetKind = ValueOf<typeof CastTargetKind>;

/** Result of a command. Local hosts only report refused commands. */
export const CmdRejectCode = {
  Ok: 0,
  SeqOld: 1,
  RateLimited: 2,
  Dead: 3,
  InvalidState: 4,
  Cooldown: 5,
  NoResource: 6,
  NoTarget: 7,
  NotVisible: 8,
  OutOfRange: 9,
  BadArg: 10,
  NotLearned: 11,
  NoPoints: 12,
  NotInShop: 13,
  NoGold: 14,
  InvFull: 15,
  NotOwned: 16,
  UndoEmpty: 17,
  WardLimit: 18,
  ForbiddenMode: 19,
  PingLimit: 20,
} as const;
export type CmdRejectCode = ValueOf<typeof CmdRejectCode>;

export const WireEventType = {
  Damage: 0,
  Crit: 1,
  Kill: 2,
  Assist: 3,
  Cast: 4,
  MissileSpawn: 5,
  MissileHit: 6,
  WardPlace: 7,
  WardDestroy: 8,
  ObjectiveKill: 9,
  TowerDestroy: 10,
  LevelUp: 11,
  Gold: 12,
  Ping: 13,
  Recall: 14,
  GameOver: 15,
  Heal: 16,
  Emote: 17,
} as const;
export type WireEventType = ValueOf<typeof WireEventType>;

/** Turrets, inhibitors and nexuses are all sent as Turret, flags as summoned units. */
export const EntityKind = {
  Hero: 0,
  Minion: 1,
  Monster: 2,
  Turret: 3,
  Ward: 4,
  Summon: 5,
  Zone: 6,
  Wall: 7,
} as const;
export type EntityKind = ValueOf<typeof EntityKind>;

export const MinionSubtype = {
  Melee: 0,
  Ranged: 1,
  Cannon: 2,
  SuperMelee: 3,
  Healer: 4,
  Vanguard: 5,
  SuperRanged: 6,
  Mage: 7,
  Warlord: 8,
} as const;
export type MinionSubtype = ValueOf<typeof MinionSubtype>;

/** The dummies of the training ground are sent as heroes of this subtype. */
export const DUMMY_SUBTYPE = 2;

export const WireTeam = { Blue: 0, Red: 1, Neutral: 2 } as const;
export type WireTeam = ValueOf<typeof WireTeam>;

export const ShieldType = { None: 0, Generic: 1, Physical: 2, Magic: 3 } as const;
export type ShieldType = ValueOf<typeof ShieldType>;

export const WireDamageType = { Physical: 0, Magic: 1, True: 2 } as const;
export type WireDamageType = ValueOf<typeof WireDamageType>;

export const AnimState = {
  Idle: 0,
  Run: 1,
  Attack1: 2,
  Attack2: 3,
  Cast1: 4,
  Cast2: 5,
  Death: 6,
  Recall: 7,
  Stun: 8,
  Dash: 9,
  Channel: 10,
  Emote: 11,
} as const;
export type AnimState = ValueOf<typeof AnimState>;

export function isAttackState(state: AnimState): boolean {
  return state === AnimState.Attack1 || state === AnimState.Attack2;
}

export function isCastState(state: AnimState): boolean {
  return state === AnimState.Cast1 || state === AnimState.Cast2;
}

export const MissileHitReason = { Hit: 0, Expired: 1, Blocked: 2, Pierced: 3 } as const;
export type MissileHitReason = ValueOf<typeof MissileHitReason>;

export const WardDestroyReason = { Killed: 0, Expired: 1, Replaced: 2 } as const;
export type WardDestroyReason = ValueOf<typeof WardDestroyReason>;

export const WireWardKind = { Stealth: 0, Control: 1, Farsight: 2 } as const;
export type WireWardKind = ValueOf<typeof WireWardKind>;

/** "Herald" is the rift pioneer. */
export const ObjectiveKind = { Dragon: 0, ElderDragon: 1, Herald: 2, Baron: 3, Crab: 4 } as const;
export type ObjectiveKind = ValueOf<typeof ObjectiveKind>;

export const RecallPhase = { Start: 0, Cancel: 1, Complete: 2 } as const;
export type RecallPhase = ValueOf<typeof RecallPhase>;

export const GameOverReason = { Nexus: 0, Surrender: 1, Remake: 2, Void: 3 } as const;
export type GameOverReason = ValueOf<typeof GameOverReason>;

export const ChatChannel = { Team: 0, All: 1, System: 2 } as const;
export type ChatChannel = ValueOf<typeof ChatChannel>;

/** The same numbers as in the simulation. */
export const PingType = {
  Normal: PingKind.normal,
  Danger: PingKind.danger,
  Missing: PingKind.missing,
  OnMyWay: PingKind.onMyWay,
  Assist: PingKind.assist,
  Retreat: PingKind.retreat,
  Attack: PingKind.attack,
  Rally: PingKind.rally,
} as const satisfies Record<Capitalize<keyof typeof PingKind>, number>;
export type PingType = ValueOf<typeof PingType>;
/** Has a row for every ping of ours; another server may send others. */
export type PingTable<Row> = Readonly<Record<PingType, Row> & Record<number, Row | undefined>>;

/** Codes of the channel kinds within an entity's cast word. */
export const ChannelKindCode = { recall: 1, teleport: 2, ability: 3, herald: 4 } as const;

/** An entity's status bits: an unsigned 32-bit number. The first 23 are the same as in the simulation. */
export const WireCcFlags = {
  STUN: 1,
  FREEZE: 2,
  ROOT: 4,
  SLOW: 8,
  ASLOW: 16,
  SILENCE: 32,
  DISARM: 64,
  BLIND: 128,
  POLYMORPH: 256,
  TAUNT: 512,
  FEAR: 1024,
  CHARM: 2048,
  SLEEP: 4096,
  AIRBORNE: 8192,
  KNOCKBACK: 16384,
  PULL: 32768,
  SUPPRESS: 65536,
  GROUNDED: 131072,
  NEARSIGHT: 262144,
  STASIS: 524288,
  INVULNERABLE: 1048576,
  UNTARGETABLE: 2097152,
  SPELLSHIELD: 4194304,
  GRIEVOUS: 8388608,
  STEALTH: 16777216,
  REVEALED: 33554432,
  UNSTOPPABLE: 67108864,
  GHOST: 134217728,
  IN_BUSH: 268435456,
  RECALLING: 536870912,
  CHANNELING: 1073741824,
  /** The highest bit: check it with `!== 0`, because a bitwise AND returns a negative number. */
  AI_TAKEOVER: 2147483648,
} as const;

/** Flags of a Damage event: two 2-bit codes (special, kind) and four single bits. */
export const DamageFlags = {
  SPECIAL_MASK: 3,
  MISS: 1,
  SPELL_BLOCK: 2,
  INVULNERABLE: 3,
  /** Part of the damage was absorbed by a shield. */
  SHIELD_HIT: 4,
  /** This event describes the absorbed part. */
  SHIELD_ABSORB: 8,
  DOT: 16,
  KIND_MASK: 96,
  BURN: 32,
  POISON: 64,
  EXECUTE: 96,
  AUTO_ATTACK: 128,
} as const;

export const HealFlags = {
  VAMP: 1,
  /** Shield instead of health. */
  SHIELD_GAIN: 2,
  SHIELD_MAGIC: 4,
  SHIELD_PHYSICAL: 8,
  SHIELD_BREAK: 16,
  /** Mana instead of health. */
  MANA: 32,
  GRIEVOUS_REDUCED: 64,
} as const;

export const KillFlags = {
  FIRST_BLOOD: 1,
  SHUTDOWN: 2,
  EXECUTED: 4,
  /** The receiver may not know the position, which is sent as (0, 0). */
  VICTIM_HIDDEN: 8,
  /** The receiver may not know the killer, which is sent as 0. */
  KILLER_WITHHELD: 16,
  /** Lethal skill slot + 1 in the top three bits. */
  LETHAL_SLOT_MASK: 224,
} as const;

/** Used in the `subKind` of an ObjectiveKill event. */
export { ObjectiveContestFlags } from '#core/match-facts/objective-evidence';

/** Orders to the shop are answered immediately with a new frame. */
export function isShopCommandType(type: number): boolean {
  return (
    type === WireCommandType.Buy ||
    type === WireCommandType.Sell ||
    type === WireCommandType.Undo ||
    type === WireCommandType.BuyWard ||
    type === WireCommandType.SwapItem
  );
}

type ValueOf<Table> = Table[keyof Table];
