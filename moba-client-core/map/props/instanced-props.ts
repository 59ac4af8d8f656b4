/*
 * Draws the many small props of a map as instanced meshes. Instances from the metadata are
 * checked, grouped by kind and thinned to the preset's density; then each kind gets its model's
 * parts, or a simple shape if it has no model. The kinds load side by side and add their meshes to
 * the caller's group as they finish. Removing that group from its parent ends the work, because a
 * flag shared by all loads is read after the wait. A separate method places plain bushes from the
 * map layout instead.
 */
import {
  Color,
  Euler,
  InstancedMesh,
  type Material,
  Matrix4,
  type Mesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
  type Object3D,
  Quaternion,
  SphereGeometry,
  Vector3,
} from 'three';
import type { PropInstance, PropsMetadata } from '#client/map/loading/map-files';
import { injectBushWindShader } from '#client/map/materials/foliage-wind';
import { placeBushClumps } from '#client/map/props/bush-clumps';
import {
  BUSH_CLUMP,
  createFallbackPropGeometry,
  FOGLESS,
  isAlwaysKept,
  isBush,
  LANTERN,
  type PropPart,
  usesWallFog,
} from '#client/map/props/prop-kinds';
import type { ScenerySite } from '#client/map/scenery/scenery-site';

/** In map units. Between these bounds, where the match takes place, all props that block the way are shown. */
const PLAY_AREA = { from: 215, to: 14655 };
const PLAIN_PART = { color: 0x5c7258, roughness: 0.78 };
const FLAME = { radius: 0.22, upM: 1.85, color: 0xffcf70 };

/** The small props of a map file. Each kind and part needs one draw call, however often it is placed. */
export function createInstancedProps(site: ScenerySite, group: Object3D) {
  let isReleased = false;
  group.addEventListener('removed', () => {
    isReleased = true;
  });

  async function placeKind(
    kind: string,
    all: readonly PropInstance[],
    baseUrl: string,
    { props = {} }: PropsMetadata,
  ): Promise<void> {
    // Kinds are free text from a file, so a name such as "constructor" must not find something
    // inherited from Object.
    const definition = Object.hasOwn(props, kind) ? props[kind] : undefined;
    const model = definition?.file && (await site.assets.loadGlbFromUrl(`${baseUrl}/${definition.file}`));
    // The group may have been removed during the load, and meshes added now would belong to a
    // scene that is gone.
    if (isReleased) return;
    const isBlocking = definition?.blocking === true;
    const kept = thinOut(all, { kind, isBlocking, density: site.preset.grassDensity });
    if (kept.length === 0) return;
    const parts = model ? partsOf(model.scene) : [buildFallback(kind)];
    for (const { geometry, material } of parts) {
      // Must come before the first render, since it changes the shader. Fallback shapes skip this
      // step; the bush clump among them gets its wind in buildFallback.
      if (model) dress(material, kind, usesWallFog(kind, isBlocking));
      const mesh = new InstancedMesh(geometry, material, kept.length);
      mesh.name = `inst_${kind}`;
      mesh.castShadow = !isBush(kind);
      mesh.receiveShadow = true;
      for (const [k, prop] of kept.entries()) placeInstance(mesh, k, prop);
      group.add(mesh);
    }
    // Lanterns are exempt from thinning, so kept holds all valid ones and each gets its flame.
    if (kind === LANTERN) group.add(lightLanterns(kept));
  }

  function dress(material: Material, kind: string, useWallFog: boolean): void {
    if (!(material instanceof MeshStandardMaterial)) return;
    // Bushes take the wind shader in place of the world fog call, not in addition to it.
    if (isBush(kind)) injectBushWindShader(material, site);
    else if (kind !== FOGLESS) site.injectWorldFog(material, useWallFog);
  }

  function buildFallback(kind: string): PropPart {
    const part = createFallbackPropGeometry(kind);
    if (kind === BUSH_CLUMP) injectBushWindShader(part.material, site);
    return part;
  }

  return {
    async loadInstancedPropsFromMeta(baseUrl: string, metadata: PropsMetadata): Promise<void> {
      const kinds = new Map<string, PropInstance[]>();
      // File order is kept within each kind. Thinning goes by the index in this list, so another
      // order would keep other props.
      for (const instance of metadata.instances ?? []) {
        if (!isProp(instance)) continue;
        const list = kinds.get(instance.type) ?? [];
        kinds.set(instance.type, list);
        list.push(instance);
      }
      // If one kind fails with an error, the returned promise rejects, though the other kinds
      // carry on.
      await Promise.all([...kinds].map(([kind, list]) => placeKind(kind, list, baseUrl, metadata)));
    },
    buildProceduralFallbackProps(): void {
      const { geometry, material } = buildFallback(BUSH_CLUMP);
      const mesh = placeBushClumps(site.riftMap, geometry, material);
      if (mesh) group.add(mesh);
    },
  };
}

