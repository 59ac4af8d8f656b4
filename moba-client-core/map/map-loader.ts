import type { MapScene } from '#client/map/map-scene';
import { buildProceduralTerrain } from '#client/map/procedural-terrain';
import type { BasePalaces, EcologyScene, SkyRealm } from '#client/map/scenery';
import type { PlatformAdapter } from '#shared/platform/platform-adapter';

export interface MapLoadOptions {
  /** Whether the view waits for the map; true when absent. */
  blocking?: boolean;
  timeoutMs?: number;
}

/** Size of the ground's repeating tile. */
const TILE_SCALE_M = 7.6;

/** Brings up the terrain and starts what the decorations load. */
export class MapLoader {
  private hasStarted = false;

  constructor(
    private readonly scene: MapScene,
    private readonly platform: PlatformAdapter,
    private readonly scenery: { ecology: EcologyScene; skyRealm: SkyRealm; basePalaces: BasePalaces },
  ) {}

  async load(options: MapLoadOptions = {}): Promise<void> {
    const timeoutMs = options.timeoutMs ?? (options.blocking === false ? 12_000 : 30_000);
    let timer: unknown = null;
    const timeout = new Promise<void>((resolve) => {
      timer = this.platform.setTimeout(resolve, timeoutMs);
    });
    const full = this.loadFullAssets().catch((error: unknown) => {
      console.warn('[MapScene] loadFullAssets failed:', error);
    });
    await Promise.race([full, timeout]);
    this.platform.clearTimeout(timer);
  }

  async loadFullAssets(): Promise<void> {
    const { scene } = this;
    if (scene.disposed) return;
    const { objects, textures } = buildProceduralTerrain({
      layout: scene.riftMap,
      fog: scene.fog.uniforms,
      windTime: scene.windTimeUniform,
      preset: scene.preset,
      tileScaleMeters: TILE_SCALE_M,
      registerGround: (meshes) => scene.registerSurfaceSampler(meshes),
    });
    scene.installTerrain(objects, textures);
    if (this.hasStarted) return;
    this.hasStarted = true;
    const { ecology, skyRealm, basePalaces } = this.scenery;
    await Promise.allSettled([skyRealm.loadTextures(), basePalaces.loadTextures(), ecology.load()]);
  }

  dispose(): void {}
}
