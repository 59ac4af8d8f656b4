import { SPELL_PARAMS, SUMMONER_SPELLS } from '#core/content/catalogs/spell-catalog';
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
    descZh: '朝瞄准方向瞬移 {range} 码（可越墙；会取消自身正在起手的技能）',
    descEn: 'Blink up to {range} units where you aim, over walls too. Cancels a skill you are starting',
    color: '#facc15',
    shortZh: '闪',
  },
  s_ignite: {
    nameEn: 'Ignite',
    descZh: '{duration} 秒真实灼烧 + {grievous%} 重伤 + 真视显形',
    descEn:
      'Burns a hero for {duration}s with true damage, cuts their healing by {grievous%} and reveals them',
    color: '#f97316',
    shortZh: '燃',
  },
  s_tp: {
    nameEn: 'Teleport',
    descZh:
      '{minHeroLevel} 级且开局 {unlockMin} 分钟后可用：引导 {channelSec} 秒传送至友方防御塔、小兵或守卫',
    descEn:
      'From level {minHeroLevel} and {unlockMin}:00 on: channel {channelSec}s to an allied turret, minion or ward',
    color: '#a855f7',
    shortZh: '传',
  },
  s_heal: {
    nameEn: 'Heal',
    descZh: '回复自身与附近血量最低友军生命并提供 +{msPct%} 移速；{repeatSec} 秒内再次受疗减半',
    descEn:
      'Heals you and the weakest ally nearby, and speeds you both up by {msPct%}. Another Heal within {repeatSec}s restores half',
    color: '#22c55e',
    shortZh: '愈',
  },
  s_barrier: {
    nameEn: 'Barrier',
    descZh: '立即获得持续 {duration} 秒的高额通用护盾',
    descEn: 'A strong shield for {duration}s',
    color: '#f59e0b',
    shortZh: '盾',
  },
  s_exhaust: {
    nameEn: 'Exhaust',
    descZh: '{duration} 秒减速 {slowPct%} 并降低敌方英雄输出 {dmgReduce%}',
    descEn: 'Slows a hero by {slowPct%} and cuts their damage by {dmgReduce%} for {duration}s',
    color: '#fbbf24',
    shortZh: '弱',
  },
  s_cleanse: {
    nameEn: 'Cleanse',
    descZh: '解除控制（压制与击飞除外）与仙术减益，并获 {duration} 秒 {tenacity%} 韧性',
    descEn:
      'Ends Ignite, Exhaust and all control but suppression and knock-ups. +{tenacity%} tenacity for {duration}s',
    color: '#38bdf8',
    shortZh: '净',
  },
  s_ghost: {
    nameEn: 'Ghost',
    descZh: '{duration} 秒无视单位碰撞并获得 +{msPct%}–{maxMsPct%} 移动速度',
    descEn: 'Run {msPct%}–{maxMsPct%} faster for {duration}s, and through other units',
    color: '#60a5fa',
    shortZh: '疾',
  },
  s_smite: {
    nameEn: 'Smite',
    descZh: '对野怪造成 {tier1Dmg}–{tier3Dmg} 真实伤害（受控也可施放）',
    descEn: '{tier1Dmg}–{tier3Dmg} true damage to a monster, even while you are stunned',
    color: '#fb7185',
    shortZh: '惩',
  },
  s_clarity: {
    nameEn: 'Clarity',
    descZh: '回复自身 {selfPct%} 与周围队友 {allyPct%} 最大法力值',
    descEn: "Restores {selfPct%} of your mana, and {allyPct%} of nearby allies'",
    color: '#22d3ee',
    shortZh: '清',
  },
  s_snowball: {
    nameEn: 'Dash Mark',
    descZh: '大乱斗专属：远程标记敌人后二段高速突袭',
    descEn: 'Skybridge only: mark an enemy, then dash to them',
    color: '#93c5fd',
    shortZh: '印',
  },
};

export const SPELL_INFO: ReadonlyMap<string, SpellInfo> = new Map(
  Object.entries(WRITTEN).map(([id, { descZh, descEn, ...look }]) => {
    const { name, params } = SUMMONER_SPELLS.get(id)!;
    const numbers = { ...params, unlockMin: SPELL_PARAMS.s_tp.unlockSec / 60 };
    return [
      id,
      { nameZh: name, descZh: fillText(descZh, numbers), descEn: fillText(descEn, numbers), ...look },
    ];
  }),
);

/** The order in menus. */
export const SPELL_ORDER: readonly string[] = [...SUMMONER_SPELLS.keys()];
