import type { RegionLayout } from '#adventure/world/terrain/region-layout';

/**
 * Burnt land under a volcano. The watch's camp holds the middle, with war fields on both sides; one causeway crosses
 * the river of fire to the altar on the mountain's flank, and the jade basin lies in its western shadow.
 */
export const YAOYU_LAYOUT: RegionLayout = {
  seed: 4404,
  atmosphere: {
    fogColor: '#46304e',
    fogDensity: 0.0048,
    sunColor: '#ffc8a0',
    sunIntensity: 3,
    skyTop: '#140a2c',
    skyHorizon: '#b05a4c',
    waterType: 'magma',
  },
  land: { height: 2.4, roughness: 1.6 },
  rimHeight: 20,
  hills: [
    { at: [0, -116], radius: 52, height: 16 },
    { at: [-78, -48], radius: 26, height: 6 },
    { at: [76, -48], radius: 26, height: 6 },
    { at: [-62, 70], radius: 28, height: 7 },
    { at: [66, 66], radius: 26, height: 5 },
  ],
  rivers: [
    {
      width: 6,
      through: [
        [-120, -14],
        [-84, -20],
        [-52, -24],
        [-24, -26],
        [0, -30],
        [26, -25],
        [54, -24],
        [86, -18],
        [120, -24],
      ],
    },
    {
      width: 4,
      through: [
        [26, -112],
        [26, -82],
        [20, -56],
        [14, -30],
      ],
    },
  ],
  pools: [
    { at: [-52, -26], radius: 8, depth: 2 },
    { at: [54, -25], radius: 8, depth: 2 },
    { at: [0, 64], radius: 9, depth: 2 },
    { at: [-88, 40], radius: 7, depth: 2 },
  ],
  terraces: [
    { nameZh: '镇魔营', nameEn: 'Camp of the Watch', at: [0, 14], radius: 22, height: 2.8, ground: 'road' },
    { nameZh: '熔火荒原', nameEn: 'Magma Fields', at: [-56, 16], radius: 16, height: 2 },
    { nameZh: '玉髓盆地', nameEn: 'Jade Basin', at: [-34, -77], radius: 10, height: 1, ground: 'jade' },
    { nameZh: '火山祭坛', nameEn: 'Volcano Altar', at: [0, -92], radius: 14, height: 9, ground: 'demon' },
  ],
  roads: [
    {
      width: 5,
      through: [
        [0, 44],
        [0, 14],
        [0, -40],
        [-4, -58],
        [0, -80],
      ],
    },
    {
      width: 4,
      through: [
        [-70, 14],
        [-46, 14],
        [0, 14],
        [46, 16],
        [72, 16],
      ],
    },
    {
      width: 3,
      through: [
        [-4, -56],
        [-18, -62],
        [-30, -72],
      ],
    },
    {
      width: 3,
      through: [
        [0, -42],
        [-30, -48],
        [-56, -48],
        [-72, -46],
      ],
    },
    {
      width: 3.5,
      through: [
        [0, -42],
        [30, -48],
        [56, -48],
        [72, -46],
      ],
    },
  ],
  landmarks: [
    { type: 'prop_stone_bridge', at: [[0, -30]] },
    { type: 'prop_memorial_arch', at: [[-2, -66]], scale: 1.6 },
    { type: 'prop_tusk_gate', at: [[0, -12]] },
    {
      type: 'prop_watchtower',
      at: [
        [-9.5, -13],
        [9.5, -13],
      ],
    },
    {
      type: 'prop_palisade',
      at: [
        [-14.8, -12.2],
        [-19.2, -10.6],
      ],
      rotY: Math.PI + 0.3,
    },
    {
      type: 'prop_palisade',
      at: [
        [14.8, -12.2],
        [19.2, -10.6],
      ],
      rotY: Math.PI - 0.3,
    },
    {
      type: 'prop_tent',
      at: [
        [-26, 3],
        [-22, 34],
        [26, 3],
        [22, 34],
        [-13, 44],
        [13, 44],
      ],
    },
    {
      type: 'prop_war_banner',
      at: [
        [-5, -13],
        [5, -13],
        [-27, 9],
        [-27, 19],
        [27, 10],
        [27, 20],
      ],
    },
    {
      type: 'prop_brazier',
      at: [
        [-4.5, -21],
        [4.5, -21],
        [-4.5, -38],
        [4.5, -38],
        [-10, -81],
        [10, -81],
        [-14, -92],
        [14, -92],
      ],
    },
    {
      type: 'prop_obsidian_spike',
      at: [
        [-12, -100],
        [12, -100],
      ],
      scale: 2.2,
    },
    { type: 'prop_shrine', at: [[0, -109]], scale: 1.8 },
    {
      type: 'prop_stele',
      at: [
        [-84, -52],
        [82, -52],
      ],
      scale: 1.5,
    },
    { type: 'prop_pagoda', at: [[-62, 70]], rotY: 0.5 },
  ],
  groves: [
    { type: 'prop_obsidian_spike', at: [0, -72], radius: 62, count: 34 },
    { type: 'prop_dead_tree', at: [-58, 30], radius: 44, count: 28 },
    { type: 'prop_dead_tree', at: [58, 34], radius: 44, count: 28 },
    { type: 'prop_basalt_boulder', at: [0, 0], radius: 104, count: 34 },
    { type: 'prop_ribcage', at: [-56, 16], radius: 30, count: 7 },
    { type: 'prop_horned_skull', at: [-56, 16], radius: 30, count: 6 },
    { type: 'prop_serpent_bones', at: [-56, 16], radius: 30, count: 7 },
    { type: 'prop_ribcage', at: [56, 16], radius: 30, count: 6 },
    { type: 'prop_horned_skull', at: [56, 16], radius: 30, count: 5 },
    { type: 'prop_serpent_bones', at: [56, 16], radius: 30, count: 5 },
  ],
};
