import { describedTable } from '#core/model/described-table';

/** Numbers that apply to the whole game: growth, resistances, caps, critical strikes. */
const rules = {
  /** A stat with growth g gains g x (L - 1) x (base + step x (L - 1)) up to level L. */
  growth: { base: 0.7025, step: 0.0175 },
  resistK: 100,
  cdrCap: 0.4,
  attackSpeed: { cap: 2.5, tempoCap: 3, urfCap: 3.5, min: 0.2 },
  maxAttackRange: 800,
  crit: { defaultMultiplier: 1.75 },
  tenacityCap: 0.85,
  /**
   * Speed above `a` counts at rate `ra`, above `b` at rate `rb`; speed below 2 x `min` is halved towards
   * `min`.
   */
  moveSpeedSoftCap: { a: 415, ra: 0.8, b: 490, rb: 0.5, min: 110 },
};

/**
 * Descriptions only: changing a number here changes nothing in the match. Regeneration comes from each hero's base
 * stats, and reduced healing from the effects that cause it.
 */
const description = {
  hasteK: 100,
  prd: { iterations: 40 },
  grievous: { normal: 0.4, strong: 0.5 },
  slowCap: 0.9,
  heroRegen: { hpPer5sBase: 8, hpPer5sPerLevel: 0.8, outOfCombatSec: 5, outOfCombatMult: 2.5 },
  collision: { heroPushesMinions: true },
};

export const BALANCE_RULES = describedTable(rules, description);

/** A unit counts as out of combat after this many seconds without a fight. */
export const OUT_OF_COMBAT_SEC = 5;

/** Cooldowns shorter than this (about one tick) count as ready. */
export const READY_COOLDOWN_SEC = 0.05;
/** The second half of a double press comes within this time. It neither ends a teleport nor costs another charge. */
export const DOUBLE_PRESS_SEC = 0.5;
/** The share of their cooldown that summoner spells and item actives have in the rapid-fire mode. */
export const RAPID_FIRE_COOLDOWN_SHARE = 0.2;

/** Duration of a normal recall. */
export const RECALL_SEC = 8;

/** Groups of items of which a hero may hold only one. */
export type ItemLimitGroup =
  'boots' | 'qss' | 'quest_jg' | 'lifeline' | 'armor_pen' | 'tear' | 'glory' | 'hydra';

export const ITEM_LIMIT_GROUP_LABELS: Readonly<
  Record<ItemLimitGroup, { readonly zh: string; readonly en: string }>
> = {
  boots: { zh: '限购·鞋类（最多 1 双）', en: 'Limit: 1 Boots' },
  qss: { zh: '限购·水银解控类（最多 1 件）', en: 'Limit: 1 Quicksilver' },
  quest_jg: { zh: '限购·辅助/打野起手装（最多 1 件）', en: 'Limit: 1 Support/Jungle Starter' },
  lifeline: { zh: '限购·救主灵刃护盾类（最多 1 件）', en: 'Limit: 1 Lifeline Item' },
  armor_pen: { zh: '限购·百分比穿甲类（最多 1 件）', en: 'Limit: 1 % Armor Pen' },
  tear: { zh: '限购·法力积蓄类（最多 1 件）', en: 'Limit: 1 Mana Charge' },
  glory: { zh: '限购·荣耀叠层类（最多 1 件）', en: 'Limit: 1 Glory Stack' },
  hydra: { zh: '限购·顺劈九头类（最多 1 件）', en: 'Limit: 1 Cleave Hydra' },
};
