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
import { giveSurface } from '#client/map/materials/material-extension';
import { coreToScene, type ScenePoint } from '#client/platform/scene-coordinates';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import { CrowdInView } from '#client/render/crowd-in-view';
import type { EcologySceneOptions } from '#client/scenery/ecology/ecology-scene';
import { RIVER_LOTUS_SPOTS, SPIRIT_FLOWER_CLUSTER_SPOTS } from '#client/scenery/ecology/flora-tables';
import { waterLineAt } from '#client/scenery/ecology/river-channels';
import { type FloraPlacement, placeJadePines, placePeachTrees } from '#client/scenery/ecology/tree-places';
import { withoutPicking } from '#client/scenery/owned-resources';
import { mirrorPointDiagonal } from '#core/map/layout-geometry';

export type FloraKind = 'peach' | 'pine' | 'flower' | 'lotus' | 'tuft' | 'pebble';

export interface HdFloraLayer {
  kind: FloraKind;
  crowd: CrowdInView;
  /** Instances built; the quality sets how many of them may be drawn. */
  fullCount: number;
  /** What stands on the ground moves with it; trees keep the heights of their cliffs. */
  seat?: Seat;
}

/** Scene metres at a map point. */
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

/** Null without a model, or without a place for it. */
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

/** One draw for all plants of a kind; null for none. Tinted or not, they share their shader programs. */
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
  for (const [index, placement] of placements.entries()) {
    mesh.setMatrixAt(index, matrixOf(placement));
    mesh.setColorAt(index, TINT.set(placement.tint ?? 0xffffff));
  }
  const layer: HdFloraLayer = { kind, crowd: new CrowdInView(mesh), fullCount: placements.length, seat };
  reseatLayer(layer);
  return layer;
}

/** Puts every plant back on the ground after the ground has changed. */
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

/** Floats, or lies on the bank where the water has left it. */
function onWater(x: number, y: number): number {
  return waterLineAt(x, y) + LOTUS_LIFT_M;
}

/** In the order of the tree, parents first. */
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

/** Plants on land sway; trees are tall enough for the light beside visible ground. */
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

/** Vertex colours of model files may have a fourth channel, for which the library builds another program. */
export function withPlainColors(geometry: BufferGeometry): BufferGeometry {
  const color = geometry.getAttribute('color');
  if (color?.itemSize !== 4) return geometry;
  const plain = new Float32Array(3 * color.count);
  for (let k = 0; k < color.count; k += 1) plain.set([color.getX(k), color.getY(k), color.getZ(k)], 3 * k);
  return geometry.setAttribute('color', new BufferAttribute(plain, 3));
}

/** Adds the reverse of every face: a material that is seen from both sides would be another program. */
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

/** Both faces of a blade are lit from above. */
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
