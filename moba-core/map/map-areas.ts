/*
 * Turns a position into a place name. Points of maps other than the bridge are first scaled to the
 * classic map's coordinates, then tested against classic landmarks in a fixed order where the
 * first match wins: pits, camps, bases, mid lane, crabs, river, side lanes and jungle. The map in
 * question only decides which landmarks count, not where they are. Camp circles are built once at
 * load and their records are shared, so callers must not change them. The river bed test at the
 * end is independent of the names and works in metres.
 */
import { dist, distSq, pointSegmentDistSq, smoothShare } from '#core/kernel/geometry';
import {
  CLASSIC_CAMPS,
  CLASSIC_CRABS,
  CLASSIC_LANES,
  CLASSIC_PITS,
  type ClassicCampRow,
} from '#core/map/classic-sites';
import { MAP_EXTENT, mirrorPoint } from '#core/map/layout-geometry';
import type { LaneId, PlayTeam, Team, Vec2 } from '#core/model/basics';
import type { CampType, MapCrabSite, MapLayout, MapPit } from '#core/model/map-layout';

/** A place name for players, commentary and the camera director. */
export interface MapAreaInfo {
  zh: string;
  en: string;
  /** For camps, the name of the jungle quarter; otherwise the same as `zh`. */
  shortZh: string;
  area: MapArea;
  side: Team;
  buffZone?: BuffZone;
  campType?: CampType | 'crab';
}

export type MapArea =
  | 'jungle'
  | 'dragon_pit'
  | 'baron_pit'
  | 'blue_base'
  | 'red_base'
  | 'mid_lane'
  | 'river'
  | 'top_lane'
  | 'bot_lane';

export type BuffZone = 'blue_buff' | 'red_buff';

export interface MapAreaZone {
  x: number;
  y: number;
  radius: number;
  info: MapAreaInfo;
}

interface CampZoneKind {
  radius: number;
  buffZone: BuffZone;
  zh: string;
  en: string;
}

const CAMP_ZONE_KINDS: Readonly<Record<CampType, CampZoneKind>> = {
  blue: { radius: 1120, buffZone: 'blue_buff', zh: '蓝BUFF区', en: 'Blue Buff' },
  red: { radius: 1120, buffZone: 'red_buff', zh: '红BUFF区', en: 'Red Buff' },
  wolf: { radius: 880, buffZone: 'blue_buff', zh: '蓝区苍狼点', en: 'Blue-Side Wolves' },
  gromp: { radius: 820, buffZone: 'blue_buff', zh: '蓝区金蟾点', en: 'Blue-Side Golden Toad' },
  bird: { radius: 680, buffZone: 'red_buff', zh: '红区食铁雀点', en: 'Red-Side Raptors' },
  golem: { radius: 820, buffZone: 'red_buff', zh: '红区石甲点', en: 'Red-Side Golems' },
};

const JUNGLE_QUARTERS: Readonly<Record<PlayTeam, Record<BuffZone, readonly [zh: string, en: string]>>> = {
  blue: {
    blue_buff: ['蓝方蓝区', 'Blue-Side Blue Jungle'],
    red_buff: ['蓝方红区', 'Blue-Side Red Jungle'],
  },
  red: {
    blue_buff: ['红方蓝区', 'Red-Side Blue Jungle'],
    red_buff: ['红方红区', 'Red-Side Red Jungle'],
  },
};

/** Named circles around all jungle camps, each blue camp followed by its red counterpart. */
export const MAP_AREA_ZONES: readonly MapAreaZone[] = CLASSIC_CAMPS.flatMap((camp) => [
  campZone(camp, 'blue'),
  campZone(camp, 'red'),
]);

const PIT_REACH = 960;
const CRAB_REACH = 920;
const BASE_REACH = 3300;
const BRIDGE_BASE_REACH = 2900;
/** Half the width of the bands along the two diagonals: mid lane and river. */
const DIAGONAL_REACH = 1150;

/** Landmarks of the classic map that other maps may lack. */
interface Landmarks {
  /**
   * An empty lane means that the map lacks it; the points themselves are not read for naming.
   */
  lanes: Readonly<Record<LaneId, readonly Vec2[]>>;
  pits: readonly MapPit[];
  /**
   * Compared by type alone, so one camp of a type keeps all circles of that type in use.
   */
  camps: readonly { campType: CampType }[];
  crabs: readonly MapCrabSite[];
}

const CLASSIC_LANDMARKS: Landmarks = {
  lanes: CLASSIC_LANES,
  pits: CLASSIC_PITS,
  camps: CLASSIC_CAMPS,
  crabs: CLASSIC_CRABS,
};

/**
 * Names a place using only lanes, pits and camps that this map has. All maps except the bridge are variants
 * of the classic one.
 */
export function getPlaceInfo(map: MapLayout, { x, y }: Vec2): MapAreaInfo {
  if (map.variant === 'aram') return bridgeArea(x, map.width);
  // On the 10400 wide map the scale is 14870 / 10400, about 1.43, so x = 1504 is looked up near
  // 2150.
  const scale = MAP_EXTENT / map.size;
  return nameArea(x * scale, y * scale, map);
}

