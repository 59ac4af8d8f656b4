/*
 * Lays stones along the river as one instanced layer: first the groups from the table, then arcs
 * computed for the two pits. Each instance is a whole group of ten stones, varied by scale, angle
 * and tint, all derived from indices and fixed seeds. The shore is searched for once, while the
 * arcs are being placed; later terrain changes move the stones only up or down, through the
 * layer's seat.
 */
import { BufferAttribute, BufferGeometry, MeshStandardMaterial, Vector3 } from 'three';
import { RIVER_SURFACE_M, terrainElevationAtCore } from '#client/platform/terrain-height';
import type { EcologySceneOptions } from '#client/scenery/ecology/ecology-options';
import { SHORE_PEBBLE_SPOTS } from '#client/scenery/ecology/flora-tables';
import { buildLayer, type HdFloraLayer } from '#client/scenery/ecology/instanced-flora';
import type { FloraPlacement } from '#client/scenery/ecology/tree-places';
import type { Vec2 } from '#core/model/basics';

/**
 * How far beyond its arc a stone may be moved in search of the water.
 */
const FARTHEST_SHORE_M = 5;
const TINTS = [0xffffff, 0xecf3ec, 0xf3efe4, 0xe4f0ee, 0xedf0e6, 0xe8efe8] as const;

/** Stones in an arc around the entrance of an epic monster's pit. In metres and degrees. */
interface StoneArc {
  centre: readonly [x: number, y: number];
  /** Toward the side that is open to the river. */
  outward: readonly [x: number, y: number];
  /**
   * Angles run from the first to the last stone and may decrease. From 81 to 23 with 17 stones,
   * each is 3.625 degrees below the one before.
   */
  from: number;
  to: number;
  radius: number;
  count: number;
  seed: number;
}

const ARCS: readonly StoneArc[] = [
  {
    centre: [97.65, 42.05],
    outward: [Math.SQRT1_2, Math.SQRT1_2],
    from: 81,
    to: 23,
    radius: 6.08,
    count: 17,
    seed: 13,
  },
  {
    centre: [50.65, 106.95],
    outward: [-Math.SQRT1_2, -Math.SQRT1_2],
    from: -160,
    to: -102,
    radius: 6.18,
    count: 17,
    seed: 41,
  },
];

/** Groups of mossy pebbles along the river, then the arcs at the pits. */
export function buildRiverShorePebbles(options: EcologySceneOptions): HdFloraLayer | null {
  // These must stay in front of the arcs, because the seat below tells the two kinds apart by
  // their index. An empty table also leaves out the arcs.
  const rows = SHORE_PEBBLE_SPOTS.map(placeCluster);
  if (rows.length === 0) return null;
  const placements = [...rows, ...ARCS.flatMap(placeArc)];
  return buildLayer({
    name: 'xianxia_river_pebbles',
    kind: 'pebble',
    geometry: createRiverPebbleClusterGeometry(),
    material: createPebbleMaterial(options),
    placements: placements.map((one, index) => ({ ...one, tint: TINTS[index % TINTS.length] })),
    seat: (x, y, index) => terrainElevationAtCore(x, y) - (index < rows.length ? 0.016 : 0.015),
  });
}

function createPebbleMaterial({
  injectWorldFog,
}: Pick<EcologySceneOptions, 'injectWorldFog'>): MeshStandardMaterial {
  const material = new MeshStandardMaterial({ vertexColors: true, roughness: 0.34, metalness: 0.04 });
  injectWorldFog(material);
  return material;
}

function placeCluster(
  { x, y, yaw, isSmall }: (typeof SHORE_PEBBLE_SPOTS)[number],
  row: number,
): FloraPlacement {
  // A fixed pseudo-random share from 0 to 0.99. Row 0 draws 0.19, so a large group there gets size
  // 0.78 + 0.46 * 0.19 = 0.867.
  const draw = ((73 * row + 19) % 100) / 100;
  const size = isSmall ? 0.56 + 0.26 * draw : 0.78 + 0.46 * draw;
  const height = isSmall ? 0.72 + 0.18 * draw : 0.88 + 0.3 * draw;
  // Over three rows the width grows while the depth shrinks, so that neighbours in the table
  // differ in outline.
  const scale = new Vector3(
    size * (0.94 + 0.09 * (row % 3)),
    size * height,
    size * (1.06 - 0.07 * (row % 3)),
  );
  return { x, y, yM: 0, yaw, scale };
}

