/*
 * Supplies English for Chinese lobby texts, with each Chinese text as the key and its English as
 * the value. Names in braces stand for values filled in at run time, and both sides of an entry
 * must spell them alike. Small tables group the texts by topic and are spread into one exported
 * table, where a later entry replaces an earlier one with the same key. The rank entries are
 * computed instead of typed: each realm is paired with each division index, counted from 0, and
 * the same label is formatted twice, once without a locale for the key and once in en-US for the
 * value.
 */
import { formatRankLabel, ROMAN_DIVISIONS } from '#shared/ranks/rank-labels';
import { RANK_REALM_STYLES } from '#shared/ranks/rank-realms';
import type { Phrases } from '#shared/text/phrase-book';

/**
 * Keys must match the Chinese character for character: '80%冷缩' and '80%极限冷缩' are separate entries
 * with different English.
 */
const MODES: Phrases = {
  '{from}-{to}分钟': '{from}–{to} min',
  单人演武: 'Solo',
  自由时长: 'As long as you like',
  '初始3级 1400金': 'Level 3 and 1,400g at the start',
  专属疾冲印记: 'Dash Mark',
  高能连续团战: 'Nonstop teamfights',
  '80%冷缩': '80% CDR',
  技能零消耗: 'Free skills',
  '80%极限冷缩': '80% shorter cooldowns',
  '1.5倍成长加速': '1.5x gold and XP',
  五人同将: 'Five of a kind',
  多重大招叠加: 'Five ultimates at once',
  趣味奇招阵容: 'Silly line-ups',
  天劫强化AI: 'Empowered AI',
  属性随时间增长: 'Stronger every minute',
  更短的技能冷却: 'Shorter cooldowns',
  缩圈求生: 'Survival',
  六阶段缩圈: 'Six rings',
  末圈不再复活: 'No respawns in the last ring',
  决战安全区: 'Last stand',
};

/**
 * The short texts recur as the start of longer ones, but each entry stands alone, so rewording a
 * short one leaves its long form unchanged.
 */
const LANES: Phrases = {
  上路单挑抗压: 'Duel on top and hold the wave',
  高效清野节奏: 'Clear your camps fast',
  稳健发育推塔: 'Farm and take turrets',
  '上路单挑抗压 · 控线支援先知河道': 'Duel on top, hold the wave, help at the Pioneer',
  '高效清野节奏 · 控双龙抓边路': 'Clear camps, take dragons, gank the lanes',
  '抢中线掌河道 · 联动上下两路支援': 'Push mid, own the river, roam to both sides',
  '稳健发育推塔 · 后期团队核心输出': 'Farm, take turrets, carry the late game',
  '开视野护发育 · 联动打野先手开团': 'Ward, protect your carry, start the fights',
};

/**
 * Numbers such as 35% are plain text on both sides, so a changed figure in the Chinese tip needs a
 * new key as well as new English.
 */
const SPELL_TIPS: Phrases = {
  '核心保命与开团仙术，支持技能闪现与越墙追击。': 'Saves you, starts fights, and crosses walls.',
  '压制高回复对手，对拼斩杀与提供视野极佳。': 'For the last bit of health, and against anyone who heals.',
  '边路支援与兵线运营利器，中后期绕后开团。': 'Farm a side lane, then join the fight from behind.',
  '双人路对拼反杀神技，关键时刻救下残血队友。': 'Turns a fight in the duo lane, and saves a friend.',
  '面对爆发刺客时的稳妥护盾，冷却时间较短。': 'A safe answer to assassins, and soon ready again.',
  '针对刺客进场与高攻速射手，直接削弱 35% 输出。':
    'Takes 35% off the damage of a diving assassin or a marksman.',
  '对抗强控开团阵容必备，解控后享 3 秒高韧性。':
    'A must against heavy crowd control: free at once, and tough for 3s.',
  '战士与法师持续拉扯追击核心，团战绕场输出。': 'Speed to chase, to kite and to run around a fight.',
  '打野必备，控龙抢玄冥魔尊，受控状态仍可释放。':
    'No jungle without it. Secures dragons, even while you are stunned.',
  '高耗蓝法师与大乱斗续航神器，兼顾队友蓝量。': 'Mana for you and those around you.',
  '大乱斗开团神技，远程标记后瞬间二段突进。': 'Mark somebody from afar, then dash right to them.',
};

/**
 * `OPEN_WORLD_PHRASES` also has the key '方案 {number}', with other English: number 2 reads 'Plan 2'
 * here and 'Build 2' there. Spreading both into one object would keep only the later wording.
 */
const PAGES_AND_BUILDS: Phrases = {
  '铭文页 {number}': 'Page {number}',
  '自定义铭文页 {number}': 'My page {number}',
  '{playerPage} 副本': '{playerPage} copy',
  当前出装: 'Current build',
  '方案 {number}': 'Plan {number}',
  // Plans that were saved earlier still have these names.
  '方案 1 · 爆发输出': 'Plan 1 · Burst',
  '方案 2 · 稳健半肉': 'Plan 2 · Sturdy',
  '方案 3 · 顺风压制': 'Plan 3 · Ahead',
  '方案 4 · 逆风翻盘': 'Plan 4 · Behind',
};

/** Descriptions of the bots in a match, and the messages that the draft posts in its chat. */
const DRAFT: Phrases = {
  天庭神将: 'Celestial Champion',
  妖盟战将: 'Demon Champion',
  '天庭神将 {number}': 'Celestial {number}',
  '妖盟战将 {number}': 'Demon {number}',
  '已与 {name} 互换英雄': 'You traded heroes with {name}',
};

/** Ranks that a server has put into words, as in the line-ups of running matches. */
const RANKS: Phrases = Object.fromEntries(
  RANK_REALM_STYLES.flatMap(({ id: tierId }) =>
    ROMAN_DIVISIONS.map((_, division) => [
      formatRankLabel({ tierId, division }),
      formatRankLabel({ tierId, division }, { locale: 'en-US' }),
    ]),
  ),
);

/** Modes, parties, rooms, matchmaking, drafts and ranks. */
export const LOBBY_PHRASES: Phrases = {
  ...MODES,
  ...LANES,
  ...SPELL_TIPS,
  ...PAGES_AND_BUILDS,
  ...DRAFT,
  ...RANKS,
  定级中: 'Placement',
  '定级({left})': 'Placement ({left})',
  初试锋芒: 'First Blood Drawn',
  百折不挠: 'Unbroken',
  问道不息: 'Never Resting',
};
