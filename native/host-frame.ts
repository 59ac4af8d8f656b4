import type { PlayTeam, Team, UnitKind } from '#core/model/basics';
import type { FountainBarrierArc } from '#core/model/map-layout';
import type { ConnectionState } from '#shared/transport/battle-transport';
import type { AnimState } from '#shared/wire/wire-enums';

/*
 * The data from which native apps display a battle. These apps are released separately, so fields, units
 * and the order within rows must not change. Positions are whole map units, angles are radians, times are
 * seconds of match time.
 */

/** "" while the battle runs. */
export type HostStatus = '' | 'kicked' | 'failed' | 'unsupported';

export interface HostFrame {
  /** The hero that the view follows. */
  id: number;
  modeId: string;
  spectate: boolean;
  blueKills: number;
  redKills: number;
  /** What the side has taken. */
  blueTowers: number;
  redTowers: number;
  blueDragons: number;
  redDragons: number;
  dragonCd: number;
  baronCd: number;
  time: number;
  winner: PlayTeam | null;
  team: PlayTeam;
  status: HostStatus;
  /** Heroes of the match. */
  roster: number;
  socketEpoch: number;
  closeSocketEpoch: number;
  needTokenRefresh: boolean;
  connection: ConnectionState;
  rtt: number;
  units: HostUnitRow[];
  /** Null if nothing has changed. */
  allies: HostAllyRow[] | null;
  killFeed: readonly HostKillFeedEntry[];
  pings: readonly HostPingMarker[];
  hero: HostHeroDetail | null;
  /** Null if nothing has changed. */
  scoreboard: HostScoreboardRow[] | null;
  effects: readonly HostEffectRow[];
  ended: boolean;
  invalid: boolean;
  /** Seconds until the fountains open. */
  barrier: number;
  gate: FountainBarrierArc | null;
  shots: HostShotRow[];
  /** Messages for the battle socket, each as a list of bytes. */
  outgoing: number[][];
}

/** Before the first start, and after one that failed. */
export const NO_BATTLE: HostFrame = {
  id: 0,
  modeId: '',
  spectate: false,
  blueKills: 0,
  redKills: 0,
  blueTowers: 0,
  redTowers: 0,
  blueDragons: 0,
  redDragons: 0,
  dragonCd: 0,
  baronCd: 0,
  time: 0,
  winner: null,
  team: 'blue',
  status: 'failed',
  roster: 0,
  socketEpoch: 0,
  closeSocketEpoch: 0,
  needTokenRefresh: false,
  connection: 'closed',
  rtt: 0,
  units: [],
  allies: null,
  killFeed: [],
  pings: [],
  hero: null,
  scoreboard: null,
  effects: [],
  ended: false,
  invalid: false,
  barrier: 0,
  gate: null,
  shots: [],
  outgoing: [],
};

export type HostUnitRow = [
  id: number,
  kind: UnitKind,
  team: Team,
  x: number,
  y: number,
  hp: number,
  maxHp: number,
  heroId: string,
  facing: number,
  animState: AnimState,
  level: number,
  alive: boolean,
  z: number,
  subType: number,
  templateIdx: number,
  assetId: string,
  scale: number,
  clip: HostClip,
  clipPhase: number,
  visible: boolean,
];

/** The skills Q, W, E and R have the clips from `Skill` on. */
export const HostClip = {
  Idle: 0,
  Run: 1,
  Attack: 2,
  Skill: 3,
  Death: 7,
  Recall: 8,
  Dash: 9,
} as const;
export type HostClip = number;

export interface HostAllyRow {
  id: number;
  heroId: string;
  name: string;
  level: number;
  hp: number;
  maxHp: number;
  mp: number;
  maxMp: number;
  alive: boolean;
  respawn: number;
  x: number;
  y: number;
  ultReady: boolean;
}

export interface HostScoreboardRow {
  id: number;
  team: Team;
  heroId: string;
  hero: string;
  name: string;
  level: number;
  k: number;
  d: number;
  a: number;
  /** The hero's gold, if the viewer knows it, and the price of all that he carries. */
  gold: number;
  cs: number;
  alive: boolean;
  respawn: number;
  hp: number;
  maxHp: number;
  mp: number;
  maxMp: number;
  dmg: number;
  items: string[];
  spells: readonly string[];
  self: boolean;
}

export interface HostKillFeedEntry {
  time: number;
  kind: 'kill' | 'tower' | 'dragon' | 'baron';
  killerName: string;
  killerHeroId: string;
  killerTeam: Team;
  victimName: string;
  victimHeroId: string;
  victimTeam: Team;
  multiKill: number;
  firstBlood: boolean;
  shutdown: boolean;
}

export interface HostPingMarker {
  x: number;
  y: number;
  type: number;
  time: number;
  team: Team;
}

export type HostEffectRow = [x: number, y: number, time: number, radius: number, color: PlayTeam];
export type HostShotRow = [x: number, y: number, angle: number, radius: number, team: Team];

/**
 * The HUD data of the local hero. Fields that can be null are only sent after a change; the app keeps the
 * last value.
 */
export interface HostHeroDetail {
  hp: number;
  max: number;
  shield: number;
  mp: number;
  maxMp: number;
  level: number;
  k: number;
  d: number;
  a: number;
  cs: number;
  gold: number;
  respawn: number;
  cd: number[];
  maxCd: number[] | null;
  skillCosts: number[] | null;
  wardCd: number;
  trinketId: string;
  points: number;
  levels: readonly number[];
  ranges: number[] | null;
  ranged: boolean;
  heroId: string;
  ad: number;
  ap: number;
  armor: number;
  mr: number;
  as: number;
  ms: number;
  crit: number;
  cdr: number;
  atkRange: number;
  xp: number;
  cc: number;
  wards: number;
  undo: number;
  canLearn: boolean[];
  spells: readonly string[] | null;
  itemIds: (string | null)[];
  potionSlot: number;
  activeSlots: number[];
  itemCd: number[];
  skills: readonly string[] | null;
  recall: number;
  recallMax: number;
  items: readonly string[];
  /** The first offer that can be bought now; null when there is none. */
  shop: Omit<HostShopEntry, 'canBuy'> | null;
  shopItems: readonly HostShopEntry[] | null;
  inShopZone: boolean;
}

export interface HostShopEntry {
  /** The numeric item id. */
  id: number;
  itemId: string;
  name: string;
  /** After the parts that the hero owns. */
  cost: number;
  canBuy: boolean;
}

export function twoDecimals(value: number): number {
  return Math.round(value * 100) / 100;
}

export function threeDecimals(value: number): number {
  return Math.round(value * 1000) / 1000;
}