/** Names a place of the classic map; returns a new record for points outside the camps' circles. */
export function getMapAreaInfo(x: number, y: number): MapAreaInfo {
  return nameArea(x, y, CLASSIC_LANDMARKS);
}

function nameArea(x: number, y: number, { lanes, pits, camps, crabs }: Landmarks): MapAreaInfo {
  // Both tables are destructured by position, so their order matters: dragon before baron, top
  // crab before bottom crab.
  const [dragonPit, baronPit] = CLASSIC_PITS;
  const [topCrab, botCrab] = CLASSIC_CRABS;
  const isNear = (site: Vec2, reach: number) => dist(x, y, site.x, site.y) <= reach;
  // The circle comes from the classic table and the map only has to contain a pit with the same
  // id, which is why the three-a-side map must keep 'pit_dragon'.
  const isInPit = ({ id, center }: (typeof CLASSIC_PITS)[number]) =>
    isNear(center, PIT_REACH) && pits.some((pit) => pit.id === id);

  if (isInPit(dragonPit)) return place('灵龙坑', 'Dragon Pit', 'dragon_pit');
  if (isInPit(baronPit)) return place('九渊大龙坑', 'Baron Pit', 'baron_pit');
  const camp = nearestCampZone(x, y, camps);
  if (camp) return camp.info;

  // Has to come before the mid lane, whose diagonal band runs through both base corners.
  if (x < BASE_REACH && y < BASE_REACH) return baseArea('blue');
  if (x > MAP_EXTENT - BASE_REACH && y > MAP_EXTENT - BASE_REACH) return baseArea('red');
  // |x - y| / √2 is the distance from the diagonal: (10000, 11000) is 707 away and counts as mid
  // lane.
  if (lanes.mid.length > 0 && Math.abs(x - y) * Math.SQRT1_2 < DIAGONAL_REACH) {
    return place('中路', 'Mid Lane', 'mid_lane');
  }
  if (crabs.length > 0 && isNear(topCrab.pos, CRAB_REACH)) {
    return place('上半河道', 'Top River', 'river', { campType: 'crab' });
  }
  if (crabs.length > 0 && isNear(botCrab.pos, CRAB_REACH)) {
    return place('下半河道', 'Bot River', 'river', { campType: 'crab' });
  }
  if (isInRiverBand(x, y)) {
    if (y > x + 800) return place('上半河道', 'Top River', 'river');
    if (x > y + 800) return place('下半河道', 'Bot River', 'river');
    // Reached only without a mid lane, as the mid band has already taken the points with |x - y|
    // below about 1626.
    return place('河道', 'River', 'river');
  }
  // A strip along the low x and the high y edge, plus a box that fills the inside of their corner;
  // 13020 and 11670 are 14870 minus 1850 and 3200.
  if (lanes.top.length > 0 && (x < 1850 || y > 13020 || (x < 3200 && y > 11670))) {
    return place('上路', 'Top Lane', 'top_lane');
  }
  if (lanes.bot.length > 0 && (y < 1850 || x > 13020 || (y < 3200 && x > 11670))) {
    return place('下路', 'Bot Lane', 'bot_lane');
  }
  return camps.length > 0 ? jungleQuarter(x, y) : place('野区', 'Jungle', 'jungle');
}

function bridgeArea(x: number, length: number): MapAreaInfo {
  // Only x counts on the bridge: with a length of 12800, the red base begins beyond 9900.
  if (x < BRIDGE_BASE_REACH) return baseArea('blue');
  return x > length - BRIDGE_BASE_REACH ? baseArea('red') : place('大桥', 'Bridge', 'mid_lane');
}

function baseArea(side: PlayTeam): MapAreaInfo {
  return side === 'blue'
    ? place('蓝方高地', 'Blue Base', 'blue_base', { side })
    : place('红方高地', 'Red Base', 'red_base', { side });
}

function place(
  zh: string,
  en: string,
  area: MapArea,
  rest: Pick<MapAreaInfo, 'buffZone' | 'campType'> & { side?: Team } = {},
): MapAreaInfo {
  return { zh, en, shortZh: zh, area, side: 'neutral', ...rest };
}

function nearestCampZone(x: number, y: number, camps: Landmarks['camps']): MapAreaZone | undefined {
  let nearest: MapAreaZone | undefined;
  let nearestSq = Number.POSITIVE_INFINITY;
  for (const zone of MAP_AREA_ZONES) {
    const zoneSq = distSq(x, y, zone.x, zone.y);
    // Where circles overlap, the closest centre wins; on a tie the strict comparison keeps the
    // earlier zone.
    const isIn = zoneSq <= zone.radius * zone.radius && zoneSq < nearestSq;
    if (isIn && camps.some(({ campType }) => campType === zone.info.campType)) {
      nearest = zone;
      nearestSq = zoneSq;
    }
  }
  return nearest;
}

