import type { Hero, Moment } from '#app/caster/moment';
import { dist, isWithin, normalize, pointSegmentDistSq } from '#core/kernel/geometry';
import { MAP_EXTENT } from '#core/map/layout-geometry';
import { getPlaceInfo } from '#core/map/map-areas';
import { lanesOf } from '#core/map/map-layouts';
import { type LaneId, PLAY_TEAMS, type Team, type Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';

export const LANE_NAMES: Readonly<Record<LaneId, string>> = { top: '上路', mid: '中路', bot: '下路' };
export const SIDE_NAMES: Readonly<Record<Team, string>> = { blue: '蓝方', red: '红方', neutral: '' };

/** Half the width of a lane, measured on the largest map. */
const LANE_REACH = 1150;
const FOUNTAIN_REACH = 1100;
/** Radius of a base around its nexus, as a share of the map's width. */
const BASE_SHARE = 0.14;
const HEADING = { leastSpeed: 80, ahead: 1800, cosine: 0.65 };

export function zoneNameAt(map: MapLayout, place: Vec2): string {
  return getPlaceInfo(map, place).zh;
}

/** The name of a lane for use in a sentence. Empty on maps with a single lane. */
export function laneNameOn(map: MapLayout, lane: LaneId): string {
  return lanesOf(map).length > 1 ? LANE_NAMES[lane] : '';
}

/** The team in whose jungle a place lies; neutral for lanes, the river and bases. */
export function jungleSideAt(map: MapLayout, place: Vec2): Team {
  const { area, side } = getPlaceInfo(map, place);
  return area === 'jungle' ? side : 'neutral';
}

export function nearestLane(map: MapLayout, { x, y }: Vec2): { lane: LaneId; distance: number } {
  let nearest = { lane: 'mid' as LaneId, distance: Infinity };
  for (const lane of ['top', 'mid', 'bot'] as const) {
    map.lanes[lane].slice(1).forEach((to, index) => {
      const from = map.lanes[lane][index]!;
      const distance = Math.sqrt(pointSegmentDistSq(x, y, from.x, from.y, to.x, to.y));
      if (distance < nearest.distance) nearest = { lane, distance };
    });
  }
  return nearest;
}

export function isOnPlayfield(map: MapLayout, place: Vec2): boolean {
  return !PLAY_TEAMS.some((team) => isWithin(place, map.fountain[team], FOUNTAIN_REACH));
}

/** The side lanes also cover the jungle in their half of the map. Places in the bases belong to no lane. */
export function laneOfPoint(map: MapLayout, place: Vec2): LaneId | 'other' {
  if (baseAt(map, place) || !isOnPlayfield(map, place)) return 'other';
  const lanes = lanesOf(map);
  if (lanes.length < 2) return lanes[0] ?? 'other';
  const isCentral = Math.abs(place.x - place.y) * Math.SQRT1_2 <= (LANE_REACH * map.size) / MAP_EXTENT;
  if (isCentral) return lanes.includes('mid') ? 'mid' : 'other';
  return place.y > place.x ? 'top' : 'bot';
}

/** Where a moving hero is going, or undefined if the direction says nothing of interest. */
export function describeHeadingZh(moment: Moment, hero: Hero): string | undefined {
  if (hero.team === 'neutral' || dist(0, 0, hero.vx, hero.vy) < HEADING.leastSpeed) return undefined;
  const way = normalize(hero.vx, hero.vy);
  const here = moment.describeLiveZoneZh(hero);
  const there = moment.describeLiveZoneZh({
    x: hero.x + way.x * HEADING.ahead,
    y: hero.y + way.y * HEADING.ahead,
  });
  if (here !== there) return here.replace(/buff/gi, '') === there.replace(/buff/gi, '') ? undefined : there;
  const fountain = moment.map.fountain[hero.team];
  const home = normalize(fountain.x - hero.x, fountain.y - hero.y);
  const cosine = way.x * home.x + way.y * home.y;
  if (Math.abs(cosine) <= HEADING.cosine) return undefined;
  return cosine > 0 ? '自家防御塔/野区方向' : '敌方半区方向';
}

function baseAt(map: MapLayout, place: Vec2): Team | undefined {
  return PLAY_TEAMS.find((team) => isWithin(place, map.nexus[team], map.size * BASE_SHARE));
}
