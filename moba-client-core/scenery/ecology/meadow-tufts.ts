/*
 * Scatters tufts of grass over the meadows as one instanced layer. Each listed spot yields a tuft
 * and a mirrored twin, and whichever of them lies outside the allowed square or too close to a
 * camp is dropped. Size, angle and tint are computed from the position in the list, so the same
 * map gives the same meadow each time. All tufts share one geometry and one material, and the
 * layer's seat puts them on the terrain.
 */
import { BufferAttribute, BufferGeometry, MeshStandardMaterial, Vector3 } from 'three';
import type { EcologySceneOptions } from '#client/scenery/ecology/ecology-options';
import { MEADOW_TUFT_SPOTS_LARGE, MEADOW_TUFT_SPOTS_SMALL } from '#client/scenery/ecology/flora-tables';
import { buildLayer, dressFlora, type HdFloraLayer, onGround } from '#client/scenery/ecology/instanced-flora';
import type { FloraPlacement } from '#client/scenery/ecology/tree-places';
import { mirrorPoint } from '#core/map/layout-geometry';
import type { Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';

/**
 * Limits for both map coordinates of a tuft; the limits themselves still count as inside.
 */
const FIRST = 1720;
const LAST = 13150;
const CAMP_CLEARANCE = 410;
const BLADES = 9;

const GREENS = {
  spot: [0x66cf84, 0x7ade8e, 0x56c079, 0x72d492],
  twin: [0x8cd26a, 0xa2de74, 0x7bc45f, 0x95d572],
} as const;

/** Low tufts of grass on the meadows of both halves of the map, or null if none can grow. */
export function buildMeadowGrassTufts(options: EcologySceneOptions): HdFloraLayer | null {
  const { riftMap } = options;
  const placements = [
    ...placeTufts(riftMap, MEADOW_TUFT_SPOTS_LARGE, { least: 1.08, range: 0.4, offset: 11 }),
    ...placeTufts(riftMap, MEADOW_TUFT_SPOTS_SMALL, { least: 0.84, range: 0.34, offset: 79 }),
  ];
  // Returns before a geometry and a material are created that no layer would own.
  if (placements.length === 0) return null;
  return buildLayer({
    name: 'xianxia_meadow_tufts',
    kind: 'tuft',
    geometry: createMeadowTuftGeometry(),
    material: createTuftMaterial(options),
    placements,
    seat: onGround(-0.025),
  });
}

function createTuftMaterial(options: EcologySceneOptions): MeshStandardMaterial {
  const material = new MeshStandardMaterial({
    vertexColors: true,
    emissive: 0x1c5c38,
    emissiveIntensity: 0.28,
    roughness: 0.72,
  });
  dressFlora(options, material, 'tuft', true);
  return material;
}

/** A position and its mirrored counterpart are checked separately. */
export function placeTufts(
  riftMap: Pick<MapLayout, 'size' | 'camps'>,
  spots: readonly Vec2[],
  { least, range, offset }: { least: number; range: number; offset: number },
): FloraPlacement[] {
  return spots.flatMap((spot, order) => {
    // The index is taken before filtering, so a dropped tuft does not change the others. Spot 1 of
    // the large list gets (73 + 11) % 100 = 84, hence scale 1.08 + 0.4 * 0.84 = 1.416. Its tint is
    // entry 12 % 4 = 0, and its twin's is entry 29 % 4 = 1 of the other greens.
    const seed = order + offset;
    const scale = least + range * (((73 * order + offset) % 100) / 100);
    const yaw = (2.39996 * order + offset) % (2 * Math.PI);
    const size = new Vector3(1.12 * scale, scale, 1.12 * scale);
    return [
      { ...spot, yM: 0, yaw, scale: size, tint: GREENS.spot[seed % 4] },
      {
        ...mirrorPoint(spot, riftMap.size),
        yM: 0,
        yaw: yaw + Math.PI,
        scale: size,
        tint: GREENS.twin[(seed + 17) % 4],
      },
    ].filter((tuft) => canGrow(riftMap, tuft));
  });
}

/**
 * Without camps only the square decides. A tuft exactly at the clearance distance may stay.
 */
function canGrow({ camps }: Pick<MapLayout, 'camps'>, { x, y }: Vec2): boolean {
  if (x < FIRST || x > LAST || y < FIRST || y > LAST) return false;
  return camps.every(({ pos }) => (pos.x - x) ** 2 + (pos.y - y) ** 2 >= CAMP_CLEARANCE ** 2);
}

/**
 * Nine bent blades. The second texture coordinates define how strongly each point moves in the wind, and its
 * phase.
 */
export function createMeadowTuftGeometry(): BufferGeometry {
  const positions: number[] = [];
  const colors: number[] = [];
  const sway: number[] = [];
  const indices: number[] = [];
  for (let blade = 0; blade < BLADES; blade += 1) {
    const angle = (2 * Math.PI * blade) / BLADES + 0.24 * (blade % 2);
    const [outX, outZ] = [Math.cos(angle), Math.sin(angle)];
    const foot = blade === 0 ? 0.025 : 0.065 + 0.032 * (blade % 3);
    const height = 0.25 + 0.014 * ((37 * blade) % 10);
    const halfWidth = 0.058 + 0.014 * (blade % 2);
    const lean = 0.13 + 0.055 * (blade % 3);
    const seed = (0.371 * blade + 0.13) % 1;
    const first = positions.length / 3;
    // Turns a distance outward and a distance sideways into x and z for the direction of this
    // blade.
    const addPoint = (out: number, y: number, aside: number, flex: number, color: readonly number[]) => {
      positions.push(outX * out - outZ * aside, y, outZ * out + outX * aside);
      colors.push(...color);
      sway.push(flex, seed);
    };
    for (const side of [-1, 1]) addPoint(foot, 0, side * halfWidth, 0, [0.76, 0.9, 0.78]);
    // At 55% of its height the blade has covered only 44% of its lean, so it curves outward. Flex
    // grows from 0 at the foot, which keeps the blade rooted, to 0.34 at the tip.
    for (const side of [-1, 1])
      addPoint(foot + 0.44 * lean, 0.55 * height, side * 0.64 * halfWidth, 0.187, [0.92, 0.98, 0.9]);
    addPoint(foot + lean, height, 0, 0.34, [1, 1, 0.96]);
    // Two triangles form the lower part and one the tip. They use the order in which the five
    // points were added.
    for (const corner of [0, 1, 2, 1, 3, 2, 2, 3, 4]) indices.push(first + corner);
  }
  // Every normal points straight up, whatever the angle of the blade.
  const normals = positions.map((_, at) => (at % 3 === 1 ? 1 : 0));
  return new BufferGeometry()
    .setAttribute('position', new BufferAttribute(new Float32Array(positions), 3))
    .setAttribute('normal', new BufferAttribute(new Float32Array(normals), 3))
    .setAttribute('color', new BufferAttribute(new Float32Array(colors), 3))
    .setAttribute('uv1', new BufferAttribute(new Float32Array(sway), 2))
    .setIndex(indices);
}
