/*
 * Places all fires of the map and animates them. Nothing is drawn until loadTextures has fetched
 * the lantern model; then lightFires creates the shared materials and template shapes, groups the
 * anchors by place, and adds one instanced mesh per part and place, split by team where the
 * material differs. update only advances the time uniform that the fire shaders read. Geometries
 * and materials that live as long as the group are tracked in owned, and dispose releases them
 * along with the instance buffers.
 */
import {
  type BufferGeometry,
  CircleGeometry,
  Color,
  Group,
  InstancedBufferAttribute,
  InstancedMesh,
  type Material,
  Matrix4,
  type Mesh,
  MeshStandardMaterial,
  PlaneGeometry,
  Quaternion,
  ShaderMaterial,
  Vector3,
} from 'three';
import type { AssetManager } from '#client/assets/asset-manager';
import type { ScenerySite } from '#client/map/scenery/scenery-site';
import { keepFromFirstPicture } from '#client/render/small-things';
import { DRAW_ORDER } from '#client/scenery/draw-order';
import { extractFirstMesh, withPlainColors } from '#client/scenery/ecology/instanced-flora';
import { OwnedResources, withoutPicking } from '#client/scenery/owned-resources';
import { buildEmbers } from '#client/scenery/palaces/embers';
import {
  createCoalMaterial,
  createEmberMaterial,
  createFlameMaterial,
  createGlowDiscMaterial,
  createHaloMaterial,
  createSmokeMaterial,
} from '#client/scenery/palaces/fire-shaders';
import {
  createBrazierShapes,
  createFlameGeometry,
  createSmokeGeometry,
} from '#client/scenery/palaces/fire-shapes';
import { TORCH_ANCHORS, type TorchAnchor } from '#client/scenery/palaces/torch-anchors';
import { PLAY_TEAMS, type PlayTeam } from '#core/model/basics';

export interface BasePalacesOptions {
  /**
   * Used once, for the lantern model.
   */
  assets: Pick<AssetManager, 'loadGlbFromUrl'>;
  mapBaseUrl: string;
  injectWorldFog(material: Material): void;
}

export function createBasePalaces(site: ScenerySite): XianxiaBasePalacesGroup {
  // Fixes the second argument, so the group can pass just a material. In the object below it comes
  // after the spread and thus replaces the site's own function.
  const injectWorldFog = (material: Material) => site.injectWorldFog(material, true);
  return new XianxiaBasePalacesGroup({ ...site, injectWorldFog });
}

/** Position and size of each part of a fire relative to its anchor, before the anchor's scale is applied. */
const BRAZIER_FIRE = { flameY: 1.12, flameSize: 1.18, haloY: 1.67, haloSize: 2.15, emberY: 1.3 } as const;
/**
 * With an anchor scale of 1, a torch flame starts 1.56 m above topM and is 1.48 * 0.72 = 1.07 m
 * high.
 */
const TORCH_FIRE = { flameY: 1.56, flameSize: 0.72, haloY: 1.48, haloSize: 1.38, emberY: 1.58 } as const;
/**
 * The distance above the flame's base grows with the flame's size: for a brazier the smoke starts
 * at 1.12 + 1.05 * 1.18 = 2.36.
 */
const SMOKE = { aboveFlame: 1.05, size: 0.92 } as const;
/**
 * In metres, whatever the anchor's scale; lightFires cancels that scale.
 */
const DISC = { y: 0.04, radius: 1.05 } as const;

/**
 * The colours are plain factors, which may exceed 1 and so brighten the model; a hexadecimal
 * colour could not express that.
 */
const LANTERN = {
  blue: { color: [1.04, 1.06, 1.04], emissive: 0x3a2c10, emissiveIntensity: 0.2 },
  red: { color: [1.16, 0.85, 0.7], emissive: 0x6e320e, emissiveIntensity: 0.24 },
} as const;
const BRAZIER = {
  blue: { color: 0x7a968c, roughness: 0.42, metalness: 0.34, emissive: 0x261406, emissiveIntensity: 0.18 },
  red: { color: 0x9c6e54, roughness: 0.4, metalness: 0.38, emissive: 0x3a1606, emissiveIntensity: 0.22 },
} as const;
const PETALS = {
  color: 0xe6bc5c,
  roughness: 0.28,
  metalness: 0.62,
  emissive: 0x5c2404,
  emissiveIntensity: 0.34,
};

