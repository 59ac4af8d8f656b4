import { BOUNDARY_OUTLINE, BUSH_OUTLINES, WALL_OUTLINES } from '#core/map/classic-outlines';
import type { Team, Vec2 } from '#core/model/basics';

/**
 * Walls, bushes and edge of the classic map. They are defined for both sides: red walls have their own
 * outlines, which are close to mirrored blue ones.
 */

/** All corners of the terrain are multiples of 5 units; outlines are stored as offsets in such steps. */
export const TERRAIN_LATTICE = 5;

export interface ClassicWallRow {
  /** The red counterpart has the blue id plus "_r". */
  id: string;
  name: string;
  team: Team;
  thin: boolean;
  thickness: number;
  maxThickness: number;
  medianThickness: number;
  maxHeightM: number;
  areaM2: number;
  blocksVision: true;
  polygon: readonly Vec2[];
}

export interface ClassicBushRow {
  bushId: number;
  id: string;
  name: string;
  team: Team;
  center: Readonly<Vec2>;
  radius: number;
  polygon: readonly Vec2[];
  centerline: readonly Vec2[];
  widths: readonly number[];
}

/**
 * Id, name, team, whether it is thin, median and maximum thickness, height in metres, area in square
 * metres.
 */
type WallFacts = [string, string, Team, boolean, number, number, number, number];

const WALL_FACTS: readonly WallFacts[] = [
  ['w_base_n_east', '蓝方高地北侧城墙', 'blue', true, 179, 279, 3.86, 35.49],
  ['w_base_e_north', '蓝方高地东侧城墙', 'blue', true, 184, 263, 3.78, 35.54],
  ['w_top_in_s', '上路二塔贴塔纵崖', 'blue', false, 356, 472, 3.42, 68.94],
  ['w_bot_in_w', '下路二塔贴塔横崖', 'blue', false, 355, 526, 3.26, 76.8],
  ['tw1', '高地北角薄翼崖', 'blue', true, 281, 415, 2.5, 61.07],
  ['w_krug_divider', '中下野区环岩堡', 'blue', false, 330, 575, 4.65, 85.41],
  ['w_wolf_island', '狼林弧形围崖', 'blue', true, 246, 355, 3.06, 55.78],
  ['w_top_in_n', '上路一塔长脊山崖', 'blue', false, 318, 515, 4.44, 121.06],
  ['w_red_core', '赤炎弧形环崖', 'blue', true, 305, 472, 5.11, 77.99],
  ['w_mid_low', '中路灵禽弯崖', 'blue', false, 342, 616, 5.27, 111.47],
  ['w_bot_in_e', '下路一塔长脊山崖', 'blue', false, 353, 674, 3.3, 105.54],
  ['w_top_tri_pillar', '上路蜥蜴斜隔崖', 'blue', false, 316, 391, 2.57, 32.64],
  ['w_mid_up', '中路一塔贴塔弯崖', 'blue', false, 415, 600, 2.74, 49.23],
  ['w_blue_core', '蓝渊弧形环崖', 'blue', true, 262, 434, 4.07, 87.12],
  ['w_blue_river_bank', '上路河口回旋巨岩', 'blue', false, 489, 783, 4.41, 108.1],
  ['w_mid_river_nw', '中路西北河岸石壁', 'blue', true, 184, 221, 2.61, 27.66],
  ['tw4', '下路河口薄角岩', 'blue', true, 195, 255, 2.88, 25.81],
  ['w_mid_river_se', '中路东南河岸石壁', 'blue', true, 179, 223, 2.63, 23.99],
  ['w_dragon', '龙渊弧壁', 'neutral', false, 356, 663, 4.78, 138.49],
  ['w_baron', '九渊弧壁', 'neutral', false, 380, 684, 4.71, 134.43],
  ['w_mid_river_se_r', '中路西北河岸石壁(红)', 'red', true, 166, 281, 2.69, 25.49],
  ['tw4_r', '上路河口薄角岩(红)', 'red', true, 193, 255, 2.88, 24.08],
  ['w_mid_river_nw_r', '中路东南河岸石壁(红)', 'red', true, 179, 278, 2.69, 28.93],
  ['w_blue_river_bank_r', '下路河口回旋巨岩(红)', 'red', false, 448, 786, 4.43, 114.95],
  ['w_blue_core_r', '蓝渊弧形环崖(红)', 'red', true, 255, 435, 4.07, 88.15],
  ['w_mid_up_r', '中路一塔贴塔弯崖(红)', 'red', false, 435, 583, 2.75, 48.64],
  ['w_top_tri_pillar_r', '下路蜥蜴斜隔崖(红)', 'red', false, 318, 380, 2.57, 30.98],
  ['w_mid_low_r', '中路灵禽弯崖(红)', 'red', false, 352, 635, 5.27, 113.55],
  ['w_bot_in_e_r', '上路一塔长脊山崖(红)', 'red', false, 354, 661, 3.68, 106.41],
  ['w_red_core_r', '赤炎弧形环崖(红)', 'red', true, 305, 477, 5.12, 79.22],
  ['w_top_in_n_r', '下路一塔长脊山崖(红)', 'red', false, 352, 514, 4.87, 122.38],
  ['w_wolf_island_r', '狼林弧形围崖(红)', 'red', true, 250, 356, 3.06, 56.87],
  ['w_krug_divider_r', '中上野区环岩堡(红)', 'red', false, 323, 589, 4.43, 86.59],
  ['tw1_r', '高地南角薄翼崖(红)', 'red', true, 281, 442, 2.49, 60.89],
  ['w_bot_in_w_r', '上路二塔贴塔横崖(红)', 'red', false, 344, 462, 3.7, 71],
  ['w_top_in_s_r', '下路二塔贴塔纵崖(红)', 'red', false, 395, 455, 4.42, 69.29],
  ['w_base_n_east_r', '红方高地南侧城墙', 'red', true, 239, 308, 3.79, 44.41],
  ['w_base_e_north_r', '红方高地西侧城墙', 'red', true, 246, 305, 3.78, 44.24],
];

