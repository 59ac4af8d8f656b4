import type { Object3D } from 'three';
import { prepareFigures } from '#client/assets/fallback/figure-library';
import { paintEffects } from '#client/effects/toolkit/awaited-textures';
import type { GameClient } from '#client/game-client/game-client';
import {
  type BattleAssets,
  listBattleAssets,
  STRUCTURE_ASSETS,
} from '#client/game-client/loading/battle-assets';
import { DeferredWarmup } from '#client/game-client/loading/deferred-warmup';
import type { PlatformTimer } from '#shared/platform/platform-adapter';

export type LoadProgress = (percent: number, message: string) => void;

/** Times of the steps of loading, in milliseconds of the platform's clock. */
export interface BootTimeline {
  initStartMs: number;
  manifestDoneMs?: number;
  terrainDoneMs?: number;
  connectDoneMs?: number;
  modelsDoneMs?: number;
  blockingAssetCount?: number;
  deferredAssetCount?: number;
  visualsReadyMs?: number;
  shadersCompiledMs?: number;
  initDoneMs?: number;
  firstFrameMs?: number;
  simStartedMs?: number;
}

const TERRAIN_TIMEOUT_MS = 35_000;
const MODELS_TIMEOUT_MS = 28_000;
const SPECTATE_TERRAIN_TIMEOUT_MS = 25_000;
const SPECTATE_MODELS_TIMEOUT_MS = 14_000;
const VISUALS_TIMEOUT_MS = 3500;
const PARALLEL_MODEL_LOADS = 4;
const WARM_UP_FRAMES = 2;
const LATE_PROGRAMS_PAUSE_MS = 60;
const WARM_UP_STEP_SEC = 0.001;
/** Progress of the loading bar at each step, and what terrain and models add to it. */
const PERCENT = {
  manifest: 6,
  connect: 12,
  terrain: 30,
  models: 50,
  mostComputed: 96,
  figures: 95,
  programs: 97,
  frames: 99,
  done: 100,
};

/** Loads a battle view up to its first frame, and everything else while the match runs. */
export class BattleLoader {
  readonly timeline: BootTimeline = { initStartMs: 0 };
  readonly deferred: DeferredWarmup;
  /** Frames are updated but not drawn. */
  isWarmingUp = false;
  /**
   * Tasks that compile shaders for things that cannot be seen in the first seconds. Empty when all are done.
   */
  latePrograms: (() => Promise<boolean>)[] = [];
  private isDone = false;
  private reportedPercent = 0;
  private terrainLoaded = false;
  private loadedModels = 0;
  private listedModels = 1;
  private progress: LoadProgress = () => {};

  constructor(
    private readonly client: GameClient,
    private readonly publishBootTimeline: (timeline: BootTimeline) => void = () => {},
  ) {
    this.deferred = new DeferredWarmup(client);
  }

  async load(connectOptions: { spectate?: boolean } = {}, progress: LoadProgress = () => {}): Promise<void> {
    const { client, timeline } = this;
    const { assets, session, units } = client;
    const spectate = connectOptions.spectate === true;
    if (client.disposed) return;
    this.progress = progress;
    this.stamp('initStartMs');
    progress(PERCENT.manifest, '正在同步资源清单...');
    // The match and its map are prepared in other threads, while this one creates the models.
    const connected = session.connect(connectOptions);
    connected.catch(() => {});
    // Servers only wait a limited time for the first message, which could not be sent during the following
    // work on a slow device.
    if (session.transport.mode === 'online') await connected;
    if (client.disposed) return;
    const manifest = assets.loadManifest();
    // A failure here does no harm, because missing figures are requested again.
    prepareFigures().catch(() => {});
    const effects = this.waitAtMost(
      paintEffects().catch(() => {}),
      TERRAIN_TIMEOUT_MS,
    );
    const figures = this.makeFigures({ manifest, connected, spectate });
    const programs = this.startPrograms(figures);
    await manifest;
    if (client.disposed) return;
    this.stamp('manifestDoneMs');
    progress(PERCENT.connect, '正在连接战场并加载 3D 仙侠峡谷地形...');
    this.reportedPercent = PERCENT.connect;
    const terrain = this.loadTerrain(spectate ? SPECTATE_TERRAIN_TIMEOUT_MS : TERRAIN_TIMEOUT_MS);
    const listed = await figures;
    await Promise.all([programs, terrain, effects]);
    if (!listed || client.disposed) return;
    const { blocking } = listed;
    timeline.blockingAssetCount = blocking.length;
    timeline.deferredAssetCount = listed.deferred.length;
    this.stamp('modelsDoneMs');

    client.sampleUnits();
    this.report('装配 3D 神将与战阵场景...', PERCENT.figures);
    units.syncUnits(client.latestUnits, 0);
    await units.waitForPendingVisuals(VISUALS_TIMEOUT_MS);
    if (client.disposed) return;
    this.stamp('visualsReadyMs');
    this.report('预热渲染管线...', PERCENT.programs);
    await this.prewarmGpu(blocking);
    if (client.disposed) return;
    if (!client.platform.isMiniGame) await this.warmUp();
    if (client.disposed) return;
    this.stamp('shadersCompiledMs');

    this.deferred.plan(listed);
    this.stamp('initDoneMs');
    if (session.transport.mode !== 'offline_core') this.startMatch();
    this.isDone = true;
    progress(PERCENT.done, '三界战阵就绪，即将降临战场');
    if (client.running) this.deferred.schedule();
  }

