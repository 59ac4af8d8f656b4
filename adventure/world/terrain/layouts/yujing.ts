/*
 * Places a ring of cottages by arithmetic and joins it to a region that is otherwise written out
 * by hand as plain data. The ring is computed once, when the module loads, and is spread into the
 * landmarks ahead of the other buildings. Parts of the layout depend on each other's coordinates:
 * the short bridges stand where roads cross the canal, and the canal's last point lies inside the
 * pool at [-64, 40]. The canal lists four of its corners twice because landform.ts rounds a corner
 * that is listed once. Whoever moves a road or the canal must move the bridges with it.
 */
import { facingTo, pointAround } from '#adventure/common/ground-geometry';
import type { Landmark, RegionLayout } from '#adventure/world/terrain/region-layout';

/**
 * Serves both as the middle of the ring and as the point the doors face. It lies within the Jade
 * Square, 14 from that terrace's centre with a radius of 26. The rim in landform.ts is also
 * measured from 0, 0, so another centre would bring one side of the ring closer to the rim than
 * the other.
 */
const CENTRE = { x: 0, z: 0 };

/** Houses in the shade of the city's wall, with their doors towards the square: degrees from the east to the south. */
const WALL_HOUSES = [-50, -40, -30, -20, -9, 9, 54, 64, 74, 106, 116, 126, 156, 167, 190, 212, 222, 232].map(
  (degrees): Landmark => {
    // The angles are uneven because the ring leaves gaps for what passes through it. At distance
    // 100, the houses at -9 and 9 degrees stand near (98.8, -15.6) and (98.8, 15.6), with the
    // eastern road between them. The gap from 74 to 106 lets the southern avenue through, and the
    // one from 126 to 156 the canal, which runs along z = 64 there. A new angle has to be checked
    // against the roads and the river below.
    const { x, z } = pointAround(CENTRE, (degrees * Math.PI) / 180, 100);
    // Each house is a landmark of its own, since rotY applies to every spot of a landmark and each
    // house needs a different turn. The scale also widens the footprint from which landform.ts
    // decides whether to level the ground beneath.
    return { type: 'prop_cottage', at: [[x, z]], rotY: facingTo({ x, z }, CENTRE), scale: 1.1 };
  },
);

/**
 * A capital built on an axis: from the south gate over the jade square and the sect's shrine, across the canal, up
 * to the north altar between two drill grounds. Halls line the avenues; quarries and gardens lie outside.
 */
