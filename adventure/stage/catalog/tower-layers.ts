/**
 * The name of a floor depends on its position in a group of five. It has no effect on the waves, so the descriptions
 * only name what every floor has.
 */
export interface TowerLayerKind {
  readonly slotInGroup: number;
  readonly id: string;
  readonly titleZh: string;
  readonly descZh: string;
}

export interface TowerBossLook {
  readonly modelId: string;
  readonly nameZh: string;
  readonly nameEn: string;
  readonly scale: number;
}

export const towerLayerKinds: readonly TowerLayerKind[] = [
  {
    slotInGroup: 1,
    id: 'positioning',
    titleZh: '身法走位层',
    descZh: '精英会预警重锤与扇斩，考验走位与走砍节奏',
  },
  {
    slotInGroup: 2,
    id: 'target_selection',
    titleZh: '优先选敌层',
    descZh: '远程弓妖与妖兵混编，考验切后排与转火判断',
  },
  {
    slotInGroup: 3,
    id: 'resource_management',
    titleZh: '资源管控层',
    descZh: '多波持续压迫，考验蓝量、冷却与补给点出装规划',
  },
  {
    slotInGroup: 4,
    id: 'compound_pressure',
    titleZh: '复合高压层',
    descZh: '快慢敌群与精英技能交错出现，综合考验拉扯与打断',
  },
  {
    slotInGroup: 5,
    id: 'boss_decision',
    titleZh: '首领决断层',
    descZh: '每 5 层镇守妖王，引撞石柱破防并处理机制组合',
  },
];

/** Floor 5 has the second boss, floor 30 the first one. */
export const towerBossRoster: readonly TowerBossLook[] = [
  { modelId: 'drake_fire', nameZh: '焚天赤炎妖龙', nameEn: 'Skyfire Drake', scale: 1.65 },
  { modelId: 'drake_water', nameZh: '沧溟玄水妖龙', nameEn: 'Deepwater Drake', scale: 1.65 },
  { modelId: 'drake_thunder', nameZh: '九霄紫电雷龙', nameEn: 'Violet Storm Drake', scale: 1.7 },
  { modelId: 'herald_rift', nameZh: '镇塔玄甲先锋', nameEn: 'Ironclad Pioneer', scale: 1.8 },
  { modelId: 'drake_elder', nameZh: '远古曜岚龙尊', nameEn: 'Ancient Drake Lord', scale: 1.85 },
  { modelId: 'boss_baron', nameZh: '九渊混沌魔尊', nameEn: 'Abyssal Sovereign', scale: 1.85 },
];

/** Choices offered between two floors. They have no effect on the run. */
export const towerIntermissionChoices = [
  {
    id: 'supply_route',
    nameZh: '补给驿道',
    descZh: '下层开局开放一次标准波间补给点，可用本场训练金合法合成装备',
  },
  {
    id: 'next_challenge',
    nameZh: '自选考题',
    descZh: '在走位/选敌/打断中指定下层机制变体，标准记分口径不变',
  },
  { id: 'boss_intel', nameZh: '首领情报', descZh: '提前揭示本组第 5 层首领招式序列与安全出口方位' },
] as const;