/**
 * The fires of the map: torches on the gates of both bases, and open braziers at the middle bridge. Each
 * location takes a few instanced draw calls, which are skipped while it is not visible. All movement happens
 * in shaders.
 */
export class XianxiaBasePalacesGroup {
  /**
   * Its direct children must all be instanced meshes, because dispose treats them as such.
   */
  readonly group = new Group();
  private readonly owned = new OwnedResources();
  /**
   * The materials are created with this object, so change its value but never replace the object.
   */
  private readonly fireTimeUniform = { value: 0 };
  private disposed = false;

  constructor(private readonly options: BasePalacesOptions) {
    this.group.name = 'XianxiaBasePalacesGroup';
  }

  /**
   * Call this once, as each run adds a complete set of fires. If loading fails with an error, it
   * reaches the caller and no fire is lit.
   */
  async loadTextures(): Promise<void> {
    const { assets, mapBaseUrl } = this.options;
    const url = `${mapBaseUrl.replace(/\/$/, '')}/props/prop_xianxia_jade_lantern.glb`;
    const model = await assets.loadGlbFromUrl(url);
    // The group may have been disposed during loading. Anything created now would never be
    // released.
    if (this.disposed) return;
    this.lightFires(model && extractFirstMesh(model.scene));
  }

  /** The fires' time stops while no fire is visible. */
  update(dtSec: number): void {
    if (this.disposed || !this.group.visible) return;
    this.fireTimeUniform.value += dtSec;
  }

  dispose(): void {
    if (this.disposed) return;
    this.disposed = true;
    // Frees the buffers of instance matrices and colours, which belong to the mesh and not to its
    // geometry or material. It has to happen before the group is emptied.
    for (const mesh of this.group.children) (mesh as InstancedMesh).dispose();
    this.owned.dispose();
    this.group.clear();
  }

  /** If the lantern model is missing, every fire burns in a brazier. */
  private lightFires(lantern: Mesh | null): void {
    // Materials are shared by all places. Shapes are only templates, since addCrowd clones them
    // for each mesh.
    const { owned, fireTimeUniform: time } = this;
    const shapes = createBrazierShapes();
    const flame = { shape: createFlameGeometry(), look: owned.track(createFlameMaterial(time)) };
    const smoke = { shape: createSmokeGeometry(), look: owned.track(createSmokeMaterial(time)) };
    const halo = { shape: new PlaneGeometry(), look: owned.track(createHaloMaterial(time)) };
    const disc = {
      shape: new CircleGeometry(DISC.radius, 16).rotateX(-Math.PI / 2),
      look: owned.track(createGlowDiscMaterial(time)),
    };
    const coal = owned.track(createCoalMaterial(time));
    const embers = owned.track(createEmberMaterial(time));
    const petals = this.createLit(PETALS);
    const bodies = forTeams((team) => this.createLit(BRAZIER[team]));
    // The geometry is cloned so that the loaded model keeps its own. If the model has several
    // materials, the first one counts.
    const lanterns = lantern && {
      shape: withPlainColors(lantern.geometry.clone()),
      looks: forTeams((team) => this.createLantern([lantern.material].flat()[0], team)),
    };
    for (const fires of groupByPlace()) {
      // Without a lantern model this list is empty, so the next line puts every fire into a bowl.
      // With one, only the open braziers are left for the bowls.
      const inLanterns = lanterns ? fires.filter(({ isOpenBrazier }) => !isOpenBrazier) : [];
      const inBowls = fires.filter((fire) => !inLanterns.includes(fire));
      // Only lanterns and bowls have a material per team. The other parts look alike for both, so
      // one draw call serves all fires of a place.
      for (const team of PLAY_TEAMS) {
        const isOurs = (fire: TorchAnchor) => fire.team === team;
        if (lanterns) this.addCrowd(inLanterns.filter(isOurs), lanterns.shape, lanterns.looks[team]);
        this.addCrowd(inBowls.filter(isOurs), shapes.body, bodies[team]);
      }
      this.addCrowd(inBowls, shapes.petals, petals);
      this.addCrowd(inBowls, shapes.coal, coal);
      this.addCrowd(fires, flame.shape, flame.look, {
        order: DRAW_ORDER.flames,
        at: (fire) => [fireOf(fire).flameY, fireOf(fire).flameSize],
      });
      // Empty at the gates, where addCrowd then adds nothing.
      const smoking = fires.filter(({ isOpenBrazier }) => isOpenBrazier);
      this.addCrowd(smoking, smoke.shape, smoke.look, {
        order: DRAW_ORDER.smoke,
        at: (fire) => [fireOf(fire).flameY + SMOKE.aboveFlame * fireOf(fire).flameSize, SMOKE.size],
      });
      this.addCrowd(fires, halo.shape, halo.look, {
        order: DRAW_ORDER.firehalos,
        at: (fire) => [fireOf(fire).haloY, fireOf(fire).haloSize],
      });
      this.addCrowd(fires, disc.shape, disc.look, {
        order: DRAW_ORDER.firelight,
        // placeOver multiplies both values by the scale again. With a scale of 2, 0.02 and 0.5
        // become 0.04 m and full size, so the disc stays equally close to the ground everywhere.
        at: ({ scale }) => [DISC.y / scale, 1 / scale],
      });
      this.addEmbers(fires, embers);
    }
    // Only clones of these shapes are drawn, so the templates can go.
    for (const template of [flame, smoke, halo, disc]) template.shape.dispose();
    for (const shape of Object.values(shapes)) shape.dispose();
  }

