/*
 * Checks how points of the map are turned into place names, first for the classic map in map
 * units, then for other maps, whose points are given as fractions of width and height so that one
 * list suits maps of different sizes. The river bed is checked apart from the names because it
 * takes metres: the map's centre is at 7435 in the one and at 74.35 in the other.
 */
import { expect, it } from 'vitest';
import { getMapAreaInfo, getPlaceInfo, isInRiverTerrain, MAP_AREA_ZONES } from '#core/map/map-areas';
import { buildMapLayout } from '#core/map/map-layouts';

// The expected records are partial, so a row checks only the fields it lists. Some rows guard the
// order of the checks: (100, 100) also lies on the mid lane's diagonal but has to be the blue
// base.
it.each([
  [9780, 4220, { en: 'Dragon Pit', area: 'dragon_pit' }],
  [5050, 10680, { zh: '九渊大龙坑', area: 'baron_pit' }],
  [7435, 7435, { zh: '中路', area: 'mid_lane' }],
  [3280, 9820, { zh: '上半河道', campType: 'crab' }],
  [6000, 8000, { zh: '上半河道', area: 'river' }],
  [2300, 8240, { zh: '蓝方蓝区金蟾点', en: 'Blue Blue-Side Golden Toad', shortZh: '蓝方蓝区' }],
  [10830, 7130, { zh: '红方蓝BUFF区', en: 'Red Blue Buff', campType: 'blue' }],
  [9290, 11650, { en: 'Red Red-Side Golems', buffZone: 'red_buff', side: 'red' }],
  [2300, 9100, { en: 'Blue-Side Blue Jungle', buffZone: 'blue_buff' }],
  [10000, 11000, { en: 'Mid Lane' }],
  [5400, 12600, { en: 'Red Red-Side Golems' }],
  [100, 100, { zh: '蓝方高地', side: 'blue' }],
  [14800, 14800, { zh: '红方高地', side: 'red' }],
  [100, 5000, { zh: '上路' }],
  [5000, 100, { zh: '下路' }],
])('names the place at (%i, %i)', (x, y, info) => {
  expect(getMapAreaInfo(x, y)).toMatchObject(info);
});

it('knows river without a crab', () => {
  // toMatchObject ignores fields that are not listed, so the absent camp type needs a test of its
  // own.
  expect(getMapAreaInfo(6000, 8000).campType).toBeUndefined();
});

it('shares the record of a camp and makes one for any other place', () => {
  expect(MAP_AREA_ZONES).toHaveLength(14);
  expect(getMapAreaInfo(2300, 8240)).toBe(getMapAreaInfo(2310, 8240));
  expect(getMapAreaInfo(7435, 7435)).not.toBe(getMapAreaInfo(7435, 7435));
});

it('names a place of another map by what that map has there', () => {
  const namesOn = (variant: string, places: [x: number, y: number][]) => {
    const map = buildMapLayout(variant);
    return places.map(([x, y]) => getPlaceInfo(map, { x: x * map.width, y: y * map.height }).en);
  };
  const midLane: [number, number] = [0.42, 0.42];
  const baronPit: [number, number] = [0.34, 0.72];
  const topLane: [number, number] = [0.05, 0.5];
  const toad: [number, number] = [0.155, 0.554];
  const redBase: [number, number] = [0.95, 0.95];
  const places = [midLane, baronPit, topLane, toad, redBase];
  expect(namesOn('classic_5v5', places)).toEqual([
    'Mid Lane',
    'Baron Pit',
    'Top Lane',
    'Blue Blue-Side Golden Toad',
    'Red Base',
  ]);
  // The same fractions change their names with the landmarks: without a mid lane, (0.42, 0.42)
  // falls through to the jungle, and without baron the pit's place is plain river.
  expect(namesOn('classic_3v3', places)).toEqual([
    'Blue-Side Red Jungle',
    'Top River',
    'Top Lane',
    'Blue-Side Blue Jungle',
    'Red Base',
  ]);
  expect(namesOn('classic_1v1', places)).toEqual(['Mid Lane', 'Top River', 'Jungle', 'Jungle', 'Red Base']);
  expect(namesOn('aram', places)).toEqual(['Bridge', 'Bridge', 'Blue Base', 'Blue Base', 'Red Base']);
  // On the smaller map, the dragon's pit is at the scaled position.
  const small = buildMapLayout('classic_3v3');
  expect(getPlaceInfo(small, small.pits[0]!.center).zh).toBe('灵龙坑');
});

it('finds the river bed, dry at the mid lane, in the pits and beyond its ends', () => {
  expect(isInRiverTerrain(60, 89)).toBe(true);
  expect(isInRiverTerrain(74.35, 74.35)).toBe(false);
  expect(isInRiverTerrain(50.65, 106.95)).toBe(false);
  expect(isInRiverTerrain(18, 130)).toBe(false);
  // A line across the river above the middle lane: 5.35 m of water, or one metre more with the margin.
  const across = (metres: number) => [64 + metres * 0.667, 83.5 + metres * 0.745] as const;
  // No narrowing or widening reaches these points, so the limits are 5.35 and, with the margin,
  // 6.35: 6 m is wet only in the second check.
  expect([4.9, 6, 6.8].map((m) => isInRiverTerrain(...across(m)))).toEqual([true, false, false]);
  expect([4.9, 6, 6.8].map((m) => isInRiverTerrain(...across(m), 1))).toEqual([true, true, false]);
});
