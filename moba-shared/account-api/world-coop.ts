import { get, post } from './operation';

export type RealmType = 'dual_gate_cauldron' | 'relay_array_break' | 'boss_rescue';
export type RealmGate = 'north' | 'south';
export type RealmAim = RealmGate | 'seal' | 'boss' | 'shackle';

/** What a player in the open world sees of cooperative realms. */
export interface CoopRealmState {
  playerId: string;
  /** Realms that still accept members. */
  rooms: { instanceId: string; realmType: RealmType; leaderName: string; count: number }[];
  instance?: CoopRealmInstance;
  /** Whether the reward for this instance has been claimed. */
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
  /** Whether the server had to play for a member. */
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
  /** In metres. */
  x: number;
  z: number;
  alive: boolean;
  connected: boolean;
  aiTakeover: boolean;
  skillRanks: Record<'Q' | 'W' | 'E' | 'R', number>;
  skillPoints: number;
  spells: string[];
  /** For Q, W, E, R, both spells and the six items. */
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
  /** Slots 0 to 5 are Q, W, E, R and the spells; items start at 6. */
  | { type: 'cast'; slot: number; target?: RealmAim | null; targetPlayerId?: string | null };

/** The requests by name of the operation. */
export interface CoopRequests {
  create: { realmType: RealmType; heroId: string; name: string };
  join: { instanceId: string; heroId: string; name: string };
  leave: object;
  start: { instanceId: string };
  /** Numbers are increasing, so that an order received twice is only executed once. */
  action: CoopRealmAction & { instanceId: string; clientSeq: number };
}

/** A refusal is a normal reply with `ok` set to false and a code as the reason. */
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
