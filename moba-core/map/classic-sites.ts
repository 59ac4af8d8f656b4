import type { LaneId, Vec2 } from '#core/model/basics';
import type { CampType, MapCrabSite, MapPit, TurretLane, TurretTier } from '#core/model/map-layout';

/**
 * Positions on the classic map. Turrets, inhibitors, nexus, fountain, camps, gates and the base outline are
 * given for the blue side and mirrored for red; pits, crabs, river and lanes cover the whole map.
 */

export interface ClassicTurretRow {
  id: string;
  lane: TurretLane;
  tier: TurretTier;
  pos: Vec2;
  /** How the red counterpart is placed: mirrored across the river, in the same lane. */
  redMode?: 'mirror';
}

export const CLASSIC_TURRETS: readonly ClassicTurretRow[] = [
  { id: 'tw_top_1', lane: 'top', tier: 'T1', pos: { x: 708, y: 10180 }, redMode: 'mirror' },
  { id: 'tw_top_2', lane: 'top', tier: 'T2', pos: { x: 818, y: 6495 } },
  { id: 'tw_top_3', lane: 'top', tier: 'T3', pos: { x: 967, y: 3838 } },
  { id: 'tw_mid_1', lane: 'mid', tier: 'T1', pos: { x: 5883, y: 6252 } },
  { id: 'tw_mid_2', lane: 'mid', tier: 'T2', pos: { x: 4842, y: 4483 } },
  { id: 'tw_mid_3', lane: 'mid', tier: 'T3', pos: { x: 2946, y: 2930 } },
  { id: 'tw_bot_1', lane: 'bot', tier: 'T1', pos: { x: 10802, y: 902 }, redMode: 'mirror' },
  { id: 'tw_bot_2', lane: 'bot', tier: 'T2', pos: { x: 7062, y: 954 } },
  { id: 'tw_bot_3', lane: 'bot', tier: 'T3', pos: { x: 3857, y: 943 } },
  { id: 'tw_nex_a', lane: 'nexus', tier: 'nexus', pos: { x: 1429, y: 2156 } },
  { id: 'tw_nex_b', lane: 'nexus', tier: 'nexus', pos: { x: 2179, y: 1406 } },
];

export interface ClassicInhibitorRow {
  id: string;
  lane: LaneId;
  pos: Vec2;
}

export const CLASSIC_INHIBITORS: readonly ClassicInhibitorRow[] = [
  { id: 'inh_top', lane: 'top', pos: { x: 967, y: 3348 } },
  { id: 'inh_mid', lane: 'mid', pos: { x: 2598, y: 2582 } },
  { id: 'inh_bot', lane: 'bot', pos: { x: 3367, y: 943 } },
];

export const CLASSIC_NEXUS: Readonly<Vec2> = { x: 1638, y: 1615 };
export const CLASSIC_FOUNTAIN: Readonly<Vec2> = { x: 400, y: 400 };

export interface ClassicCampRow {
  id: string;
  campType: CampType;
  pos: Vec2;
  facing: number;
}

export const CLASSIC_CAMPS: readonly ClassicCampRow[] = [
  { id: 'camp_blue', campType: 'blue', pos: { x: 4040, y: 7740 }, facing: -2.95 },
  { id: 'camp_red', campType: 'red', pos: { x: 7780, y: 3160 }, facing: -2.25 },
  { id: 'camp_wolf', campType: 'wolf', pos: { x: 3160, y: 5940 }, facing: -2.15 },
  { id: 'camp_bird', campType: 'bird', pos: { x: 7020, y: 4540 }, facing: -1.1 },
  { id: 'camp_golem', campType: 'golem', pos: { x: 9920, y: 2380 }, facing: 2.35 },
  { id: 'camp_krug', campType: 'golem', pos: { x: 5580, y: 3220 }, facing: -0.68 },
  { id: 'camp_gromp', campType: 'gromp', pos: { x: 2300, y: 8240 }, facing: -0.25 },
];

/** The dragon's pit must come first: vision zones and the minimap rely on it. */
export const CLASSIC_PITS: readonly [MapPit, MapPit] = [
  {
    id: 'pit_dragon',
    name: '龙渊',
    center: { x: 9780, y: 4220 },
    radius: 750,
    mouthTarget: { x: 10350, y: 4820 },
    mouthWidth: 1120,
  },
  {
    id: 'pit_baron',
    name: '九渊',
    center: { x: 5050, y: 10680 },
    radius: 780,
    mouthTarget: { x: 4480, y: 10080 },
    mouthWidth: 1160,
  },
];

