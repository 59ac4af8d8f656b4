/*
 * Derives the duel and three-a-side maps from a freshly built classic map. The duel map keeps the
 * base's measurements and empties what it does not use, while the small map is written out field
 * by field with positions and lengths shrunk by one factor. Lanes, pits, camps and crabs that are
 * left out become empty lists, which is how place naming learns that a landmark is absent.
 */
import { buildClassicMap } from '#core/map/classic-map';
import { MAP_EXTENT, mirrorPoint, roundHalfUp } from '#core/map/layout-geometry';
import type { Vec2 } from '#core/model/basics';
import type { MapLayout, MapTurretSite } from '#core/model/map-layout';

/** The duel map: the classic map with only its mid lane. */
export function buildClassic1v1Map(): MapLayout {
  const base = buildClassicMap('classic_1v1');
  // River, bushes, walls and gates stay as on the classic map.
  return {
    ...base,
    turrets: base.turrets.filter(({ lane }) => lane === 'mid' || lane === 'nexus'),
    inhibitors: base.inhibitors.filter(({ lane }) => lane === 'mid'),
    camps: [],
    pits: [],
    crabs: [],
    lanes: { top: [], mid: base.lanes.mid, bot: [] },
  };
}

const SMALL_EXTENT = 10400;
/**
 * About 0.6994: a classic 2150 becomes 1503.7 and is rounded to 1504.
 */
const SMALL_SCALE = SMALL_EXTENT / MAP_EXTENT;
const SMALL_MAP_CAMPS: ReadonlySet<string> = new Set(['blue', 'red', 'wolf', 'golem']);

/** The three-a-side map: a smaller classic map without mid lane, second turrets and baron. */
export function buildClassic3v3Map(): MapLayout {
  const base = buildClassicMap('classic_3v3');
  // Copies the site and replaces its position only; other lengths, such as a gate's width, must be
  // shrunk separately.
  const shrinkSite = <T extends { pos: Vec2 }>(site: T): T => ({ ...site, pos: shrink(site.pos) });
  // The base is not spread here, so a field that is added to the layout has to be listed and, if
  // it is a length, shrunk.
  return {
    variant: 'classic_3v3',
    size: SMALL_EXTENT,
    width: SMALL_EXTENT,
    height: SMALL_EXTENT,
    turrets: [
      ...base.turrets
        .filter(({ lane, tier }) => isSideLane(lane) && (tier === 'T1' || tier === 'T3'))
        .map(shrinkSite),
      ...smallMapNexusTurrets(),
    ],
    inhibitors: base.inhibitors.filter(({ lane }) => isSideLane(lane)).map(shrinkSite),
    nexus: { blue: shrink(base.nexus.blue), red: shrink(base.nexus.red) },
    fountain: { blue: shrink(base.fountain.blue), red: shrink(base.fountain.red) },
    camps: base.camps.filter(({ campType }) => SMALL_MAP_CAMPS.has(campType)).map(shrinkSite),
    pits: base.pits.slice(0, 1).map((pit) => ({
      id: 'pit_dragon',
      name: '灵渊龙坑',
      center: shrink(pit.center),
      radius: shrinkLength(pit.radius),
      mouthTarget: shrink(pit.mouthTarget),
      mouthWidth: shrinkLength(pit.mouthWidth),
    })),
    crabs: [],
    riverSpine: base.riverSpine.map(shrink),
    lanes: { top: base.lanes.top.map(shrink), mid: [], bot: base.lanes.bot.map(shrink) },
    gates: base.gates.map((gate) => ({ ...shrinkSite(gate), width: shrinkLength(gate.width) })),
    bushes: base.bushes.map((bush) => ({
      ...bush,
      center: shrink(bush.center),
      radius: shrinkLength(bush.radius),
      polygon: bush.polygon.map(shrink),
      ...(bush.centerline && { centerline: bush.centerline.map(shrink) }),
      ...(bush.widths && { widths: bush.widths.map(shrinkLength) }),
    })),
    walls: base.walls.map((wall) => ({
      ...wall,
      thickness: shrinkLength(wall.thickness),
      polygon: wall.polygon.map(shrink),
    })),
    ...(base.outerBoundary && { outerBoundary: base.outerBoundary.map(shrink) }),
    visionLayerZones: base.visionLayerZones
      .filter(({ id }) => id !== 'layer0_baron')
      .map((zone) => ({ ...zone, id: `${zone.id}_3v3`, polygon: zone.polygon.map(shrink) })),
    healthRelics: [],
  };
}

/** A single turret protects each nexus, on the map's diagonal. */
function smallMapNexusTurrets(): MapTurretSite[] {
  const pos = shrink({ x: 2150, y: 2150 });
  const site = { baseId: 'tw_nex_a', lane: 'nexus', tier: 'nexus' } as const;
  // The red turret must be mirrored within the small extent, to 10400 - 1504 = 8896; the classic
  // extent would put it at 13366, outside the map.
  return [
    { id: 'tw_nex_a_b', ...site, team: 'blue', pos },
    { id: 'tw_nex_a_r', ...site, team: 'red', pos: mirrorPoint(pos, SMALL_EXTENT) },
  ];
}

function isSideLane(lane: string): boolean {
  return lane === 'top' || lane === 'bot';
}

/**
 * Makes a new point, so the base's own points are left as they were.
 */
function shrink(point: Vec2): Vec2 {
  return { x: shrinkLength(point.x), y: shrinkLength(point.y) };
}

function shrinkLength(length: number): number {
  // Each coordinate is rounded by itself, so shrunk sites lie on whole units.
  return roundHalfUp(length * SMALL_SCALE);
}