  /** Runs while the heroes wait in their fountains, but never before the first frame is shown. */
  private async compileLatePrograms(): Promise<void> {
    let isDriverBusy = true;
    while (this.latePrograms.length > 0 && !this.client.disposed) {
      if (isDriverBusy) {
        await this.pause(LATE_PROGRAMS_PAUSE_MS);
        await this.client.renderer.finish();
      }
      isDriverBusy = await this.latePrograms[0]!().catch(() => true);
      this.latePrograms.shift();
    }
  }

  /** Called with every frame. The host of a local match waits for the first one after loading. */
  noteFrame(): void {
    if (!this.isDone || this.timeline.firstFrameMs !== undefined) return;
    this.stamp('firstFrameMs');
    if (this.timeline.simStartedMs === undefined) this.startMatch();
    void this.compileLatePrograms();
  }

  private startMatch(): void {
    this.stamp('simStartedMs');
    this.client.session.transport.sendLoadProgress(PERCENT.done);
  }

  /**
   * Creates everything that is on the map at the start. Returns what the battle needs, unless the view was
   * disposed meanwhile.
   */
  private async makeFigures(start: {
    manifest: Promise<unknown>;
    connected: Promise<unknown>;
    spectate: boolean;
  }): Promise<BattleAssets | undefined> {
    const { client } = this;
    await start.manifest;
    // Gives the worker a chance to start before this thread is busy.
    await this.pause(0);
    // Every match has these, so they can be loaded before the match has reported its heroes.
    for (const assetId of STRUCTURE_ASSETS) client.assets.loadModelTemplate(assetId).catch(() => null);
    await start.connected;
    if (client.disposed) return undefined;
    this.stamp('connectDoneMs');
    client.adoptSession();
    const listed = listBattleAssets(client);
    const { blocking, heroIds } = listed;
    const { isMiniGame } = client.platform;
    client.vfx.setMatchHeroes(heroIds);
    if (!isMiniGame && heroIds.length > 0) client.audio.prewarmBattleAudio(listed.localHeroId, heroIds);
    this.listedModels = blocking.length;
    this.reportModels('同步加载 3D 峡谷地形与神将模型');
    const models = this.loadModels(blocking);
    const modelsTimeout = start.spectate ? SPECTATE_MODELS_TIMEOUT_MS : MODELS_TIMEOUT_MS;
    await (isMiniGame ? models : this.waitAtMost(models, modelsTimeout));
    // Gives the match's first frame a chance to be processed.
    await this.pause(0);
    if (client.disposed) return undefined;
    client.sampleUnits();
    client.units.syncUnits(client.latestUnits, 0);
    // The camera is already at its starting position, and shaders for anything not visible from there are
    // prepared later.
    this.stepUnseen();
    return listed;
  }

  /** The graphics driver compiles programs in parallel, while this thread creates the figures. */
  private async startPrograms(figures: Promise<unknown>): Promise<void> {
    const { camera, renderer } = this.client;
    await renderer.warmPrograms(camera.camera, [], { leavesLater: true, drawAfter: figures }).catch(() => {});
  }

  private async loadTerrain(timeoutMs: number): Promise<void> {
    const { client } = this;
    try {
      await client.mapScene.load({ blocking: true, timeoutMs });
    } catch {
      this.terrainLoaded = true;
      return;
    }
    this.terrainLoaded = true;
    this.stamp('terrainDoneMs');
    const isWaiting = this.loadedModels < this.listedModels;
    const message = isWaiting
      ? `峡谷地形就绪，载入神将与防御塔模型 (${this.loadedModels}/${this.listedModels})...`
      : '峡谷地形就绪，正在装配战阵...';
    this.report(message);
  }

  private async loadModels(blocking: readonly string[]): Promise<void> {
    const { client } = this;
    const queue = [...blocking];
    const work = async (): Promise<void> => {
      for (let assetId = queue.shift(); assetId && !client.disposed; assetId = queue.shift()) {
        await this.loadModel(assetId);
        this.loadedModels++;
        this.reportModels('同步加载 3D 峡谷地形与模型');
      }
    };
    await Promise.all(Array.from({ length: PARALLEL_MODEL_LOADS }, work));
  }

