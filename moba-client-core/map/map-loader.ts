/*
 * Loads the terrain file for a map scene and falls back to procedural terrain when the file is
 * unavailable or late. The public load races loadFullAssets against a timer, and losing the race
 * does not cancel the work. A load without a file schedules another pass through loadFullAssets,
 * so that method must tolerate being run repeatedly. The flags and the timer handle carry the
 * state between passes, while the scene's disposed flag stops a pass that resumes too late.
 */
import type { Group } from 'three';
import type { AssetManager } from '#client/assets/asset-manager';
import type { MapScene } from '#client/map/map-scene';
import type { SplatTerrainSite } from '#client/map/materials/splat-terrain';
import { buildProceduralTerrain, createTerrainKeepers } from '#client/map/procedural-terrain';
import type { BasePalaces, EcologyScene, SkyRealm } from '#client/map/scenery';
import { isTerrainFileMissing, loadTerrainFile } from '#client/map/terrain-file';
import type { PlatformTimer } from '#shared/platform/platform-adapter';

export interface MapLoadOptions {
  /** Whether the view waits for the map; true when absent. */
  blocking?: boolean;
  /**
   * Takes precedence when given, even as 0. Otherwise the limit is 12 seconds for a non-blocking
   * load and 30 seconds for a blocking one.
   */
  timeoutMs?: number;
}

/** Size of the ground's repeating tile. */
const TILE_SCALE_M = 7.6;
const MOST_RECOVERIES = 3;
const RECOVERY_STEP_MS = 1500;

/**
 * Brings up the terrain, modelled or made from the layout, and starts what the decorations load. A
 * modelled terrain that could not be had is asked for again in the background.
 */
export class MapLoader {
  private readonly keepers: Group;
  private hasStarted = false;
  private hasRealTerrain = false;
  private recoveries = 0;
  private recoveryTimer: PlatformTimer | null = null;

  constructor(
    private readonly scene: MapScene,
    private readonly assets: AssetManager,
    private readonly scenery: { ecology: EcologyScene; skyRealm: SkyRealm; basePalaces: BasePalaces },
  ) {
    this.keepers = createTerrainKeepers(this.describeSite());
    scene.root.add(this.keepers);
  }

  /** Resolves after the full load or the time-out, whichever comes first. */
  async load(options: MapLoadOptions = {}): Promise<void> {
    const { platform } = this.assets;
    const timeoutMs = options.timeoutMs ?? (options.blocking === false ? 12_000 : 30_000);
    let timer: PlatformTimer | null = null;
    const timeout = new Promise<'late'>((resolve) => {
      timer = platform.setTimeout(() => resolve('late'), timeoutMs);
    });
    // The catch turns a failure into a normal end, so load does not reject because of it and the
    // race yields 'late' only from the timer.
    const full = this.loadFullAssets().catch((error: unknown) => {
      console.warn('[MapScene] loadFullAssets failed:', error);
    });
    const first = await Promise.race([full, timeout]);
    platform.clearTimeout(timer);
    // The terrain may already be in place while decorations are still loading, so the substitute
    // is built only for an empty group. The full load keeps running and can still install the file
    // afterwards.
    if (first === 'late' && this.isBare() && !this.scene.disposed) this.installProceduralTerrain();
  }

  async loadFullAssets(): Promise<void> {
    const { scene } = this;
    if (scene.disposed) return;
    const file = await loadTerrainFile(this.assets, scene.mapBaseUrl);
    // The scene may have been disposed during the await; installing now would add resources after
    // its cleanup had run.
    if (scene.disposed) return;
    if (file) {
      this.hasRealTerrain = true;
      scene.installTerrainFile(file);
    } else {
      if (this.isBare()) this.installProceduralTerrain();
      this.scheduleRealTerrainRecovery();
    }
    // Recovery passes come through here too. The flag is set before the await, so the decorations
    // are started once, even if a second pass overlaps the first.
    if (this.hasStarted) return;
    this.hasStarted = true;
    const { ecology, skyRealm, basePalaces } = this.scenery;
    await Promise.allSettled([skyRealm.loadTextures(), basePalaces.loadTextures(), ecology.load()]);
  }

  dispose(): void {
    if (this.recoveryTimer !== null) this.assets.platform.clearTimeout(this.recoveryTimer);
    this.recoveryTimer = null;
    this.scene.disposeGroupResources(this.keepers);
  }

  private describeSite(): SplatTerrainSite {
    const { riftMap, fog, windTimeUniform } = this.scene;
    return { layout: riftMap, fog: fog.uniforms, windTime: windTimeUniform, tileScaleMeters: TILE_SCALE_M };
  }

  private isBare(): boolean {
    return this.scene.terrainGroup.children.length === 0;
  }

  private installProceduralTerrain(): void {
    const { scene } = this;
    const { objects, textures } = buildProceduralTerrain({
      ...this.describeSite(),
      preset: scene.preset,
      registerGround: (meshes) => scene.registerSurfaceSampler(meshes),
    });
    scene.installTerrain(objects, textures);
  }

  private scheduleRealTerrainRecovery(): void {
    const { scene, assets } = this;
    const isHopeless = isTerrainFileMissing(assets, scene.mapBaseUrl) || typeof window === 'undefined';
    if (isHopeless || this.hasRealTerrain || this.recoveryTimer !== null) return;
    if (this.recoveries >= MOST_RECOVERIES) return;
    // Counted before the delay is computed, so the waits are 1.5, 3 and 4.5 seconds, and a fourth
    // request is refused above.
    this.recoveries += 1;
    this.recoveryTimer = assets.platform.setTimeout(() => {
      // Cleared first, because a pending handle would block this pass from scheduling the next
      // one.
      this.recoveryTimer = null;
      this.loadFullAssets().catch((error: unknown) => {
        console.warn('[MapScene] background terrain recovery failed:', error);
      });
    }, RECOVERY_STEP_MS * this.recoveries);
  }
}
