import type { RegionLayout } from '#adventure/world/terrain/region-layout';

/**
 * Summits in a sea of cloud, joined by stone causeways: the landing in the middle, twin peaks east and west, the
 * roc's eyrie highest in the north. Between them one wades knee-deep in mist, round wells that only a sword crosses.
 */
export const YUNHAI_LAYOUT: RegionLayout = {
  seed: 3303,
  atmosphere: {
    fogColor: '#bcd6fa',
    fogDensity: 0.0038,
    sunColor: '#f4f8ff',
    sunIntensity: 2.6,
    skyTop: '#1c78d8',
    skyHorizon: '#dceeff',
    waterType: 'cloud_sea',
  },
  land: { height: -0.6, roughness: 0.25 },
  rimHeight: -18,
  hills: [
    { at: [0, 14], radius: 38, height: 5 },
    { at: [-72, 12], radius: 30, height: 9 },
    { at: [72, 10], radius: 30, height: 9 },
    { at: [0, -86], radius: 42, height: 13 },
    { at: [-52, -60], radius: 24, height: 6 },
    { at: [58, -64], radius: 27, height: 7 },
    { at: [-50, 68], radius: 24, height: 5.5 },
    { at: [50, 70], radius: 24, height: 5.5 },
  ],
  rivers: [],
  pools: [
    { at: [-36, -26], radius: 11, depth: 12 },
    { at: [36, -28], radius: 11, depth: 12 },
    { at: [0, 78], radius: 13, depth: 12 },
    { at: [-84, -42], radius: 8, depth: 12 },
    { at: [82, 50], radius: 7, depth: 12 },
  ],
  terraces: [
    { nameZh: '迎仙台', nameEn: "Immortals' Landing", at: [0, 15], radius: 14, height: 4.5, ground: 'jade' },
    { nameZh: '西罡峰', nameEn: 'West Gale Peak', at: [-72, 12], radius: 17, height: 7 },
    { nameZh: '东罡峰', nameEn: 'East Gale Peak', at: [72, 10], radius: 17, height: 7 },
    { nameZh: '雷鹏巢', nameEn: "The Roc's Eyrie", at: [0, -86], radius: 16, height: 11, ground: 'road' },
  ],
  roads: [
    {
      width: 5,
      through: [
        [-66, 12],
        [0, 12],
        [66, 12],
      ],
    },
    {
      width: 8,
      through: [
        [-14, 40],
        [14, 40],
      ],
    },
    {
      width: 5,
      through: [
        [0, 40],
        [0, 12],
        [0, -72],
      ],
    },
    {
      width: 3.5,
      through: [
        [-66, 12],
        [-70, -4],
        [-64, -30],
        [-52, -54],
        [-30, -72],
        [-14, -82],
      ],
    },
    {
      width: 3.5,
      through: [
        [66, 12],
        [70, -6],
        [66, -32],
        [56, -58],
        [32, -74],
        [14, -82],
      ],
    },
    {
      width: 3.5,
      through: [
        [-13, 36],
        [-32, 50],
        [-46, 64],
      ],
    },
    {
      width: 3.5,
      through: [
        [13, 36],
        [32, 50],
        [46, 64],
      ],
    },
  ],
  landmarks: [
    {
      type: 'prop_stone_bridge',
      at: [
        [-40, 12],
        [40, 12],
      ],
      rotY: Math.PI / 2,
    },
    { type: 'prop_stone_bridge', at: [[0, -38]], scale: 1.4 },
    {
      type: 'prop_memorial_arch',
      at: [[0, -66]],
      scale: 1.2,
    },
    { type: 'prop_moon_gate', at: [[0, -2]] },
    { type: 'prop_pagoda', at: [[-92, 10]] },
    {
      type: 'prop_pavilion',
      at: [
        [92, 6],
        [-42, 76],
      ],
    },
    {
      type: 'prop_stone_spire',
      at: [
        [-19, -96],
        [19, -96],
        [0, -108],
      ],
      scale: 1.6,
    },
    {
      type: 'prop_stele',
      at: [
        [68, -72],
        [58, 66],
      ],
    },
    {
      type: 'prop_stone_lantern',
      at: [
        [-30, 8],
        [-30, 16],
        [30, 8],
        [30, 16],
        [-50, 8],
        [-50, 16],
        [50, 8],
        [50, 16],
        [-4, -26],
        [4, -26],
        [-4, -50],
        [4, -50],
      ],
    },
  ],
  groves: [
    { type: 'prop_pine', at: [-72, 12], radius: 30, count: 18 },
    { type: 'prop_pine', at: [72, 10], radius: 30, count: 18 },
    { type: 'prop_pine', at: [0, 16], radius: 38, count: 14 },
    { type: 'prop_pine', at: [0, -70], radius: 70, count: 26 },
    { type: 'prop_bamboo', at: [50, 70], radius: 18, count: 12 },
    { type: 'prop_peach_tree', at: [-50, 68], radius: 18, count: 7 },
    { type: 'prop_stone_spire', at: [0, 0], radius: 104, count: 26 },
    { type: 'prop_spirit_flower', at: [0, 20], radius: 84, count: 40 },
  ],
};