/** Team, centre x and y, radius, centre line as x, y, x, y ..., and the width at each of its points. */
type BushFacts = [Team, number, number, number, number[], number[]];

const BUSH_FACTS: readonly BushFacts[] = [
  ['blue', 600, 8060, 385, [630, 7840, 630, 8030, 630, 8210], [442, 433, 422]],
  ['blue', 8550, 570, 445, [8840, 620, 8660, 620, 8480, 600], [395, 371, 405]],
  ['blue', 7000, 2180, 477, [7050, 2190, 6860, 2230, 6660, 2230], [353, 331, 247]],
  ['blue', 6250, 3850, 484, [6070, 3630, 6220, 3820, 6320, 4030], [378, 396, 372]],
  ['blue', 3610, 7300, 346, [3780, 7330, 3610, 7290, 3430, 7300], [456, 474, 445]],
  ['blue', 8290, 2660, 587, [8310, 2650, 8080, 2620, 7850, 2680], [353, 284, 372]],
  ['blue', 2890, 8470, 257, [3030, 8460, 2890, 8430, 2770, 8510], [174, 336, 280]],
  ['blue', 5000, 6710, 448, [4960, 6400, 4960, 6580, 4990, 6770], [269, 265, 294]],
  ['blue', 8400, 4050, 658, [8760, 3730, 8600, 3950, 8380, 4080], [462, 328, 469]],
  ['blue', 2070, 10540, 475, [2060, 10240, 2060, 10460, 2150, 10670], [340, 391, 412]],
  ['blue', 730, 12220, 1292, [760, 12230, 850, 12680, 950, 13170], [467, 318, 326]],
  ['blue', 10680, 2430, 496, [10990, 2530, 10800, 2480, 10610, 2410], [347, 334, 351]],
  ['blue', 5440, 7750, 310, [5640, 7690, 5490, 7710, 5340, 7730], [245, 312, 320]],
  ['blue', 12960, 850, 431, [13070, 920, 12890, 850, 12700, 780], [265, 297, 270]],
  ['blue', 10700, 3150, 466, [10900, 2950, 10730, 3110, 10570, 3250], [368, 390, 347]],
  ['neutral', 3210, 11060, 734, [3230, 11070, 3060, 11280, 2860, 11470], [373, 318, 346]],
  ['neutral', 5410, 8980, 256, [5550, 9020, 5430, 8990, 5310, 8930], [297, 379, 335]],
  ['neutral', 9430, 5870, 247, [9540, 5920, 9430, 5860, 9320, 5790], [322, 363, 340]],
  ['neutral', 6700, 8720, 1145, [6100, 8100, 6390, 8410, 6690, 8710], [389, 368, 403]],
  ['neutral', 11470, 3960, 440, [11650, 3720, 11520, 3870, 11400, 4020], [351, 381, 469]],
  ['neutral', 8760, 6740, 1093, [8760, 6750, 8480, 6460, 8190, 6170], [403, 361, 375]],
  ['red', 4010, 11580, 937, [4050, 11540, 3780, 11760, 3480, 12010], [432, 357, 291]],
  ['red', 1730, 13900, 1325, [2690, 14110, 2190, 14030, 1730, 13880], [399, 431, 431]],
  ['red', 14080, 2020, 472, [13930, 1740, 14010, 1920, 14080, 2110], [305, 327, 319]],
  ['red', 4160, 12300, 504, [4250, 12370, 4050, 12290, 3840, 12320], [436, 373, 365]],
  ['red', 9370, 7120, 273, [9510, 7140, 9360, 7150, 9210, 7160], [312, 296, 234]],
  ['red', 6420, 10160, 562, [6230, 9830, 6390, 10060, 6480, 10270], [277, 399, 371]],
  ['red', 12590, 4550, 544, [12540, 4250, 12600, 4550, 12640, 4860], [344, 488, 367]],
  ['red', 6450, 10810, 661, [6480, 10780, 6260, 10920, 6110, 11130], [444, 313, 429]],
  ['red', 9850, 8130, 451, [9860, 8060, 9880, 8250, 9890, 8440], [304, 283, 279]],
  ['red', 12010, 6310, 255, [12100, 6240, 12020, 6340, 11930, 6410], [235, 249, 248]],
  ['red', 11240, 7570, 363, [11410, 7570, 11220, 7570, 11060, 7470], [452, 496, 464]],
  ['red', 6980, 12180, 577, [7010, 12170, 6780, 12230, 6560, 12210], [343, 287, 336]],
  ['red', 8750, 11160, 629, [8530, 10780, 8610, 11020, 8770, 11210], [351, 380, 374]],
  ['red', 6230, 14270, 381, [6370, 14230, 6190, 14250, 6010, 14240], [378, 389, 389]],
  ['red', 7920, 12680, 407, [8180, 12600, 7990, 12650, 7810, 12680], [269, 337, 378]],
  ['red', 14250, 6740, 448, [14210, 6660, 14230, 6840, 14210, 7030], [391, 411, 443]],
];

