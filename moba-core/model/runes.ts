import type { InscriptionPage } from '#core/model/inscriptions';

export type RuneTreeId = 'pojun' | 'duopo' | 'xuanshu' | 'panshi' | 'lingxi';

export type KeystoneRuneId =
  | 'r_k_tempo'
  | 'r_k_conq'
  | 'r_k_shock'
  | 'r_k_soul'
  | 'r_k_aery'
  | 'r_k_comet'
  | 'r_k_grasp'
  | 'r_k_glacial';

export type MinorRuneId =
  | 'r_m_calm'
  | 'r_m_legend'
  | 'r_m_coup'
  | 'r_m_triumph'
  | 'r_m_taste'
  | 'r_m_eye'
  | 'r_m_impact'
  | 'r_m_bounty'
  | 'r_m_flow'
  | 'r_m_focus'
  | 'r_m_storm'
  | 'r_m_bone'
  | 'r_m_grow'
  | 'r_m_revive'
  | 'r_m_flinch'
  | 'r_m_boots'
  | 'r_m_biscuit'
  | 'r_m_insight';

export interface RuneTree {
  id: RuneTreeId;
  name: string;
}

export interface RuneDefinition<Id extends string = string> {
  id: Id;
  tree: RuneTreeId;
  name: string;
}

/**
 * The runes a hero brings into a match. Pages come from players, storage and share codes, so all fields are
 * unchecked text until `validateRunePage` accepts them. Pages must be replaced rather than modified.
 */
export interface RunePage {
  primaryTree: string;
  keystone: string;
  /** Three minor runes of the primary tree. */
  primaryMinors: readonly string[];
  secondaryTree: string;
  /** Two minor runes of the secondary tree. */
  secondaryMinors: readonly string[];
  /** Offence, flex, defence. */
  shards: readonly string[];
  inscriptions?: InscriptionPage;
}

export interface RunePagePreset {
  id: string;
  nameZh: string;
  nameEn: string;
  tagZh: string;
  tagEn: string;
  accent: string;
  descZh: string;
  descEn: string;
  roles: readonly string[];
  runePage: RunePage;
}

/** State of a hero's runes for the whole match; deaths do not reset it. */
export interface RuneState {
  /** Remaining seconds by rune id; absent runes are ready. */
  cooldowns: Map<string, number>;
  /** Counters by rune id; 0 if absent. */
  stacks: Map<string, number>;
  /** Times at which stacks expire, by rune id. Also "r_k_grasp_charge", which is in seconds. */
  timers: Map<string, number>;
  /** Heroes that have already counted for "r_m_bounty". */
  uniqueVictims: Set<number>;
  /** Running hit counts of "r_k_shock" by target. */
  shockHits: Map<number, RuneShockRecord>;
  bonePlatingActiveUntil: number;
  bonePlatingSourceId: number;
  bonePlatingCharges: number;
  nearbyDeaths: number;
  bootsDelivered: boolean;
  bootsUnlockAt: number;
  biscuitsDelivered: number;
  /** End of the "r_m_impact" window; 0 if inactive. */
  impactUntil: number;
  /** End of the "r_m_flinch" window; 0 if inactive. */
  flinchUntil: number;
  permanentBonusHp: number;
  permanentBonusMp: number;
}

export interface RuneShockRecord {
  /** Number of separate hits so far. */
  count: number;
  expireAt: number;
  sources: Set<string>;
}

export type PageValidation = { valid: true } | { valid: false; reason: string };
