/*
 * Builds a map from its files and hands back an object that animates and removes it. The
 * description, ground and ground textures load first, because the description says which prop
 * models are needed. The scene is changed after the last await, so a rejected load leaves the
 * previous lights and content in place. From then on, the caller runs `update` for the time,
 * `updateSightline` for fading and culling, and `dispose` at the end. One time object carries the
 * value from `update` to the liquid and the motes.
 */
import {
  type Camera,
  ClampToEdgeWrapping,
  DataTexture,
  Group,
  type Mesh,
  MeshStandardMaterial,
  type Object3D,
  type Texture,
} from 'three';
import {
  AFAR_PREFIX,
  Butterflies,
  INSTANCED_PREFIX,
  instanceProps,
  meshesOf,
} from '#adventure/world-scene/map/instanced-scenery';
import { createLiquidSurfaceMaterial } from '#adventure/world-scene/map/liquid-surface';
import { lightScene, worldMapLighting } from '#adventure/world-scene/map/map-lighting';
import {
  GROUND_TEXTURE_FILES,
  isLargeMap,
  propModelFile,
  type SharedTime,
  type WorldMapMeta,
  worldMapFiles,
} from '#adventure/world-scene/map/map-meta';
import { PropOcclusionFader } from '#adventure/world-scene/map/prop-occlusion';
import { SceneryInView } from '#adventure/world-scene/map/scenery-in-view';
import { createSkyDome } from '#adventure/world-scene/map/sky-dome';
import { createSpiritMotes } from '#adventure/world-scene/map/spirit-motes';
import { createTerrainSplatMaterial } from '#adventure/world-scene/map/splat-terrain';
import type { AssetManager } from '#client/assets/asset-manager';
import { fetchPatiently } from '#client/assets/patient-fetch';
import { collectObjectResources } from '#client/render/object-resources';
import type { SceneRenderer } from '#client/render/scene-renderer';

export interface WorldMapRequest {
  mapId: string;
  sceneRenderer: SceneRenderer;
  assets: AssetManager;
}

export interface LoadedWorldMap {
  readonly mapId: string;
  readonly meta: WorldMapMeta;
  readonly root: Group;
  /** The ground, used to find the position under the pointer. */
  readonly terrainMeshes: Mesh[];
  update(dtSec: number, timeSec: number): void;
  /**
   * Must be called after the camera has moved. Fades props that hide the figure at the focus, and hides those
   * outside the view.
   */
  updateSightline(camera: Camera, focusX: number, focusY: number, focusZ: number, dtSec: number): void;
  /** Does not reset fog and lights. */
  dispose(): void;
}

/** The models of plants for large distances. */
const LOOKS_AFAR: ReadonlyMap<string, string> = new Map([
  ['prop_peach_tree', 'prop_far_peach'],
  ['prop_pine', 'prop_far_pine'],
  ['prop_shrub', 'prop_far_shrub'],
]);

/**
 * Tested before `OUTER_MESH`, so a name such as "outer_river" counts as liquid.
 */
const LIQUID_MESH = /water|river/i;
const OUTER_MESH = /outer|peak/i;

/**
 * Adds a region or arena to the scene. Rejects if the map's description or its ground cannot be loaded; other files
 * are optional.
 */
export async function loadWorldMap({
  mapId,
  sceneRenderer,
  assets,
}: WorldMapRequest): Promise<LoadedWorldMap> {
  const files = worldMapFiles(mapId);
  // Splat and light are sampled by the model's own texture coordinates and not tiled. Clamping
  // keeps the opposite edge from bleeding in at the border, and unflipped rows fit the coordinates
  // of a glTF model.
  const overMap = {
    colorSpace: '',
    flipY: false,
    wrapS: ClampToEdgeWrapping,
    wrapT: ClampToEdgeWrapping,
    anisotropy: 1,
  } as const;
  assets.allowRetry(files.terrain);
  const [meta, terrain, splat, light, grounds] = await Promise.all([
    fetchMeta(assets, files.meta),
    assets.loadGlbFromUrl(files.terrain),
    assets.loadTexture(files.splat, overMap),
    assets.loadTexture(files.light, overMap),
    Promise.all(Object.values(GROUND_TEXTURE_FILES).map((file) => assets.loadTexture(file))),
  ]);
  if (!terrain) throw new Error(`The ground of ${mapId} could not be loaded`);
  // Needs `meta` from the first batch. On magma maps the butterfly is null without a request,
  // which is then handled like a failed load.
  const [{ props, afar }, butterfly] = await Promise.all([
    loadProps(meta, assets, sceneRenderer.getUnitEnvMap()),
    meta.waterType === 'magma' ? null : assets.loadGlbFromUrl(propModelFile('critter_butterfly')),
  ]);
  const time: SharedTime = { value: 0 };
  const root = new Group();
  root.name = `MmoMap_${mapId}`;
  // The radius grows with the map from a half size of 100 upwards: 150 gives 420, while 60 stays
  // at 280.
  root.add(createSkyDome(meta.skyTop, meta.skyHorizon, Math.max(280, 2.8 * meta.halfSize)));
  const groundMaterial = createGroundMaterial({ mapId, meta, splat, light, grounds });
  const terrainMeshes = dressTerrain(terrain.scene, { meta, time, groundMaterial });
  const butterflies = butterfly && new Butterflies(butterfly.scene, meta.props);
  const instances = [...props, ...afar, ...(butterflies?.meshes ?? [])];
  root.add(terrain.scene, ...instances, createSpiritMotes(meta.halfSize, mapId, time));
  lightScene(sceneRenderer, mapId, meta);
  sceneRenderer.scene.add(root);
  const scenery = new SceneryInView(props, afar);
  // The fader numbers instances as it finds them in the meshes, so it is built before the first
  // `scenery.update`, after which the indices follow the view. It reports changes through
  // `placeInstance`, using those original numbers.
  const fader = new PropOcclusionFader(root, scenery.placeInstance);
  return {
    mapId,
    meta,
    root,
    terrainMeshes,
    update(_dtSec, timeSec) {
      time.value = timeSec;
      butterflies?.update(timeSec);
    },
    updateSightline(camera, focusX, focusY, focusZ, dtSec) {
      // Comes first, so that instances it hides or restores are already known when `scenery`
      // chooses what to draw in this frame.
      fader.update(camera, focusX, focusY, focusZ, dtSec);
      scenery.update(camera);
    },
    dispose() {
      // Must come before the resources are collected: it takes the ghosts, which share geometry
      // with the props, out of `root` and disposes their own materials.
      fader.dispose();
      root.removeFromParent();
      const { geometries, materials, textures } = collectObjectResources(root);
      // The environment map comes from the renderer and is used beyond this map, so it must
      // survive.
      textures.delete(sceneRenderer.getUnitEnvMap() as Texture);
      // The instanced meshes hold buffers of their own, which disposing geometry and material does
      // not release.
      for (const resource of [...geometries, ...materials, ...textures, ...instances]) resource.dispose();
    },
  };
}

