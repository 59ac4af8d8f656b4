import type { RegionLayout } from '#adventure/world/terrain/region-layout';

/**
 * A valley in blossom. The village lies in its middle, the wolves' slope and the herb terrace to the east, a lotus
 * lake and bamboo to the west; a brook cuts off the old orchard in the north, where the treant stands.
 */
export const TAOYUAN_LAYOUT: RegionLayout = {
  seed: 1101,
  atmosphere: {
    fogColor: '#c4e4ea',
    fogDensity: 0.0032,
    sunColor: '#fff1d6',
    sunIntensity: 3,
    skyTop: '#2ca0e8',
    skyHorizon: '#f4f0dc',
    waterType: 'water',
  },
  land: { height: 1.8, roughness: 1.1 },
  rimHeight: 12,
  hills: [
    { at: [70, 34], radius: 44, height: 6.5 },
    { at: [-56, 66], radius: 36, height: 5 },
    { at: [-72, -64], radius: 30, height: 7 },
    { at: [66, -70], radius: 30, height: 8 },
    { at: [30, 84], radius: 26, height: 4 },
  ],
  rivers: [
    {
      width: 9,
      through: [
        [120, -44],
        [84, -34],
        [56, -40],
        [26, -36],
        [0, -40],
        [-28, -38],
        [-50, -26],
        [-58, -4],
        [-60, 10],
      ],
    },
    {
      width: 6,
      through: [
        [-60, 14],
        [-84, 26],
        [-120, 22],
      ],
    },
  ],
  pools: [
    { at: [-60, 12], radius: 15 },
    { at: [66, -8], radius: 5 },
  ],
  terraces: [
    { nameZh: '桃源村', nameEn: 'Blossom Village', at: [0, 14], radius: 17, height: 1.8, ground: 'road' },
    { nameZh: '灵草坡', nameEn: 'Herb Terrace', at: [45, -9], radius: 9, height: 3 },
    { nameZh: '啸月岗', nameEn: 'Moonhowl Knoll', at: [76, 44], radius: 8, height: 8 },
    { nameZh: '千年桃林', nameEn: 'The Old Orchard', at: [0, -74], radius: 18, height: 3.4 },
  ],
  roads: [
    {
      width: 5,
      through: [
        [0, 46],
        [0, 14],
        [-3, -14],
        [0, -30],
        [0, -50],
        [0, -72],
      ],
    },
    {
      width: 4,
      through: [
        [0, 14],
        [22, 16],
        [34, 14],
        [52, 20],
        [66, 34],
        [72, 40],
      ],
    },
    {
      width: 3,
      through: [
        [34, 14],
        [38, 2],
        [44, -4],
      ],
    },
    {
      width: 3.5,
      through: [
        [0, 14],
        [-24, 20],
        [-38, 28],
        [-50, 44],
        [-54, 58],
      ],
    },
    {
      width: 3,
      through: [
        [0, -54],
        [-26, -54],
        [-48, -56],
        [-66, -54],
      ],
    },
  ],
  landmarks: [
    { type: 'prop_stone_bridge', at: [[0, -40]] },
    {
      type: 'prop_memorial_arch',
      at: [[0, 38]],
    },
    // The village has grown around its oldest tree.
    { type: 'prop_old_peach', at: [[8, -14]], scale: 2.8 },
    { type: 'prop_well', at: [[-8, -12.5]], rotY: 0.5 },
    {
      type: 'prop_cottage',
      at: [
        [-28, 2],
        [-18, -10.5],
        [-22, 36],
      ],
      rotY: 0.7,
    },
    {
      type: 'prop_cottage',
      at: [
        [18.5, -8],
        [22, 35],
        [13, 46],
      ],
      rotY: -0.9,
    },
    {
      type: 'prop_pavilion',
      at: [
        [-56, 64],
        [-40, -8],
      ],
    },
    { type: 'prop_shrine', at: [[11, -54]] },
    { type: 'prop_old_peach', at: [[0, -98]], scale: 4.5 },
    {
      type: 'prop_stone_lantern',
      at: [
        [-4.5, -31],
        [4.5, -31],
        [-4.5, -49],
        [4.5, -49],
        [-5, 41],
        [5, 41],
        [28, 10.5],
        [-29, 26],
      ],
    },
    { type: 'prop_stele', at: [[85, 50]] },
  ],
  groves: [
    { type: 'prop_peach_tree', at: [0, -74], radius: 42, count: 44 },
    { type: 'prop_peach_tree', at: [0, 20], radius: 62, count: 46 },
    { type: 'prop_willow', at: [-60, 8], radius: 28, count: 12 },
    { type: 'prop_bamboo', at: [-50, 64], radius: 30, count: 40 },
    { type: 'prop_pine', at: [76, 30], radius: 36, count: 20 },
    { type: 'prop_pine', at: [66, -68], radius: 26, count: 14 },
    { type: 'prop_pine', at: [24, 86], radius: 24, count: 12 },
    { type: 'prop_boulder', at: [-72, -62], radius: 24, count: 10 },
    { type: 'prop_boulder', at: [60, 10], radius: 46, count: 10 },
    { type: 'prop_spirit_flower', at: [0, 10], radius: 70, count: 70 },
    { type: 'prop_reeds', at: [-56, -4], radius: 34, count: 36 },
  ],
};