export const CLASSIC_WALLS: readonly ClassicWallRow[] = WALL_FACTS.map(
  ([id, name, team, thin, thickness, maxThickness, maxHeightM, areaM2], i) => ({
    id,
    name,
    team,
    thin,
    thickness,
    maxThickness,
    medianThickness: thickness,
    maxHeightM,
    areaM2,
    blocksVision: true,
    polygon: readOutline(WALL_OUTLINES[i] ?? []),
  }),
);

export const CLASSIC_BUSHES: readonly ClassicBushRow[] = BUSH_FACTS.map(
  ([team, x, y, radius, centerline, widths], i) => {
    const bushId = i + 1;
    const number = String(bushId).padStart(2, '0');
    return {
      bushId,
      id: `s38_bush_${number}`,
      name: `S38实景草丛#${number}`,
      team,
      center: { x, y },
      radius,
      polygon: readOutline(BUSH_OUTLINES[i] ?? []),
      centerline: toPoints(centerline),
      widths,
    };
  },
);

/** The edge of the walkable ground. */
export const CLASSIC_OUTER_BOUNDARY: readonly Vec2[] = readOutline(BOUNDARY_OUTLINE);

function readOutline(steps: readonly number[]): Vec2[] {
  let [x, y] = [0, 0];
  return toPoints(steps).map((step) => {
    x += TERRAIN_LATTICE * step.x;
    y += TERRAIN_LATTICE * step.y;
    return { x, y };
  });
}

function toPoints(coordinates: readonly number[]): Vec2[] {
  const points: Vec2[] = [];
  for (let i = 0; i + 1 < coordinates.length; i += 2) {
    points.push({ x: coordinates[i] as number, y: coordinates[i + 1] as number });
  }
  return points;
}
