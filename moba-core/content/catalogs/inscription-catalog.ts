/*
 * Holds the inscriptions and what screens show about them as constant data, with small lookups on
 * top. The catalog array is the source: the id map and the lists per colour are derived from it
 * once, when the module loads, so an entry added to the array reaches them without further edits.
 * The stat list and its key map work the same way. Colour texts stand apart and are written by
 * hand. The lookups hand out the very objects of the arrays, so callers must treat them as
 * read-only. No code here adds up stats or checks levels.
 */
import type {
  InscriptionColor,
  InscriptionDefinition,
  InscriptionStatInfo,
  InscriptionStatKey,
} from '#core/model/inscriptions';

/** The colours in the order in which every walk over a page takes them. */
export const INSCRIPTION_COLORS: readonly InscriptionColor[] = ['red', 'blue', 'green'];

/**
 * With three colours, a full page has 30 slots. The inventory code keeps its own constant of ten
 * copies per inscription, so one inscription can fill a whole colour and use each copy exactly
 * once. Raising this number alone would break that match: slots past the tenth would get the level
 * of the worst copy.
 */
export const INSCRIPTION_SLOTS_PER_COLOR = 10;

/** Share of the level-5 stats that an inscription gives at each level. */
export const INSCRIPTION_LEVEL_FACTORS: ReadonlyMap<number, number> = new Map([
  [1, 0.2],
  [2, 0.4],
  [3, 0.6],
  [4, 0.8],
  [5, 1],
]);

/**
 * Stats are those of a single inscription at level 5; lower levels take a share of them. At level
 * 3 the factor is 0.6, so an ad of 1.2 becomes 0.72. Stats marked isPct in the stat list are
 * fractions: an as of 0.016 means 1.6%. Ids are also the keys of stored inventories. After a
 * renaming, levels stored under the old id are dropped on reading and the new id starts with
 * default levels. The order of entries carries over to the lists per colour.
 */
