/*
 * Holds the long-lived decorations of a battle map behind one object. The constructor builds them
 * from the shared site and hangs them in the scene, then update() steps them each frame while the
 * load methods fill them in the background. Later calls adapt them to the map that was loaded, by
 * hiding pieces or replacing the lane barrier. Dressing and props are exposed for others to call,
 * and dispose() takes the pieces down again.
 */
import type { Object3D } from 'three';
import { createLaneBarrier, type LaneCliffs } from '#client/map/boundaries/lane-barrier';
import { createShrinkingRing } from '#client/map/boundaries/shrinking-ring';
import { createMapDresser, type MapDresser } from '#client/map/dressing/map-dresser';
import { createGroundInteraction } from '#client/map/interaction/ground-interaction';
import { applyS38VariantTransform } from '#client/map/map-variants';
import { createInstancedProps } from '#client/map/props/instanced-props';
import type { GroundUnit, SceneryPiece, ScenerySite } from '#client/map/scenery/scenery-site';
import type { RenderQualityPreset } from '#client/render/quality-presets';
import type { WideView } from '#client/render/visible-instances';
import { createEcology, type GlimvaleEcologyScene } from '#client/scenery/ecology/ecology-scene';
import { XianxiaHotSpringSteamFX } from '#client/scenery/palaces/hot-springs';
import { createBasePalaces, type XianxiaBasePalacesGroup } from '#client/scenery/palaces/palace-torches';
import { XianxiaSkyRealm } from '#client/scenery/sky-realm/sky-realm';

interface SceneryGroups {
  root: Object3D;
  props: Object3D;
  atmosphere: Object3D;
}

const FISH_RIPPLE = { maxRadiusM: 2.25, strength: 0.64, speed: 0.82 };
/**
 * Compared with the whole object name, so a renamed mesh in the ecology would no longer be hidden
 * by loadEcology().
 */
const ECOLOGY_TREES = ['xianxia_peach_trees', 'xianxia_jade_pines'];

/** Creates, connects, updates and disposes the decorations that exist for a whole battle. */
export class MapScenery {
  readonly dresser: MapDresser;
  readonly props: ReturnType<typeof createInstancedProps>;
  readonly skyRealm: XianxiaSkyRealm;
  /**
   * Public because update() leaves it out; whoever holds this object has to step it.
   */
  readonly royaleRing = createShrinkingRing();
  private readonly groundInteraction: ReturnType<typeof createGroundInteraction>;
  private readonly ecology: GlimvaleEcologyScene;
  private readonly hotSprings: XianxiaHotSpringSteamFX;
  private readonly basePalaces: XianxiaBasePalacesGroup;
  private readonly root: Object3D;
  private laneBarrier: SceneryPiece | null = null;
  /**
   * Set before the load starts, so a failed load of the torches is not tried again.
   */
  private hasAskedForTorches = false;
  /**
   * Never rejects, since failures are caught before it is stored. Later calls can therefore chain
   * on it freely.
   */
  private ecologyLoad: Promise<void> | null = null;
  private disposed = false;

  constructor(
    private readonly site: ScenerySite,
    groups: SceneryGroups,
  ) {
    const { riftMap, mapBaseUrl } = site;
    this.root = groups.root;
    this.dresser = createMapDresser(site);
    this.props = createInstancedProps(site, groups.props);
    this.groundInteraction = createGroundInteraction(site);
    groups.atmosphere.add(this.groundInteraction.group);
    // The ecology reaches the dresser and the ground interaction only through these hooks, which
    // look the fields up when they are called. A startled fish thus leaves a ripple in the same
    // water that units stir.
    this.ecology = createEcology(site, {
      injectCanopySway: (...plant) => this.dresser.injectTreeCanopySwayShader(...plant),
      onFishStartle: (x, z, dirX, dirZ) => {
        const { maxRadiusM, strength, speed } = FISH_RIPPLE;
        this.groundInteraction.pushWaterRippleStamp(x, z, dirX, dirZ, maxRadiusM, strength, speed);
      },
    });
    this.skyRealm = new XianxiaSkyRealm(site, {
      cliffStyle: 'slate_cracked',
      cliffAlbedoUrl: `${mapBaseUrl}/textures/kunlun_v2_outer_cliff_slabs_albedo.jpg`,
      cliffNormalUrl: `${mapBaseUrl}/textures/kunlun_v2_outer_cliff_slabs_normal.jpg`,
      hdRulaiUrl: `${mapBaseUrl}/props/rulai_distant_hd.glb`,
    });
    this.hotSprings = new XianxiaHotSpringSteamFX();
    this.basePalaces = createBasePalaces(site);
    // The ground interaction is not among these, because it already hangs in the atmosphere group.
    for (const { group } of this.standingPieces()) this.root.add(group);
    for (const { group } of [this.skyRealm, this.hotSprings]) applyS38VariantTransform(group, riftMap);
    // The palaces are moved on this variant only, whereas the sky and the springs go through the
    // transform on every map.
    if (riftMap.variant === 'classic_3v3') applyS38VariantTransform(this.basePalaces.group, riftMap);
    this.basePalaces.group.visible = !this.isSingleLane;
    // Springs stay hidden, and so are not stepped, until animateSprings() receives a terrain to
    // work on.
    this.hotSprings.group.visible = false;
    // An empty list means that no walls are known yet. On maps with more than one lane this call
    // does nothing.
    this.raiseLaneBarrier([]);
  }

