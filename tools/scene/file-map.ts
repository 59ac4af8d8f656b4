/**
 * The game builds its map without a file. This page creates small map files with a mesh for each name that
 * the map's rules know, and loads them in the normal way: `scene` is a complete map scene, `terrain` has only
 * meshes on the game's own ground, `preview` is a scene already loaded by another view.
 */
import {
  BoxGeometry,
  BufferAttribute,
  type BufferGeometry,
  CanvasTexture,
  ConeGeometry,
  Group,
  Mesh,
  MeshStandardMaterial,
  PerspectiveCamera,
  PlaneGeometry,
  SphereGeometry,
  SRGBColorSpace,
} from 'three';
import { GLTFExporter } from 'three/addons/exporters/GLTFExporter.js';
import { AssetManager } from '#client/assets/asset-manager';
import { MapScene } from '#client/map/map-scene';
import { BrowserPlatformAdapter } from '#client/platform/browser-adapter';
import type { QualityName } from '#client/render/quality-presets';
import { SceneRenderer } from '#client/render/scene-renderer';

/**
 * Each shape has one geometry factory in SHAPES. Only 'ground' is also treated specially when the
 * meshes are placed.
 */
type Shape = 'ground' | 'wall' | 'figure' | 'plant' | 'leaves' | 'sheet';

/**
 * Each name has to be unique within its list, because buildContent looks up a mesh's place by
 * name. The name also decides the colour of its texture, and a name with "cliff" or "peaks" gets
 * vertex colours.
 */
const FILES: Readonly<Record<'scene' | 'terrain', readonly (readonly [name: string, shape: Shape])[]>> = {
  scene: [
    ['kunlun_terrain_tile_1', 'ground'],
    ['s38_terrain_stairs_1', 'wall'],
    ['sanctuary_rulai', 'figure'],
    ['sanctuary_guanyin', 'figure'],
    ['s38_sanctuarywall_1', 'wall'],
    ['kunlun_wall_1', 'wall'],
    ['kunlun_wall_w_mid_river_1', 'wall'],
    ['s38_walls_xianxiajungle_1', 'wall'],
    ['s38_walls_tripogarden_w_blue_core', 'wall'],
    ['s38_walls_tripogarden_w_red_core', 'wall'],
    ['s38_walls_de192438', 'wall'],
    ['s38_walls_de196db8', 'wall'],
    ['s38_bush_1', 'plant'],
    ['s38_bush_2', 'leaves'],
    ['s38_foliage_1', 'plant'],
    ['s38_foliage_2', 'leaves'],
    ['s38_decals_1', 'sheet'],
    ['river_and_pit_water', 'sheet'],
    ['kunlun_hotspringwater_blue', 'sheet'],
    ['s38_backdrop_1', 'figure'],
  ],
  terrain: [
    ['terrain_main', 'ground'],
    ['cliff_1', 'wall'],
    ['outerpeaks_1', 'figure'],
    ['riverwater_1', 'sheet'],
    ['shrine_1', 'figure'],
  ],
};

/**
 * Functions rather than finished geometries, so each mesh owns its geometry and can get extra
 * attributes without changing another mesh. Standing shapes are lifted by half their height, or by
 * their radius, so that they rest on y = 0: the wall is 3.2 high and moves up by 1.6.
 */
const SHAPES: Readonly<Record<Shape, () => BufferGeometry>> = {
  ground: () => new PlaneGeometry(60, 60, 30, 30).rotateX(-Math.PI / 2),
  wall: () => new BoxGeometry(5, 3.2, 1.2).translate(0, 1.6, 0),
  figure: () => new SphereGeometry(1.8, 24, 16).translate(0, 1.8, 0),
  plant: () => new ConeGeometry(1.2, 2.6, 12, 6).translate(0, 1.3, 0),
  leaves: () => withSecondCoordinates(new ConeGeometry(1.2, 2.6, 12, 6).translate(0, 1.3, 0)),
  // Lies 0.05 above the ground, because two surfaces at the same height would flicker through each
  // other.
  sheet: () => new PlaneGeometry(5, 4).rotateX(-Math.PI / 2).translate(0, 0.05, 0),
};
/**
 * The centre of the rows, the point the camera looks at and the target of the shadows.
 */