export const INSCRIPTION_CATALOG: readonly InscriptionDefinition[] = [
  {
    id: 'ins_r_posha',
    color: 'red',
    nameZh: '破煞',
    nameEn: 'Bane',
    tagZh: '物攻 · 物穿',
    tagEn: 'AD · Pen',
    glyph: 'blade',
    lv5Stats: { ad: 1.2, armorPenFlat: 0.6 },
  },
  {
    id: 'ins_r_chiyue',
    color: 'red',
    nameZh: '赤月',
    nameEn: 'Scarlet Moon',
    tagZh: '攻速 · 暴击',
    tagEn: 'AS · Crit',
    glyph: 'crescent',
    lv5Stats: { as: 0.016, crit: 0.005 },
  },
  {
    id: 'ins_r_yanhuo',
    color: 'red',
    nameZh: '炎祸',
    nameEn: 'Cinder',
    tagZh: '高额暴击',
    tagEn: 'Pure Crit',
    glyph: 'flame',
    lv5Stats: { crit: 0.012 },
  },
  {
    id: 'ins_r_wuji',
    color: 'red',
    nameZh: '无极',
    nameEn: 'Apex',
    tagZh: '暴击 · 暴效',
    tagEn: 'Crit · CritDmg',
    glyph: 'prism',
    lv5Stats: { crit: 0.006, critDmg: 0.03 },
  },
  {
    id: 'ins_r_chengfeng',
    color: 'red',
    nameZh: '承锋',
    nameEn: 'Edge',
    tagZh: '纯物理攻击',
    tagEn: 'Pure AD',
    glyph: 'spear',
    lv5Stats: { ad: 1.8 },
  },
  {
    id: 'ins_r_xuanyan',
    color: 'red',
    nameZh: '玄魇',
    nameEn: 'Nightveil',
    tagZh: '法强 · 法穿',
    tagEn: 'AP · MPen',
    glyph: 'orb',
    lv5Stats: { ap: 2.4, magicPenFlat: 0.8 },
  },
  {
    id: 'ins_r_zhenming',
    color: 'red',
    nameZh: '镇命',
    nameEn: 'Bastion',
    tagZh: '攻速 · 生命 · 护甲',
    tagEn: 'AS · HP · Armor',
    glyph: 'bastion',
    lv5Stats: { as: 0.01, hp: 11, armor: 1.2 },
  },
  {
    id: 'ins_r_taiqing',
    color: 'red',
    nameZh: '太清',
    nameEn: 'Vantor',
    tagZh: '纯法术攻击',
    tagEn: 'Pure AP',
    glyph: 'lotus',
    lv5Stats: { ap: 3 },
  },
  {
    id: 'ins_b_zhuifeng',
    color: 'blue',
    nameZh: '追风',
    nameEn: 'Gale',
    tagZh: '攻速 · 移速',
    tagEn: 'AS · MS',
    glyph: 'gale',
    lv5Stats: { as: 0.01, msPct: 0.008 },
  },
  {
    id: 'ins_b_taying',
    color: 'blue',
    nameZh: '踏影',
    nameEn: 'Shadowstep',
    tagZh: '物攻 · 移速',
    tagEn: 'AD · MS',
    glyph: 'shadow',
    lv5Stats: { ad: 0.9, msPct: 0.008 },
  },
  {
    id: 'ins_b_shixue',
    color: 'blue',
    nameZh: '噬血',
    nameEn: 'Bloodfang',
    tagZh: '物理吸血',
    tagEn: 'Life Steal',
    glyph: 'fang',
    lv5Stats: { ls: 0.012 },
  },
  {
    id: 'ins_b_runyuan',
    color: 'blue',
    nameZh: '润元',
    nameEn: 'Harmony',
    tagZh: '生命 · 回血 · 移速',
    tagEn: 'HP · Regen · MS',
    glyph: 'spring',
    lv5Stats: { hp: 14, hpRegen5: 1.2, msPct: 0.004 },
  },
  {
    id: 'ins_b_lunzhuan',
    color: 'blue',
    nameZh: '轮转',
    nameEn: 'Cycle',
    tagZh: '法强 · 法吸',
    tagEn: 'AP · SVamp',
    glyph: 'vortex',
    lv5Stats: { ap: 1.5, sv: 0.009 },
  },
  {
    id: 'ins_b_jiling',
    color: 'blue',
    nameZh: '汲灵',
    nameEn: 'Siphon',
    tagZh: '法术吸血',
    tagEn: 'Spell Vamp',
    glyph: 'chalice',
    lv5Stats: { sv: 0.013 },
  },
  {
    id: 'ins_b_changqing',
    color: 'blue',
    nameZh: '长青',
    nameEn: 'Evergreen',
    tagZh: '纯最大生命',
    tagEn: 'Pure HP',
    glyph: 'jade',
    lv5Stats: { hp: 22 },
  },
  {
    id: 'ins_b_jingxin',
    color: 'blue',
    nameZh: '静心',
    nameEn: 'Serenity',
    tagZh: '生命 · 魔抗 · 回血',
    tagEn: 'HP · MR · Regen',
    glyph: 'bell',
    lv5Stats: { hp: 12, mr: 1.4, hpRegen5: 0.8 },
  },
  {
    id: 'ins_g_ruisun',
    color: 'green',
    nameZh: '锐隼',
    nameEn: 'Falcon',
    tagZh: '物攻 · 物穿',
    tagEn: 'AD · Pen',
    glyph: 'talon',
    lv5Stats: { ad: 0.6, armorPenFlat: 1 },
  },
  {
    id: 'ins_g_lingmou',
    color: 'green',
    nameZh: '灵眸',
    nameEn: 'Spirit Eye',
    tagZh: '攻速 · 法穿',
    tagEn: 'AS · MPen',
    glyph: 'eye',
    lv5Stats: { as: 0.006, magicPenFlat: 1.1 },
  },
  {
    id: 'ins_g_xuankong',
    color: 'green',
    nameZh: '玄空',
    nameEn: 'Hollow',
    tagZh: '生命 · 冷却',
    tagEn: 'HP · CDR',
    glyph: 'void',
    lv5Stats: { hp: 12, cdr: 0.006 },
  },
  {
    id: 'ins_g_chengming',
    color: 'green',
    nameZh: '澄明',
    nameEn: 'Lucidity',
    tagZh: '纯冷却缩减',
    tagEn: 'Pure CDR',
    glyph: 'hourglass',
    lv5Stats: { cdr: 0.01 },
  },
  {
    id: 'ins_g_lingwen',
    color: 'green',
    nameZh: '灵纹',
    nameEn: 'Glyph',
    tagZh: '法强 · 冷却',
    tagEn: 'AP · CDR',
    glyph: 'scroll',
    lv5Stats: { ap: 1.6, cdr: 0.006 },
  },
  {
    id: 'ins_g_qiankun',
    color: 'green',
    nameZh: '乾坤',
    nameEn: 'Equilibrium',
    tagZh: '双抗均衡',
    tagEn: 'Armor · MR',
    glyph: 'scales',
    lv5Stats: { armor: 1.5, mr: 1.5 },
  },
  {
    id: 'ins_g_jingang',
    color: 'green',
    nameZh: '金刚',
    nameEn: 'Adamant',
    tagZh: '高额护甲',
    tagEn: 'Pure Armor',
    glyph: 'aegis',
    lv5Stats: { armor: 2.4 },
  },
  {
    id: 'ins_g_lingdun',
    color: 'green',
    nameZh: '灵盾',
    nameEn: 'Ward',
    tagZh: '生命 · 魔抗 · 冷却',
    tagEn: 'HP · MR · CDR',
    glyph: 'ward',
    lv5Stats: { hp: 10, mr: 1.8, cdr: 0.004 },
  },
];

