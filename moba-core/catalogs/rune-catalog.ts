/*
 * Lists the rune trees, keystones and minor runes, each rune built by one helper that adds its
 * Chinese name from the shared name table. Maps made from the two rune lists at load answer
 * lookups by id. Keystones and minors stay in separate maps, so an id of one kind is not found as
 * the other.
 */
import { RUNE_NAMES_ZH } from '#core/catalogs/content-names';
import type {
  KeystoneRuneId,
  MinorRuneId,
  RuneDefinition,
  RunePage,
  RuneTree,
  RuneTreeId,
} from '#core/model/runes';

export const RUNE_TREES: ReadonlyMap<string, RuneTree> = new Map<string, RuneTree>([
  ['pojun', { id: 'pojun', name: '破军' }],
  ['duopo', { id: 'duopo', name: '夺魄' }],
  ['xuanshu', { id: 'xuanshu', name: '玄枢' }],
  ['panshi', { id: 'panshi', name: '磐石' }],
  ['lingxi', { id: 'lingxi', name: '灵犀' }],
]);

export const RUNE_KEYSTONES: readonly RuneDefinition<KeystoneRuneId>[] = [
  rune('r_k_conq', 'pojun'),
  rune('r_k_tempo', 'pojun'),
  rune('r_k_shock', 'duopo'),
  rune('r_k_soul', 'duopo'),
  rune('r_k_comet', 'xuanshu'),
  rune('r_k_aery', 'xuanshu'),
  rune('r_k_grasp', 'panshi'),
  rune('r_k_glacial', 'lingxi'),
];

/** Screens that fill a page automatically take the first minor runes of a tree in this order. */
export const RUNE_MINORS: readonly RuneDefinition<MinorRuneId>[] = [
  rune('r_m_triumph', 'pojun'),
  rune('r_m_legend', 'pojun'),
  rune('r_m_coup', 'pojun'),
  rune('r_m_calm', 'pojun'),
  rune('r_m_taste', 'duopo'),
  rune('r_m_eye', 'duopo'),
  rune('r_m_impact', 'duopo'),
  rune('r_m_bounty', 'duopo'),
  rune('r_m_flow', 'xuanshu'),
  rune('r_m_focus', 'xuanshu'),
  rune('r_m_storm', 'xuanshu'),
  rune('r_m_bone', 'panshi'),
  rune('r_m_grow', 'panshi'),
  rune('r_m_revive', 'panshi'),
  rune('r_m_flinch', 'panshi'),
  rune('r_m_boots', 'lingxi'),
  rune('r_m_biscuit', 'lingxi'),
  rune('r_m_insight', 'lingxi'),
];

/**
 * Keyed by plain string so that ids from outside the typed lists can be looked up. A repeated id
 * would keep the later rune.
 */
const KEYSTONES_BY_ID: ReadonlyMap<string, RuneDefinition> = new Map(
  RUNE_KEYSTONES.map((keystone) => [keystone.id, keystone]),
);
const MINORS_BY_ID: ReadonlyMap<string, RuneDefinition> = new Map(
  RUNE_MINORS.map((minor) => [minor.id, minor]),
);

/**
 * Gives undefined for an unknown id and also for a minor rune: 'r_m_coup' is not found here.
 */
export function getKeystoneRune(id: string): RuneDefinition | undefined {
  return KEYSTONES_BY_ID.get(id);
}

export function getMinorRune(id: string): RuneDefinition | undefined {
  return MINORS_BY_ID.get(id);
}

/** Stat shards that each of the three slots of a page allows: offence, flex, defence. */
export const RUNE_SHARD_OPTIONS: readonly (readonly string[])[] = [
  ['adaptive', 'as', 'cdr'],
  ['adaptive', 'armor', 'mr'],
  ['hp', 'armor', 'mr'],
];

/** The page of a hero without one of its own; useful to every class. */
export const DEFAULT_RUNE_PAGE: RunePage = {
  primaryTree: 'pojun',
  keystone: 'r_k_conq',
  primaryMinors: ['r_m_triumph', 'r_m_legend', 'r_m_coup'],
  secondaryTree: 'panshi',
  secondaryMinors: ['r_m_bone', 'r_m_flinch'],
  shards: ['adaptive', 'adaptive', 'hp'],
};

/**
 * A function declaration, because the lists above call it before this line is reached; a const
 * arrow function would throw there. The type parameter keeps the literal id, so a minor id in
 * RUNE_KEYSTONES does not compile.
 */
function rune<Id extends string>(id: Id, tree: RuneTreeId): RuneDefinition<Id> {
  // A rune that the name table lacks carries its id as its name.
  return { id, tree, name: RUNE_NAMES_ZH.get(id) ?? id };
}
