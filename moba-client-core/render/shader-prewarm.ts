import {
  type Camera,
  DataTexture,
  DoubleSide,
  FrontSide,
  Group,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  PlaneGeometry,
  type Scene,
  Sprite,
  SpriteMaterial,
  type Texture,
  type WebGLRenderer,
  type WebGLRenderTarget,
} from 'three';
import { collectObjectResources } from '#client/render/object-resources';

interface PrewarmRequest {
  renderer: WebGLRenderer;
  scene: Scene;
  camera: Camera;
  extras: readonly Object3D[];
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
  const { renderer, scene, camera, extras } = request;
  let compiled: Promise<unknown> = Promise.resolve();
  withExtras(scene, extras, () => {
    for (const texture of collectObjectResources(scene).textures) uploadTexture(renderer, texture);
    renderer.setRenderTarget(request.target);
    try {
      compiled = compileScene(renderer, scene, camera);
    } finally {
      renderer.setRenderTarget(null);
    }
  });
  await Promise.all([compiled, request.drawAfter]);
  withExtras(scene, extras, () => withEverythingInSight(request, request.drawFrame));
}

/** Marks hidden objects, and hidden groups that hold them, as having looks that the first frame shows. */
export function standInForFirstFrame(...keepers: readonly Object3D[]): void {
  for (const keeper of keepers) keeper.userData.standsInForFirstFrame = true;
}

function compileScene(renderer: WebGLRenderer, scene: Scene, camera: Camera): Promise<unknown> {
  if (renderer.extensions.has('KHR_parallel_shader_compile')) {
    return renderer.compileAsync(scene, camera);
  }
  renderer.compile(scene, camera);
  // The first use of a program waits until it is linked: whatever else this thread has to do comes first.
  return new Promise((resolve) => setTimeout(resolve));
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

/**
 * The 3D library deletes a shader program with its last material. This hidden group holds one
 * material of each kind that effects create and drop during play.
 */
export function createVariantKeepers(): Group {
  const group = new Group();
  group.name = '__prewarm_variants__';
  group.visible = false;
  const white = new DataTexture(new Uint8Array([255, 255, 255, 255]), 1, 1);
  white.needsUpdate = true;
  const plane = new PlaneGeometry(1, 1);
  const common = { transparent: true, depthWrite: false };
  for (const fog of [true, false]) {
    for (const side of [FrontSide, DoubleSide]) {
      for (const map of [null, white]) {
        group.add(new Mesh(plane, new MeshBasicMaterial({ ...common, fog, side, map })));
      }
    }
    group.add(new Sprite(new SpriteMaterial({ ...common, fog, map: white })));
  }
  // Compiled, but never drawn: what a driver builds for a draw depends on the blending, which each effect chooses.
  for (const keeper of group.children) keeper.layers.disableAll();
  return group;
}
