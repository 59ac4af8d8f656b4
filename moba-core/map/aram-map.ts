/*
 * Builds the layout of a map with one straight lane as plain data, created anew on each call.
 * Objects on the lane get their position from onLane, while bushes, cliffs and nexus turrets set
 * their own height. The two sides are a half turn of each other around the point (6400, 1400), so
 * moving something for one team means moving its counterpart too.
 */
import { circlePolygon } from '#core/map/layout-geometry';
import type { Team, Vec2 } from '#core/model/basics';
import type { MapBush, MapLayout, MapTurretSite, MapWall } from '#core/model/map-layout';

const WIDTH = 12800;
const HEIGHT = 2800;
/**
 * Half of HEIGHT, which puts the lane in the middle of the bridge, 750 from either cliff.
 */
const LANE_Y = 1400;
/** The bridge lies between the two cliffs. */
const BRIDGE_SOUTH = 650;
const BRIDGE_NORTH = 2150;

/**
 * Ordered from the blue end to the red end. Blue waves start at the first point and red waves at
 * the last, so the order must stay.
 */
const LANE_X = [1400, 2100, 2600, 3400, 4200, 5300, 6400, 7500, 8600, 9400, 10200, 10700, 11400] as const;

/** The single-lane bridge map. */
export function buildAramMap(): MapLayout {
  // The top and bottom lanes exist but have no points, and a minion due on such a lane is dropped
  // without spawning.
  return {
    variant: 'aram',
    size: WIDTH,
    width: WIDTH,
    height: HEIGHT,
    turrets: buildTurrets(),
    inhibitors: [
      { id: 'inh_mid_b', baseId: 'inh_mid', team: 'blue', lane: 'mid', pos: onLane(2100) },
      { id: 'inh_mid_r', baseId: 'inh_mid', team: 'red', lane: 'mid', pos: onLane(10700) },
    ],
    nexus: { blue: onLane(1050), red: onLane(11750) },
    fountain: { blue: onLane(400), red: onLane(12400) },
    camps: [],
    pits: [],
    crabs: [],
    riverSpine: [],
    lanes: { top: [], mid: LANE_X.map(onLane), bot: [] },
    gates: [],
    bushes: [
      bush(1, '蓝外塔前草', { team: 'blue', x: 4700, y: 820, radius: 320 }),
      bush(2, '桥心南草', { team: 'neutral', x: 6400, y: 820, radius: 340 }),
      bush(3, '桥心北草', { team: 'neutral', x: 6400, y: 1980, radius: 340 }),
      bush(4, '红外塔前草', { team: 'red', x: 8100, y: 1980, radius: 320 }),
    ],
    walls: [
      cliff('aram_wall_south', '奈何桥南崖', { from: 0, to: BRIDGE_SOUTH }),
      cliff('aram_wall_north', '奈何桥北崖', { from: BRIDGE_NORTH, to: HEIGHT }),
    ],
    visionLayerZones: [],
    healthRelics: [
      { id: 'relic_b1', pos: onLane(3100) },
      { id: 'relic_b2', pos: onLane(5300) },
      { id: 'relic_r2', pos: onLane(7500) },
      { id: 'relic_r1', pos: onLane(9700) },
    ],
  };
}

function buildTurrets(): MapTurretSite[] {
  const midT1 = { baseId: 'tw_mid_1', lane: 'mid', tier: 'T1' } as const;
  const midT3 = { baseId: 'tw_mid_3', lane: 'mid', tier: 'T3' } as const;
  const nexusA = { baseId: 'tw_nex_a', lane: 'nexus', tier: 'nexus' } as const;
  const nexusB = { baseId: 'tw_nex_b', lane: 'nexus', tier: 'nexus' } as const;
  // Each id is the baseId plus _b or _r, so counterparts share a baseId. The nexus turrets stand
  // 260 to either side of the lane, with a and b swapped for red because of the half turn.
  return [
    { id: 'tw_mid_1_b', ...midT1, team: 'blue', pos: onLane(4200) },
    { id: 'tw_mid_3_b', ...midT3, team: 'blue', pos: onLane(2600) },
    { id: 'tw_nex_a_b', ...nexusA, team: 'blue', pos: { x: 1450, y: 1140 } },
    { id: 'tw_nex_b_b', ...nexusB, team: 'blue', pos: { x: 1450, y: 1660 } },
    { id: 'tw_mid_1_r', ...midT1, team: 'red', pos: onLane(8600) },
    { id: 'tw_mid_3_r', ...midT3, team: 'red', pos: onLane(10200) },
    { id: 'tw_nex_a_r', ...nexusA, team: 'red', pos: { x: 11350, y: 1660 } },
    { id: 'tw_nex_b_r', ...nexusB, team: 'red', pos: { x: 11350, y: 1140 } },
  ];
}

/**
 * Also passed directly to map, which hands over the index as a second argument, so a second
 * parameter here would receive that index.
 */
function onLane(x: number): Vec2 {
  return { x, y: LANE_Y };
}

function bush(
  bushId: number,
  name: string,
  site: { team: Team; x: number; y: number; radius: number },
): MapBush {
  const { team, x, y, radius } = site;
  // A bush may reach into a cliff: with its centre at y 820 and a radius of 320 it begins at 500,
  // while the southern cliff ends at 650.
  return {
    bushId,
    id: `aram_b${bushId}`,
    name,
    team,
    center: { x, y },
    radius,
    polygon: circlePolygon(x, y, radius, 12),
  };
}

function cliff(id: string, name: string, band: { from: number; to: number }): MapWall {
  // The band runs along the whole width of the map, so the south cliff covers y 0 to 650 and the
  // north cliff 2150 to 2800.
  return {
    id,
    name,
    team: 'neutral',
    thin: false,
    thickness: 700,
    blocksVision: true,
    polygon: [
      { x: 0, y: band.from },
      { x: WIDTH, y: band.from },
      { x: WIDTH, y: band.to },
      { x: 0, y: band.to },
    ],
  };
}