  /**
   * The view goes to the ecology alone. Hidden springs are skipped to save their cost, and the
   * lane barrier is null except on the single-lane map.
   */
  update(dtSec: number, view?: WideView): void {
    this.skyRealm.update(dtSec);
    this.basePalaces.update(dtSec);
    if (this.hotSprings.group.visible) this.hotSprings.update(dtSec);
    this.groundInteraction.update(dtSec);
    this.ecology.update(dtSec, view);
    this.laneBarrier?.update(dtSec);
  }

  setUnitPositions(units: readonly GroundUnit[]): void {
    this.groundInteraction.setUnitPositions(units);
    this.ecology.setUnitPositions(units);
  }

  setQuality(preset: RenderQualityPreset): void {
    this.skyRealm.setQuality(preset);
    this.ecology.setQuality(preset);
  }

  /** The match does not wait for decorations, and continues if they fail to load. */
  loadTextures(): void {
    this.skyRealm.loadTextures().catch(() => {});
    if (this.hasAskedForTorches) return;
    this.hasAskedForTorches = true;
    this.basePalaces.loadTextures().catch(() => {});
  }

  /**
   * The load runs once, however often this is called. A later call with `hasOwnTrees` still hides
   * the trees, because it chains on the stored promise.
   */
  loadEcology({ hasOwnTrees }: { hasOwnTrees: boolean }): void {
    this.ecologyLoad ??= this.ecology.load().catch(() => {});
    if (!hasOwnTrees) return;
    void this.ecologyLoad.then(() => {
      // The battle can end while the files load, and the group has then been taken down already.
      if (this.disposed) return;
      this.ecology.group.traverse((object) => {
        if (ECOLOGY_TREES.includes(object.name)) object.visible = false;
      });
    });
  }

  /** Removes decorations that a complete map scene already contains. */
  surroundScene(sceneRoot: Object3D, isKunlun: boolean): void {
    this.skyRealm.setS38IslandMode(true);
    this.skyRealm.setPerimeterVisible(!isKunlun);
    // Reset first, since an earlier terrain may have shown the springs. Only the Kunlun branch
    // turns them on again, through animateSprings().
    this.hotSprings.group.visible = false;
    if (!isKunlun) return;
    this.basePalaces.group.visible = false;
    this.animateSprings(sceneRoot);
  }

  /**
   * Adds steam and moving water to the hot springs of a terrain, which are found by the names of their
   * meshes.
   */
  animateSprings(terrainRoot: Object3D): void {
    this.hotSprings.group.visible = !this.isSingleLane;
    this.hotSprings.enhanceLoadedMapRoot(terrainRoot);
  }

  /**
   * Only for the single-lane map. Must be called again when the ground or the walls along the lane change.
   */
  raiseLaneBarrier(cliffs: LaneCliffs): void {
    // Guards callers that do not check the variant, so the barrier stays null on other maps.
    if (!this.isSingleLane) return;
    const former = this.laneBarrier;
    this.laneBarrier = createLaneBarrier(this.site, cliffs);
    this.root.add(this.laneBarrier.group);
    // The former barrier goes only after the new one is in place, so a failure while building
    // leaves the old walls standing.
    if (former) takeDown(former);
  }

  dispose(): void {
    // Set first, so that a pending loadEcology() leaves the group alone.
    this.disposed = true;
    if (this.laneBarrier) takeDown(this.laneBarrier);
    for (const piece of [this.groundInteraction, ...this.standingPieces()]) takeDown(piece);
  }

  private get isSingleLane(): boolean {
    return this.site.riftMap.variant === 'aram';
  }

  /**
   * The pieces that hang directly under the root for the whole battle. The constructor and
   * dispose() share this list, so a piece added here is both attached and released.
   */
  private standingPieces() {
    return [this.royaleRing, this.ecology, this.skyRealm, this.basePalaces, this.hotSprings];
  }
}

/**
 * Detaches a piece before releasing it, so the scene no longer draws it. `update` is left out of
 * the type because opening pieces take other arguments there.
 */
export function takeDown(piece: Omit<SceneryPiece, 'update'>): void {
  piece.group.removeFromParent();
  piece.dispose();
}
