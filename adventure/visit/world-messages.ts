import type { TelegraphArea } from '#adventure/common/pve-records';
import type { RegionId } from '#adventure/world/catalog/region-records';
import type { HeroGains } from '#adventure/world/state/fight/hero-gains';
import type {
  ServerBossHit,
  ServerCombatEffect,
  ServerGatherNode,
  ServerMob,
  ServerMobHit,
} from '#adventure/world/state/server-patches';
import type { PkMode, WorldBonuses, WorldPlayer } from '#adventure/world/state/world-records';
import type { SkillKey } from '#core/model/basics';
import type { EquipmentState } from '#core/sessions/equipment-state';

/*
 * The world socket sends one JSON object per message, with its type in `t`. Units are metres and seconds;
 * `clientTs` and `timestampMs` are clock times in milliseconds.
 */

export const WORLD_WS_PATH = '/ws/world';
export const WORLD_PING_MS = 5000;
/** How long the server may say nothing, not even answer a ping, before the connection counts as broken. */
export const WORLD_SILENCE_SEC = 12;
export const WORLD_CHANNELS = 3;
/** After these errors, the client can try again with a new token. */
export const TOKEN_ERRORS: readonly string[] = ['TOKEN_EXPIRED', 'UNAUTHORIZED', 'TOKEN_INVALID'];

/** With this code, a client closes the connection of a player who leaves the world. */
export const WORLD_LEFT_CODE = 1000;

/** The account has entered the world on another device. */
export const OVERTAKEN_ERROR = 'KICKED_BY_OTHER_LOGIN';

/** Events that one player starts for everybody in the region. */
export const SHARED_EVENT_KINDS = ['treasure_goblin', 'demon_tide', 'sky_chest', 'battle_royale'] as const;
export type SharedEventKind = (typeof SHARED_EVENT_KINDS)[number];

export const CHAT_CHANNELS = ['nearby', 'region', 'sect', 'world'] as const;
export type WorldChatChannel = (typeof CHAT_CHANNELS)[number];

/** Messages sent by clients, by type. */
export interface WorldRequests {
  /** The first message, and again for another region or channel. */
  enter: {
    token: string;
    regionId: RegionId;
    channelId: number;
    name: string;
    heroId: string;
    skinId?: string;
    level: number;
    sectId?: string | null;
  };
  ping: { clientTs: number };
  move: {
    x: number;
    y: number;
    z: number;
    facing: number;
    flying: boolean;
    action: string;
    heroId: string;
    skinId?: string;
  } & WorldVitals;
  sync_build: WorldBuild;
  attack: WorldAim;
  /** With the time on the device's clock. */
  cast_skill: WorldAim & { slot: SkillKey; givenSec?: number };
  cast_spell: WorldAim & { index: number };
  use_item: WorldAim & { index: number };
  gather_complete: { nodeId: string };
  dodge: object;
  pk_mode: { pkMode: PkMode };
  save_character: { data: unknown };
  boss_hit: { damage: number };
  chat: { channel: WorldChatChannel; text: string };
  squad_create: { dungeonStageId?: string };
  squad_leave: object;
  squad_start_dungeon: { stageId: string };
  duel_challenge: { targetId: string };
  duel_respond: { duelId: string; accept: boolean };
  duel_strike: { duelId: string; damage: number; stunSec?: number };
  event_start: { kind: SharedEventKind };
  event_action: { damage: number; claimChest: boolean };
}

export type WorldRequest = Named<WorldRequests>;

/**
 * Everything that the server's copy of a hero takes over, so that both deal and take the same damage. `hero-report`
 * compares and sends all of it.
 */
export interface WorldBuild extends Partial<Pick<WorldPlayer, 'killStreak' | 'bountyGold' | 'sinValue'>> {
  heroId: string;
  level: number;
  items: readonly (string | null)[];
  keystone: string;
  skillRanks: Readonly<Record<SkillKey, number>>;
  spells: readonly string[];
  bonuses?: WorldBonuses;
  /** Enchantments, charges and stacks of the items. */
  equipment?: EquipmentState;
  gains?: HeroGains;
}

/** The hero's health and mana on the device, where fights happen that the server does not know of. */
export interface WorldVitals {
  hp?: number;
  mp?: number;
  /** The `wounds` of the last hit that this health includes. */
  wounds?: number;
}

export interface WorldAim {
  targetId?: string;
  aimX?: number;
  aimZ?: number;
}