/**
 * Puts one group at each step of the arc and a smaller one behind every second step, except at the
 * ends. For 17 steps that makes 17 + 7 = 24 groups.
 */
function placeArc({ centre, outward, from, to, radius, count, seed }: StoneArc): FloraPlacement[] {
  const placements: FloraPlacement[] = [];
  const place = (angle: number, reach: number, yaw: number, scale: number, height: number) => {
    const along = (out: number): Vec2 => ({
      x: 100 * (centre[0] + Math.cos(angle) * out),
      y: 100 * (centre[1] + Math.sin(angle) * out),
    });
    // Centre, radius and search are in metres; only the resulting point is in map units.
    const spot = along(findShore(along, reach));
    placements.push({ ...spot, yM: 0, yaw, scale: new Vector3(1.06 * scale, scale * height, 0.92 * scale) });
  };
  for (let stone = 0; stone < count; stone += 1) {
    // A single stone goes to the middle of the arc, which also avoids dividing zero by zero.
    const share = count === 1 ? 0.5 : stone / (count - 1);
    const angle = ((from + (to - from) * share) * Math.PI) / 180;
    // Cosine of the angle between the stone's direction and the open side: 1 straight toward the
    // river, 0 at right angles to it.
    const facing = Math.cos(angle) * outward[0] + Math.sin(angle) * outward[1];
    const isOpen = facing > 0.01 && radius * facing > 4.45;
    // On the open side the circle is replaced by a flatter curve. In the first arc, the stone at
    // 81 degrees has facing 0.809 and lies at 10.3075 / 1.769 = 5.83 m, while one straight ahead
    // would lie at 10.3075 / 1.95 = 5.29 m.
    const reach = isOpen ? (radius + 4.2275) / (1 + 0.95 * facing) : radius;
    const jitter = 0.14 * Math.sin(2.17 * (stone + seed));
    const size = 0.92 + 0.36 * (((37 * stone + seed) % 100) / 100);
    // The quarter turn lays the longer side of the group along the arc, give or take 0.45 radians.
    place(angle, reach + jitter, angle + Math.PI / 2 + 0.45 * Math.sin(1.9 * stone + seed), size, 1.15);
    if (stone % 2 === 1 || stone === 0 || stone === count - 1) continue;
    place(
      angle,
      reach + 0.36 + 0.08 * (stone % 3),
      (2.4 * stone + seed) % (2 * Math.PI),
      0.68 + 0.0028 * ((29 * stone) % 100),
      0.92,
    );
  }
  return placements;
}

/** Where the floor of the pit reaches beyond the arc, its stones are moved to the edge of the water. */
function findShore(along: (out: number) => Vec2, reach: number): number {
  // Starts at the arc and goes only outward, so a stone that is already at the water stays where
  // it is. If no ground is low enough within the limit, the stone remains on the arc.
  for (let out = reach; out < reach + FARTHEST_SHORE_M; out += 0.1) {
    const { x, y } = along(out);
    if (terrainElevationAtCore(x, y) < RIVER_SURFACE_M + 0.05) return out;
  }
  return reach;
}

/** For each stone: offset x and z, three radii, rotation, colour, and amount of moss. */
const STONES = [
  [0, 0, 0.24, 0.115, 0.175, 0.22, 0.34, 0.44, 0.36, 0.55],
  [0.27, 0.08, 0.175, 0.082, 0.13, 1.08, 0.46, 0.52, 0.5, 0.22],
  [-0.25, 0.11, 0.165, 0.076, 0.122, -0.72, 0.58, 0.56, 0.46, 0.18],
  [0.11, -0.22, 0.145, 0.068, 0.105, 0.85, 0.6, 0.66, 0.61, 0.1],
  [-0.18, -0.18, 0.118, 0.056, 0.09, -1.35, 0.3, 0.41, 0.36, 0.65],
  [0.38, -0.1, 0.102, 0.048, 0.078, 0.48, 0.52, 0.54, 0.48, 0.15],
  [-0.36, -0.04, 0.095, 0.044, 0.074, 1.92, 0.38, 0.48, 0.45, 0.32],
  [0.19, 0.24, 0.09, 0.04, 0.068, -0.4, 0.64, 0.63, 0.54, 0.08],
  [-0.06, 0.22, 0.082, 0.038, 0.064, 1.45, 0.32, 0.43, 0.34, 0.48],
  [-0.3, 0.24, 0.074, 0.034, 0.058, 0.65, 0.48, 0.54, 0.52, 0.12],
] as const;