/** The upper half of the river, then the lower one. */
export const CLASSIC_CRABS: readonly [MapCrabSite, MapCrabSite] = [
  { id: 'crab_a', pos: { x: 4180, y: 9820 } },
  { id: 'crab_b', pos: { x: 10690, y: 5050 } },
];

export const CLASSIC_RIVER_SPINE: readonly Vec2[] = [
  { x: 1280, y: 13590 },
  { x: 1700, y: 13170 },
  { x: 3000, y: 11870 },
  { x: 4300, y: 10570 },
  { x: 5200, y: 9670 },
  { x: 5900, y: 8970 },
  { x: 6700, y: 8170 },
  { x: 7435, y: 7435 },
  { x: 8170, y: 6700 },
  { x: 8970, y: 5900 },
  { x: 9670, y: 5200 },
  { x: 10570, y: 4300 },
  { x: 11870, y: 3000 },
  { x: 13170, y: 1700 },
  { x: 13590, y: 1280 },
];

export const CLASSIC_LANES: Readonly<Record<LaneId, readonly Vec2[]>> = {
  top: [
    { x: 1120, y: 2220 },
    { x: 967, y: 3348 },
    { x: 967, y: 3838 },
    { x: 1030, y: 5160 },
    { x: 1055, y: 6495 },
    { x: 1020, y: 8340 },
    { x: 965, y: 10180 },
    { x: 1220, y: 11700 },
    { x: 1910, y: 12960 },
    { x: 3170, y: 13650 },
    { x: 4690, y: 13905 },
    { x: 6240, y: 13790 },
    { x: 7808, y: 13675 },
    { x: 9410, y: 13830 },
    { x: 11013, y: 13927 },
    { x: 11503, y: 13927 },
    { x: 12650, y: 13750 },
  ],
  mid: [
    { x: 2050, y: 2050 },
    { x: 2590, y: 2590 },
    { x: 2940, y: 2940 },
    { x: 3890, y: 3890 },
    { x: 4660, y: 4660 },
    { x: 5400, y: 5400 },
    { x: 6060, y: 6060 },
    { x: 6750, y: 6750 },
    { x: 7435, y: 7435 },
    { x: 8120, y: 8120 },
    { x: 8810, y: 8810 },
    { x: 9470, y: 9470 },
    { x: 10210, y: 10210 },
    { x: 10980, y: 10980 },
    { x: 11930, y: 11930 },
    { x: 12280, y: 12280 },
    { x: 12820, y: 12820 },
  ],
  bot: [
    { x: 2220, y: 1120 },
    { x: 3367, y: 943 },
    { x: 3857, y: 943 },
    { x: 5460, y: 1040 },
    { x: 7062, y: 1195 },
    { x: 8930, y: 1120 },
    { x: 10802, y: 1160 },
    { x: 12050, y: 1280 },
    { x: 12960, y: 1910 },
    { x: 13590, y: 2820 },
    { x: 13710, y: 4068 },
    { x: 13850, y: 6530 },
    { x: 13815, y: 8375 },
    { x: 13840, y: 9710 },
    { x: 13903, y: 11032 },
    { x: 13903, y: 11522 },
    { x: 13750, y: 12650 },
  ],
};

export interface ClassicGateRow {
  id: string;
  name: string;
  pos: Vec2;
  width: number;
}

export const CLASSIC_GATES: readonly ClassicGateRow[] = [
  { id: 'gate_top', name: '上路基地口', pos: { x: 967, y: 4340 }, width: 1080 },
  { id: 'gate_mid', name: '中路基地口', pos: { x: 3280, y: 3265 }, width: 1060 },
  { id: 'gate_bot', name: '下路基地口', pos: { x: 4360, y: 943 }, width: 1060 },
  { id: 'jg_blue_in', name: '蓝区前口', pos: { x: 2820, y: 7240 }, width: 660 },
  { id: 'jg_blue_out', name: '蓝区河口', pos: { x: 4780, y: 8420 }, width: 720 },
  { id: 'jg_wolf', name: '狼区口', pos: { x: 4320, y: 5820 }, width: 760 },
  { id: 'jg_red_in', name: '红区前口', pos: { x: 8980, y: 2480 }, width: 700 },
  { id: 'jg_red_out', name: '红区河口', pos: { x: 8520, y: 4680 }, width: 800 },
  { id: 'jg_cross', name: '交叉野区通道', pos: { x: 6420, y: 3180 }, width: 620 },
];

/** The raised ground of the blue base. */
export const CLASSIC_BASE_OUTLINE: readonly Vec2[] = [
  { x: 0, y: 0 },
  { x: 0, y: 4320 },
  { x: 1260, y: 4240 },
  { x: 2760, y: 3400 },
  { x: 3420, y: 2760 },
  { x: 4240, y: 1260 },
  { x: 4320, y: 0 },
];
