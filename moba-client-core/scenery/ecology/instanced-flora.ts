import {
  BufferAttribute,
  type BufferGeometry,
  Color,
  Euler,
  InstancedMesh,
  type Material,
  Matrix4,
  type Mesh,
  MeshStandardMaterial,
  type Object3D,
  Quaternion,
  Vector3,
} from 'three';
import { coreToScene, type ScenePoint } from '#client/platform/scene-coordinates';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import { giveSurface } from '#client/render/material-extension';
import { VisibleInstances } from '#client/render/visible-instances';
import { DRAW_ORDER } from '#client/scenery/draw-order';
import type { EcologySceneOptions } from '#client/scenery/ecology/ecology-options';
import { RIVER_LOTUS_SPOTS, SPIRIT_FLOWER_CLUSTER_SPOTS } from '#client/scenery/ecology/flora-tables';
import { waterLineAt } from '#client/scenery/ecology/river-channels';
import { type FloraPlacement, placeJadePines, placePeachTrees } from '#client/scenery/ecology/tree-places';
import { withoutPicking } from '#client/scenery/owned-resources';
import { mirrorPointDiagonal } from '#core/map/layout-geometry';

export type FloraKind = 'peach' | 'pine' | 'flower' | 'lotus' | 'tuft' | 'pebble';

export interface HdFloraLayer {
  kind: FloraKind;
  crowd: VisibleInstances;
  /** Number of instances created. The quality setting limits how many of them are drawn. */
  fullCount: number;
  /**
   * Set for plants on the ground, whose height changes with the terrain. Trees keep the height of their
   * cliffs.
   */
  seat?: Seat;
}

/** Height in scene metres at a map point. */
export type Seat = (x: number, y: number, index: number) => number;

interface LayerPlan {
  name: string;
  kind: FloraKind;
  model: Object3D | null;
  placements: readonly FloraPlacement[];
  seat?: Seat;
}

export interface FloraModels {
  peach: Object3D | null;
  pine: Object3D | null;
  flowers: Object3D | null;
  lotus: Object3D | null;
}

const LOTUS_LIFT_M = 0.02;

const GLOW: Partial<Record<FloraKind, readonly [color: number, intensity: number]>> = {
  lotus: [0x1e6b6b, 0.24],
  peach: [0x462030, 0.14],
  pine: [0x163d34, 0.12],
};

export function buildXianxiaHdFlora(options: EcologySceneOptions, models: FloraModels): HdFloraLayer[] {
  const size = options.riftMap.size;
  const plans: LayerPlan[] = [
    {
      name: 'xianxia_peach_trees',
      kind: 'peach',
      model: models.peach,
      placements: placePeachTrees(),
    },
    {
      name: 'xianxia_jade_pines',
      kind: 'pine',
      model: models.pine,
      placements: placeJadePines(),
    },
    {
      name: 'xianxia_spirit_flower_clusters',
      kind: 'flower',
      model: models.flowers,
      seat: onGround(-0.02),
      placements: SPIRIT_FLOWER_CLUSTER_SPOTS.flatMap((spot, i) => [
        { ...spot, yM: 0, yaw: 2.13 * i },
        { ...mirrorPointDiagonal(spot, size), scale: spot.scale, yM: 0, yaw: 2.13 * i + 1.57 },
      ]),
    },
    {
      name: 'xianxia_river_lotuses',
      kind: 'lotus',
      model: models.lotus,
      seat: onWater,
      placements: RIVER_LOTUS_SPOTS.flatMap(({ x, y, scale }, i) => {
        const aside = i % 2 === 0 ? 110 : -110;
        return [
          { x, y, yM: 0, yaw: 1.71 * i, scale: scale * 1.05 },
          { x: x + aside, y: y - aside, yM: 0, yaw: 1.71 * i + 2.2, scale: scale * 0.68 },
        ];
      }),
    },
  ];
  return plans.flatMap((plan) => buildInstancedHdFloraLayer(options, plan) ?? []);
}

/** Null if there is no model or no place for it. */
function buildInstancedHdFloraLayer(
  options: EcologySceneOptions,
  { name, kind, model, placements, seat }: LayerPlan,
): HdFloraLayer | null {
  const source = model && extractFirstMesh(model);
  if (!source) return null;
  const geometry = withPlainColors(source.geometry.clone());
  const material = createFloraMaterial([source.material].flat()[0], kind);
  dressFlora(options, material, kind, geometry.hasAttribute('uv1'));
  return buildLayer({ name, kind, geometry, material, placements, seat });
}

export interface LayerParts {
  name: string;
  kind: FloraKind;
  geometry: BufferGeometry;
  material: Material;
  placements: readonly FloraPlacement[];
  seat?: Seat;
}

/**
 * One draw call for all plants of a kind, or null if there are none. Tinted and untinted plants share their
 * shader programs.
 */