  /** A mini-game needs all its model files. Elsewhere, a missing file is replaced by a sculpted figure. */
  private async loadModel(assetId: string): Promise<void> {
    const { assets, platform } = this.client;
    if (platform.isMiniGame) {
      if ((await assets.loadModelTemplate(assetId)).isFallback) throw new Error(`缺少战场模型 ${assetId}`);
      return;
    }
    // Sculpted heroes are created together with their units, in the colours of their team.
    const isSculptedHero = assetId.startsWith('hero_') && !assets.hasModelFile(assetId);
    if (!isSculptedHero) await assets.loadModelTemplate(assetId).catch(() => null);
  }

  private reportModels(whileTerrainLoads: string): void {
    const deed = this.terrainLoaded ? '载入神将与建筑模型' : whileTerrainLoads;
    this.report(`${deed} (${this.loadedModels}/${this.listedModels})...`);
  }

  private report(message: string, explicitPercent?: number): void {
    if (this.client.disposed) return;
    const models = PERCENT.models * (this.listedModels > 0 ? this.loadedModels / this.listedModels : 1);
    const terrain = this.terrainLoaded ? PERCENT.terrain : 0;
    const computed = Math.min(PERCENT.mostComputed, Math.round(PERCENT.connect + terrain + models));
    this.reportedPercent = Math.max(this.reportedPercent, explicitPercent ?? computed);
    this.progress(this.reportedPercent, message);
    this.client.session.transport.sendLoadProgress(this.reportedPercent);
  }

  private async prewarmGpu(assetIds: readonly string[]): Promise<void> {
    const { client } = this;
    const { camera, renderer } = client;
    if (client.disposed) return;
    try {
      client.vfx.prewarmLazyMaterials();
      client.opening.prepareGuide();
      camera.update(0, client.getLocalHeroRenderState(), client.latestUnits);
      renderer.updateShadowTarget(camera.getFocusThree(), camera.getDistanceMeters());
      const models = await this.collectUnplacedModels(assetIds);
      const leavesLater = client.opening.holdsHeroes();
      await renderer.prewarm(camera.camera, models, leavesLater);
      if (leavesLater) this.latePrograms = renderer.latePrograms(camera.camera);
    } catch {
      // If this fails, the first frames compile the programs that they need.
    }
  }

  /** Only includes model files. Sculpted figures share a few materials that the scene already contains. */
  private async collectUnplacedModels(assetIds: readonly string[]): Promise<Object3D[]> {
    const { assets } = this.client;
    const lods = [assets.getPreferredHighLod(), 'lod1', 'lod0'] as const;
    const models = new Set<Object3D>();
    for (const assetId of assetIds) {
      if (assetId.startsWith('hero_')) continue;
      const lod = lods.find((level) => assets.hasCachedTemplate(assetId, level));
      const template = lod && (await assets.loadModelTemplate(assetId, {}, lod));
      if (template && !template.isFallback && !template.scene.parent) models.add(template.scene);
    }
    return [...models];
  }

  /**
   * Draws the first frames behind the loading screen, because they are the slowest. The last one shows the
   * start of the match.
   */
  private async warmUp(): Promise<void> {
    const { client } = this;
    this.report('完成首帧渲染管线预热...', PERCENT.frames);
    client.mapScene.completeSky();
    for (let frame = 0; frame < WARM_UP_FRAMES && !client.disposed; frame++) {
      this.stepUnseen();
      await this.pause(0);
    }
    if (client.disposed) return;
    client.stepFrame(WARM_UP_STEP_SEC);
    await client.renderer.finish();
    client.renderer.resetPerfSmoothing();
  }

  private stepUnseen(): void {
    this.isWarmingUp = true;
    try {
      this.client.stepFrame(WARM_UP_STEP_SEC);
    } finally {
      this.isWarmingUp = false;
    }
  }

  private pause(ms: number): Promise<void> {
    return new Promise((resolve) => {
      this.client.platform.setTimeout(resolve, ms);
    });
  }

  private async waitAtMost(work: Promise<void>, ms: number): Promise<void> {
    const { platform } = this.client;
    let timer: PlatformTimer;
    const limit = new Promise<void>((resolve) => {
      timer = platform.setTimeout(resolve, ms);
    });
    await Promise.race([work, limit]);
    platform.clearTimeout(timer);
  }

  private stamp(milestone: keyof BootTimeline & `${string}Ms`): void {
    this.timeline[milestone] = Math.round(this.client.platform.now());
    this.publishBootTimeline(this.timeline);
  }
}
