/*
 * Builds the borders of the single lane as one scenery piece and animates them. The lane is
 * measured between the two fountains, and veils and pillars are placed by their distance along and
 * across that line, at terrain height. Pillars are then raised onto sculpted cliffs, or dropped
 * where water or a loaded wall is in the way. The remaining list feeds the cover, the crystals and
 * the stone instances alike. One shared time value drives both the veils and the crystals, and
 * update advances it.
 */
import {
  type BufferGeometry,
  CylinderGeometry,
  DoubleSide,
  Group,
  InstancedMesh,
  type Material,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
  OctahedronGeometry,
  PlaneGeometry,
  Raycaster,
  RingGeometry,
  ShaderMaterial,
  TorusGeometry,
  Vector3,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { VEIL_FRAGMENT, VEIL_VERTEX } from '#client/map/boundaries/veil-shader';
import { isInRiverWater } from '#client/map/interaction/stirred-places';
import { wallHeight } from '#client/map/procedural/rock-walls';
import type { SceneryPiece, ScenerySite } from '#client/map/scenery/scenery-site';
import { coreToScene, type ScenePoint } from '#client/platform/scene-coordinates';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import { disposeObjectResources } from '#client/render/object-resources';
import { DRAW_ORDER } from '#client/scenery/draw-order';
import { lerp, pointInPolygon } from '#core/kernel/geometry';
import type { MapLayout } from '#core/model/map-layout';

/**
 * What lines the single lane: the sculpted cliffs of its layout, the walls of a map file, or nothing while
 * neither has loaded.
 */
export type LaneCliffs = 'sculpted' | readonly Mesh[];

/** The veil on the far side is taller and denser, because it hides nobody from the camera. */
const SIDES = [
  { name: 'AramBarrierNorth', across: -1, heightM: 4.6, opacity: 0.82, phase: 0 },
  { name: 'AramBarrierSouth', across: 1, heightM: 3.5, opacity: 0.62, phase: 1.5 },
];
/**
 * Over a lane of 124 m, 64 steps put a column of vertices about every 1.9 m, so the veil can
 * follow the ground.
 */
const VEIL_STEPS = { along: 64, up: 4 };
/** In map units. The map of the single lane is lower than this. */
const COMPACT_HEIGHT = 6000;
/**
 * Height of the crystal's centre above the foot of its pillar. At its lowest, its tip is at 4.05 -
 * 0.14 - 0.3 = 3.61 m and still clears the column, which ends at 3.475 m.
 */
const CRYSTAL_M = 4.05;
/** With its crystal. */
const PILLAR = { radiusM: 0.5, heightM: 4.2 };
const SPIN = 1.4;
/** The foot of a sculpted cliff reaches this far into the lane, so the veil hangs in front of it. */
const CLIFF_FOOT_M = 0.6;
/** Points around a pillar, in metres, that must be free for the pillar to fit. */
const FOOTPRINT = [
  [0, 0],
  [1.05, 0],
  [-1.05, 0],
  [0, 1.05],
  [0, -1.05],
  [0.75, 0.75],
  [0.75, -0.75],
  [-0.75, 0.75],
  [-0.75, -0.75],
] as const;

/** Centre, direction and length of the lane in scene metres. */
interface Lane {
  middleX: number;
  middleZ: number;
  /**
   * Forms a vector of length 1 with alongZ, pointing from the blue to the red fountain. It is
   * shorter if they are less than 20 m apart.
   */
  alongX: number;
  alongZ: number;
  lengthM: number;
  halfGapM: number;
}

interface AramFloatingCrystal extends ScenePoint {
  phase: number;
}

/**
 * Veils of cloud along both sides of the single lane, with pillars, floating crystals and markers for the
 * lane's relics.
 */
export function createLaneBarrier({ riftMap, cover }: ScenerySite, cliffs: LaneCliffs): SceneryPiece {
  const lane = measureLane(riftMap);
  const isSculpted = cliffs === 'sculpted';
  const group = new Group();
  group.name = 'AramSingleLaneBarrier';
  const uTime = { value: 0 };
  const veil = isSculpted
    ? { fromMiddleM: lane.halfGapM - CLIFF_FOOT_M, sunkM: 0.05 }
    : { fromMiddleM: lane.halfGapM, sunkM: 0.35 };
  for (const side of SIDES) group.add(placeVeil(lane, veil, side, uTime));

  // Phases are given before blocked places are dropped, so a gap does not change how the other
  // crystals bob. The index in the final list is also the instance index in the meshes.
  const pillars = SIDES.flatMap(({ across, phase }) =>
    placePillars(lane, across)
      .map((place, k): AramFloatingCrystal => ({ ...place, phase: 0.85 * k + phase }))
      .map((pillar) => (isSculpted ? ontoCliff(riftMap, pillar) : pillar))
      .filter((pillar) => isSculpted || !isBlocked(riftMap, pillar, cliffs)),
  );
  for (const pillar of pillars) cover.add(pillar, PILLAR);
  const crystals = new InstancedMesh(
    new OctahedronGeometry(0.3),
    new MeshBasicMaterial({ color: 0x7ef2ff }),
    pillars.length,
  );
  crystals.frustumCulled = false;
  crystals.renderOrder = DRAW_ORDER.tall;
  group.add(crystals, ...buildPillars(pillars, isSculpted), ...markRelics(riftMap));
  // Lets picking rays pass through the barrier. This has to follow the last group.add, because it
  // reaches only the children present by then.
  for (const object of group.children) object.raycast = () => {};

  const place = new Matrix4();
  /** Allocates nothing. */
  function floatCrystals(): void {
    // Resets the whole matrix, so all crystals share one rotation and only the position changes
    // per instance. A full turn takes 2π / 1.4, about 4.5 s.
    place.makeRotationY(SPIN * uTime.value);
    for (let k = 0; k < pillars.length; k += 1) {
      const { x, y, z, phase } = pillars[k]!;
      place.setPosition(x, y + CRYSTAL_M + 0.14 * Math.sin(2.2 * uTime.value + phase), z);
      crystals.setMatrixAt(k, place);
    }
    crystals.instanceMatrix.needsUpdate = true;
  }
  // Puts the crystals in place at time 0, so their positions are right even before the first
  // update.
  floatCrystals();

  return {
    group,
    update(dtSec) {
      uTime.value += dtSec;
      floatCrystals();
    },
    dispose() {
      // The instance matrices belong to the mesh, not to its geometry or material, so each
      // instanced mesh is disposed of as well.
      for (const object of group.children) if (object instanceof InstancedMesh) object.dispose();
      disposeObjectResources(group);
    },
  };
}

function measureLane({ fountain, height }: MapLayout): Lane {
  const from = coreToScene(fountain.blue.x, fountain.blue.y);
  const to = coreToScene(fountain.red.x, fountain.red.y);
  // The minimum prevents a division by zero if both fountains share a place. With 120 m between
  // them, a compact map gets a lane of 124 m.
  const betweenM = Math.max(20, Math.hypot(to.x - from.x, to.z - from.z));
  const isCompact = height < COMPACT_HEIGHT;
  return {
    middleX: (from.x + to.x) / 2,
    middleZ: (from.z + to.z) / 2,
    alongX: (to.x - from.x) / betweenM,
    alongZ: (to.z - from.z) / betweenM,
    lengthM: betweenM + (isCompact ? 4 : -14),
    halfGapM: isCompact ? 7.65 : 11.5,
  };
}

/** A point beside the lane, on the ground. */
function besideLane(lane: Lane, along: number, across: number): ScenePoint {
  // Across is measured along (-alongZ, alongX), the lane's direction turned by a right angle. For
  // a lane along +x with its middle at z = -14, across = -8 gives z = -22.
  const x = lane.middleX + along * lane.alongX - across * lane.alongZ;
  const z = lane.middleZ + along * lane.alongZ + across * lane.alongX;
  // The terrain is looked up in map units, 100 to a metre, and their y axis runs against the
  // scene's z.
  return { x, y: terrainElevationAtCore(100 * x, -100 * z), z };
}

/** With sculpted cliffs, the pillars stand on their upper edge. */
function ontoCliff({ walls }: MapLayout, pillar: AramFloatingCrystal): AramFloatingCrystal {
  // The first wall that contains the pillar sets its height; a pillar outside all walls stays on
  // the terrain.
  const cliff = walls.find(({ polygon }) => pointInPolygon(100 * pillar.x, -100 * pillar.z, polygon));
  return cliff ? { ...pillar, y: pillar.y + wallHeight(cliff) } : pillar;
}

function placeVeil(
  lane: Lane,
  { fromMiddleM, sunkM }: { fromMiddleM: number; sunkM: number },
  side: (typeof SIDES)[number],
  uTime: { value: number },
): Mesh {
  const { heightM, opacity, across, name } = side;
  const veil = new PlaneGeometry(lane.lengthM, heightM, VEIL_STEPS.along, VEIL_STEPS.up);
  const corners = veil.getAttribute('position');
  for (let k = 0; k < corners.count; k += 1) {
    const { x, y, z } = besideLane(lane, corners.getX(k), across * fromMiddleM);
    // The plane is centred on its origin, so adding half the height brings its lower edge to the
    // ground, less sunkM. In a veil of 4.6 m, a vertex at -2.3 ends up at y - sunkM.
    corners.setXYZ(k, x, y - sunkM + corners.getY(k) + heightM / 2, z);
  }
  const material = new ShaderMaterial({
    uniforms: {
      uTime,
      uOpacity: { value: opacity },
      uLengthM: { value: lane.lengthM },
      uIsNear: { value: Math.max(0, across) },
    },
    vertexShader: VEIL_VERTEX,
    fragmentShader: VEIL_FRAGMENT,
    side: DoubleSide,
    transparent: true,
    depthWrite: false,
  });
  const mesh = new Mesh(veil, material);
  mesh.name = name;
  mesh.renderOrder = 22;
  mesh.frustumCulled = false;
  return mesh;
}

function placePillars(lane: Lane, across: number): ScenePoint[] {
  // At least 4 pillars, so count - 1 cannot be zero below. A lane of 124 m gets 10 + 1 = 11
  // pillars from -60 to 60, exactly 12 m apart; other lengths change the gap.
  const count = Math.max(4, Math.floor(lane.lengthM / 12) + 1);
  const reach = (lane.lengthM - 4) / 2;
  return Array.from({ length: count }, (_, k) =>
    besideLane(lane, lerp(-reach, reach, k / (count - 1)), across * (lane.halfGapM + 0.35)),
  );
}

function isBlocked(map: MapLayout, { x, y, z }: ScenePoint, walls: readonly Mesh[]): boolean {
  const isWet = [
    [0, 0],
    [1, 0],
    [-1, 0],
    [0, 1],
    [0, -1],
  ].some(([offX = 0, offZ = 0]) => isInRiverWater(map, x + offX, z + offZ));
  // Water decides without any rays, and with no walls loaded only water can block a pillar.
  if (isWet || walls.length === 0) return isWet;
  const down = new Raycaster();
  return FOOTPRINT.some(([offX, offZ]) => {
    down.set(new Vector3(x + offX, 30, z + offZ), new Vector3(0, -1, 0));
    // A surface blocks only if it is more than 0.12 m above the pillar's foot, so level ground
    // does not count. One such hit at one of the points is enough.
    return down.intersectObjects([...walls], false).some(({ point }) => point.y > y + 0.12);
  });
}

function buildPillars(places: readonly ScenePoint[], areOnCliffs: boolean): InstancedMesh[] {
  const stone = new MeshStandardMaterial({
    color: 0xd6e6ec,
    emissive: 0x163844,
    emissiveIntensity: 0.25,
    roughness: 0.52,
    metalness: 0.14,
  });
  const gold = new MeshStandardMaterial({
    color: 0xe8c068,
    emissive: 0x694610,
    emissiveIntensity: 0.35,
    roughness: 0.34,
    metalness: 0.45,
  });
  const body = mergeGeometries([
    new CylinderGeometry(0.62, 0.78, 0.55, 8).translate(0, 0.25, 0),
    new CylinderGeometry(0.36, 0.44, 3.05, 8).translate(0, 1.95, 0),
  ])!;
  const ring = new TorusGeometry(0.45, 0.065, 6, 16).rotateX(Math.PI / 2).translate(0, 3.42, 0);
  // Raises pillars slightly on cliffs, because the crest is uneven.
  const liftM = areOnCliffs ? 0.32 : 0.08;
  // Only the glowing ring on the ground takes liftM; the stone body and the gold ring stay at the
  // height of the place itself.
  return [
    stand(body, stone, places, { renderOrder: DRAW_ORDER.tall }),
    stand(ring, gold, places, { renderOrder: DRAW_ORDER.tall }),
    stand(flatRing(0.76, 1.04, 24), glow(0x5eead4, 0.55), places, { liftM, renderOrder: 10 }),
  ];
}

/** The places where relics appear: so faint that nobody takes an empty place for a relic, which has its own light. */
function markRelics({ healthRelics }: MapLayout): InstancedMesh[] {
  if (healthRelics.length === 0) return [];
  // y comes after the spread, so the terrain height replaces the one from coreToScene.
  const places = healthRelics.map(({ pos }) => ({
    ...coreToScene(pos.x, pos.y),
    y: terrainElevationAtCore(pos.x, pos.y),
  }));
  return [
    stand(flatRing(1.1, 1.45, 28), glow(0x34d399, 0.2), places, { liftM: 0.07, renderOrder: 12 }),
    stand(flatRing(0.45, 0.72, 6), glow(0xfde68a, 0.24), places, { liftM: 0.08, renderOrder: 12 }),
  ];
}

function stand(
  geometry: BufferGeometry,
  material: Material,
  places: readonly ScenePoint[],
  { liftM = 0, renderOrder = 0 } = {},
): InstancedMesh {
  const mesh = new InstancedMesh(geometry, material, places.length);
  for (const [k, { x, y, z }] of places.entries())
    mesh.setMatrixAt(k, new Matrix4().makeTranslation(x, y + liftM, z));
  mesh.renderOrder = renderOrder;
  mesh.frustumCulled = false;
  return mesh;
}

function flatRing(inner: number, outer: number, segments: number): BufferGeometry {
  // RingGeometry stands upright and faces +z; the quarter turn lays it flat, facing up.
  return new RingGeometry(inner, outer, segments).rotateX(-Math.PI / 2);
}

function glow(color: number, opacity: number): MeshBasicMaterial {
  return new MeshBasicMaterial({ color, opacity, transparent: true, depthWrite: false, side: DoubleSide });
}
