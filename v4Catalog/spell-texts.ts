import { type SPELL_PARAMS, SUMMONER_SPELLS } from '#core/catalogs/spell-catalog';
import { fillText } from '#core/heroes/data/hero-texts';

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

/** Placeholders in braces refer to the spell's `params`; see `fillText`. */
const WRITTEN: Readonly<Record<keyof typeof SPELL_PARAMS, Omit<SpellInfo, 'nameZh'>>> = {
  s_flash: {
    nameEn: 'Flash',
    descZh: '向指针方向瞬移 {range} 码（可越墙，支持技能闪现缓冲）',
    descEn: 'Blink {range}u toward cursor (wall-hop & Skill-Flash ready)',
    color: '#facc15',
    shortZh: '闪',
  },
  s_ignite: {
    nameEn: 'Ignite',
    descZh: '{duration} 秒真实灼烧 + {grievous%} 重伤 + 真视显形',
    descEn: '{duration}s true DoT + {grievous%} Grievous Wounds + true sight',
    color: '#f97316',
    shortZh: '燃',
  },
  s_tp: {
    nameEn: 'Teleport',
    descZh: '引导 {channelSec} 秒传送至友方防御塔、小兵或守卫',
    descEn: 'Channel {channelSec}s to teleport to ally structure, minion, or ward',
    color: '#a855f7',
    shortZh: '传',
  },
  s_heal: {
    nameEn: 'Heal',
    descZh: '回复自身与附近血量最低友军生命并提供 +{msPct%} 移速',
    descEn: 'Heals self and lowest-HP ally + {msPct%} MS boost',
    color: '#22c55e',
    shortZh: '愈',
  },
  s_barrier: {
    nameEn: 'Barrier',
    descZh: '立即获得持续 {duration} 秒的高额通用护盾',
    descEn: 'Instant high universal shield for {duration}s',
    color: '#f59e0b',
    shortZh: '盾',
  },
  s_exhaust: {
    nameEn: 'Exhaust',
    descZh: '{duration} 秒减速 {slowPct%} 并降低敌方英雄输出 {dmgReduce%}',
    descEn: 'Slows {slowPct%} and reduces enemy damage by {dmgReduce%} for {duration}s',
    color: '#fbbf24',
    shortZh: '弱',
  },
  s_cleanse: {
    nameEn: 'Cleanse',
    descZh: '解除控制与仙术减益并获 {duration} 秒 {tenacity%} 韧性',
    descEn: 'Removes CCs and grants {tenacity%} Tenacity for {duration}s',
    color: '#38bdf8',
    shortZh: '净',
  },
  s_ghost: {
    nameEn: 'Ghost',
    descZh: '{duration} 秒无视单位碰撞并获得 +{msPct%} 移动速度',
    descEn: '{duration}s ghosting + {msPct%} Move Speed',
    color: '#60a5fa',
    shortZh: '疾',
  },
  s_smite: {
    nameEn: 'Smite',
    descZh: '对野怪造成 {tier1Dmg}–{tier3Dmg} 真实伤害（受控也可施放）',
    descEn: '{tier1Dmg}-{tier3Dmg} true damage to monsters (usable while CCed)',
    color: '#fb7185',
    shortZh: '惩',
  },
  s_clarity: {
    nameEn: 'Clarity',
    descZh: '回复自身 {selfPct%} 与周围队友 {allyPct%} 最大法力值',
    descEn: 'Restores {selfPct%} max MP to self and {allyPct%} to allies',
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

export const SPELL_INFO: ReadonlyMap<string, SpellInfo> = new Map(
  Object.entries(WRITTEN).map(([id, { descZh, descEn, ...look }]) => {
    const { name, params } = SUMMONER_SPELLS.get(id)!;
    return [
      id,
      { nameZh: name, descZh: fillText(descZh, params), descEn: fillText(descEn, params), ...look },
    ];
  }),
);

/** The order in menus. */
export const SPELL_ORDER: readonly string[] = [...SUMMONER_SPELLS.keys()];