/**
 * Ids must be unique. With a duplicate, the map would keep the later entry while the array and the
 * lists per colour would still show both. A Map also has no inherited keys, so an id such as
 * "constructor" finds nothing.
 */
const BY_ID: ReadonlyMap<string, InscriptionDefinition> = new Map(
  INSCRIPTION_CATALOG.map((inscription) => [inscription.id, inscription]),
);

/**
 * Takes any string, so an id from old or foreign data is fine: one that the catalog lacks, such as
 * "ins_x", gives undefined instead of an exception. Callers have to handle that case.
 */
export function getInscription(id: string): InscriptionDefinition | undefined {
  return BY_ID.get(id);
}

/**
 * Each list keeps the catalog order and shares its entry objects. The Record type demands a key
 * for every colour, so a new colour does not compile until it gets its own line here. The compiler
 * does not check that the filter string matches the key beside it.
 */
export const INSCRIPTIONS_BY_COLOR: Readonly<Record<InscriptionColor, readonly InscriptionDefinition[]>> = {
  red: INSCRIPTION_CATALOG.filter((inscription) => inscription.color === 'red'),
  blue: INSCRIPTION_CATALOG.filter((inscription) => inscription.color === 'blue'),
  green: INSCRIPTION_CATALOG.filter((inscription) => inscription.color === 'green'),
};

/** The stats that inscriptions give, in display order. */
export const INSCRIPTION_STAT_KEYS: readonly InscriptionStatInfo[] = [
  {
    key: 'ad',
    labelZh: '物理攻击',
    labelEn: 'Attack Damage',
    isPct: false,
    category: 'physical',
    accent: '#fb923c',
  },
  {
    key: 'armorPenFlat',
    labelZh: '物理穿透',
    labelEn: 'Armor Pen',
    isPct: false,
    category: 'physical',
    accent: '#f97316',
  },
  {
    key: 'as',
    labelZh: '攻击速度',
    labelEn: 'Attack Speed',
    isPct: true,
    category: 'physical',
    accent: '#facc15',
  },
  {
    key: 'crit',
    labelZh: '暴击率',
    labelEn: 'Crit Chance',
    isPct: true,
    category: 'physical',
    accent: '#f43f5e',
  },
  {
    key: 'critDmg',
    labelZh: '暴击效果',
    labelEn: 'Crit Damage',
    isPct: true,
    category: 'physical',
    accent: '#fb7185',
  },
  {
    key: 'ls',
    labelZh: '物理吸血',
    labelEn: 'Life Steal',
    isPct: true,
    category: 'physical',
    accent: '#ef4444',
  },
  {
    key: 'ap',
    labelZh: '法术攻击',
    labelEn: 'Ability Power',
    isPct: false,
    category: 'magic',
    accent: '#a78bfa',
  },
  {
    key: 'magicPenFlat',
    labelZh: '法术穿透',
    labelEn: 'Magic Pen',
    isPct: false,
    category: 'magic',
    accent: '#818cf8',
  },
  {
    key: 'sv',
    labelZh: '法术吸血',
    labelEn: 'Spell Vamp',
    isPct: true,
    category: 'magic',
    accent: '#c084fc',
  },
  {
    key: 'hp',
    labelZh: '最大生命',
    labelEn: 'Max Health',
    isPct: false,
    category: 'defense',
    accent: '#34d399',
  },
  {
    key: 'hpRegen5',
    labelZh: '每5秒回血',
    labelEn: 'HP Regen / 5s',
    isPct: false,
    category: 'defense',
    accent: '#4ade80',
  },
  {
    key: 'armor',
    labelZh: '物理防御',
    labelEn: 'Armor',
    isPct: false,
    category: 'defense',
    accent: '#fbbf24',
  },
  {
    key: 'mr',
    labelZh: '法术防御',
    labelEn: 'Magic Resist',
    isPct: false,
    category: 'defense',
    accent: '#60a5fa',
  },
  {
    key: 'msPct',
    labelZh: '移动速度',
    labelEn: 'Move Speed',
    isPct: true,
    category: 'utility',
    accent: '#38bdf8',
  },
  {
    key: 'cdr',
    labelZh: '冷却缩减',
    labelEn: 'Cooldown Red.',
    isPct: true,
    category: 'utility',
    accent: '#22d3ee',
  },
];

