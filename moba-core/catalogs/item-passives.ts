import type { ItemPassiveInfo } from '#core/model/items';

/**
 * Names and texts of the item passives, by passive id. The texts state the numbers of the rules in
 * `combat/stat-sources.ts`, `combat/damage/` and `content/items/`.
 */
export const ITEM_PASSIVES: ReadonlyMap<string, ItemPassiveInfo> = new Map<string, ItemPassiveInfo>([
  // Starters and quests
  [
    'p_glory_seal',
    {
      nameZh: '幽荣',
      nameEn: 'Dusk Glory',
      descZh: '击杀英雄获得 2 层荣耀，助攻 1 层，上限 10 层。每层 +4 法术强度。卖出后层数清空。',
      descEn: 'A hero kill gives 2 glory, an assist 1, up to 10. Each glory gives +4 AP. Lost when sold.',
      unique: true,
      uniqueGroup: 'glory',
      priority: 1,
    },
  ],
  [
    'p_glory_mejai',
    {
      nameZh: '盛名',
      nameEn: 'Renown',
      descZh: '击杀英雄获得 4 层荣耀，助攻 2 层，上限 25 层。每层 +5 法术强度；达到 10 层时移动速度 +10%。',
      descEn:
        'A hero kill gives 4 glory, an assist 2, up to 25. Each glory gives +5 AP; at 10 glory +10% move speed.',
      unique: true,
      uniqueGroup: 'glory',
      priority: 2,
    },
  ],
  [
    'p_doran_ring',
    {
      nameZh: '汲元',
      nameEn: 'Draw Essence',
      descZh: '每击杀一个小兵回复 15 点法力。',
      descEn: 'Killing a minion restores 15 mana.',
      unique: false,
    },
  ],
  [
    'p_doran_shield',
    {
      nameZh: '坚守',
      nameEn: 'Hold Fast',
      descZh: '受到敌方英雄伤害后，8 秒内每秒回复 5 点生命。普攻对小兵附加 5 点物理伤害。',
      descEn:
        'After damage from an enemy hero, restores 5 health a second for 8s. Attacks deal 5 bonus physical damage to minions.',
      unique: true,
    },
  ],
  [
    'p_jg',
    {
      nameZh: '猎灵',
      nameEn: 'Spirithunter',
      descZh:
        '对野怪伤害提高 12%，并有 6% 额外生命偷取。普攻野怪附加 28+3.5×等级（+8% 额外攻击力 +10% 法强）魔法伤害并回复生命，技能伤害的 10% 转为治疗。对史诗野怪效果降低。',
      descEn:
        'Deal 12% more damage to monsters with 6% extra life steal. Attacks on monsters deal 28+3.5×level (+8% bonus AD +10% AP) magic damage and heal you; 10% of ability damage heals you. Weaker against epic monsters.',
      unique: true,
    },
  ],
  [
    'p_sup1',
    {
      nameZh: '观星之约',
      nameEn: "Stargazer's Pact",
      descZh:
        '每秒 +0.3 金币。有队友在附近时消耗充能：普攻斩杀生命低于 50%（远程 30%）的小兵，其金币归最近的队友；攻击敌方英雄或防御塔获得 22（远程 20）金币，对英雄附加 15 点魔法伤害。充能上限 3 层，每 20 秒恢复 1 层。累计 400 任务金币后升为曜岚灵玉。',
      descEn:
        "+0.3 gold a second. Near an ally, charges let attacks execute minions below 50% health (30% ranged) for the ally's gold, and hits on enemy heroes or turrets earn 22 gold (20 ranged), with 15 magic damage to heroes. Up to 3 charges, one every 20s. At 400 quest gold it becomes Radiant Mist Jade.",
      unique: true,
    },
  ],
  [
    'p_sup2',
    {
      nameZh: '曜岚之约',
      nameEn: 'Radiant Pact',
      descZh:
        '每秒 +0.4 金币，保留斩杀小兵与贡金效果；贡金在累计 1000 任务金币后停止。隐形守卫上限提高到 4 枚，守卫持续 210 秒。',
      descEn:
        "+0.4 gold a second. Executes and tributes go on; tributes stop paying at 1000 quest gold. You may keep 4 stealth wards, and the jade's wards last 210s.",
      unique: true,
    },
  ],
  [
    'p_mana_charge',
    {
      nameZh: '聚灵',
      nameEn: 'Gather Mana',
      descZh: '施放技能永久增加 8 点最大法力，最多 360 点。可储存 4 次充能，每 4 秒恢复 1 次。',
      descEn: 'Casting a skill permanently adds 8 maximum mana, up to 360. Holds 4 charges, one every 4s.',
      unique: true,
    },
  ],

  // Attacks
  [
    'p_recurve',
    {
      nameZh: '反曲',
      nameEn: 'Recurve',
      descZh: '普攻附加 15 点魔法伤害，多把可叠加。',
      descEn: 'Attacks deal 15 bonus magic damage; several bows add up.',
      unique: false,
    },
  ],
  [
    'p_phage',
    {
      nameZh: '噬魂狂奔',
      nameEn: 'Soul Chase',
      descZh:
        '普攻后移动速度 +20（远程 +30），持续 2 秒；近战普攻使目标减速 40%，持续 1.5 秒。击杀后移动速度 +60。',
      descEn:
        'Attacks give +20 move speed (+30 ranged) for 2s; melee attacks slow by 40% for 1.5s. Kills, minions included, give +60 move speed.',
      unique: true,
    },
  ],
  [
    'p_botrk',
    {
      nameZh: '破军',
      nameEn: 'Break the Ranks',
      descZh: '普攻附加目标当前生命 8%（远程 5%）的物理伤害，至少 15 点，对小兵与野怪最多 60 点。',
      descEn:
        "Attacks deal 8% (5% ranged) of the target's current health as physical damage, at least 15, at most 60 against minions and monsters.",
      unique: true,
    },
  ],
  [
    'p_spellblade_sheen',
    {
      nameZh: '咒刃',
      nameEn: 'Spellblade',
      descZh: '施放技能后 10 秒内，下一次普攻附加 100% 基础攻击力的物理伤害。冷却 1.5 秒。',
      descEn:
        'Within 10s of casting a skill, your next attack deals 100% of base AD as bonus physical damage. 1.5s cooldown.',
      unique: true,
      uniqueGroup: 'spellblade',
      priority: 1,
    },
  ],
  [
    'p_lich',
    {
      nameZh: '咒刃·巫妖',
      nameEn: 'Spellblade: Lich',
      descZh: '施放技能后 10 秒内，下一次普攻附加 75% 基础攻击力 + 40% 法强的魔法伤害。冷却 1.5 秒。',
      descEn:
        'Within 10s of casting a skill, your next attack deals 75% base AD + 40% AP as bonus magic damage. 1.5s cooldown.',
      unique: true,
      uniqueGroup: 'spellblade',
      priority: 2,
    },
  ],
  [
    'p_spellblade_trinity',
    {
      nameZh: '咒刃·三清',
      nameEn: 'Spellblade: Three Purities',
      descZh: '施放技能后 10 秒内，下一次普攻附加 200% 基础攻击力的物理伤害。冷却 1.5 秒。',
      descEn:
        'Within 10s of casting a skill, your next attack deals 200% of base AD as bonus physical damage. 1.5s cooldown.',
      unique: true,
      uniqueGroup: 'spellblade',
      priority: 3,
    },
  ],
  [
    'p_wits',
    {
      nameZh: '破法',
      nameEn: 'Hexcut',
      descZh: '普攻附加 15~80（随等级）点魔法伤害。',
      descEn: 'Attacks deal 15 to 80 (by level) bonus magic damage.',
      unique: true,
    },
  ],
  [
    'p_stinger_fang',
    {
      nameZh: '灵蜂',
      nameEn: 'Hornet Sting',
      descZh: '普攻附加 15 + 15% 法强的魔法伤害。',
      descEn: 'Attacks deal 15 + 15% AP bonus magic damage.',
      unique: true,
    },
  ],
  [
    'p_gale_fan',
    {
      nameZh: '疾岚',
      nameEn: 'Rising Gale',
      descZh: '普攻后 3 秒内无视单位碰撞，并获得 4% 攻击速度与 1.5% 移动速度，最多叠加 4 层。',
      descEn:
        'Attacks let you pass through units for 3s and give 4% attack speed and 1.5% move speed, up to 4 times.',
      unique: true,
    },
  ],
  [
    'p_cleave',
    {
      nameZh: '顺劈',
      nameEn: 'Cleave',
      descZh: '普攻对目标周围 350 码内的其他敌人造成 40%（远程 20%）攻击力的物理伤害。',
      descEn: 'Attacks deal 40% AD (20% ranged) physical damage to other enemies within 350 of the target.',
      unique: true,
      uniqueGroup: 'cleave',
      priority: 1,
    },
  ],
  [
    'p_cleave_hydra',
    {
      nameZh: '血月顺劈',
      nameEn: 'Bloodmoon Cleave',
      descZh: '普攻对目标周围 350 码内的其他敌人造成 40%（远程 20%）攻击力的物理伤害，并享受生命偷取。',
      descEn:
        'Attacks deal 40% AD (20% ranged) physical damage to other enemies within 350 of the target, with your life steal.',
      unique: true,
      uniqueGroup: 'cleave',
      priority: 2,
    },
  ],
  [
    'p_energize_shiv',
    {
      nameZh: '紫雷充能',
      nameEn: 'Thunder Charge',
      descZh:
        '移动与普攻积攒充能。充满后下一击释放紫雷，对目标与最近的 4 个敌人造成 90 + 5×等级 的魔法伤害。',
      descEn:
        'Moving and attacking build charge. At 100 the hit lets loose lightning: 90 + 5×level magic damage to the target and the 4 nearest enemies.',
      unique: true,
    },
  ],
  [
    'p_hurricane',
    {
      nameZh: '飓羽',
      nameEn: 'Storm of Plumes',
      descZh:
        '远程普攻向目标附近 375 码内的 2 个敌人射出飓羽，各造成 55% 攻击力的物理伤害，可暴击并触发攻击特效。',
      descEn:
        'Ranged attacks send bolts at 2 enemies within 375 of the target, each for 55% AD physical damage; bolts can crit and carry on-hit effects.',
      unique: true,
    },
  ],
  [
    'p_bow',
    {
      nameZh: '穿云',
      nameEn: 'Cloudpiercing',
      descZh: '攻击距离 +100（近战 +50）。',
      descEn: '+100 attack range (+50 melee).',
      unique: true,
    },
  ],
  [
    'p_ie',
    {
      nameZh: '无垠',
      nameEn: 'Boundless',
      descZh: '暴击伤害 +40%。',
      descEn: '+40% critical damage.',
      unique: true,
    },
  ],
  [
    'p_overheal',
    {
      nameZh: '满溢',
      nameEn: 'Overflow',
      descZh: '生命偷取的溢出治疗转为护盾，最多 50~350（随等级）点。',
      descEn: 'Life steal beyond full health becomes a shield of up to 50 to 350 (by level).',
      unique: true,
    },
  ],

  // Penetration, wounds and executes
  [
    'p_dirk',
    {
      nameZh: '裂甲',
      nameEn: 'Rend',
      descZh: '+10 固定护甲穿透。',
      descEn: '+10 armor penetration.',
      unique: true,
    },
  ],
  [
    'p_youmuu',
    {
      nameZh: '鬼影',
      nameEn: 'Wraith',
      descZh: '+18 固定护甲穿透。脱离战斗 5 秒后移动速度 +20。',
      descEn: '+18 armor penetration. +20 move speed after 5s out of combat.',
      unique: true,
    },
  ],
  [
    'p_collector',
    {
      nameZh: '索命',
      nameEn: 'Reckoning',
      descZh: '+10 固定护甲穿透。你的伤害使敌方英雄生命低于 5% 时直接斩杀，并额外获得 25 金币。',
      descEn:
        '+10 armor penetration. Damage that leaves an enemy hero below 5% health executes them and earns 25 extra gold.',
      unique: true,
    },
  ],
  [
    'p_lw',
    {
      nameZh: '洞甲',
      nameEn: 'Pierce Plate',
      descZh: '+35% 护甲穿透。',
      descEn: '+35% armor penetration.',
      unique: true,
    },
  ],
  [
    'p_bc',
    {
      nameZh: '撕裂破甲',
      nameEn: 'Sunder',
      descZh: '物理伤害使敌方英雄护甲降低 5%，持续 6 秒，最多叠加 6 层。',
      descEn: "Physical damage lowers an enemy hero's armor by 5% for 6s, up to 6 times.",
      unique: true,
    },
  ],
  [
    'p_void',
    {
      nameZh: '破障',
      nameEn: 'Wardbreak',
      descZh: '+40% 法术穿透。',
      descEn: '+40% magic penetration.',
      unique: true,
    },
  ],
  [
    'p_gw_phys',
    {
      nameZh: '断愈',
      nameEn: 'Mendbane',
      descZh: '物理伤害使敌方英雄受到的治疗降低 40%，持续 3 秒。',
      descEn: 'Physical damage cuts healing on an enemy hero by 40% for 3s.',
      unique: true,
    },
  ],
  [
    'p_gw_magic',
    {
      nameZh: '噬愈',
      nameEn: 'Withering',
      descZh: '魔法伤害使敌方英雄受到的治疗降低 40%，持续 3 秒。',
      descEn: 'Magic damage cuts healing on an enemy hero by 40% for 3s.',
      unique: true,
    },
  ],

  // Spells
  [
    'p_rab',
    {
      nameZh: '太虚',
      nameEn: 'Great Void',
      descZh: '法术强度 +30%。',
      descEn: '+30% ability power.',
      unique: true,
    },
  ],
  [
    'p_luden',
    {
      nameZh: '回声',
      nameEn: 'Echo',
      descZh:
        '技能伤害触发回声，对目标与最近的 3 个敌人造成 75 + 5% 法强的魔法伤害。冷却 10 秒，受冷却缩减影响。',
      descEn:
        'Ability damage echoes: 75 + 5% AP magic damage to the target and the 3 nearest enemies. 10s cooldown, lowered by cooldown reduction.',
      unique: true,
    },
  ],
  [
    'p_torment',
    {
      nameZh: '焚魂',
      nameEn: 'Soulburn',
      descZh: '技能伤害使目标燃烧 3 秒，每秒受到 2% 最大生命的魔法伤害，对野怪每秒最多 40 点。',
      descEn:
        'Ability damage burns for 3s: 2% of maximum health a second as magic damage, at most 40 a second against monsters.',
      unique: true,
    },
  ],
  [
    'p_frostwand',
    {
      nameZh: '凝霜',
      nameEn: 'Rime',
      descZh: '技能伤害使目标减速 30%，持续 1 秒。',
      descEn: 'Ability damage slows by 30% for 1s.',
      unique: true,
    },
  ],
  [
    'p_awe_ap',
    {
      nameZh: '敬畏',
      nameEn: 'Awe',
      descZh: '获得额外法力 3% 的法术强度。',
      descEn: 'Gain 3% of your bonus mana as ability power.',
      unique: true,
    },
  ],

  // Survival
  [
    'p_lifeline_hexdrinker',
    {
      nameZh: '救主灵刃·魔饮',
      nameEn: 'Lifeline: Spellsip',
      descZh:
        '魔法伤害将使生命低于 30% 时，获得 110 + 10×等级 的魔法护盾，持续 3 秒。冷却 60 秒，与其他救主灵刃共享。',
      descEn:
        'Magic damage that would take you below 30% health grants a magic shield of 110 + 10×level for 3s. 60s cooldown, shared by all lifelines.',
      unique: true,
    },
  ],
  [
    'p_lifeline_maw',
    {
      nameZh: '救主灵刃·噬法',
      nameEn: 'Lifeline: Spellmaw',
      descZh:
        '魔法伤害将使生命低于 30% 时，获得 200 + 150% 额外攻击力的魔法护盾与 10% 全能吸血，持续 4 秒。冷却 60 秒，与其他救主灵刃共享。',
      descEn:
        'Magic damage that would take you below 30% health grants a magic shield of 200 + 150% bonus AD and 10% omnivamp for 4s. 60s cooldown, shared by all lifelines.',
      unique: true,
    },
  ],
  [
    'p_lifeline_soulguard',
    {
      nameZh: '救主灵刃·血手',
      nameEn: 'Lifeline: Bloodhand',
      descZh:
        '伤害将使生命低于 30% 时，获得 60% 额外生命（至少 100）的全能护盾与 25% 韧性，持续 4.5 秒。冷却 60 秒，与其他救主灵刃共享。',
      descEn:
        'Damage that would take you below 30% health grants a shield of 60% bonus health (at least 100) and 25% tenacity for 4.5s. 60s cooldown, shared by all lifelines.',
      unique: true,
    },
  ],
  [
    'p_lifeline_seraph',
    {
      nameZh: '救主灵刃·炽天',
      nameEn: 'Lifeline: Seraph',
      descZh:
        '聚灵满 360 点后：伤害将使生命低于 30% 时，获得 200 + 20% 当前法力的全能护盾，持续 3 秒。冷却 60 秒，与其他救主灵刃共享。',
      descEn:
        'With all 360 mana gathered: damage that would take you below 30% health grants a shield of 200 + 20% current mana for 3s. 60s cooldown, shared by all lifelines.',
      unique: true,
    },
  ],
  [
    'p_soulguard_might',
    {
      nameZh: '血手之力',
      nameEn: 'Bloodhand Might',
      descZh: '获得 45% 基础攻击力的额外攻击力。',
      descEn: 'Gain 45% of your base AD as bonus AD.',
      unique: true,
    },
  ],
  [
    'p_ga',
    {
      nameZh: '涅槃',
      nameEn: 'Rebirth',
      descZh: '受到致命伤害时进入 4 秒凝滞，随后以 50% 基础生命与 30% 基础法力复生。冷却 300 秒。',
      descEn:
        'On lethal damage you enter stasis for 4s and rise with 50% of base health and 30% of base mana. 300s cooldown.',
      unique: true,
    },
  ],
  [
    'p_banshee',
    {
      nameZh: '拒咒',
      nameEn: 'Hexproof',
      descZh: '抵挡下一个敌方技能。破碎后 40 秒重新形成，受冷却缩减影响。',
      descEn: 'Blocks the next enemy ability. Returns 40s after it breaks, sooner with cooldown reduction.',
      unique: true,
    },
  ],
  [
    'p_cold_steel',
    {
      nameZh: '冷钢',
      nameEn: 'Cold Steel',
      descZh:
        '每次受到普攻时格挡 5 + 0.35% 最大生命的伤害（最多 40%），并使攻击者攻击速度降低 15%，持续 1.5 秒。',
      descEn:
        "Blocks 5 + 0.35% of maximum health from every basic attack (at most 40% of it) and slows the attacker's attacks by 15% for 1.5s.",
      unique: true,
    },
  ],
  [
    'p_rand',
    {
      nameZh: '镇岳',
      nameEn: 'Unmoved',
      descZh: '受到的暴击伤害降低 30%。',
      descEn: 'Critical strikes deal 30% less damage to you.',
      unique: true,
    },
  ],
  [
    'p_thorn',
    {
      nameZh: '荆棘',
      nameEn: 'Briars',
      descZh:
        '受到普攻时对攻击者造成 20 + 10% 额外护甲的魔法伤害，并使攻击的英雄受到的治疗降低 40%，持续 3 秒。',
      descEn:
        'When attacked, deal 20 + 10% bonus armor magic damage to the attacker and cut healing on attacking heroes by 40% for 3s.',
      unique: true,
    },
  ],
  [
    'p_immolate_bami',
    {
      nameZh: '熔渣灼烧',
      nameEn: 'Slag Aura',
      descZh: '每秒对 400 码内敌人造成 15 + 1% 额外生命的魔法伤害，对野怪提高 25%。',
      descEn:
        'Burns enemies within 400 for 15 + 1% bonus health magic damage a second, 25% more against monsters.',
      unique: true,
      uniqueGroup: 'immolate',
      priority: 1,
    },
  ],
  [
    'p_sun',
    {
      nameZh: '日炎灼烧',
      nameEn: 'Sunblaze Aura',
      descZh: '每秒对 600 码内敌人造成 20 + 1% 额外生命的魔法伤害，对野怪提高 50%。',
      descEn:
        'Burns enemies within 600 for 20 + 1% bonus health magic damage a second, 50% more against monsters.',
      unique: true,
      uniqueGroup: 'immolate',
      priority: 2,
    },
  ],
  [
    'p_winter_aura',
    {
      nameZh: '寒川',
      nameEn: 'Cold River',
      descZh: '700 码内敌方英雄的攻击速度降低 20%。',
      descEn: 'Enemy heroes within 700 attack 20% slower.',
      unique: true,
    },
  ],
  [
    'p_gargoyle_fortify',
    {
      nameZh: '石化坚甲',
      nameEn: 'Fortify',
      descZh: '700 码内每有一名敌方英雄，护甲与魔抗 +5%，最多 5 层。',
      descEn: '+5% armor and magic resist for each enemy hero within 700, up to 5.',
      unique: true,
    },
  ],
  [
    'p_spirit_armor',
    {
      nameZh: '回春',
      nameEn: 'Verdance',
      descZh: '受到的治疗与护盾效果提高 25%。',
      descEn: 'Heals and shields on you are 25% stronger.',
      unique: true,
    },
  ],
  [
    'p_wm',
    {
      nameZh: '长生',
      nameEn: 'Everliving',
      descZh: '6 秒未受英雄伤害后，每秒回复 2% 最大生命；最大生命达到 2500 时为 4%。',
      descEn:
        'After 6s without damage from heroes, restores 2% of maximum health a second, 4% from 2500 maximum health on.',
      unique: true,
    },
  ],

  // Helping others
  [
    'p_heal_power_10',
    {
      nameZh: '慈心',
      nameEn: 'Kindness',
      descZh: '治疗与护盾强度 +10%，可叠加。',
      descEn: '+10% heal and shield power; several items add up.',
      unique: false,
    },
  ],
  [
    'p_heal_power_12',
    {
      nameZh: '大慈心',
      nameEn: 'Great Kindness',
      descZh: '治疗与护盾强度 +12%，可叠加。',
      descEn: '+12% heal and shield power; several items add up.',
      unique: false,
    },
  ],
  [
    'p_censer',
    {
      nameZh: '灵香庇佑',
      nameEn: 'Incense Blessing',
      descZh: '治疗或以护盾保护友方英雄时，双方获得 25% 攻击速度，普攻附加 20 点魔法伤害，持续 6 秒。',
      descEn:
        'Healing or shielding an allied hero gives both of you 25% attack speed and 20 magic damage on attacks for 6s.',
      unique: true,
    },
  ],

  // Boots and their enchants
  [
    'p_boot_ion',
    {
      nameZh: '明思',
      nameEn: 'Clear Thought',
      descZh: '仙术冷却时间缩短 10%。',
      descEn: 'Your spells have 10% shorter cooldowns.',
      unique: true,
    },
  ],
  [
    'p_boot_merc',
    {
      nameZh: '定神',
      nameEn: 'Steadfast',
      descZh: '+30% 韧性。',
      descEn: '+30% tenacity.',
      unique: true,
    },
  ],
  [
    'p_boot_sorc',
    {
      nameZh: '洞玄',
      nameEn: 'Piercing Sight',
      descZh: '+15 固定法术穿透。',
      descEn: '+15 magic penetration.',
      unique: true,
    },
  ],
  [
    'p_boot_swift',
    {
      nameZh: '踏风',
      nameEn: 'Windtread',
      descZh: '受到的减速效果降低 25%。',
      descEn: 'Slows on you are 25% weaker.',
      unique: true,
    },
  ],
  [
    'p_boot_tabi',
    {
      nameZh: '铁壁',
      nameEn: 'Ironwall',
      descZh: '受到的普攻伤害降低 10%。',
      descEn: 'Basic attacks deal 10% less damage to you.',
      unique: true,
    },
  ],
  [
    'p_ench_capt',
    {
      nameZh: '统帅',
      nameEn: 'Captaincy',
      descZh: '1100 码内友方英雄移动速度 +8%，友方小兵移动速度 +15 且伤害提高 10%。',
      descEn:
        'Allied heroes within 1100 gain 8% move speed; allied minions gain 15 move speed and deal 10% more damage.',
      unique: true,
    },
  ],
  [
    'p_ench_dist',
    {
      nameZh: '遁空',
      nameEn: 'Skyfold',
      descZh: '闪现、传送、疾跑与疾冲印记的冷却时间缩短 15%。',
      descEn: 'Flash, Teleport, Ghost and Dash Mark have 15% shorter cooldowns.',
      unique: true,
    },
  ],
  [
    'p_ench_furor',
    {
      nameZh: '狂怒',
      nameEn: 'Furor',
      descZh: '伤害敌方英雄后移动速度 +12%，持续 2 秒。',
      descEn: 'Damaging an enemy hero gives 12% move speed for 2s.',
      unique: true,
    },
  ],
  [
    'p_ench_home',
    {
      nameZh: '归乡',
      nameEn: 'Homeward',
      descZh: '在泉水每秒回复 25% 生命与法力；泉水附近移动速度 +40%，其他地方脱离英雄战斗 5 秒后 +15%。',
      descEn:
        'At your fountain restores 25% health and mana a second. +40% move speed near it, +15% elsewhere after 5s without fighting heroes.',
      unique: true,
    },
  ],
]);
