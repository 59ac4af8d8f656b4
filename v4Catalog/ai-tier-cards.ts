/*
 * Holds what the interface shows for the strength of bots: one list of five broad difficulties and
 * one of ten finer realms, both made of the same kind of card. The lookup at the end takes an id
 * from either list and returns its name in both languages, with a prefix that tells which scale it
 * belongs to. The order of each list carries meaning, from weakest to strongest, so a new card has
 * to be inserted at its place and not appended.
 */
import type { BotRealmId } from '#core/bots/difficulty/realm-profiles';
import type { BotTierId } from '#core/bots/difficulty/tier-profiles';
import type { TextPair } from '#shared/text/text-pair';

/**
 * The type parameter ties a list to its own set of ids: the difficulties use the default, the
 * realms pass BotRealmId. An id from the wrong scale therefore doesn't compile.
 */
export interface AiTierCard<Id extends string = BotTierId> {
  /**
   * Unique across both lists, since the lookup receives a bare id without its scale.
   */
  readonly id: Id;
  readonly nameZh: string;
  readonly nameEn: string;
  /**
   * Two parts joined by a middle dot: a short theme, then what the bot does. The English
   * description has only the second part.
   */
  readonly descZh: string;
  readonly descEn: string;
  /**
   * A CSS hex color of six digits, such as #4ade80.
   */
  readonly color: string;
}

/** The difficulty levels of bots, easiest first. */
export const AI_TIER_CARDS: readonly AiTierCard[] = [
  {
    id: 'novice',
    nameZh: '入门',
    nameEn: 'Novice',
    descZh: '凡尘/炼气 · 宽松对线与基础技能',
    descEn: 'Relaxed pace for learning',
    color: '#4ade80',
  },
  {
    id: 'normal',
    nameZh: '普通',
    nameEn: 'Normal',
    descZh: '筑基 · 标准补刀、视野与基础拉扯',
    descEn: 'Standard laning, kiting & fights',
    color: '#38bdf8',
  },
  {
    id: 'hard',
    nameZh: '困难',
    nameEn: 'Hard',
    descZh: '金丹/元婴 · 控线、游走抓人、躲技能与克制出装',
    descEn: 'Wave control, ganks, dodging & counter-builds',
    color: '#f59e0b',
  },
  {
    id: 'nightmare',
    nameZh: '噩梦',
    nameEn: 'Nightmare',
    descZh: '化神/渡劫 · 蹲草反蹲、越塔抗伤轮换与巅峰团战',
    descEn: 'Bush ambushes, dive juggling & elite teamfights',
    color: '#f43f5e',
  },
  {
    id: 'doom',
    nameZh: '末日',
    nameEn: 'Doom',
    descZh: '末日天劫 · 全图压制',
    descEn: 'Macro dominance',
    color: '#a855f7',
  },
];

/** The finer levels of bots, named after ranks, lowest first. */
export const AI_REALM_CARDS: readonly AiTierCard<BotRealmId>[] = [
  {
    id: 'fanchen',
    nameZh: '凡尘',
    nameEn: 'Mortal',
    descZh: '初入仙途 · 宽松补刀与基础走位',
    descEn: 'Beginner lane pace & basic casts',
    color: '#94a3b8',
  },
  {
    id: 'lianqi',
    nameZh: '炼气',
    nameEn: 'Qi Refiner',
    descZh: '引气入体 · 识别小兵仇恨与基础连招',
    descEn: 'Basic combos & light aggro awareness',
    color: '#6ee7b7',
  },
  {
    id: 'zhuji',
    nameZh: '筑基',
    nameEn: 'Foundation',
    descZh: '道基初成 · 推线回城、河道布眼与基础走A',
    descEn: 'Crash recalls, river wards & basic kiting',
    color: '#38bdf8',
  },
  {
    id: 'jindan',
    nameZh: '金丹',
    nameEn: 'Golden Core',
    descZh: '凝丹聚气 · 塔刀垫刀、防抓视野与针对出装',
    descEn: 'Tower CS prep, anti-gank wards & counter-items',
    color: '#60a5fa',
  },
  {
    id: 'yuanying',
    nameZh: '元婴',
    nameEn: 'Nascent Soul',
    descZh: '神识通玄 · 控线慢推、传送守家与闪现连招',
    descEn: 'Wave freeze, TP defense & flash combos',
    color: '#fbbf24',
  },
  {
    id: 'huashen',
    nameZh: '化神',
    nameEn: 'Deity',
    descZh: '法相天成 · 龙坑排眼控图、绕眼打先锋与拉扯',
    descEn: 'Objective sweeps, Pioneer eye orbit & kiting',
    color: '#fb923c',
  },
  {
    id: 'lianxu',
    nameZh: '炼虚',
    nameEn: 'Void Refinement',
    descZh: '破虚合道 · 四一分推传送支援、精算团战先手',
    descEn: 'Split-push TP timing & precise teamfight engages',
    color: '#10b981',
  },
  {
    id: 'dujie',
    nameZh: '渡劫',
    nameEn: 'Tribulation',
    descZh: '纵横赛场 · 提前40秒控龙卡位、越塔抗伤轮换',
    descEn: '40s objective setups, choke zoning & dives',
    color: '#f43f5e',
  },
  {
    id: 'dacheng',
    nameZh: '大乘',
    nameEn: 'Mahayana',
    descZh: '赛区宗师 · 绕后眼传送、全装备克制与高精惩戒',
    descEn: 'Flank TP, full counter-builds & tight smites',
    color: '#e879f9',
  },
  {
    id: 'xianzun',
    nameZh: '仙尊',
    nameEn: 'Immortal',
    descZh: '天下论道之巅 · 无数值作弊的极限运营与EQ闪连招',
    descEn: 'Championship-level macro, EQ-Flash & zero-cheat apex',
    color: '#fde047',
  },
];

/** Returns the name of a difficulty or realm of bots. */
export function aiTierNames(id: string): TextPair | undefined {
  // Both lists are searched by plain string comparison, so any string may be passed, also one that
  // is no bot level at all.
  const tier = AI_TIER_CARDS.find((card) => card.id === id);
  const realm = AI_REALM_CARDS.find((card) => card.id === id);
  // The pair is Chinese first, then English: "hard" gives "难度 · 困难" and "Bots · Hard". A
  // difficulty would win over a realm with the same id.
  if (tier) return [`难度 · ${tier.nameZh}`, `Bots · ${tier.nameEn}`];
  // "jindan" gives "境界 · 金丹" and "Rank · Golden Core". An id found in neither list leaves realm
  // undefined, and && passes that on as the result.
  return realm && [`境界 · ${realm.nameZh}`, `Rank · ${realm.nameEn}`];
}
