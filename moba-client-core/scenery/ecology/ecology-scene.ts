/*
 * Creates the plants and animals of a map, keeps them in one group and moves them frame by frame.
 * `load` fetches the models and then builds layer after layer, applying the current quality to
 * each new one before the next frame can show it. `update` first puts everything on changed
 * ground, then chooses the instances in view and steps flowers, petals, butterflies, rabbits and
 * fish with one shared clock. Units reported through `setUnitPositions` reach the animals as
 * threats in the next update. After `dispose`, both `load` and `update` do nothing, and a `load`
 * still under way stops at its next layer.
 */
import { Group, InstancedMesh, type Material, type Object3D } from 'three';
import type { ScenerySite } from '#client/map/scenery/scenery-site';
import type { ScenePoint } from '#client/platform/scene-coordinates';
import { terrainRevision } from '#client/platform/terrain-height';
import { disposeObjectResources } from '#client/render/object-resources';
import type { RenderQualityPreset } from '#client/render/quality-presets';
import { keepFromFirstPicture } from '#client/render/small-things';
import type { WideView } from '#client/render/visible-instances';
import {
  buildButterflies,
  type EcologyButterfly,
  seatButterfly,
  stepButterfly,
} from '#client/scenery/ecology/butterflies';
import type { CritterModel } from '#client/scenery/ecology/critter-models';
import { createEcologyKeepers } from '#client/scenery/ecology/ecology-keepers';
import type { EcologySceneOptions } from '#client/scenery/ecology/ecology-options';
import { FallingPetals, type PeachCanopyAnchor } from '#client/scenery/ecology/falling-petals';
import {
  buildXianxiaHdFlora,
  type FloraKind,
  type HdFloraLayer,
  reseatLayer,
} from '#client/scenery/ecology/instanced-flora';
import { buildMeadowGrassTufts } from '#client/scenery/ecology/meadow-tufts';
import { buildRabbits, type EcologyRabbit, stepRabbit } from '#client/scenery/ecology/rabbits';
import { buildRiverShorePebbles } from '#client/scenery/ecology/shore-pebbles';
import { SpiritFish } from '#client/scenery/ecology/spirit-fish';
import {
  buildFlowers,
  type EcologyFlower,
  seatFlower,
  stepFlower,
} from '#client/scenery/ecology/spirit-flowers';
import { type FloraPlacement, placePeachTrees } from '#client/scenery/ecology/tree-places';
import { isFullClassicMap } from '#core/map/layout-geometry';

export function createEcology(
  site: ScenerySite,
  hooks: Pick<EcologySceneOptions, 'injectCanopySway' | 'onFishStartle'>,
): GlimvaleEcologyScene {
  // Goes last into the options so that it replaces the function of the same name from `site`;
  // calling it through `site` also keeps its `this`.
  const injectWorldFog = (material: Material) => site.injectWorldFog(material, false);
  return new GlimvaleEcologyScene({ ...site, ...hooks, injectWorldFog });
}

/** The number of objects created, regardless of how many the quality setting shows. */
export interface EcologyStats {
  flowers: number;
  butterflies: number;
  rabbits: number;
  peachTrees: number;
  jadePines: number;
  /**
   * Instances in the layers of kind `flower`, counted apart from `flowers`, which are separate
   * objects with a root of their own.
   */
  spiritFlowerClusters: number;
  riverLotuses: number;
  riverPebbles: number;
  riverFish: number;
}

/** How much of the plants and animals each quality setting shows. */
const SHOWN = {
  low: { flowers: 8, butterflies: 4, rabbits: 2, share: 0.45 },
  medium: { flowers: 16, butterflies: 8, rabbits: 4, share: 0.75 },
  full: { flowers: Infinity, butterflies: Infinity, rabbits: Infinity, share: 1 },
} as const;

/**
 * Bounds the work per frame, as the animals are given the whole list in every step.
 */
const MOST_THREATS = 16;
/**
 * After a long pause things move on a little instead of leaping: a frame of 2 s counts as 0.1 s.
 */
const LONGEST_STEP_SEC = 0.1;

