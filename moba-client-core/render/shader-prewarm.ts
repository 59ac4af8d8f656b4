import {
  BackSide,
  type Camera,
  DoubleSide,
  FrontSide,
  Group,
  type InstancedMesh,
  type Mesh,
  MeshDepthMaterial,
  type MeshStandardMaterial,
  type Object3D,
  type Scene,
  type ShaderMaterial,
  Texture,
  type WebGLRenderer,
  type WebGLRenderTarget,
} from 'three';
import { collectObjectResources } from '#client/render/object-resources';

/** Shadows are drawn from the faces that look away from the light. */
const SHADOW_SIDES = { [FrontSide]: BackSide, [BackSide]: FrontSide, [DoubleSide]: DoubleSide } as const;

interface PrewarmRequest {
  renderer: WebGLRenderer;
  scene: Scene;
  camera: Camera;
  extras: readonly Object3D[];
  /** Leaves out objects that were passed to `compileLater`. */
  leavesLater: boolean;
  /** Combinations of geometry and material that earlier calls have drawn. This call adds to them. */
  warmLooks: Set<string>;
  /**
   * Compiles every program but draws only what the first frame shows. A software driver does further work at
   * the first draw of each object. During the match that costs no more than a frame each.
   */
  onlyFirstFrame: boolean;
  /** The render target that the scene is drawn into. Programs for the canvas and for a target differ. */
  target: WebGLRenderTarget | null;
  /** Drawing blocks this thread until the programs are linked, so it waits for this promise first. */
  drawAfter?: Promise<unknown>;
  /** Called when all programs are ready, with every object made visible. */
  drawFrame(): void;
}

/**
 * Compiles every shader that the scene and the extra models need while the loading screen is still shown, so
 * that no later frame has to wait for one. Visibility is changed and restored within a single task, so owners
 * may add, show or hide objects while the compiler works.
 */
export async function prewarmShaders(request: PrewarmRequest): Promise<void> {
  const { renderer, scene, extras } = request;
  const dress = (work: () => void) =>
    withExtras(scene, extras, () => {
      if (request.leavesLater) withoutLater(scene, work);
      else work();
    });
  let compiled: Promise<unknown> = Promise.resolve();
  dress(() => {
    for (const texture of collectObjectResources(scene).textures) uploadTexture(renderer, texture);
    compiled = compileFor(request, scene);
  });
  await Promise.all([compiled, request.drawAfter]);
  dress(() => withEverythingInSight(request, request.drawFrame));
}

/**
 * Marks objects that cannot be seen before the heroes leave their fountains. A match that starts there
 * compiles their shaders while it runs; all others do so behind the loading screen.
 */
export function compileLater(...objects: readonly Object3D[]): void {
  for (const object of objects) object.userData.compilesLater = true;
}

/**
 * Like `compileLater`, but for objects that the player's first orders show. They are compiled before the
 * rest.
 */
export function compileSoon(...objects: readonly Object3D[]): void {
  for (const object of objects) object.userData.compilesLater = 'soon';
}

/** One object for each program that was left for later, in the order in which they are needed. */
export function listLatePrograms(scene: Scene): Mesh[] {
  const later = findLater(scene);
  const soon = later.filter(({ userData }) => userData.compilesLater === 'soon');
  const found = new Map<string, Mesh>();
  for (const keeper of new Set([...soon, ...later])) {
    keeper.traverse((object) => {
      if (!('material' in object)) return;
      const mesh = object as Mesh;
      const look = programLookOf(mesh);
      if (!found.has(look)) found.set(look, mesh);
    });
  }
  return [...found.values()];
}

/**
 * A key of all properties for which the 3D library may compile another program. Different keys may still
 * share one.
 */
function programLookOf(object: Mesh): string {
  const hasColors = Boolean((object as Partial<InstancedMesh>).instanceColor);
  const looks = [object.material].flat().map((one) => {
    const { vertexShader, fragmentShader, ...rest } = one as ShaderMaterial;
    const textures = Object.entries(rest).filter(([, value]) => value instanceof Texture);
    return [
      one.type,
      one.customProgramCacheKey(),
      vertexShader,
      fragmentShader,
      one.side,
      one.forceSinglePass,
      one.transparent,
      one.toneMapped,
      one.vertexColors,
      rest.fog,
      (one as MeshStandardMaterial).flatShading,
      textures.map(([name]) => name),
    ].join();
  });
  const { type, castShadow, geometry } = object;
  return [type, hasColors, castShadow, Object.keys(geometry.attributes), ...looks].join();
}