/** Messages sent by the server, as returned by `readWorldPush`. */
export interface WorldPushes {
  world_welcome: {
    /** The player who receives the message. */
    player: { id?: string; regionId?: RegionId; channelId?: number };
    nearbyPlayers: WorldPlayerRecord[];
    mobs?: ServerMob[];
    gatherNodes?: ServerGatherNode[];
    character?: object;
    sharedEvent?: WorldSharedEvent;
    boss?: WorldBossState;
  };
  error: { code: string };
  pong: { clientTs: number };
  world_player_enter: { player: WorldPlayerRecord };
  world_player_move: { player: WorldPlayerRecord };
  world_player_leave: { playerId: string };
  world_aoi_tick: { mobs: ServerMob[] };
  world_nodes_update: { gatherNodes: ServerGatherNode[] };
  world_boss_telegraph: { telegraph: WorldBossTelegraph };
  world_boss_resolve: WorldBossResolve;
  world_boss_update: { boss: WorldBossState };
  world_combat_ack: { effect: WorldCombatEffect };
  world_combat_vfx: { event: WorldCombatVfx };
  world_pvp_hit: WorldPvpHit;
  world_pvp_kill: WorldPvpKill;
  world_event_state: { event: WorldSharedEvent };
  world_event_end: { event: WorldSharedEvent; payouts?: WorldEventPayout[] };
  world_chat: { message: WorldChatLine };
  /** The player has written too much in a short time: nobody has received the last message. */
  world_chat_refused: object;
  world_squad_update: SquadNews;
  world_squad_ack: SquadNews;
  world_squad_dungeon_start: { launch: object };
  world_squad_dungeon_ack: { launch: object };
  world_duel_invite: DuelNews;
  world_duel_started: DuelNews;
  world_duel_update: DuelNews;
  world_duel_ended: DuelNews;
  world_duel_ack: DuelNews;
}

/**
 * With a key, the message changes the saved world. It is then sent again on each arrival until a save contains the key,
 * and must be followed once.
 */
export type WorldPush = Named<WorldPushes> & { claimKey?: string };

type Named<Messages> = { [T in keyof Messages]: { t: T } & Messages[T] }[keyof Messages];

interface SquadNews {
  squad: object | null;
}

export interface DuelNews {
  duel: WorldDuel;
}

/** Another player. Missing fields have not changed. */
export interface WorldPlayerRecord {
  id: string;
  name?: string;
  heroId?: string;
  skinId?: string;
  level?: number;
  hp?: number;
  maxHp?: number;
  items?: string[];
  bountyGold?: number;
  killStreak?: number;
  pkMode: PkMode;
  sinValue?: number;
  /** "idle", "run", "fly", "cast" or "attack". */
  action?: string;
  sectId: string | null;
  x: number;
  y: number;
  z: number;
  facing?: number;
  flying: boolean;
  regionId?: string;
  channelId?: number;
}

export interface AreaKey {
  regionId: string;
  channelId: number;
}

/** A warning of an attack by a boss or elite mob. */
export interface WorldBossTelegraph
  extends AreaKey,
    Pick<TelegraphArea, 'shape' | 'x' | 'z' | 'dirX' | 'dirZ' | 'radius'> {
  castId: string;
  sourceId: string;
  duration: number;
  color: string;
}

export interface WorldBossResolve extends AreaKey {
  castId: string;
  sourceId: string;
  cancelled: boolean;
  hits?: WorldBossHit[];
  perfectDodge: boolean;
}

export interface WorldBossHit extends ServerBossHit {
  targetId: string;
}

/** The state of the receiver's hero after an order, as determined by the server. */
export interface WorldCombatEffect extends ServerCombatEffect, AreaKey {
  regionId: string;
}

/** A hit to be displayed. A "mob_hit" on the receiver also deals its damage. */
export interface WorldCombatVfx extends Partial<ServerMobHit> {
  kind: string;
  sourceId: string;
  targetId?: string;
  x: number;
  z: number;
  aimX?: number;
  aimZ?: number;
  color?: string;
  damage?: number;
  /** Hits on mobs. */
  hits?: { targetId: string; damage: number }[];
}

export interface WorldBossState {
  bossId: string;
  hp: number;
  maxHp: number;
  alive: boolean;
  leaderboard: readonly unknown[];
}

export interface WorldPvpHit extends Pick<ServerMobHit, 'isRevived' | 'shields' | 'wounds'> {
  attackerId: string;
  targetId: string;
  damage: number;
  cc: string;
  ccDuration: number;
  remainingHp: number;
  maxHp: number;
}

/** Use the ids to identify players, because names are not unique. */
export interface WorldPvpKill {
  killerId: string;
  killerName: string;
  victimId: string;
  victimName: string;
  bountyGold: number;
  killerStreak: number;
  killerNewBounty: number;
}

export interface WorldChatLine {
  id: string;
  channel: WorldChatChannel;
  senderName: string;
  text: string;
  timestampMs: number;
}

export interface WorldDuel {
  duelId: string;
  /** "pending", "active" or "ended". */
  status: string;
  challengerId: string;
  challengerName: string;
  targetId: string;
  targetName: string;
  centerX?: number;
  centerZ?: number;
  radius?: number;
  hpByPlayer: Readonly<Record<string, number>>;
  maxHp: number;
  winnerId?: string;
  /** For how long the latest strike stuns the receiver. */
  stunSec?: number;
}

export interface WorldSharedEvent {
  eventId: string;
  /** "active" while it runs, "completed" when it was won. */
  status: string;
  starterName: string;
  [detail: string]: unknown;
}

export interface WorldEventPayout {
  /** Name of the player. Use the id to identify players, because names are not unique. */
  name: string;
  playerId?: string;
  stones: number;
}