/**
 * The plants and small animals of the battle map. Everything is derived from the map alone, so that all
 * players see the same, and nothing affects the match.
 */
export class GlimvaleEcologyScene {
  readonly group = new Group();
  readonly hdFloraMeshes: HdFloraLayer[] = [];
  readonly flowers: EcologyFlower[] = [];
  readonly butterflies: EcologyButterfly[] = [];
  readonly rabbits: EcologyRabbit[] = [];
  private fish: SpiritFish | null = null;
  private readonly petals = new FallingPetals();
  /**
   * In the order of `placePeachTrees`, so that the first n anchors belong to the first n trees.
   */
  private peachCanopyAnchors: PeachCanopyAnchor[] = [];
  /**
   * One array for the whole life of the scene, refilled in place.
   */
  private readonly threats: ScenePoint[] = [];
  private preset: Pick<RenderQualityPreset, 'name'>;
  /**
   * Sum of the shortened steps, not real time. The petals' `nextEmitAt` is compared with it.
   */
  private elapsedSec = 0;
  /**
   * The terrain revision on which everything was last seated; -1 until the first update has
   * compared.
   */
  private groundRevision = -1;
  private disposed = false;

  constructor(private readonly options: EcologySceneOptions) {
    this.preset = options.preset;
    this.group.name = 'GlimvaleEcologyScene';
    keepFromFirstPicture(this.petals.petalMesh);
    // Both are in the group before `load`, so their shaders can be compiled ahead of the plants.
    this.group.add(this.petals.petalMesh, createEcologyKeepers(options));
    this.applyQualityVisibility();
  }

  /**
   * Call it when the terrain is complete. Each layer is created in a separate task, so that no frame has to
   * wait for all of them.
   */
  async load(): Promise<void> {
    if (this.disposed) return;
    const { options } = this;
    const isFull = isFullClassicMap(options.riftMap);
    // Smaller maps request three models instead of seven; the placeholder keeps the order of the
    // results below.
    const full = (file: string) => (isFull ? this.loadModel(file) : NOTHING);
    // Requests run side by side. If one of them rejects, `load` rejects as well and no layer is
    // built.
    const [flower, butterfly, rabbit, peach, pine, flowers, lotus] = await Promise.all([
      this.loadModel('prop_spirit_flower'),
      this.loadModel('critter_butterfly'),
      this.loadModel('critter_rabbit'),
      full('prop_xianxia_peach_tree'),
      full('prop_xianxia_jade_pine'),
      full('prop_xianxia_spirit_flowers'),
      full('prop_xianxia_river_lotus'),
    ]);
    // The order matters: butterflies are given `this.flowers`, which the first builder fills.
    const builders = [
      () => this.add(this.flowers, buildFlowers(options, flower)),
      () => this.add(this.butterflies, buildButterflies(options, butterfly, this.flowers)),
      () => this.add(this.rabbits, buildRabbits(options, rabbit)),
    ];
    if (isFull) {
      const models = { peach: peach.scene, pine: pine.scene, flowers: flowers.scene, lotus: lotus.scene };
      builders.push(
        () => this.addFlora(...buildXianxiaHdFlora(options, models)),
        () => this.addFlora(buildMeadowGrassTufts(options)),
        () => this.addFlora(buildRiverShorePebbles(options)),
        () => this.addFish(),
      );
    }
    for (const build of builders) {
      // The scene may have been disposed of while the models were loading or during the last
      // pause. Anything built now would join a group whose resources are already released.
      if (this.disposed) return;
      build();
      // Otherwise a new layer would show in full until the quality is next changed.
      this.applyQualityVisibility();
      await this.nextTurn();
    }
  }

  setQuality(preset: Pick<RenderQualityPreset, 'name'>): void {
    // Stored as well as applied, so a change during `load` also holds for layers still to be
    // built.
    this.preset = preset;
    this.applyQualityVisibility();
  }

  /** In scene metres. The first few points are kept by reference. */
  setUnitPositions(positions: readonly ScenePoint[]): void {
    const count = Math.min(positions.length, MOST_THREATS);
    // Shortening the array drops units that are gone; of 20 positions the first 16 remain.
    this.threats.length = count;
    for (let k = 0; k < count; k += 1) this.threats[k] = positions[k]!;
  }

