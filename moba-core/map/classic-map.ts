import { copyPoint } from '#core/kernel/geometry';
import {
  CLASSIC_BASE_OUTLINE,
  CLASSIC_CAMPS,
  CLASSIC_CRABS,
  CLASSIC_FOUNTAIN,
  CLASSIC_GATES,
  CLASSIC_INHIBITORS,
  CLASSIC_LANES,
  CLASSIC_NEXUS,
  CLASSIC_PITS,
  CLASSIC_RIVER_SPINE,
  CLASSIC_TURRETS,
} from '#core/map/classic-sites';
import { CLASSIC_BUSHES, CLASSIC_OUTER_BOUNDARY, CLASSIC_WALLS } from '#core/map/classic-terrain';
import {
  circlePolygon,
  MAP_EXTENT,
  mirrorPoint,
  mirrorPointDiagonal,
  mirrorPolygon,
  polygonFromCenterlineUniform,
  swapTopBotId,
  wrapFacingAngle,
} from '#core/map/layout-geometry';
import type { LaneId, Vec2 } from '#core/model/basics';
import type {
  MapCampSite,
  MapGate,
  MapInhibitorSite,
  MapLayout,
  MapTurretSite,
  MapVariant,
  TurretLane,
  VisionLayerZone,
} from '#core/model/map-layout';

const RIVER_WIDTH = 1200;

/**
 * The square map of the classic mode; always a new copy. The red side's positions are mirrored from the
 * blue tables; the terrain is defined for both sides.
 */
export function buildClassicMap(variant: MapVariant = 'classic_5v5'): MapLayout {
  return {
    variant,
    size: MAP_EXTENT,
    width: MAP_EXTENT,
    height: MAP_EXTENT,
    turrets: buildTurrets(),
    inhibitors: buildInhibitors(),
    nexus: { blue: copyPoint(CLASSIC_NEXUS), red: mirrorPoint(CLASSIC_NEXUS) },
    fountain: { blue: copyPoint(CLASSIC_FOUNTAIN), red: mirrorPointDiagonal(CLASSIC_FOUNTAIN) },
    camps: buildCamps(),
    pits: CLASSIC_PITS.map((pit) => ({
      ...pit,
      center: copyPoint(pit.center),
      mouthTarget: copyPoint(pit.mouthTarget),
    })),
    crabs: CLASSIC_CRABS.map((crab) => ({ ...crab, pos: copyPoint(crab.pos) })),
    riverSpine: copyPoints(CLASSIC_RIVER_SPINE),
    lanes: {
      top: copyPoints(CLASSIC_LANES.top),
      mid: copyPoints(CLASSIC_LANES.mid),
      bot: copyPoints(CLASSIC_LANES.bot),
    },
    gates: buildGates(),
    bushes: CLASSIC_BUSHES.map((bush) => ({
      ...bush,
      center: copyPoint(bush.center),
      polygon: copyPoints(bush.polygon),
      centerline: copyPoints(bush.centerline),
      widths: [...bush.widths],
    })),
    walls: CLASSIC_WALLS.map(({ id, name, team, thin, thickness, blocksVision, polygon }) => ({
      id,
      name,
      team,
      thin,
      thickness,
      blocksVision,
      polygon: copyPoints(polygon),
    })),
    outerBoundary: copyPoints(CLASSIC_OUTER_BOUNDARY),
    visionLayerZones: buildVisionLayerZones(),
    healthRelics: [],
  };
}

function buildTurrets(): MapTurretSite[] {
  return CLASSIC_TURRETS.flatMap(({ id, lane, tier, pos, redMode }): MapTurretSite[] => {
    const keepsLane = redMode === 'mirror';
    const redId = keepsLane ? id : swapTopBotId(id);
    return [
      { id: `${id}_b`, baseId: id, team: 'blue', lane, tier, pos: copyPoint(pos) },
      {
        id: `${redId}_r`,
        baseId: redId,
        team: 'red',
        lane: keepsLane ? lane : swapTurretLane(lane),
        tier,
        pos: keepsLane ? mirrorPointDiagonal(pos) : mirrorPoint(pos),
      },
    ];
  });
}

function buildInhibitors(): MapInhibitorSite[] {
  return CLASSIC_INHIBITORS.flatMap(({ id, lane, pos }): MapInhibitorSite[] => {
    const redId = swapTopBotId(id);
    return [
      { id: `${id}_b`, baseId: id, team: 'blue', lane, pos: copyPoint(pos) },
      { id: `${redId}_r`, baseId: redId, team: 'red', lane: swapLane(lane), pos: mirrorPoint(pos) },
    ];
  });
}

function buildCamps(): MapCampSite[] {
  return CLASSIC_CAMPS.flatMap(({ id, campType, pos, facing }): MapCampSite[] => [
    { id, baseId: id, team: 'blue', campType, pos: copyPoint(pos), facing },
    {
      id: `${id}_r`,
      baseId: id,
      team: 'red',
      campType,
      pos: mirrorPoint(pos),
      facing: wrapFacingAngle(facing + Math.PI),
    },
  ]);
}

function buildGates(): MapGate[] {
  return CLASSIC_GATES.flatMap(({ id, name, pos, width }): MapGate[] => {
    const redId = id.startsWith('gate_') ? swapTopBotId(id) : id;
    return [
      { id: `${id}_b`, name, team: 'blue', pos: copyPoint(pos), width },
      { id: `${redId}_r`, name: `${name}(红)`, team: 'red', pos: mirrorPoint(pos), width },
    ];
  });
}

/** Where zones overlap, the later one counts. */
function buildVisionLayerZones(): VisionLayerZone[] {
  const [dragon, baron] = CLASSIC_PITS;
  return [
    {
      id: 'layer0_river',
      layer: 0,
      polygon: polygonFromCenterlineUniform(CLASSIC_RIVER_SPINE, RIVER_WIDTH),
    },
    {
      id: 'layer0_dragon',
      layer: 0,
      polygon: circlePolygon(dragon.center.x, dragon.center.y, 820, 16),
    },
    {
      id: 'layer0_baron',
      layer: 0,
      polygon: circlePolygon(baron.center.x, baron.center.y, 840, 16),
    },
    { id: 'layer2_blue_base', layer: 2, polygon: copyPoints(CLASSIC_BASE_OUTLINE) },
    { id: 'layer2_red_base', layer: 2, polygon: mirrorPolygon(CLASSIC_BASE_OUTLINE) },
  ];
}

function swapTurretLane(lane: TurretLane): TurretLane {
  return lane === 'nexus' ? lane : swapLane(lane);
}

function swapLane(lane: LaneId): LaneId {
  if (lane === 'top') return 'bot';
  return lane === 'bot' ? 'top' : lane;
}

function copyPoints(points: readonly Vec2[]): Vec2[] {
  return points.map((point) => copyPoint(point));
}
