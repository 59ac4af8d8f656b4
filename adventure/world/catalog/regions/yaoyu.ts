/*
 * Describes the last region in the order of travel, its mobs, deposits, residents and gate. The
 * species are written as constants first, then pack places copies of them when the module loads.
 * Changing a species therefore changes all of its spawns, while changing a spot affects one.
 */
import type { MobSpecies, WorldRegion } from '#adventure/world/catalog/region-records';
import { deposits, gate, pack, REGION_FRAME, resident } from '#adventure/world/catalog/regions/populate';

/**
 * Reach counts from the edge, so it strikes up to 1.3 + 1.8 = 3.1 metres from its centre. With the
 * archers it is what q_yaoyu_vanguard names as its target.
 */
const WARLORD: MobSpecies = {
  nameZh: '熔火战将',
  nameEn: 'Magma Warlord',
  modelId: 'minion_super_red',
  modelScale: 1.6,
  level: 15,
  hp: 1600,
  ad: 170,
  radius: 1.3,
  attackRange: 1.8,
  moveSpeed: 4.6,
  color: '#fb923c',
  expReward: 300,
  stoneReward: 62,
  dropMaterial: 'demon_core',
};

/**
 * A range of 9 makes it shoot. The third one, at (-46, -70), stands about 8.9 metres from the jade
 * at (-38, -74), within its 0.9 + 9 = 9.9 metres of reach.
 */
const ARCHER: MobSpecies = {
  nameZh: '渊影魔弓',
  nameEn: 'Abyssal Archer',
  modelId: 'minion_ranged_red',
  modelScale: 1.5,
  level: 15,
  hp: 1200,
  ad: 165,
  radius: 0.9,
  attackRange: 9,
  moveSpeed: 4.6,
  color: '#c084fc',
  expReward: 280,
  stoneReward: 58,
  dropMaterial: 'demon_core',
};

/**
 * The fastest mob here at 5.8, and the one source of star iron in this region, which has no such
 * deposit.
 */
const HOUND: MobSpecies = {
  nameZh: '赤焰獒',
  nameEn: 'Cinder Hound',
  modelId: 'mob_wolf',
  modelScale: 1.6,
  level: 14,
  hp: 1400,
  ad: 160,
  radius: 1.2,
  attackRange: 1.5,
  moveSpeed: 5.8,
  color: '#ef4444',
  expReward: 260,
  stoneReward: 54,
  dropMaterial: 'star_iron',
};

/**
 * Hits harder than the world boss, 350 against 145, but has half its health, 3400 against 6800.
 */
const ENVOY: MobSpecies = {
  nameZh: '裂隙魔使',
  nameEn: 'Ashen Envoy',
  modelId: 'mob_red_buff',
  modelScale: 2.1,
  level: 17,
  hp: 3400,
  ad: 350,
  radius: 1.8,
  attackRange: 2.2,
  moveSpeed: 4.2,
  color: '#f43f5e',
  expReward: 780,
  stoneReward: 210,
  dropMaterial: 'jade_essence',
  isElite: true,
};

/**
 * Its large body gives it 3 + 3 = 6 metres of reach from the centre, yet attackRange itself is 3,
 * so it does not count as a shooter.
 */
const SOVEREIGN: MobSpecies = {
  nameZh: '混沌裂隙魔尊（世界首领）',
  nameEn: 'Chaotic Rift Sovereign',
  modelId: 'drake_elder',
  modelScale: 2.8,
  level: 18,
  hp: 6800,
  ad: 145,
  radius: 3,
  attackRange: 3,
  moveSpeed: 3.8,
  color: '#e879f9',
  expReward: 1800,
  stoneReward: 680,
  dropMaterial: 'jade_essence',
  isWorldBoss: true,
};

/**
 * The warden must stay first in npcs, as the first resident speaks the story lines. Three jade
 * deposits lie close together by the waypoint of q_yaoyu_jade; a deposit yields at most 1 piece
 * and needs 60 seconds to return, so gathering two in one trip takes two of them.
 */
export const YAOYU: WorldRegion = {
  id: 'yaoyu',
  nameZh: '妖域赤渊',
  nameEn: 'Crimson Demon Wastes',
  subtitleZh: '熔河裂地，群魔环伺',
  subtitleEn: 'Rivers of fire, and fiends on every side',
  mapAssetId: 'world_yaoyu',
  ...REGION_FRAME,
  recommendedLevel: [13, 18],
  pvpRule: 'free_pk',
  spawns: [
    ...pack('yy_warlord', WARLORD, [
      [-48, 12],
      [-64, 28],
      [-66, -2],
      [52, 16],
      [68, 0],
    ]),
    ...pack('yy_archer', ARCHER, [
      [-48, 36],
      [68, 32],
      [-46, -70],
      [40, -62],
    ]),
    ...pack('yy_hound', HOUND, [
      [-30, -44],
      [32, -42],
      [-30, 70],
      [34, 72],
    ]),
    ...pack('yy_envoy', ENVOY, [
      [-76, -46],
      [74, -46],
    ]),
    ...pack('yy_sovereign', SOVEREIGN, [[0, -93]]),
  ],
  gatherNodes: [
    ...deposits('yy_jade', 'jade_essence', [
      [-30, -76],
      [-31, -80],
      [-38, -74],
      [44, -76],
    ]),
    ...deposits('yy_core', 'demon_core', [
      [-76, 14],
      [78, 16],
      [0, 80],
    ]),
  ],
  npcs: [
    resident({
      id: 'yy_warden',
      nameZh: '镇魔司统领',
      nameEn: 'Commander of the Watch',
      modelId: 'npc_watch_captain',
      x: -10,
      z: 10,
      greetingZh: '荒原上妖将成群，先除三名。出了营地便无王法，妖魔与修士都要提防。',
      greetingEn:
        'Fiends hold the fields: take down three. Past this camp there is no law, so beware of cultivators, too.',
    }),
    resident({
      id: 'yy_pedlar',
      nameZh: '昆仑散仙',
      nameEn: 'Kunlun Wanderer',
      modelId: 'npc_wanderer',
      x: 11,
      z: 10,
      greetingZh: '玉髓长在祭坛西侧的盆地，采完即走，莫要恋战。',
      greetingEn: 'Jade grows in the basin west of the altar. Take it and go.',
    }),
  ],
  teleports: [gate('yunhai', [0, 42])],
};