  /**
   * One draw call for the same part of several fires. `at` gives its height and size before the fire's scale
   * is applied.
   */
  private addCrowd(
    fires: readonly TorchAnchor[],
    shape: BufferGeometry,
    material: Material,
    {
      order = DRAW_ORDER.tall,
      at = () => [0, 1],
    }: { order?: number; at?(fire: TorchAnchor): readonly [y: number, size: number] } = {},
  ): void {
    if (fires.length === 0) return;
    // Each mesh needs its own copy because aPhase holds the phases of exactly its fires, in the
    // order of the instances.
    const geometry = this.owned.track(shape.clone());
    const phases = Float32Array.from(fires, ({ phase }) => phase);
    geometry.setAttribute('aPhase', new InstancedBufferAttribute(phases, 1));
    const mesh = withoutPicking(new InstancedMesh(geometry, material, fires.length));
    for (const [index, fire] of fires.entries()) mesh.setMatrixAt(index, placeOver(fire, at(fire)));
    // With both kinds of colours it shares the shader program of the plants, whose instances are tinted.
    if (material instanceof MeshStandardMaterial) {
      if (!geometry.hasAttribute('color')) geometry.setAttribute('color', allWhite());
      // Setting a single colour is enough to create the instance colour attribute, which switches
      // the shader to tinted instances.
      mesh.setColorAt(0, WHITE);
    }
    // Parts left at the default order are the solid ones: lanterns, bowls, petals and coals.
    mesh.receiveShadow = order === DRAW_ORDER.tall;
    mesh.renderOrder = order;
    if (material instanceof ShaderMaterial) keepFromFirstPicture(mesh);
    this.group.add(mesh);
  }

  private addEmbers(fires: readonly TorchAnchor[], material: Material): void {
    const sources = fires.map((fire) => {
      const { at, topM, scale, isOpenBrazier, phase } = fire;
      // The matrices of the sparks hold no scale, so it is applied to the height here: topM = 2
      // and scale = 1.5 give 2 + 1.3 * 1.5 = 3.95 for a brazier. The map's y axis points along
      // negative z in the scene.
      const heart = { x: at.x, y: topM + fireOf(fire).emberY * scale, z: -at.y };
      // The index counts across all places, so that sparks differ between meshes too. It is found
      // by identity, so the anchors must not be copied on the way here.
      return { heart, isOpenBrazier, phase, index: TORCH_ANCHORS.indexOf(fire) };
    });
    const mesh = withoutPicking(buildEmbers(sources, material));
    this.owned.track(mesh.geometry);
    mesh.name = 'TorchEmberSparks';
    mesh.renderOrder = DRAW_ORDER.embers;
    keepFromFirstPicture(mesh);
    this.group.add(mesh);
  }