export const YUJING_LAYOUT: RegionLayout = {
  seed: 2202,
  atmosphere: {
    fogColor: '#ecd9ae',
    fogDensity: 0.003,
    sunColor: '#ffe9b8',
    sunIntensity: 2.7,
    skyTop: '#2c90d8',
    skyHorizon: '#ffe8b0',
    waterType: 'water',
  },
  land: { height: 1.6, roughness: 0.35 },
  rimHeight: 8,
  hills: [
    { at: [86, 44], radius: 34, height: 9 },
    { at: [-84, -28], radius: 26, height: 5 },
    { at: [0, -108], radius: 40, height: 7 },
  ],
  rivers: [
    {
      width: 7,
      through: [
        [-120, 64],
        [-46, 64],
        [-46, 64],
        [46, 64],
        [46, 64],
        [46, -30],
        [46, -30],
        [-46, -30],
        [-46, -30],
        [-46, 10],
        [-60, 38],
      ],
    },
  ],
  pools: [{ at: [-64, 40], radius: 9 }],
  terraces: [
    { nameZh: '白玉广场', nameEn: 'Jade Square', at: [0, 14], radius: 26, height: 2, ground: 'jade' },
    { nameZh: '宗门驻地', nameEn: 'Sect Sanctuary', at: [0, -15], radius: 7, height: 2.4, ground: 'jade' },
    {
      nameZh: '北演武场',
      nameEn: 'North Drill Ground',
      at: [-36, -53],
      radius: 16,
      height: 2.2,
      ground: 'road',
    },
    { nameZh: '东校场', nameEn: 'East Drill Ground', at: [40, -51], radius: 13, height: 2.2, ground: 'road' },
    { nameZh: '北坛', nameEn: 'North Altar', at: [0, -80], radius: 17, height: 5.5, ground: 'jade' },
    { nameZh: '外城矿脉', nameEn: 'Outer Veins', at: [65, 35], radius: 10, height: 2.6 },
  ],
  roads: [
    {
      width: 8,
      through: [
        [0, 116],
        [0, 14],
      ],
    },
    {
      width: 8,
      through: [
        [0, -22],
        [0, -66],
      ],
    },
    {
      width: 6,
      through: [
        [-116, 0],
        [-92, 4],
        [-80, 14],
        [0, 14],
        [56, 14],
        [64, 28],
      ],
    },
    {
      width: 5,
      through: [
        [-36, -50],
        [0, -46],
        [40, -50],
        [66, -38],
        [74, -22],
        [62, 12],
      ],
    },
    {
      width: 5,
      through: [
        [62, 12],
        [88, 4],
        [116, 0],
      ],
    },
  ],
  landmarks: [
    ...WALL_HOUSES,
    {
      type: 'prop_short_bridge',
      at: [
        [0, -31.3],
        [0, 64],
      ],
      scale: 1.3,
    },
    {
      type: 'prop_short_bridge',
      at: [
        [46, 14],
        [-48, 14],
      ],
      rotY: Math.PI / 2,
    },
    {
      type: 'prop_memorial_arch',
      at: [
        [0, 52],
        [0, 78],
        [0, -58],
      ],
      scale: 1.5,
    },
    { type: 'prop_shrine', at: [[0, -19]] },
    {
      type: 'prop_hall',
      at: [
        [-30, -10],
        [-32, 38],
      ],
      rotY: Math.PI / 2,
    },
    {
      type: 'prop_hall',
      at: [
        [30, -10],
        [32, 38],
      ],
      rotY: -Math.PI / 2,
    },
    { type: 'prop_hall', at: [[0, -108]], scale: 1.4 },
    {
      type: 'prop_pagoda',
      at: [
        [-30, -86],
        [30, -86],
        [-84, -28],
      ],
    },
    {
      type: 'prop_cottage',
      at: [
        [-16, 76],
        [-28, 76],
        [16, 78],
        [-16, 90],
        [16, 90],
        [44, 78],
        [-42, 78],
      ],
    },
    {
      type: 'prop_fountain',
      at: [
        [-17, 52],
        [17, 52],
      ],
    },
    { type: 'prop_pavilion', at: [[-80, 42]] },
    {
      type: 'prop_jade_pillar',
      at: [
        [-33, -44],
        [-34, -56],
        [-47, -52],
        [-24, -62],
        [-17, -70],
        [17, -70],
        [-17, -91],
        [17, -91],
      ],
    },
    {
      type: 'prop_stone_lantern',
      at: [
        [-6, 46],
        [6, 46],
        [-6, 57],
        [6, 57],
        [-6, -38],
        [6, -38],
        [-6, -53],
        [6, -53],
        [-30, 9],
        [-30, 19],
        [30, 9],
        [30, 19],
      ],
    },
    {
      type: 'prop_war_banner',
      at: [
        [-20, -42],
        [-52, -42],
        [30, -42],
        [50, -60],
      ],
    },
  ],
  groves: [
    { type: 'prop_willow', at: [-66, 34], radius: 30, count: 20 },
    { type: 'prop_peach_tree', at: [0, 80], radius: 44, count: 22 },
    { type: 'prop_pine', at: [0, -84], radius: 60, count: 40 },
    { type: 'prop_bamboo', at: [-80, -20], radius: 26, count: 26 },
    { type: 'prop_pine', at: [84, -10], radius: 24, count: 12 },
    { type: 'prop_boulder', at: [78, 40], radius: 26, count: 18 },
    { type: 'prop_spirit_flower', at: [-62, 36], radius: 28, count: 36 },
  ],
};