function fetchMeta(assets: AssetManager, file: string): Promise<WorldMapMeta> {
  const { platform } = assets;
  return fetchPatiently(platform, assets.resolveAssetUrl(file), async (url, options) => {
    if (platform.isMiniGame && platform.fetchJson)
      return (await platform.fetchJson(url, options)) as WorldMapMeta;
    return JSON.parse(new TextDecoder().decode(await platform.fetchBuffer(url, options)));
  });
}

async function loadProps({ props, halfSize }: WorldMapMeta, assets: AssetManager, envMap: Texture | null) {
  const types = [...new Set(props.map(({ type }) => type))];
  // `type` picks the placements and `look` the model, so `load('prop_pine', 'prop_far_pine')` sets
  // the far model at the pines' own places. A model that comes back as null yields no meshes; if
  // it is a far one, `SceneryInView` finds no counterpart and does not end the near mesh at the
  // changeover distance.
  const load = async (type: string, look = type) => {
    const model = await assets.loadGlbFromUrl(propModelFile(look));
    const placements = props.filter((prop) => prop.type === type);
    return model ? instanceProps(model.scene, placements, envMap) : [];
  };
  // In an arena, nothing is far away.
  const changing = isLargeMap(halfSize) ? types.filter((type) => LOOKS_AFAR.has(type)) : [];
  const [near, afar] = await Promise.all([
    Promise.all(types.map((type) => load(type))),
    Promise.all(changing.map((type) => load(type, LOOKS_AFAR.get(type)))),
  ]);
  // The prefix tells the two versions apart; `SceneryInView` swaps it back to find the near mesh
  // of the same name.
  for (const mesh of afar.flat()) mesh.name = mesh.name.replace(INSTANCED_PREFIX, AFAR_PREFIX);
  return { props: near.flat(), afar: afar.flat() };
}

interface GroundFiles {
  mapId: string;
  meta: WorldMapMeta;
  splat: Texture | null;
  light: Texture | null;
  /** In the order of `GROUND_TEXTURE_FILES`. */
  grounds: (Texture | null)[];
}

function createGroundMaterial({ mapId, meta, splat, light, grounds }: GroundFiles): MeshStandardMaterial {
  const [grass, earth, road, river, jade, demon, cliff] = grounds;
  // Earth and light have substitutes below, but without the splat or one of the other ground
  // textures the blend is impossible and a single colour is used.
  if (!(splat && grass && road && river && jade && demon && cliff))
    return new MeshStandardMaterial({ color: 0x5c7c58, roughness: 0.85 });
  const ground = { grass, earth: earth ?? grass, road, river, jade, demon, cliff };
  return createTerrainSplatMaterial(
    { splat, light: light ?? evenLight() },
    ground,
    worldMapLighting(mapId),
    isLargeMap(meta.halfSize) ? 5.6 : 4.4,
  );
}

/** Used if the map's own light is missing; changes nothing. */
function evenLight(): DataTexture {
  // The shader doubles this value: 2 * 128 / 255 is about 1.004.
  const texture = new DataTexture(new Uint8Array([128, 128, 128, 255]), 1, 1);
  texture.needsUpdate = true;
  return texture;
}

/** Sets each mesh's material by its name, and returns the meshes that form the ground. */
function dressTerrain(
  model: Object3D,
  {
    meta,
    time,
    groundMaterial,
  }: { meta: WorldMapMeta; time: SharedTime; groundMaterial: MeshStandardMaterial },
): Mesh[] {
  const liquid = createLiquidSurfaceMaterial(meta.waterType, time, meta.fogColor, meta.fogDensity);
  const outer = new MeshStandardMaterial({ vertexColors: true, roughness: 0.9, metalness: 0.04 });
  const meshes = meshesOf(model);
  for (const mesh of meshes) {
    const isLiquid = LIQUID_MESH.test(mesh.name);
    mesh.material = isLiquid ? liquid : OUTER_MESH.test(mesh.name) ? outer : groundMaterial;
    mesh.castShadow = false;
    mesh.receiveShadow = !isLiquid;
  }
  // Compared by identity, so liquid and outer peaks do not count as ground under the pointer.
  return meshes.filter(({ material }) => material === groundMaterial);
}
