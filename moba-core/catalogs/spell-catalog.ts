/*
 * Defines the summoner spells once and derives two tables from that list when the module loads.
 * SPELL_PARAMS holds effect numbers, SPELLS adds names, cooldowns, texts and mode limits,
 * SUMMONER_SPELLS indexes the result by id, and SUMMONER_SPELL_RUNTIME keeps the small part that
 * matches need. The order of the declarations matters: each table reads an earlier one while
 * loading, so moving it above its source would throw. Mode limits, unlock level and params stay in
 * the definitions and do not reach the runtime data.
 */
import type { SummonerSpellDefinition, SummonerSpellRuntime } from '#core/model/spells';

/** The numbers of the spells; the definitions show them, the spell rules use them. */
export const SPELL_PARAMS = {
  s_flash: { range: 400 },
  s_ignite: { range: 600, baseDmg: 70, dmgPerLevel: 20, duration: 5, grievous: 0.5 },
  s_tp: { channelSec: 3.5, unlockSec: 180, minHeroLevel: 6 },
  /** A hero who is healed by the spell again within `repeatSec` gets half. */
  s_heal: { range: 850, baseHeal: 90, healPerLevel: 15, msPct: 0.3, msDuration: 1, repeatSec: 25 },
  s_barrier: { baseShield: 100, shieldPerLevel: 20, duration: 2.5 },
  s_exhaust: { range: 650, slowPct: 0.4, dmgReduce: 0.35, duration: 3 },
  s_cleanse: { tenacity: 0.65, duration: 3 },
  s_ghost: { msPct: 0.24, maxMsPct: 0.48, duration: 10 },
  s_smite: { range: 500, tier1Dmg: 600, tier2Dmg: 900, tier3Dmg: 1200 },
  s_clarity: { range: 600, selfPct: 0.4, allyPct: 0.2 },
  s_snowball: { range: 1600, markDuration: 3, refundPct: 0.25 },
} as const;

/**
 * The id type ties each row to a block in SPELL_PARAMS, so a row without numbers does not compile;
 * a block without a row does compile and gives no spell. Params point at the shared block, but the
 * descriptions repeat the numbers as text: raising the ignite base damage from 70 means editing
 * '70+20×等级' too. Cooldowns exist only here. A range of 0 stands on spells whose block has no
 * range, except teleport with its own 22000. Ids must be unique, since the maps keep the later of
 * two equal ones.
 */
