import { get, post } from './operation';

export type RealmType = 'dual_gate_cauldron' | 'relay_array_break' | 'boss_rescue';
export type RealmGate = 'north' | 'south';
export type RealmAim = RealmGate | 'seal' | 'boss' | 'shackle';

/** What a player of the open world sees of the realms that are fought together. */
export interface CoopRealmState {
  playerId: string;
  /** Those that still take members. */
  rooms: { instanceId: string; realmType: RealmType; leaderName: string; count: number }[];
  instance?: CoopRealmInstance;
  /** The reward of the instance's receipt. */
  claimed: boolean;
}

export interface CoopRealmInstance {
  instanceId: string;
  status: 'lobby' | 'active' | 'over';
  realmType: RealmType;
  leaderId: string;
  members: CoopRealmMember[];
  receipt?: CoopRealmReceipt;
  elapsedSec: number;
  /** The server had to play for somebody. */
  assistedRun: boolean;
  /** Health of the gates' guards. */
  northGateThreat: number;
  southGateThreat: number;
  cauldronHp: number;
  cauldronMaxHp: number;
  mediumCarrierId: string | null;
  arraySealHp: number;
  shackledPlayerId: string | null;
  shackleRemainSec: number;
  shackleHp: number;
  bossHp: number;
  bossChanneling: boolean;
}

export interface CoopRealmMember {
  playerId: string;
  name: string;
  heroId: string;
  level: number;
  items: (string | null)[];
  hp: number;
  maxHp: number;
  mp: number;
  maxMp: number;
  /** Metres. */
  x: number;
  z: number;
  alive: boolean;
  connected: boolean;
  aiTakeover: boolean;
  skillRanks: Record<'Q' | 'W' | 'E' | 'R', number>;
  skillPoints: number;
  spells: string[];
  /** Of Q, W, E, R, both spells and the six items. */
  cooldowns: number[];
  lastAckSeq: number;
}

export interface CoopRealmReceipt {
  receiptId: string;
  victory: boolean;
  stars: number;
  elapsedSec: number;
  assistedRun: boolean;
  members: {
    playerId: string;
    contributionScore: number;
    rewardSpiritStones: number;
    rewardEligible: boolean;
  }[];
}

export type CoopRealmAction =
  | { type: 'move'; x: number; z: number }
  | { type: 'attack_lane'; gate: RealmGate }
  | { type: 'pickup_medium' | 'break_medium' | 'attack_boss' | 'break_shackle' | 'interrupt_boss' }
  /** Slots 0 to 5 are Q, W, E, R and the spells; from 6 on they are the items. */
  | { type: 'cast'; slot: number; target?: RealmAim | null; targetPlayerId?: string | null };

/** By the name of the operation. */
export interface CoopRequests {
  create: { realmType: RealmType; heroId: string; name: string };
  join: { instanceId: string; heroId: string; name: string };
  leave: object;
  start: { instanceId: string };
  /** Numbers count up, so that an order that comes twice is carried out once. */
  action: CoopRealmAction & { instanceId: string; clientSeq: number };
}

/** A refusal is an answer like any other: `ok` is false, and the reason a code. */
export interface CoopReply {
  ok?: boolean;
  reason?: string;
}

export const COOP_OPERATIONS = {
  worldCoopState: get('/world/coop/state').answers<CoopRealmState>(),
  worldCoop: post('/world/coop/:op', (op: string, body: object = {}) => ({
    ...body,
    op,
  })).answers<CoopReply>(),
};
