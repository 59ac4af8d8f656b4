/*
 * Joins the texts written here with the Chinese names from the core catalog into one lookup by
 * spell id. Both the lookup and the menu order are built once, when the module loads, so they
 * reflect the catalog as it stands at that moment.
 */
import { type SPELL_PARAMS, SUMMONER_SPELLS } from '#core/catalogs/spell-catalog';

/** A summoner spell as shown in menus and badges. */
export interface SpellInfo {
  readonly nameZh: string;
  readonly nameEn: string;
  readonly descZh: string;
  readonly descEn: string;
  readonly color: string;
  /** A single character. */
  readonly shortZh: string;
}

/**
 * The key type ties this table to SPELL_PARAMS: a spell added there without an entry here fails
 * type checking. The figures in the descriptions are plain text, so a change to a spell's numbers
 * must be repeated here by hand, in both languages.
 */
const WRITTEN: Readonly<Record<keyof typeof SPELL_PARAMS, Omit<SpellInfo, 'nameZh'>>> = {
  s_flash: {
    nameEn: 'Flash',
    descZh: '向指针方向瞬移 400 码（可越墙，支持技能闪现缓冲）',
    descEn: 'Blink 400u toward cursor (wall-hop & Skill-Flash ready)',
    color: '#facc15',
    shortZh: '闪',
  },
  s_ignite: {
    nameEn: 'Ignite',
    descZh: '5 秒真实灼烧 + 50% 重伤 + 真视显形',
    descEn: '5s true DoT + 50% Grievous Wounds + true sight',
    color: '#f97316',
    shortZh: '燃',
  },
  s_tp: {
    nameEn: 'Teleport',
    descZh: '引导 3.5 秒传送至友方防御塔、小兵或守卫',
    descEn: 'Channel 3.5s to teleport to ally structure, minion, or ward',
    color: '#a855f7',
    shortZh: '传',
  },
  s_heal: {
    nameEn: 'Heal',
    descZh: '回复自身与附近血量最低友军生命并提供 +30% 移速',
    descEn: 'Heals self and lowest-HP ally + 30% MS boost',
    color: '#22c55e',
    shortZh: '愈',
  },
  s_barrier: {
    nameEn: 'Barrier',
    descZh: '立即获得持续 2.5 秒的高额通用护盾',
    descEn: 'Instant high universal shield for 2.5s',
    color: '#f59e0b',
    shortZh: '盾',
  },
  s_exhaust: {
    nameEn: 'Exhaust',
    descZh: '3 秒减速 40% 并降低敌方英雄输出 35%',
    descEn: 'Slows 40% and reduces enemy damage by 35% for 3s',
    color: '#fbbf24',
    shortZh: '弱',
  },
  s_cleanse: {
    nameEn: 'Cleanse',
    descZh: '解除控制与仙术减益并获 3 秒 65% 韧性',
    descEn: 'Removes CCs and grants 65% Tenacity for 3s',
    color: '#38bdf8',
    shortZh: '净',
  },
  s_ghost: {
    nameEn: 'Ghost',
    descZh: '10 秒无视单位碰撞并获得 +24% 移动速度',
    descEn: '10s ghosting + 24% Move Speed',
    color: '#60a5fa',
    shortZh: '疾',
  },
  s_smite: {
    nameEn: 'Smite',
    descZh: '对野怪造成 600–1200 真实伤害（受控也可施放）',
    descEn: '600-1200 true damage to monsters (usable while CCed)',
    color: '#fb7185',
    shortZh: '惩',
  },
  s_clarity: {
    nameEn: 'Clarity',
    descZh: '回复自身 40% 与周围队友 20% 最大法力值',
    descEn: 'Restores 40% max MP to self and 20% to allies',
    color: '#22d3ee',
    shortZh: '清',
  },
  s_snowball: {
    nameEn: 'Dash Mark',
    descZh: '大乱斗专属：远程标记敌人后二段高速突袭',
    descEn: 'ARAM exclusive: mark foe and dash to them',
    color: '#93c5fd',
    shortZh: '印',
  },
};

/**
 * For s_flash, the catalog's name becomes nameZh and the other fields are copied from WRITTEN. An
 * id that SUMMONER_SPELLS lacks would throw here during import, because the exclamation mark only
 * quiets the compiler. Keys are plain strings, so looking up an unknown id gives undefined.
 */
export const SPELL_INFO: ReadonlyMap<string, SpellInfo> = new Map(
  Object.entries(WRITTEN).map(([id, texts]) => [id, { nameZh: SUMMONER_SPELLS.get(id)!.name, ...texts }]),
);

/** The order in menus. */
export const SPELL_ORDER: readonly string[] = [...SUMMONER_SPELLS.keys()];