const MIDDLE = { x: 74, z: -74 };

const query = new URLSearchParams(location.search);
const quality = (query.get('quality') ?? 'high') as QualityName;
const canvas = document.querySelector<HTMLCanvasElement>('#view')!;

/** Provides the page's only map file, and a texture for every name. */
class FilePlatform extends BrowserPlatformAdapter {
  /**
   * With null, fetchBuffer refuses every address, which suits the preview, where no file is
   * exported.
   */
  constructor(private readonly terrain: ArrayBuffer | null) {
    super();
  }

  override async fetchJson(url: string): Promise<unknown> {
    if (url.includes('manifest')) return { assets: {} };
    throw new Error(`HTTP 404 while fetching ${url}`);
  }

  override async fetchBuffer(url: string): Promise<ArrayBuffer> {
    // Hands out a copy, so a caller that changes or transfers its buffer leaves the original
    // intact for a later fetch.
    if (this.terrain && url.includes('rift_terrain')) return this.terrain.slice(0);
    throw new Error(`HTTP 404 while fetching ${url}`);
  }

  override async loadImage(url: string): Promise<HTMLImageElement> {
    // The address itself serves as the name to paint, so words in it such as "normal" or "sdf"
    // choose the picture. The data URL then takes the inherited loading path without a request to
    // a server.
    return super.loadImage(paint(url).toDataURL());
  }
}

const platform = new BrowserPlatformAdapter();
const renderer = new SceneRenderer({ platform, canvas, width: innerWidth, height: innerHeight, quality });
let map: MapScene | null = null;

/**
 * Builds one kind of map, draws one frame and returns the renderer's metrics. Text after a
 * question mark is ignored, and any kind other than 'terrain' uses the scene list. Calls have to
 * follow one another, because they share the renderer and the current map.
 */
async function show(request: string): Promise<object> {
  // The old map goes first, since the new one is put into the same renderer scene.
  map?.dispose();
  const kind = request.split('?')[0] as 'scene' | 'terrain' | 'preview';
  const content = buildContent(FILES[kind === 'terrain' ? 'terrain' : 'scene']);
  const file = kind === 'preview' ? null : await exportFile(content);
  const assets = new AssetManager({ platform: new FilePlatform(file), quality });
  map = new MapScene({
    scene: renderer.scene,
    assets,
    quality,
    variant: 'classic_5v5',
  });
  // For a preview the meshes themselves are already in the scene when the map receives them.
  // Otherwise the map sees them just through the exported file.
  if (kind === 'preview') {
    renderer.scene.add(content);
    await map.enhanceExternalPreviewRoot(content);
  } else await map.load();
  map.update(0.4);
  const camera = new PerspectiveCamera(34, innerWidth / innerHeight, 0.5, 400);
  // The camera stands 36 above and 34 behind the middle, so it looks down at about 47 degrees.
  camera.position.set(MIDDLE.x, 36, MIDDLE.z + 34);
  camera.lookAt(MIDDLE.x, 0, MIDDLE.z);
  // Dropping the height and taking the middle's z turns the camera position into the middle
  // itself, (74, 0, -74).
  renderer.updateShadowTarget(camera.position.clone().setY(0).setZ(MIDDLE.z), 40);
  renderer.render(camera);
  // Takes the preview's meshes out again, so they do not appear in the next picture. Exported
  // content was not added to the scene here.
  content.removeFromParent();
  return renderer.getPerfMetrics();
}