/**
 * The stat list has an entry for each stat key used in the catalog. That match is kept by hand: a
 * new key in lv5Stats needs an entry in the list too, or its label, accent and isPct flag cannot
 * be found here.
 */
const STATS_BY_KEY: ReadonlyMap<string, InscriptionStatInfo> = new Map(
  INSCRIPTION_STAT_KEYS.map((stat) => [stat.key, stat]),
);

/**
 * The result can be undefined even for a valid key, because the type of the list does not force it
 * to cover every InscriptionStatKey.
 */
export function getInscriptionStatInfo(key: InscriptionStatKey): InscriptionStatInfo | undefined {
  return STATS_BY_KEY.get(key);
}

/**
 * Texts and CSS colours for showing one inscription colour. No stat is derived from them, so they
 * can change without touching balance.
 */
export interface InscriptionColorInfo {
  nameZh: string;
  nameEn: string;
  shortZh: string;
  subtitleZh: string;
  subtitleEn: string;
  primary: string;
  /**
   * Repeats the RGB of primary at 45% opacity, written out by hand. For red, #f43f5e is 244, 63,
   * 94. A new primary needs a new glow as well.
   */
  glow: string;
  bg: string;
}

/**
 * The subtitles sum up by hand what the inscriptions of a colour offer; they are not computed from
 * lv5Stats. Red names AP, for instance, because two red entries give it. When an entry moves to
 * another colour or gets other stats, the subtitle has to be checked too.
 */
export const INSCRIPTION_COLOR_INFO: Readonly<Record<InscriptionColor, InscriptionColorInfo>> = {
  red: {
    nameZh: '红 · 赤焰',
    nameEn: 'Crimson',
    shortZh: '红',
    subtitleZh: '攻击 / 暴击 / 攻速 / 法强',
    subtitleEn: 'Offense · Crit · AS · AP',
    primary: '#f43f5e',
    glow: 'rgba(244, 63, 94, 0.45)',
    bg: 'rgba(69, 14, 29, 0.72)',
  },
  blue: {
    nameZh: '蓝 · 碧澜',
    nameEn: 'Azure',
    shortZh: '蓝',
    subtitleZh: '移速 / 吸血 / 生命 / 回复',
    subtitleEn: 'Speed · Vamp · HP · Regen',
    primary: '#38bdf8',
    glow: 'rgba(56, 189, 248, 0.45)',
    bg: 'rgba(10, 34, 62, 0.72)',
  },
  green: {
    nameZh: '绿 · 苍翠',
    nameEn: 'Verdant',
    shortZh: '绿',
    subtitleZh: '穿透 / 冷却 / 双抗 / 坦度',
    subtitleEn: 'Pen · CDR · Armor · MR',
    primary: '#34d399',
    glow: 'rgba(52, 211, 153, 0.45)',
    bg: 'rgba(8, 44, 34, 0.72)',
  },
};