  private createLit(look: ConstructorParameters<typeof MeshStandardMaterial>[0]): MeshStandardMaterial {
    // The vertex colours come from the white attribute that addCrowd adds.
    const material = this.owned.track(new MeshStandardMaterial({ ...look, vertexColors: true }));
    this.options.injectWorldFog(material);
    return material;
  }

  private createLantern(template: Material | undefined, team: PlayTeam): MeshStandardMaterial {
    // A clone can be tinted per team and disposed without touching the loaded material. Textures
    // stay shared with it, as disposing a material does not release them.
    const material = this.owned.track(
      template instanceof MeshStandardMaterial
        ? template.clone()
        : new MeshStandardMaterial({ color: 0xecf3ec, roughness: 0.42, metalness: 0.14 }),
    );
    const { color, emissive, emissiveIntensity } = LANTERN[team];
    // Limits the model's own values: a metalness of 0.6 becomes 0.2, and a roughness of 0.1
    // becomes 0.38.
    material.metalness = Math.min(material.metalness, 0.2);
    material.roughness = Math.max(material.roughness, 0.38);
    material.color.fromArray(color);
    material.emissive.set(emissive);
    material.emissiveIntensity = emissiveIntensity;
    this.options.injectWorldFog(material);
    return material;
  }
}

/** Groups fires that are visible together: those at the bridge, and those of each gate. */
function groupByPlace(): TorchAnchor[][] {
  const places = new Map<string, TorchAnchor[]>();
  for (const fire of TORCH_ANCHORS) {
    // The key is the name up to and including the lane, so a name like A_Top_1 falls under A_Top.
    // Any fire that is not an open brazier must have such a part in its name, otherwise there is
    // no match and this line throws.
    const place = fire.isOpenBrazier ? 'bridge' : /^.*_(Top|Mid|Bot)/.exec(fire.name)![0];
    places.set(place, [...(places.get(place) ?? []), fire]);
  }
  return [...places.values()];
}

function fireOf({ isOpenBrazier }: TorchAnchor): typeof BRAZIER_FIRE | typeof TORCH_FIRE {
  return isOpenBrazier ? BRAZIER_FIRE : TORCH_FIRE;
}

function forTeams<Value>(make: (team: PlayTeam) => Value): Record<PlayTeam, Value> {
  // Calls make once per team, so that meshes at different places share the result.
  return { blue: make('blue'), red: make('red') };
}

/** No draw call has more instances. */
const ALL_INSTANCES = 0x7fffffff;

/**
 * One value for all vertices. The library's `defaultAttributeValues` must not be used for this: the graphics
 * context keeps such a value for all objects together, so whatever is drawn in between may change it.
 */
function allWhite(): InstancedBufferAttribute {
  // The last argument is the number of instances that share one entry. As it is never reached, all
  // vertices of all instances read the first and only colour.
  return new InstancedBufferAttribute(new Float32Array([1, 1, 1]), 3, false, ALL_INSTANCES);
}

const WHITE = new Color(0xffffff);
/**
 * Reused for each placement to avoid allocations. placeOver returns this very matrix, so its
 * result must be copied, as setMatrixAt does, before the next call.
 */
const MATRIX = new Matrix4();
const POSITION = new Vector3();
const TURN = new Quaternion();
const SIZE = new Vector3();
const UP = new Vector3(0, 1, 0);

/** Fires face the enemy base. */
function placeOver(
  { at, topM, scale, team }: TorchAnchor,
  [y, size]: readonly [y: number, size: number],
): Matrix4 {
  // The anchor's scale applies to both the height above topM and the size, so a fire keeps its
  // proportions. The two angles are 180 degrees apart.
  return MATRIX.compose(
    POSITION.set(at.x, topM + y * scale, -at.y),
    TURN.setFromAxisAngle(UP, team === 'blue' ? Math.PI / 4 : (-3 * Math.PI) / 4),
    SIZE.setScalar(size * scale),
  );
}