/** Places all meshes on the ground in rows. */
function buildContent(meshes: readonly (readonly [name: string, shape: Shape])[]): Group {
  const group = new Group();
  // Ground pieces are left out of the rows, so they take up no place and stay in the middle.
  const standing = meshes.filter(([, shape]) => shape !== 'ground');
  for (const [name, shape] of meshes) {
    const map = new CanvasTexture(paint(name));
    map.colorSpace = SRGBColorSpace;
    const geometry = SHAPES[shape]();
    // The map's own rock material needs these attributes.
    if (/cliff|peaks/.test(name)) {
      // Three ones for each vertex are white, which leaves a colour unchanged when multiplied with
      // it.
      const white = new Float32Array(geometry.getAttribute('position').count * 3).fill(1);
      geometry.setAttribute('color', new BufferAttribute(white, 3));
    }
    const mesh = new Mesh(geometry, new MeshStandardMaterial({ map, roughness: 0.9 }));
    mesh.name = name;
    const place = standing.findIndex(([other]) => other === name);
    // Six places make a row, 7 units apart, and the offsets centre six columns and four rows.
    // Place 11 is column 5 of row 1, so it lies 17.5 to the right of the middle and 3.5 behind it.
    // The ground has place -1, which the check below keeps in the middle.
    const [column, row] = [place % 6, Math.floor(place / 6)];
    mesh.position.set(MIDDLE.x, 0, MIDDLE.z);
    if (place >= 0) mesh.position.add({ x: (column - 2.5) * 7, y: 0, z: (row - 1.5) * 7 });
    group.add(mesh);
  }
  return group;
}

async function exportFile(content: Group): Promise<ArrayBuffer> {
  // The binary option makes the exporter return an ArrayBuffer instead of a JSON object, which is
  // what the cast relies on.
  return (await new GLTFExporter().parseAsync(content, { binary: true })) as ArrayBuffer;
}

function withSecondCoordinates(geometry: BufferGeometry): BufferGeometry {
  const position = geometry.getAttribute('position');
  const values = new Float32Array(position.count * 2);
  // The first coordinate rises from 0 at the foot to 1 at the tip, since the cone is 2.6 high and
  // stands on y = 0. The second repeats after twelve vertices: vertex 14 gets 2/12.
  for (let i = 0; i < position.count; i += 1) values.set([position.getY(i) / 2.6, (i % 12) / 12], i * 2);
  return geometry.setAttribute('uv1', new BufferAttribute(values, 2));
}

/**
 * Paints a texture with a colour that depends on the name; normal maps are slightly tilted, and the shoreline
 * runs through the middle.
 */
function paint(name: string): HTMLCanvasElement {
  const picture = document.createElement('canvas');
  picture.width = picture.height = 64;
  const context = picture.getContext('2d')!;
  const isNormal = name.includes('normal');
  // Equal names give equal hues, so pictures can be compared between runs. For "ab" the sum is 679
  // + 686 = 1365, which leaves a hue of 285.
  const hue = [...name].reduce((sum, letter) => sum + letter.charCodeAt(0) * 7, 0) % 360;
  const colors = isNormal ? ['#8080ff', '#9a70f8'] : [`hsl(${hue} 40% 52%)`, `hsl(${hue} 36% 42%)`];
  if (name.includes('terrain')) colors.splice(0, 2, '#5f9a48', '#548c40');
  for (let cell = 0; cell < 64; cell += 1) {
    // Adding the row number shifts the pattern by one in each row. Without it, rows of eight cells
    // would line up as stripes instead of a chequerboard.
    context.fillStyle = colors[(cell + (cell >> 3)) % 2]!;
    context.fillRect((cell % 8) * 8, (cell >> 3) * 8, 8, 8);
  }
  // The gradient covers the whole chequerboard: white at pixel 32, and black up to about pixel 27
  // and from about 37.
  if (name.includes('sdf')) {
    const slope = context.createLinearGradient(0, 0, 64, 0);
    for (const [at, color] of [
      [0.42, '#000'],
      [0.5, '#fff'],
      [0.58, '#000'],
    ] as const)
      slope.addColorStop(at, color);
    context.fillStyle = slope;
    context.fillRect(0, 0, 64, 64);
  }
  return picture;
}

Object.assign(window, { show });