/**
 * Marks hidden objects, or hidden groups that contain them, as looking like something that the first frame
 * shows.
 */
export function standInForFirstFrame(...keepers: readonly Object3D[]): void {
  for (const keeper of keepers) keeper.userData.standsInForFirstFrame = true;
}

/** Compiles an object's programs for the lights of a scene that need not contain it. */
export function compileFor(
  { renderer, scene, camera, target }: Pick<PrewarmRequest, 'renderer' | 'scene' | 'camera' | 'target'>,
  object: Object3D,
): Promise<unknown> {
  renderer.setRenderTarget(target);
  try {
    if (renderer.extensions.has('KHR_parallel_shader_compile'))
      return renderer.compileAsync(object, camera, scene);
    renderer.compile(object, camera, scene);
    // The first use of a program blocks until it is linked, so other work of this thread goes first.
    return new Promise((resolve) => setTimeout(resolve));
  } finally {
    renderer.setRenderTarget(null);
  }
}

/**
 * The 3D library draws shadows with programs of their own, which it would only compile in the frame that first
 * needs one. `target` is the shadow map.
 */
export function compileShadowFor(request: Parameters<typeof compileFor>[0], mesh: Mesh): Promise<unknown> {
  const { scene } = request;
  const { fog } = scene;
  const { material } = mesh;
  const { map, side } = [material].flat()[0] as MeshStandardMaterial;
  mesh.material = new MeshDepthMaterial({ map: map ?? null, side: SHADOW_SIDES[side] });
  scene.fog = null;
  try {
    return compileFor(request, mesh);
  } finally {
    mesh.material = material;
    scene.fog = fog;
  }
}

function findLater(scene: Scene): Object3D[] {
  const found: Object3D[] = [];
  scene.traverse((object) => {
    if (object.userData.compilesLater) found.push(object);
  });
  return found;
}

function withoutLater(scene: Scene, work: () => void): void {
  const places = findLater(scene).map((object) => ({ object, parent: object.parent }));
  for (const { object } of places) object.removeFromParent();
  try {
    work();
  } finally {
    for (const { object, parent } of places) parent?.add(object);
  }
}

function withExtras(scene: Scene, extras: readonly Object3D[], work: () => void): void {
  const group = new Group();
  group.name = '__prewarm_extras__';
  const formerParents = extras.map((object) => object.parent);
  for (const object of extras) group.add(object);
  scene.add(group);
  try {
    work();
  } finally {
    scene.remove(group);
    for (const [index, object] of extras.entries()) {
      object.removeFromParent();
      formerParents[index]?.add(object);
    }
  }
}

/** One object of each look is enough, because similar ones share program and buffers. */
function withEverythingInSight(
  { scene, warmLooks: seen, onlyFirstFrame }: PrewarmRequest,
  work: () => void,
): void {
  const hidden: Object3D[] = [];
  const culled: Object3D[] = [];
  scene.traverse((object) => {
    if (onlyFirstFrame && !object.userData.standsInForFirstFrame) return;
    const { geometry, material } = object as Partial<Mesh>;
    const look = geometry && material && !Array.isArray(material) && `${geometry.id} ${material.id}`;
    if (look && seen.has(look)) return;
    if (look) seen.add(look);
    if (!object.visible) hidden.push(object);
    if (object.frustumCulled) culled.push(object);
  });
  try {
    for (const object of hidden) object.visible = true;
    for (const object of culled) object.frustumCulled = false;
    work();
  } finally {
    for (const object of hidden) object.visible = false;
    for (const object of culled) object.frustumCulled = true;
  }
}

export function uploadTexture(renderer: WebGLRenderer, texture: Texture): void {
  try {
    renderer.initTexture(texture);
  } catch {
    // If the upload fails here, the frame that first needs the texture uploads it.
  }
}