function isInRiverBand(x: number, y: number): boolean {
  // Distance from the other diagonal, x + y = 14870; (6000, 8000) is 615 away. The limits at 3000
  // and 11870 keep the band out of the corners.
  const nearSpine = Math.abs(x + y - MAP_EXTENT) * Math.SQRT1_2 < DIAGONAL_REACH;
  return nearSpine && x >= 3000 && x <= 11870 && y >= 3000 && y <= 11870;
}

function jungleQuarter(x: number, y: number): MapAreaInfo {
  const side: PlayTeam = x + y < MAP_EXTENT ? 'blue' : 'red';
  const isUpper = y > x;
  // Blue's blue-buff quarter is the upper one and red's is the lower one. For (2300, 9100) the sum
  // 11400 makes the side blue and y > x makes it upper, hence blue_buff.
  const buffZone: BuffZone = isUpper === (side === 'blue') ? 'blue_buff' : 'red_buff';
  return place(...JUNGLE_QUARTERS[side][buffZone], 'jungle', { side, buffZone });
}

/**
 * Red circles are the blue ones turned about the map's centre, so the table needs only blue
 * positions.
 */
function campZone({ campType, pos }: ClassicCampRow, side: PlayTeam): MapAreaZone {
  const { radius, buffZone, zh, en } = CAMP_ZONE_KINDS[campType];
  const { x, y } = side === 'blue' ? pos : mirrorPoint(pos);
  return {
    x,
    y,
    radius,
    info: {
      zh: `${side === 'blue' ? '蓝方' : '红方'}${zh}`,
      en: `${side === 'blue' ? 'Blue' : 'Red'} ${en}`,
      shortZh: JUNGLE_QUARTERS[side][buffZone][0],
      area: 'jungle',
      side,
      buffZone,
      campType,
    },
  };
}

/** The river's centre line in metres. */
const RIVER_TERRAIN_SPINE: readonly Vec2[] = [
  { x: 25.5, y: 123.2 },
  { x: 35, y: 111.5 },
  { x: 43.2, y: 99.2 },
  { x: 58, y: 88.8 },
  { x: 74.35, y: 74.35 },
  { x: 90.7, y: 59.9 },
  { x: 105.5, y: 49.5 },
  { x: 113.7, y: 37.2 },
  { x: 123.2, y: 25.5 },
];
const RIVER_ENDS: readonly Vec2[] = [
  { x: 25.5, y: 123.2 },
  { x: 123.2, y: 25.5 },
];
const RIVER_WIDE_SPOTS: readonly Vec2[] = [
  { x: 45.2, y: 98.5 },
  { x: 103.5, y: 50.2 },
];
const RIVER_HALF_WIDTH = 5.35;

/**
 * Whether a point of the classic map is in the river bed; all values in metres. The bed narrows towards
 * both ends and widens near the pits. The mid lane crosses it on dry ground.
 */
export function isInRiverTerrain(x: number, y: number, margin = 0): boolean {
  const fromMidLane = Math.abs(x - y) * Math.SQRT1_2;
  // The 4.85 m on each side of the mid lane's diagonal stay dry, and points over 74 m from it lie
  // beyond the river's ends.
  if (fromMidLane < 4.85 || fromMidLane > 74) return false;
  if (dist(x, y, 50.65, 106.95) <= 6.05 || dist(x, y, 97.65, 42.05) <= 5.95) return false;

  // Up to 1.9 m are taken off within 14 m of an end, leaving a half width of 3.45 m at the very
  // tip.
  const narrowing = 1.9 * (1 - smoothstep(0, 14, distanceToNearest(x, y, RIVER_ENDS)));
  // The factor 0.85 stretches the reach: the widening begins to fade 10.6 m from a wide spot and
  // is gone at 23.5 m.
  const widening = 1.35 * (1 - smoothstep(9, 20, 0.85 * distanceToNearest(x, y, RIVER_WIDE_SPOTS)));
  return distanceToRiverSpine(x, y) + narrowing - widening <= RIVER_HALF_WIDTH + margin;
}

function distanceToRiverSpine(x: number, y: number): number {
  let nearestSq = Number.POSITIVE_INFINITY;
  for (let i = 1; i < RIVER_TERRAIN_SPINE.length; i++) {
    const a = RIVER_TERRAIN_SPINE[i - 1] as Vec2;
    const b = RIVER_TERRAIN_SPINE[i] as Vec2;
    nearestSq = Math.min(nearestSq, pointSegmentDistSq(x, y, a.x, a.y, b.x, b.y));
  }
  return Math.sqrt(nearestSq);
}

function distanceToNearest(x: number, y: number, points: readonly Vec2[]): number {
  let nearest = Number.POSITIVE_INFINITY;
  for (const point of points) nearest = Math.min(nearest, dist(x, y, point.x, point.y));
  return nearest;
}

function smoothstep(from: number, to: number, value: number): number {
  return smoothShare((value - from) / (to - from));
}
