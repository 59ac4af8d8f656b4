/*
 * Defines the story as constant quest records, linked into one chain per region. A chain is
 * entered through regionStartQuests and followed by nextQuestId until a quest has none, which is
 * the boss of that region. The link never crosses into another region, so moving on means taking
 * the start quest of the next one. What a player has done is kept apart in QuestProgress, which
 * refers to a quest by id. The exported map is built once from the list and keeps its order.
 */
import type { MaterialId } from '#adventure/world/catalog/economy';
import type { RegionId } from '#adventure/world/catalog/region-records';

/**
 * Decides which optional fields a quest carries: 'gather' quests set targetMaterial, 'boss' quests
 * set requireBoss with a target of 1, and 'kill' quests set neither. The types do not enforce this
 * pairing, so keep it by hand when adding a quest.
 */
export type QuestKind = 'kill' | 'gather' | 'boss';

/**
 * Describes what a quest teaches. The criteria can ask for more than QuestProgress records:
 * q_taoyuan_herbs speaks of two gatherings without interruption, while the progress holds a plain
 * count.
 */
export interface QuestTrainingSpec {
  readonly primarySkillZh: string;
  readonly evidenceCriteriaZh: string;
  /** Whether the finished quest can be repeated as a drill. The other fields are for display only. */
  readonly replayableZeroReward: boolean;
  /**
   * Set on the kill quests that open the first and last chapters; absent elsewhere, which reads as
   * undefined and not as false.
   */
  readonly supportsMeleeAndRanged?: boolean;
  /**
   * Set on the bosses of chapters 3 and 4, whose texts mention rescue, shields or healing besides
   * damage.
   */
  readonly countsSupportContribution?: boolean;
  /**
   * Set on the two yaoyu quests before the boss. That region has the 'free_pk' rule, where other
   * players can disturb a drill.
   */
  readonly isolatedTrainingChannelRecommended?: boolean;
}

/**
 * One step of the story. The texts repeat the target count in words, so a new targetKills needs
 * new descriptions too.
 */
export interface WorldQuest {
  readonly id: string;
  readonly region: RegionId;
  /**
   * Runs from 1 to 4 in the same order as REGION_IDS, so the quests of one region share one
   * number.
   */
  readonly chapter: number;
  readonly kind: QuestKind;
  readonly titleZh: string;
  readonly titleEn: string;
  readonly descZh: string;
  readonly descEn: string;
  /** Number of required actions, which may be kills or gathering. */
  readonly targetKills: number;
  /**
   * The material to gather. It should be one that the quest's region has in gatherNodes near the
   * waypoint, or the quest cannot be finished there.
   */
  readonly targetMaterial?: MaterialId;
  readonly requireBoss?: boolean;
  /**
   * Waypoints use the ground axes of the regions, where negative z is north. The roc's waypoint at
   * z -84 lies 3 metres south of the roc itself at -87, so the player is led to the edge of the
   * fight and not into the boss. The coordinates are copied, not derived, so moving a spawn means
   * moving its waypoint as well.
   */
  readonly waypointX: number;
  readonly waypointZ: number;
  readonly rewardExp: number;
  readonly rewardSpiritStones: number;
  /**
   * Paid on top of experience and stones. All boss quests have one, kill quests have none, and
   * q_yaoyu_jade is a gather quest without one, so check for undefined before reading the
   * quantity.
   */
  readonly rewardMaterial?: { readonly id: MaterialId; readonly qty: number };
  /**
   * Must be the id of a quest in the same region. A misspelled id passes the compiler, because the
   * type is a plain string, and would leave the chain without a next step.
   */
  readonly nextQuestId?: string;
  readonly trainingSpec: QuestTrainingSpec;
}

/**
 * The fields are writable, unlike those of WorldQuest, because this is the player's own state.
 * Completed and claimed are separate so that a finished quest whose reward is still waiting can be
 * told from one already paid.
 */