/** The file may contain invalid values. */
function isProp(prop: PropInstance | null): prop is PropInstance {
  // One sum tests all three numbers: a missing or NaN coordinate makes it NaN, and a string turns
  // it into text, which Number.isFinite rejects without converting.
  return typeof prop?.type === 'string' && Number.isFinite(prop.x + prop.y + prop.z);
}

/**
 * 17 and 100 have no common divisor, so the same share of every hundred props stays, and the same ones for
 * all players.
 */
function thinOut(
  all: readonly PropInstance[],
  { kind, isBlocking, density }: { kind: string; isBlocking: boolean; density: number },
): readonly PropInstance[] {
  if (density >= 1 || isAlwaysKept(kind)) return all;
  const isPlayed = (core: number) => core >= PLAY_AREA.from && core <= PLAY_AREA.to;
  return all.filter(({ x, z }, index) => {
    // Scene metres become map units here, with z negated: x 70 and z -70 give 7000 and 7000, which
    // is inside.
    if (isBlocking && isPlayed(100 * x) && isPlayed(-100 * z)) return true;
    // At density 0.3 the indices 0, 1, 6 and 7 stay (0, 17, 2, 19), while 2 goes (34). Raising the
    // density only adds props and never swaps them.
    return (17 * index) % 100 < Math.round(100 * density);
  });
}

/** Copies, because extending or releasing the originals would affect the cached model. */
function partsOf(root: Object3D): { geometry: Mesh['geometry']; material: Material }[] {
  // The matrices read below are stale or still identity until this has run.
  root.updateMatrixWorld(true);
  const meshes = root.getObjectsByProperty('isMesh', true) as Mesh[];
  // Baking each part's own transform into its geometry lets one instance matrix place all parts of
  // a model. Of several materials only the first is used.
  return meshes.map(({ geometry, material, matrixWorld }) => ({
    geometry: geometry.clone().applyMatrix4(matrixWorld),
    material: [material].flat()[0]?.clone() ?? new MeshStandardMaterial(PLAIN_PART),
  }));
}

function placeInstance(mesh: InstancedMesh, index: number, prop: PropInstance): void {
  // Later defaults build on earlier ones: scale 2 with scaleY 3 gives 2, 3, 2.
  const { x, y, z, rotY = 0, scale = 1, scaleX = scale, scaleY = scale, scaleZ = scale, tint } = prop;
  const turn = new Quaternion().setFromEuler(new Euler(0, rotY, 0));
  const size = new Vector3(scaleX, scaleY, scaleZ);
  mesh.setMatrixAt(index, new Matrix4().compose(new Vector3(x, y, z), turn, size));
  // The first call creates the colour buffer filled with white, so untinted neighbours keep their
  // material's colour.
  if (tint) mesh.setColorAt(index, new Color(tint));
}

function lightLanterns(lanterns: readonly PropInstance[]): InstancedMesh {
  const flame = new SphereGeometry(FLAME.radius, 8, 6);
  const flames = new InstancedMesh(flame, new MeshBasicMaterial({ color: FLAME.color }), lanterns.length);
  flames.name = 'inst_lantern_flames';
  for (const [k, { x, y, z, scale = 1 }] of lanterns.entries()) {
    const size = new Matrix4().makeScale(scale, scale, scale);
    // setPosition overwrites the translation without scaling it, so the height is multiplied by
    // hand.
    flames.setMatrixAt(k, size.setPosition(x, y + FLAME.upM * scale, z));
  }
  return flames;
}
