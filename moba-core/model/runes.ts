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
 * What a hero brings into a match. Pages come from players, stores and share codes: their members
 * are plain text until `validateRunePage` has passed them. A page is never changed, only replaced.
 */
export interface RunePage {
  primaryTree: string;
  keystone: string;
  /** Three minors of the primary tree. */
  primaryMinors: readonly string[];
  secondaryTree: string;
  /** Two minors of the secondary tree. */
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

/** Live state of a hero's runes, from spawn to the end of the match, through every death. */
export interface RuneState {
  /** Seconds by rune id; an absent rune is ready. */
  cooldowns: Map<string, number>;
  /** Counters by rune id; absent counts as 0. */
  stacks: Map<string, number>;
  /** Match times at which stacks fall off, by rune id; and "r_k_grasp_charge", in seconds. */
  timers: Map<string, number>;
  /** Heroes that already paid "r_m_bounty". */
  uniqueVictims: Set<number>;
  /** Open windows of "r_k_shock" by target. */
  shockHits: Map<number, RuneShockRecord>;
  bonePlatingActiveUntil: number;
  bonePlatingSourceId: number;
  bonePlatingCharges: number;
  nearbyDeaths: number;
  bootsDelivered: boolean;
  bootsUnlockAt: number;
  biscuitsDelivered: number;
  /** End of the window of "r_m_impact"; 0 while closed. */
  impactUntil: number;
  /** End of the window of "r_m_flinch"; 0 while closed. */
  flinchUntil: number;
  permanentBonusHp: number;
  permanentBonusMp: number;
}

export interface RuneShockRecord {
  /** Distinct hit sources seen. */
  count: number;
  expireAt: number;
  sources: Set<string>;
}

export type PageValidation = { valid: true } | { valid: false; reason: string };
