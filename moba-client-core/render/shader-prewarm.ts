import {
  type Camera,
  Group,
  type InstancedMesh,
  type Mesh,
  type MeshStandardMaterial,
  type Object3D,
  type Scene,
  type ShaderMaterial,
  Texture,
  type WebGLRenderer,
  type WebGLRenderTarget,
} from 'three';
import { collectObjectResources } from '#client/render/object-resources';

interface PrewarmRequest {
  renderer: WebGLRenderer;
  scene: Scene;
  camera: Camera;
  extras: readonly Object3D[];
  /** Leaves out what was given to `compileLater`. */
  leavesLater: boolean;
  /** Pairs of geometry and material that earlier calls have drawn; this one adds to them. */
  warmLooks: Set<string>;
  /**
   * Every program is compiled, but only what the first frame shows is drawn. A software driver builds a pipeline at its
   * first draw, one after the other, and later each costs it no more than a frame.
   */
  onlyFirstFrame: boolean;
  /** What the scene is drawn into: programs differ between the canvas and a target. */
  target: WebGLRenderTarget | null;
  /** The draw holds this thread until the programs are linked: this comes first. */
  drawAfter?: Promise<unknown>;
  /** Called once every program is ready, with all objects in sight. */
  drawFrame(): void;
}

/**
 * Compiles every shader that the scene and the extra models need, while a loading screen is still
 * up, so that no later frame waits for one. The scene is only ever changed within one turn of the
 * page thread: what its owners add, show or hide while the compiler works is theirs.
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
 * Marks objects whose shaders nobody sees before the heroes leave their fountains. A match that begins there compiles
 * them while it runs; every other one does so behind its loading screen.
 */
export function compileLater(...objects: readonly Object3D[]): void {
  for (const object of objects) object.userData.compilesLater = true;
}

/** The same for what the player's first orders show: it comes before the rest. */
export function compileSoon(...objects: readonly Object3D[]): void {
  for (const object of objects) object.userData.compilesLater = 'soon';
}

/** One object for each program that was left for later, in the order in which they are wanted. */
export function listLatePrograms(scene: Scene): Object3D[] {
  const later = findLater(scene);
  const soon = later.filter(({ userData }) => userData.compilesLater === 'soon');
  const found = new Map<string, Object3D>();
  for (const keeper of new Set([...soon, ...later])) {
    keeper.traverse((object) => {
      if (!('material' in object)) return;
      const look = programLookOf(object as Mesh);
      if (!found.has(look)) found.set(look, object);
    });
  }
  return [...found.values()];
}

/** All that the 3D library may build another program for. What differs here may still share one. */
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
  return [object.type, hasColors, Object.keys(object.geometry.attributes), ...looks].join();
}

/** Marks hidden objects, and hidden groups that hold them, as having looks that the first frame shows. */
export function standInForFirstFrame(...keepers: readonly Object3D[]): void {
  for (const keeper of keepers) keeper.userData.standsInForFirstFrame = true;
}

/** The programs of an object under the scene's lights, which need not hold it. */
export function compileFor(
  { renderer, scene, camera, target }: Pick<PrewarmRequest, 'renderer' | 'scene' | 'camera' | 'target'>,
  object: Object3D,
): Promise<unknown> {
  renderer.setRenderTarget(target);
  try {
    if (renderer.extensions.has('KHR_parallel_shader_compile'))
      return renderer.compileAsync(object, camera, scene);
    renderer.compile(object, camera, scene);
    // The first use of a program waits until it is linked: whatever else this thread has to do comes first.
    return new Promise((resolve) => setTimeout(resolve));
  } finally {
    renderer.setRenderTarget(null);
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

/** One object of each look is enough: its likes share program and buffers. */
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
    // The texture is then uploaded by the frame that first needs it.
  }
}