export interface QuestProgress {
  questId: string;
  kills: number;
  completed: boolean;
  claimed: boolean;
}

/**
 * The entry to each chain. The Record type forces an entry for a new region, but not that the id
 * exists or belongs to that region.
 */
export const regionStartQuests: Readonly<Record<RegionId, string>> = {
  taoyuan: 'q_taoyuan_foxes',
  yujing: 'q_yujing_trial',
  yunhai: 'q_yunhai_patrol',
  yaoyu: 'q_yaoyu_vanguard',
};

/**
 * The array order becomes the order of worldQuests, so keep chapters together and each quest
 * before its successor. Rewards grow along the way: the taoyuan chain pays 240 + 280 + 520 = 1040
 * experience, the yaoyu chain 980 + 920 + 2400 = 4300. Ids must be unique, since the map would
 * keep just the last quest of a repeated id.
 */
const QUESTS: readonly WorldQuest[] = [
  {
    id: 'q_taoyuan_foxes',
    region: 'taoyuan',
    chapter: 1,
    kind: 'kill',
    titleZh: '【主线】桃源初试 · 清剿妖狼',
    titleEn: '[Main] Vale Trial · Clear Mist Wolves',
    descZh: '前往桃源东坡击败 3 只野外妖兽',
    descEn: 'Defeat 3 wild beasts in Peach Blossom Vale',
    targetKills: 3,
    waypointX: 34,
    waypointZ: 14,
    rewardExp: 240,
    rewardSpiritStones: 90,
    nextQuestId: 'q_taoyuan_herbs',
    trainingSpec: {
      primarySkillZh: '走砍拉扯与脱离边界',
      evidenceCriteriaZh: '边走边打击败三只妖狼，并在残血时退出追击范围',
      replayableZeroReward: true,
      supportsMeleeAndRanged: true,
    },
  },
  {
    id: 'q_taoyuan_herbs',
    region: 'taoyuan',
    chapter: 1,
    kind: 'gather',
    titleZh: '【主线】灵泉采药 · 九叶灵草',
    titleEn: '[Main] Spirit Harvest · Nine-Leaf Herbs',
    descZh: '前往灵草坡采集 2 株九叶灵草（受击打断，先清周边威胁再采）',
    descEn: 'Gather 2 Nine-Leaf Spirit Herbs (clear nearby threats first)',
    targetKills: 2,
    targetMaterial: 'spirit_herb',
    waypointX: 46,
    waypointZ: -8,
    rewardExp: 280,
    rewardSpiritStones: 110,
    rewardMaterial: { id: 'spirit_herb', qty: 3 },
    nextQuestId: 'q_taoyuan_treant',
    trainingSpec: {
      primarySkillZh: '安全采集与受击避险',
      evidenceCriteriaZh: '先清理周边妖兽，两次采集均未被打断',
      replayableZeroReward: true,
    },
  },
  {
    id: 'q_taoyuan_treant',
    region: 'taoyuan',
    chapter: 1,
    kind: 'boss',
    titleZh: '【首领】桃林除祟 · 千年树妖',
    titleEn: '[Boss] Ancient Peach Treant',
    descZh: '北渡石桥，讨伐桃林千年树妖（注意看缠绕红圈换向侧移）',
    descEn: 'Cross the northern stone bridge and defeat the Ancient Peach Treant',
    targetKills: 1,
    requireBoss: true,
    waypointX: 0,
    waypointZ: -70,
    rewardExp: 520,
    rewardSpiritStones: 220,
    rewardMaterial: { id: 'demon_core', qty: 2 },
    trainingSpec: {
      primarySkillZh: '首领缠绕预警与换向走位',
      evidenceCriteriaZh: '红圈出现后换向侧移，全程未被裂空重击命中',
      replayableZeroReward: true,
    },
  },
  {
    id: 'q_yujing_trial',
    region: 'yujing',
    chapter: 2,
    kind: 'kill',
    titleZh: '【主线】玉京演武 · 镇压机关卫',
    titleEn: '[Main] Yujing Trial · Subdue Automatons',
    descZh: '前往玉京北演武场击败 3 座白玉机关卫或演武卒',
    descEn: 'Defeat 3 Jade Automatons or Sentinels in Yujing Capital',
    targetKills: 3,
    waypointX: -24,
    waypointZ: -48,
    rewardExp: 460,
    rewardSpiritStones: 160,
    nextQuestId: 'q_yujing_iron',
    trainingSpec: {
      primarySkillZh: '城建拐角卡视野与防遮挡走位',
      evidenceCriteriaZh: '借演武场石柱分割敌人，每次只与一名机关卫交手',
      replayableZeroReward: true,
    },
  },
  {
    id: 'q_yujing_iron',
    region: 'yujing',
    chapter: 2,
    kind: 'gather',
    titleZh: '【支线】玄铁铸器 · 采集星陨铁',
    titleEn: '[Side] Starfall Forging · Mine Star Iron',
    descZh: '在玉京外城矿脉采集 2 块星陨玄铁，并在主城安全补给区体验小件合成',
    descEn: 'Mine 2 Starfall Mystic Iron veins in Yujing and practice shop synthesis',
    targetKills: 2,
    targetMaterial: 'star_iron',
    waypointX: 64,
    waypointZ: 32,
    rewardExp: 420,
    rewardSpiritStones: 150,
    rewardMaterial: { id: 'star_iron', qty: 2 },
    nextQuestId: 'q_yujing_golem',
    trainingSpec: {
      primarySkillZh: '安全补给区小件扣减合成',
      evidenceCriteriaZh: '采得两块玄铁，并在补给区用小件合成一件装备',
      replayableZeroReward: true,
    },
  },
  {
    id: 'q_yujing_golem',
    region: 'yujing',
    chapter: 2,
    kind: 'boss',
    titleZh: '【首领】镇阙之威 · 金甲魔像',
    titleEn: '[Boss] Gilded Citadel Golem',
    descZh: '讨伐玉京北坛世界首领「镇阙金甲魔像」（按高护甲/高物伤特征选装）',
    descEn: 'Defeat the Gilded Citadel Golem World Boss with counter-itemization',
    targetKills: 1,
    requireBoss: true,
    waypointX: 0,
    waypointZ: -76,
    rewardExp: 880,
    rewardSpiritStones: 340,
    rewardMaterial: { id: 'jade_essence', qty: 1 },
    trainingSpec: {
      primarySkillZh: '护甲穿透与针对性防御出装',
      evidenceCriteriaZh: '换上穿甲或护甲装备后击败魔像',
      replayableZeroReward: true,
    },
  },
  {
    id: 'q_yunhai_patrol',
    region: 'yunhai',
    chapter: 3,
    kind: 'kill',
    titleZh: '【主线】御剑巡峰 · 清剿罡风妖',
    titleEn: '[Main] Sky Patrol · Clear Gale Fiends',
    descZh: '跨越云海石桥，御剑落地脱战衔接并在东西双峰击败 3 只云海妖兽',
    descEn: 'Cross the Cloud Sea bridges, land cleanly, and defeat 3 Gale Fiends',
    targetKills: 3,
    waypointX: -64,
    waypointZ: 10,
    rewardExp: 680,
    rewardSpiritStones: 240,
    nextQuestId: 'q_yunhai_roc',
    trainingSpec: {
      primarySkillZh: '御剑落地切战与侧风预判',
      evidenceCriteriaZh: '落地后立即接战，脱战三秒后再度御剑转场',
      replayableZeroReward: true,
    },
  },
  {
    id: 'q_yunhai_roc',
    region: 'yunhai',
    chapter: 3,
    kind: 'boss',
    titleZh: '【首领】御剑穹沙 · 九霄雷鹏',
    titleEn: '[Boss] Celestial Thunder Roc',
    descZh: '直捣云海北峰，讨伐世界首领九霄雷鹏（单人守位/多人协作救援）',
    descEn: 'Defeat the Celestial Thunder Roc World Boss',
    targetKills: 1,
    requireBoss: true,
    waypointX: 0,
    waypointZ: -84,
    rewardExp: 1350,
    rewardSpiritStones: 480,
    rewardMaterial: { id: 'jade_essence', qty: 2 },
    trainingSpec: {
      primarySkillZh: '高机动首领打断与协作救援',
      evidenceCriteriaZh: '至少打断一次雷鹏蓄力，且全程不阵亡',
      replayableZeroReward: true,
      countsSupportContribution: true,
    },
  },
  {
    id: 'q_yaoyu_vanguard',
    region: 'yaoyu',
    chapter: 4,
    kind: 'kill',
    titleZh: '【主线】深入赤渊 · 斩妖除魔',
    titleEn: '[Main] Crimson Vanguard · Purge Fiends',
    descZh: '在妖域荒原击败 3 名熔火战将或渊影魔弓（标准训练建议切独立练习分线）',
    descEn: 'Defeat 3 Abyssal Fiends in the Crimson Demon Wastes',
    targetKills: 3,
    waypointX: -46,
    waypointZ: 14,
    rewardExp: 980,
    rewardSpiritStones: 350,
    nextQuestId: 'q_yaoyu_jade',
    trainingSpec: {
      primarySkillZh: '高危区独立分线标准练兵',
      evidenceCriteriaZh: '不阵亡地击败三名妖将',
      replayableZeroReward: true,
      supportsMeleeAndRanged: true,
      isolatedTrainingChannelRecommended: true,
    },
  },
  {
    id: 'q_yaoyu_jade',
    region: 'yaoyu',
    chapter: 4,
    kind: 'gather',
    titleZh: '【支线】太初玉髓 · 险境夺宝',
    titleEn: '[Side] Primordial Jade Harvest',
    descZh: '在妖域盆地采集 2 枚太初仙玉髓并按安全路线撤离',
    descEn: 'Harvest 2 Primordial Jade Essence crystals and retreat safely',
    targetKills: 2,
    targetMaterial: 'jade_essence',
    waypointX: -28,
    waypointZ: -78,
    rewardExp: 920,
    rewardSpiritStones: 380,
    nextQuestId: 'q_yaoyu_boss',
    trainingSpec: {
      primarySkillZh: '高危资源点观察与安全撤离',
      evidenceCriteriaZh: '观察魔弓站位后采得两枚玉髓，并安全撤回营地',
      replayableZeroReward: true,
      isolatedTrainingChannelRecommended: true,
    },
  },
  {
    id: 'q_yaoyu_boss',
    region: 'yaoyu',
    chapter: 4,
    kind: 'boss',
    titleZh: '【终章首领】镇压裂隙 · 混沌魔尊',
    titleEn: '[Final Boss] Chaotic Rift Sovereign',
    descZh: '在妖域火山祭坛讨伐混沌裂隙魔尊（输出/护盾/治疗/打断均计贡献）',
    descEn: 'Defeat the Chaotic Rift Sovereign World Boss',
    targetKills: 1,
    requireBoss: true,
    waypointX: 0,
    waypointZ: -90,
    rewardExp: 2400,
    rewardSpiritStones: 900,
    rewardMaterial: { id: 'jade_essence', qty: 3 },
    trainingSpec: {
      primarySkillZh: '全职责终章首领综合协作',
      evidenceCriteriaZh: '以输出、护盾、治疗或打断持续作出贡献直至魔尊倒下',
      replayableZeroReward: true,
      countsSupportContribution: true,
    },
  },
];

/** In the order of the story. */
export const worldQuests: ReadonlyMap<string, WorldQuest> = new Map(QUESTS.map((quest) => [quest.id, quest]));