export function buildLayer({
  name,
  kind,
  geometry,
  material,
  placements,
  seat,
}: LayerParts): HdFloraLayer | null {
  if (placements.length === 0) return null;
  if (kind === 'flower' || kind === 'tuft') faceBothWays(geometry);
  const mesh = withoutPicking(new InstancedMesh(geometry, material, placements.length));
  mesh.name = name;
  mesh.receiveShadow = true;
  if (kind === 'peach' || kind === 'pine') mesh.renderOrder = DRAW_ORDER.tall;
  for (const [index, placement] of placements.entries()) {
    mesh.setMatrixAt(index, matrixOf(placement));
    mesh.setColorAt(index, TINT.set(placement.tint ?? 0xffffff));
  }
  const layer: HdFloraLayer = { kind, crowd: new VisibleInstances(mesh), fullCount: placements.length, seat };
  reseatLayer(layer);
  return layer;
}

/** Moves every plant to the height of the ground after the terrain has changed. */
export function reseatLayer({ crowd, fullCount, seat }: HdFloraLayer): void {
  if (!seat) return;
  const { places } = crowd;
  for (let index = 0; index < fullCount; index += 1) {
    const at = index * 16 + 12;
    places[at + 1] = seat(places[at]! * 100, -places[at + 2]! * 100, index);
  }
  crowd.refresh();
}

export function onGround(liftM: number): Seat {
  return (x, y) => terrainElevationAtCore(x, y) + liftM;
}

/** Height of a plant that floats, or lies on the bank where there is no water. */
function onWater(x: number, y: number): number {
  return waterLineAt(x, y) + LOTUS_LIFT_M;
}

/** Searches parents before children. */
export function extractFirstMesh(root: Object3D): Mesh | null {
  if ((root as Mesh).isMesh) return root as Mesh;
  for (const child of root.children) {
    const found = extractFirstMesh(child);
    if (found) return found;
  }
  return null;
}

export function createFloraMaterial(template: Material | undefined, kind: FloraKind): MeshStandardMaterial {
  const material =
    template instanceof MeshStandardMaterial
      ? template.clone()
      : new MeshStandardMaterial({ color: 0x8fd6a8, roughness: 0.72 });
  material.metalness = 0;
  material.roughness = Math.max(material.roughness, kind === 'lotus' ? 0.42 : 0.62);
  const [color, intensity] = GLOW[kind] ?? [];
  if (color !== undefined) material.emissive.set(color);
  if (intensity !== undefined) material.emissiveIntensity = intensity;
  return material;
}

/** Plants on land sway. Trees are tall and therefore use the fog of war for walls. */
export function dressFlora(
  { injectCanopySway, injectWorldFog }: Pick<EcologySceneOptions, 'injectCanopySway' | 'injectWorldFog'>,
  material: MeshStandardMaterial,
  kind: FloraKind,
  hasUv1: boolean,
): void {
  const isTall = kind === 'peach' || kind === 'pine';
  const sways = isTall || kind === 'flower' || kind === 'tuft';
  if (sways) giveSurface(material, BLADES);
  if (injectCanopySway && sways) injectCanopySway(material, hasUv1, isTall);
  else injectWorldFog(material);
}

/**
 * Removes the fourth channel from the vertex colours of model files, because the library would compile
 * another program for it.
 */
export function withPlainColors(geometry: BufferGeometry): BufferGeometry {
  const color = geometry.getAttribute('color');
  if (color?.itemSize !== 4) return geometry;
  const plain = new Float32Array(3 * color.count);
  for (let k = 0; k < color.count; k += 1) plain.set([color.getX(k), color.getY(k), color.getZ(k)], 3 * k);
  return geometry.setAttribute('color', new BufferAttribute(plain, 3));
}

/** Adds a back side to every face, because a double-sided material would need another program. */
function faceBothWays(geometry: BufferGeometry): void {
  const { index } = geometry;
  const count = index?.count ?? geometry.getAttribute('position').count;
  const corners: number[] = [];
  for (let at = 0; at < count; at += 3) {
    const [a, b, c] = [at, at + 1, at + 2].map((corner) => index?.getX(corner) ?? corner) as [
      number,
      number,
      number,
    ];
    corners.push(a, b, c, a, c, b);
  }
  geometry.setIndex(corners);
}

/** Both sides of a blade are lit from above. */
const BLADES = {
  key: 'xianxia_blades',
  fragment: [{ anchor: '#include <normal_fragment_begin>', code: 'normal = normalize(vNormal);' }],
};

const TINT = new Color();
const MATRIX = new Matrix4();
const POSITION = new Vector3();
const ROTATION = new Quaternion();
const TURN = new Euler();
const SIZE = new Vector3();

function matrixOf({ x, y, yM, yaw, scale }: FloraPlacement): Matrix4 {
  const at: ScenePoint = coreToScene(x, y);
  if (typeof scale === 'number') SIZE.setScalar(scale);
  else SIZE.copy(scale);
  return MATRIX.compose(POSITION.set(at.x, yM, at.z), ROTATION.setFromEuler(TURN.set(0, yaw, 0)), SIZE);
}