const SPELLS: readonly (SummonerSpellDefinition & { id: keyof typeof SPELL_PARAMS })[] = [
  {
    id: 's_flash',
    name: '闪现',
    shortName: '闪',
    cooldown: 300,
    range: SPELL_PARAMS.s_flash.range,
    isMobilitySpell: true,
    unlockLevel: 1,
    color: '#facc15',
    description: '朝目标方向瞬间闪烁至多 400 单位，可穿越薄墙并支持前摇技能缓冲。',
    params: SPELL_PARAMS.s_flash,
  },
  {
    id: 's_ignite',
    name: '点燃',
    shortName: '燃',
    cooldown: 180,
    range: SPELL_PARAMS.s_ignite.range,
    isMobilitySpell: false,
    unlockLevel: 1,
    color: '#ef4444',
    description: '对 600 内敌方英雄施加 5 秒真实灼烧伤害（70+20×等级）、50% 重伤与真实视野。',
    params: SPELL_PARAMS.s_ignite,
  },
  {
    id: 's_tp',
    name: '传送',
    shortName: '传',
    cooldown: 300,
    range: 22000,
    isMobilitySpell: true,
    unlockLevel: 1,
    bannedModes: ['bot_1v1', 'match_1v1', 'ranked_1v1', 'aram_5v5', 'royale_solo', 'royale_trio'],
    color: '#a855f7',
    description: '对局满 3 分钟且 6 级后引导 3.5 秒传送至友方防御塔、小兵或守卫处（目标期间无敌）。',
    params: SPELL_PARAMS.s_tp,
  },
  {
    id: 's_heal',
    name: '治疗',
    shortName: '疗',
    cooldown: 240,
    range: SPELL_PARAMS.s_heal.range,
    isMobilitySpell: false,
    unlockLevel: 1,
    color: '#22c55e',
    description: '为自身与 850 内生命百分比最低的友方英雄回复 90+15×等级 生命，并加速 30% 持续 1 秒。',
    params: SPELL_PARAMS.s_heal,
  },
  {
    id: 's_barrier',
    name: '屏障',
    shortName: '盾',
    cooldown: 180,
    range: 0,
    isMobilitySpell: false,
    unlockLevel: 1,
    color: '#fde047',
    description: '为自身生成 100+20×等级 的全能护盾，持续 2.5 秒。',
    params: SPELL_PARAMS.s_barrier,
  },
  {
    id: 's_exhaust',
    name: '虚弱',
    shortName: '弱',
    cooldown: 240,
    range: SPELL_PARAMS.s_exhaust.range,
    isMobilitySpell: false,
    unlockLevel: 1,
    color: '#f97316',
    description: '使 650 内敌方英雄减速 40% 且造成的伤害降低 35%，持续 3 秒。',
    params: SPELL_PARAMS.s_exhaust,
  },
  {
    id: 's_cleanse',
    name: '净化',
    shortName: '净',
    cooldown: 240,
    range: 0,
    isMobilitySpell: false,
    unlockLevel: 1,
    color: '#38bdf8',
    description: '立即解除自身除压制与击飞/击退外的所有控制与仙术减益，并获得 65% 韧性持续 3 秒。',
    params: SPELL_PARAMS.s_cleanse,
  },
  {
    id: 's_ghost',
    name: '疾跑',
    shortName: '疾',
    cooldown: 240,
    range: 0,
    isMobilitySpell: true,
    unlockLevel: 1,
    color: '#06b6d4',
    description: '无视单位碰撞体积并提升 24%–48%（随等级）移动速度，持续 10 秒。',
    params: SPELL_PARAMS.s_ghost,
  },
  {
    id: 's_smite',
    name: '惩戒',
    shortName: '惩',
    cooldown: 90,
    range: SPELL_PARAMS.s_smite.range,
    isMobilitySpell: false,
    unlockLevel: 1,
    bannedModes: ['bot_1v1', 'match_1v1', 'ranked_1v1', 'aram_5v5'],
    color: '#fb923c',
    description: '对 500 内野怪造成 600/900/1200（1/6/11 级进阶）真实伤害，受控期间（除压制/凝滞）仍可使用。',
    params: SPELL_PARAMS.s_smite,
  },
  {
    id: 's_clarity',
    name: '清晰',
    shortName: '清',
    cooldown: 180,
    range: SPELL_PARAMS.s_clarity.range,
    isMobilitySpell: false,
    unlockLevel: 1,
    color: '#60a5fa',
    description: '回复自身 40% 最大法力与 600 内友方英雄 20% 最大法力。',
    params: SPELL_PARAMS.s_clarity,
  },
  {
    id: 's_snowball',
    name: '疾冲印记',
    shortName: '印',
    cooldown: 48,
    range: SPELL_PARAMS.s_snowball.range,
    isMobilitySpell: true,
    unlockLevel: 1,
    onlyModes: ['aram_5v5'],
    color: '#bae6fd',
    description:
      '极地仙桥专属：向前掷出 1600 射程印记造成真实伤害，3 秒内二段施放无敌突进目标并返还 25% 冷却。',
    params: SPELL_PARAMS.s_snowball,
  },
];

/** The summoner spells by id, in the order of the pickers. */
export const SUMMONER_SPELLS: ReadonlyMap<string, SummonerSpellDefinition> = new Map(
  SPELLS.map((spell) => [spell.id, spell]),
);

/** The data that matches use for each spell. A spell id is valid when it is in this table. */
export const SUMMONER_SPELL_RUNTIME: ReadonlyMap<string, SummonerSpellRuntime> = new Map(
  SPELLS.map(({ id }) => [
    id,
    // Teleport can target the whole map.
    buildSummonerSpellRuntime(id, id === 's_tp' ? Number.POSITIVE_INFINITY : undefined),
  ]),
);

/** Throws for a spell that the catalog does not have. */
export function buildSummonerSpellRuntime(spellId: string, rangeOverride?: number): SummonerSpellRuntime {
  // The runtime table above calls this function while the module loads, which works because
  // function declarations are hoisted and SUMMONER_SPELLS is already filled by then.
  const spell = SUMMONER_SPELLS.get(spellId);
  // Cannot happen for the runtime table, whose ids come from the same list. Other callers can test
  // an id with SUMMONER_SPELL_RUNTIME.has first.
  if (!spell) throw new Error(`unknown summoner spell "${spellId}"`);
  // A fresh object each time, so a change to it leaves the definition alone. Only a missing
  // override keeps the catalog range, and 0 would replace it: s_flash gets 400 with a base
  // cooldown of 300, while the table's s_tp gets Infinity in place of 22000.
  return {
    id: spell.id,
    name: spell.name,
    baseCooldown: spell.cooldown,
    range: rangeOverride ?? spell.range,
    isMobilitySpell: spell.isMobilitySpell,
  };
}