  /** Updates everything for one display frame; allocates nothing. */
  update(dtSec: number, view?: WideView): void {
    if (this.disposed || dtSec <= 0) return;
    const step = Math.min(LONGEST_STEP_SEC, dtSec);
    this.elapsedSec += step;
    // Comes before the choice of instances and before all steps, so that this frame already uses
    // the new heights.
    this.standOnNewGround();
    // Without a view the crowds keep their last choice.
    if (view) for (let k = 0; k < this.hdFloraMeshes.length; k += 1) this.hdFloraMeshes[k]!.crowd.show(view);
    const { elapsedSec, threats, petals } = this;
    for (let k = 0; k < this.flowers.length; k += 1) {
      const flower = this.flowers[k]!;
      // Hidden flowers rest and, not being stepped, shed no petals.
      if (flower.root.visible) stepFlower(flower, step, elapsedSec, petals);
    }
    // Flowers and trees release petals before the petals are stepped. A new petal thus gets its
    // own matrix in the same frame; the other way round, its instance would be drawn once more
    // where the previous petal was.
    petals.emitCanopyPetals(this.peachCanopyAnchors, this.countPeachTrees(), elapsedSec);
    petals.stepFallingPetals(step, elapsedSec);
    for (let k = 0; k < this.butterflies.length; k += 1) {
      const butterfly = this.butterflies[k]!;
      if (butterfly.root.visible) stepButterfly(butterfly, step, elapsedSec, threats);
    }
    for (let k = 0; k < this.rabbits.length; k += 1) {
      const rabbit = this.rabbits[k]!;
      if (rabbit.root.visible) stepRabbit(rabbit, step, threats);
    }
    this.fish?.stepRiverFish(step, elapsedSec, threats);
  }

  getStats(): EcologyStats {
    // A sum, because several layers may share a kind. `fullCount` does not depend on the quality,
    // so neither do the stats.
    const countOf = (kind: FloraKind) =>
      this.hdFloraMeshes.reduce((sum, layer) => sum + (layer.kind === kind ? layer.fullCount : 0), 0);
    return {
      flowers: this.flowers.length,
      butterflies: this.butterflies.length,
      rabbits: this.rabbits.length,
      peachTrees: countOf('peach'),
      jadePines: countOf('pine'),
      spiritFlowerClusters: countOf('flower'),
      riverLotuses: countOf('lotus'),
      riverPebbles: countOf('pebble'),
      riverFish: this.fish?.fishes.length ?? 0,
    };
  }

  dispose(): void {
    if (this.disposed) return;
    this.disposed = true;
    // Needs the lists, which are therefore emptied only at the end.
    for (const { mixer } of [...this.flowers, ...this.butterflies, ...this.rabbits]) mixer?.stopAllAction();
    disposeObjectResources(this.group);
    // Instance matrices and colours belong to the mesh and not to its geometry, so they have to be
    // released separately. The group stays attached to its parent; removing it is left to the
    // caller.
    this.group.traverse((object) => {
      if (object instanceof InstancedMesh) object.dispose();
    });
    this.flowers.length = 0;
    this.butterflies.length = 0;
    this.rabbits.length = 0;
    this.fish = null;
    this.hdFloraMeshes.length = 0;
    this.peachCanopyAnchors = [];
  }

  private async loadModel(file: string): Promise<CritterModel> {
    const { assets, mapBaseUrl } = this.options;
    const gltf = await assets.loadGlbFromUrl(`${mapBaseUrl}/props/${file}.glb`);
    // A missing model becomes one without scene and clips, so the builders have to accept a null
    // scene.
    return gltf ? { scene: gltf.scene, clips: gltf.animations } : NOTHING;
  }

  private nextTurn(): Promise<void> {
    // A timer and not merely a resolved promise, whose continuation would run before the browser
    // could draw a frame.
    return new Promise((resolve) => {
      this.options.assets.platform.setTimeout(resolve, 0);
    });
  }

