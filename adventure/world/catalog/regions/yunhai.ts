/*
 * Describes the third region in the order of travel, with its mobs, deposits, residents and gates.
 * Each species is defined once and placed at several spots by pack, which numbers the spawns in
 * list order. The shared frame is spread in before the region's own level range and rule, so a
 * field written after it would override the common value.
 */
import type { MobSpecies, WorldRegion } from '#adventure/world/catalog/region-records';
import { deposits, gate, pack, REGION_FRAME, resident } from '#adventure/world/catalog/regions/populate';

/**
 * Three of the five stand in the west, near the waypoint of q_yunhai_patrol at (-64, 10), so its
 * target of 3 can be met there without crossing to the east.
 */
const GALE_FIEND: MobSpecies = {
  nameZh: '罡风妖',
  nameEn: 'Gale Fiend',
  modelId: 'mob_raptor',
  modelScale: 1.4,
  level: 10,
  hp: 1100,
  ad: 115,
  radius: 1.1,
  attackRange: 1.6,
  moveSpeed: 5.2,
  color: '#7dd3fc',
  expReward: 210,
  stoneReward: 44,
  dropMaterial: 'demon_core',
};

/**
 * Shoots, as its range of 8.5 is above the limit of 6. In return it has the lowest health in the
 * region, 840.
 */
const WISP: MobSpecies = {
  nameZh: '流云术灵',
  nameEn: 'Cloud Wisp',
  modelId: 'minion_ranged_red',
  modelScale: 1.4,
  level: 11,
  hp: 840,
  ad: 120,
  radius: 0.9,
  attackRange: 8.5,
  moveSpeed: 4.4,
  color: '#e0f2fe',
  expReward: 200,
  stoneReward: 42,
  dropMaterial: 'spirit_herb',
};

/**
 * The fastest mob of the region at 5.4, just ahead of the gale fiend at 5.2.
 */
const FROST_WOLF: MobSpecies = {
  nameZh: '踏雪云狼',
  nameEn: 'Snowstep Wolf',
  modelId: 'mob_wolf',
  modelScale: 1.5,
  level: 11,
  hp: 1200,
  ad: 125,
  radius: 1.2,
  attackRange: 1.5,
  moveSpeed: 5.4,
  color: '#f1f5f9',
  expReward: 230,
  stoneReward: 48,
  dropMaterial: 'star_iron',
};

/**
 * Its single spawn at (62, -66) is 10 metres from the region's one jade deposit at (56, -74), so
 * gathering there means working close to an elite with 250 attack.
 */
const WARDEN: MobSpecies = {
  nameZh: '镇峰石灵',
  nameEn: 'Peak Warden',
  modelId: 'mob_blue_buff',
  modelScale: 2,
  level: 12,
  hp: 2500,
  ad: 250,
  radius: 1.8,
  attackRange: 2.2,
  moveSpeed: 3.8,
  color: '#60a5fa',
  expReward: 560,
  stoneReward: 150,
  dropMaterial: 'jade_essence',
  isElite: true,
};

/**
 * Uses the same model as the gale fiend at a larger scale, but fights differently: a range of 7.5
 * makes it shoot, while the fiend with 1.6 has to close in. The model says nothing about
 * behaviour; attackRange decides it.
 */
const ROC: MobSpecies = {
  nameZh: '九霄雷鹏（世界首领）',
  nameEn: 'Celestial Thunder Roc',
  modelId: 'mob_raptor',
  modelScale: 3.4,
  level: 13,
  hp: 5000,
  ad: 100,
  radius: 2.6,
  attackRange: 7.5,
  moveSpeed: 5,
  color: '#a5b4fc',
  expReward: 1150,
  stoneReward: 420,
  dropMaterial: 'jade_essence',
  isWorldBoss: true,
};

/**
 * The swordsman has to remain the first resident, since that place in the list gives him the story
 * lines. The gates lead to the regions before and after this one and stand 20 metres apart, at x
 * -10 and x 10, both 22 metres south of the spawn point at z 18.
 */
export const YUNHAI: WorldRegion = {
  id: 'yunhai',
  nameZh: '云海群峰',
  nameEn: 'Cloud Sea Peaks',
  subtitleZh: '石桥凌空，罡风万里',
  subtitleEn: 'Stone bridges over ten thousand miles of gale',
  mapAssetId: 'world_yunhai',
  ...REGION_FRAME,
  recommendedLevel: [9, 13],
  pvpRule: 'contested',
  spawns: [
    ...pack('yh_gale', GALE_FIEND, [
      [-64, 6],
      [-78, 20],
      [-80, -4],
      [64, 4],
      [80, 18],
    ]),
    ...pack('yh_wisp', WISP, [
      [-62, 26],
      [78, -6],
      [-48, -56],
      [46, 66],
    ]),
    ...pack('yh_wolf', FROST_WOLF, [
      [50, -54],
      [-46, 66],
    ]),
    ...pack('yh_warden', WARDEN, [[62, -66]]),
    ...pack('yh_roc', ROC, [[0, -87]]),
  ],
  gatherNodes: [
    ...deposits('yh_herb', 'spirit_herb', [
      [-72, 32],
      [70, 26],
      [-54, 72],
    ]),
    ...deposits('yh_iron', 'star_iron', [
      [-56, -64],
      [54, 74],
    ]),
    ...deposits('yh_jade', 'jade_essence', [[56, -74]]),
  ],
  npcs: [
    resident({
      id: 'yh_swordsman',
      nameZh: '青玄剑修',
      nameEn: 'Swordsman Qingxuan',
      modelId: 'npc_swordsman',
      x: -10,
      z: 9,
      greetingZh: '东西双峰的罡风妖扰人御剑，替我除去三只。落地之前，先看清风向。',
      greetingEn:
        'Gale fiends hunt whoever flies here. Clear three from the twin peaks, and look before you land.',
    }),
    resident({
      id: 'yh_stargazer',
      nameZh: '观星仙子',
      nameEn: 'The Stargazer',
      modelId: 'npc_stargazer',
      x: 11,
      z: 10,
      greetingZh: '北峰雷云不散，是雷鹏归巢了。',
      greetingEn: 'Thunder clings to the north peak: the roc is home.',
    }),
  ],
  teleports: [gate('yujing', [-10, 40]), gate('yaoyu', [10, 40])],
};