const RINGS = 4;
const SIDES = 10;
/**
 * The lowest ring lies below the origin of the group, which helps to hide the open underside in
 * the ground.
 */
const BASE_M = -0.024;
const MOSS = [0.34, 0.52, 0.28] as const;
const MOSS_ON_TOP = [0.36, 0.56, 0.3] as const;
const LIGHT_ON_TOP = [1.06, 1.06, 1.04] as const;

/** Ten low domes without a bottom. */
export function createRiverPebbleClusterGeometry(): BufferGeometry {
  const positions: number[] = [];
  const normals: number[] = [];
  const colors: number[] = [];
  const indices: number[] = [];
  for (const [stone, row] of STONES.entries()) {
    const [atX, atZ, rx, ry, rz, yaw, red, green, blue, moss] = row;
    const base = [red, green, blue] as const;
    // Indices of this stone count from here, since all stones share the same arrays.
    const first = positions.length / 3;
    const turnedX = (x: number, z: number) => x * Math.cos(yaw) - z * Math.sin(yaw);
    const turnedZ = (x: number, z: number) => x * Math.sin(yaw) + z * Math.cos(yaw);
    for (let ring = 0; ring < RINGS; ring += 1) {
      // Dividing by all four rings ends the last one at 62 degrees instead of near the top; the
      // apex closes the rest.
      const rise = (0.46 * Math.PI * ring) / RINGS;
      const [c, s] = [Math.cos(rise), Math.sin(rise)];
      const up = ring / (RINGS - 1);
      // Stones are dark at the ground and light at the top: the factor rises from 0.54 to 1.04.
      const shade = 0.54 + 0.5 * up ** 0.82;
      const mossy = moss * up ** 1.35 * 0.36;
      for (let side = 0; side < SIDES; side += 1) {
        const angle = (2 * Math.PI * side) / SIDES;
        // Whole multiples of the angle let the outline close without a step. The stone's number
        // shifts the waves, so no two stones have the same shape.
        const wobble =
          1 +
          0.09 * Math.sin(2 * angle + 1.9 * stone) +
          0.055 * Math.cos(3 * angle - 1.3 * stone) +
          0.03 * Math.sin(5 * angle + 0.7 * stone);
        const x = Math.cos(angle) * rx * c * wobble;
        const z = Math.sin(angle) * rz * c * wobble;
        const y = BASE_M + s * ry * (0.94 + 0.09 * Math.cos(2 * angle + 2.3 * stone));
        positions.push(atX + turnedX(x, z), y, atZ + turnedZ(x, z));
        // The lower limit of 0.28 tilts even the normals of the lowest ring upward. The normal is
        // computed in the stone's own axes and must be turned by the same yaw as the point.
        const normal = new Vector3((x / rx) * c, Math.max(0.28, 1.48 * s), (z / rz) * c).normalize();
        normals.push(turnedX(normal.x, normal.z), normal.y, turnedZ(normal.x, normal.z));
        for (const k of [0, 1, 2] as const)
          colors.push(Math.min(1, (base[k] * (1 - mossy) + MOSS[k] * mossy) * shade));
        // The last ring has none above it to connect to; the fan around the apex covers it.
        if (ring === RINGS - 1) continue;
        const here = first + ring * SIDES + side;
        // The remainder joins the last side to the first, so no points are duplicated at a seam.
        const next = first + ring * SIDES + ((side + 1) % SIDES);
        indices.push(here, here + SIDES, next, next, here + SIDES, next + SIDES);
      }
    }
    const apex = positions.length / 3;
    positions.push(atX, BASE_M + 1.02 * ry, atZ);
    normals.push(0, 1, 0);
    for (const k of [0, 1, 2] as const) {
      const mossy = 0.4 * moss;
      colors.push(Math.min(1, (base[k] * (1 - mossy) + MOSS_ON_TOP[k] * mossy) * LIGHT_ON_TOP[k]));
    }
    // The last ring occupies the ten points just before the apex, so nothing may be added between
    // them.
    const top = apex - SIDES;
    for (let side = 0; side < SIDES; side += 1) indices.push(top + side, apex, top + ((side + 1) % SIDES));
  }
  return new BufferGeometry()
    .setAttribute('position', new BufferAttribute(new Float32Array(positions), 3))
    .setAttribute('normal', new BufferAttribute(new Float32Array(normals), 3))
    .setAttribute('color', new BufferAttribute(new Float32Array(colors), 3))
    .setIndex(indices);
}