  private add<Critter extends { root: Object3D }>(list: Critter[], critters: readonly Critter[]): void {
    // List and group get the same objects in the same order. The index in the list later decides
    // which ones a lower quality hides.
    list.push(...critters);
    for (const { root } of critters) {
      keepFromFirstPicture(root);
      this.group.add(root);
    }
  }

  private addFlora(...layers: readonly (HdFloraLayer | null)[]): void {
    for (const layer of layers) {
      // A builder may return null instead of a layer.
      if (!layer) continue;
      this.hdFloraMeshes.push(layer);
      if (layer.kind === 'tuft' || layer.kind === 'pebble') keepFromFirstPicture(layer.crowd.mesh);
      this.group.add(layer.crowd.mesh);
      // Without a peach layer there are no anchors, and `countPeachTrees` returns 0 to match.
      if (layer.kind === 'peach') this.peachCanopyAnchors = placePeachTrees().map(canopyAnchorOf);
    }
  }

  private addFish(): void {
    this.fish = new SpiritFish(this.options);
    const { fishShadowMesh, fishMesh } = this.fish;
    keepFromFirstPicture(fishShadowMesh, fishMesh);
    this.group.add(fishShadowMesh, fishMesh);
  }

  /** Hidden trees lose no petals. Some terrains hide these trees because they contain their own. */
  private countPeachTrees(): number {
    // Counts the trees the quality allows and not those in view, so petals also come from trees
    // just outside the picture. The result must not exceed the number of anchors, since
    // `emitCanopyPetals` reads that many.
    for (let k = 0; k < this.hdFloraMeshes.length; k += 1) {
      const { kind, crowd } = this.hdFloraMeshes[k]!;
      if (kind === 'peach' && crowd.mesh.visible) return crowd.shownAtMost;
    }
    return 0;
  }

  private applyQualityVisibility(): void {
    const { name } = this.preset;
    // Every name other than `low` and `medium` gets the full amount.
    const shown = name === 'low' || name === 'medium' ? SHOWN[name] : SHOWN.full;
    for (const [index, { root }] of this.flowers.entries()) root.visible = index < shown.flowers;
    for (const [index, { root }] of this.butterflies.entries()) root.visible = index < shown.butterflies;
    for (const [index, { root }] of this.rabbits.entries()) root.visible = index < shown.rabbits;
    // At least one instance stays: a layer with a single plant would otherwise round from 0.45
    // down to 0.
    for (const { crowd, fullCount } of this.hdFloraMeshes)
      crowd.refresh(Math.max(1, Math.round(fullCount * shown.share)));
    this.fish?.show(shown.share);
    // A hidden petal mesh also stops both emitters, which test this flag.
    this.petals.petalMesh.visible = name !== 'low';
  }

  /** The terrain may be replaced during a match. Rabbits and fish check the ground in every step anyway. */
  private standOnNewGround(): void {
    const revision = terrainRevision();
    // Usually ends here, so seating costs nothing while the terrain stays the same.
    if (revision === this.groundRevision) return;
    this.groundRevision = revision;
    for (const layer of this.hdFloraMeshes) reseatLayer(layer);
    for (const flower of this.flowers) seatFlower(flower);
    for (const [index, butterfly] of this.butterflies.entries()) seatButterfly(butterfly, index);
    this.fish?.findWater();
  }
}

/**
 * Shared by all absent models, so it must not be modified.
 */
const NOTHING: CritterModel = { scene: null, clips: [] };

/**
 * Map units become metres and y turns into -z. The crown's centre lies 2.5 m above the foot at
 * scale 1, so 3 m at 1.2. First petals are staggered by 0.55 s within 4 s: tree 7 starts at 3.85,
 * tree 8 at 0.4.
 */
function canopyAnchorOf({ x, y, yM, scale }: FloraPlacement, k: number): PeachCanopyAnchor {
  const size = typeof scale === 'number' ? scale : scale.y;
  return { x: x / 100, y: yM + 2.5 * size, z: -y / 100, nextEmitAt: (0.55 * k) % 4 };
}
