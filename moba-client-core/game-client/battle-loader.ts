import type { GameClient } from '#client/game-client/game-client';
import type { PlayTeam } from '#core/model/basics';
import { MONSTER_TEMPLATE_VISUALS } from '#shared/wire/template-visuals';

export type LoadProgress = (percent: number, message: string) => void;

/** Milestones of one start, in milliseconds of the platform's clock. */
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
  simStartedMs?: number;
}

const TERRAIN_TIMEOUT_MS = 35_000;
const MODELS_TIMEOUT_MS = 28_000;
const SPECTATE_TERRAIN_TIMEOUT_MS = 25_000;
const SPECTATE_MODELS_TIMEOUT_MS = 14_000;
const VISUALS_TIMEOUT_MS = 3500;
const PARALLEL_MODEL_LOADS = 4;
const WARM_UP_FRAMES = 3;
const WARM_UP_STEP_SEC = 0.001;
const FIRST_DEFERRED_MS = 4500;
const DEFERRED_PAUSE_MS = 350;

const STRUCTURE_ASSETS = [
  'tower_celestial_blue',
  'tower_celestial_red',
  'inhibitor_crystal_blue',
  'inhibitor_crystal_red',
  'nexus_citadel_blue',
  'nexus_citadel_red',
];
const TEAMS: readonly PlayTeam[] = ['blue', 'red'];
const FIRST_MINIONS = [0, 1];
const LATER_MINIONS = [2, 7, 3, 4, 5, 6, 8];
const EPIC_ASSET = /^(drake_|herald_|boss_)/;

/** Brings a battle view from its construction to its first frame, and loads the rest while it runs. */
export class BattleLoader {
  readonly timeline: BootTimeline = { initStartMs: 0 };
  /** The host of a local match waits for the first frame of the loaded view. */
  awaitsFirstFrame = false;
  /** Frames are run, but not drawn. */
  isWarmingUp = false;
  private deferred: string[] = [];
  private deferredTimer: unknown = null;
  private deferredStarted = false;
  private isDone = false;
  private reportedPercent = 0;
  private terrainLoaded = false;
  private loadedModels = 0;
  private listedModels = 1;
  private progress: LoadProgress = () => {};
  private readonly client: GameClient;

  constructor(client: GameClient) {
    this.client = client;
  }

  async load(connectOptions: { spectate?: boolean } = {}, progress: LoadProgress = () => {}): Promise<void> {
    const { client, timeline } = this;
    const { assets, session, units } = client;
    const spectate = connectOptions.spectate === true;
    this.progress = progress;
    timeline.initStartMs = this.now();
    progress(6, '正在同步资源清单...');
    // The match is made on another thread, while this one makes its map.
    const connected = session.connect(connectOptions);
    connected.catch(() => {});
    await assets.loadManifest();
    if (client.disposed) return;
    timeline.manifestDoneMs = this.now();
    progress(12, '正在连接战场并加载 3D 仙侠峡谷地形...');
    this.reportedPercent = 12;
    await this.startPrograms();
    if (client.disposed) return;
    const terrain = this.loadTerrain(spectate ? SPECTATE_TERRAIN_TIMEOUT_MS : TERRAIN_TIMEOUT_MS);
    await connected;
    if (client.disposed) return;
    timeline.connectDoneMs = this.now();

    client.adoptSession();
    const { blocking, deferred } = listAssets(client);
    this.listedModels = blocking.length;
    timeline.blockingAssetCount = blocking.length;
    timeline.deferredAssetCount = deferred.length;
    const models = this.loadModels(blocking);
    const modelsTimeout = spectate ? SPECTATE_MODELS_TIMEOUT_MS : MODELS_TIMEOUT_MS;
    await Promise.all([terrain, Promise.race([models, this.pause(modelsTimeout)])]);
    // Sculpting leaves this thread no turn: the match's first frame is still waiting at its door.
    await this.pause(0);
    if (client.disposed) return;
    timeline.modelsDoneMs = this.now();

    client.sampleUnits();
    this.report('装配 3D 神将与战阵场景...', 95);
    units.syncUnits(client.latestUnits, 0);
    await units.waitForPendingVisuals(VISUALS_TIMEOUT_MS);
    if (client.disposed) return;
    timeline.visualsReadyMs = this.now();
    this.report('预热渲染管线...', 97);
    await this.prewarm();
    if (client.disposed) return;
    this.report('完成首帧渲染管线预热...', 99);
    await this.warmUp();
    if (client.disposed) return;
    timeline.shadersCompiledMs = this.now();

    const blocked = new Set(blocking);
    this.deferred = [...new Set(deferred)].filter((assetId) => !blocked.has(assetId));
    timeline.initDoneMs = this.now();
    if (session.transport.mode === 'offline_core') this.awaitsFirstFrame = true;
    else this.startMatch();
    this.isDone = true;
    progress(100, '三界战阵就绪，即将降临战场');
    if (client.running) this.scheduleDeferred();
  }

  /** Called with every frame; the first one after loading lets a local match begin. */
  noteFrame(): void {
    if (!this.awaitsFirstFrame) return;
    this.awaitsFirstFrame = false;
    this.startMatch();
  }

  /** Loads what the first minutes don't need, one model at a time. */
  scheduleDeferred(): void {
    if (this.deferredStarted || !this.isDone || this.deferred.length === 0 || this.client.disposed) return;
    this.deferredStarted = true;
    this.loadNextDeferred(FIRST_DEFERRED_MS);
  }

  dispose(): void {
    this.client.platform.clearTimeout(this.deferredTimer);
    this.deferred = [];
  }

  private loadNextDeferred(delayMs: number): void {
    const { platform, assets, renderer } = this.client;
    this.deferredTimer = platform.setTimeout(async () => {
      const assetId = this.deferred.shift();
      if (!assetId || this.client.disposed) return;
      const template = await assets.loadModelTemplate(assetId).catch(() => null);
      if (this.client.disposed) return;
      if (template) renderer.uploadObjectTextures(template.scene);
      this.loadNextDeferred(DEFERRED_PAUSE_MS);
    }, delayMs);
  }

  private startMatch(): void {
    this.timeline.simStartedMs = this.now();
    this.client.session.transport.sendLoadProgress(100);
  }

  /** The graphics driver builds its programs beside this thread: it gets them before all else, and nobody waits idly. */
  private async startPrograms(): Promise<void> {
    const { assets, camera, renderer } = this.client;
    const started = renderer.warmPrograms(camera.camera);
    for (const assetId of STRUCTURE_ASSETS) assets.loadModelTemplate(assetId).catch(() => null);
    await started.catch(() => {});
    // A worker gets its first message only in a turn of this thread, and the map leaves none for a while.
    await this.pause(0);
  }

  private async loadTerrain(timeoutMs: number): Promise<void> {
    const { client, timeline } = this;
    try {
      await client.mapScene.load({ blocking: true, timeoutMs });
    } catch {
      this.terrainLoaded = true;
      return;
    }
    this.terrainLoaded = true;
    timeline.terrainDoneMs = this.now();
    // Its buffers and textures travel to the graphics card while the figures are sculpted.
    await this.prewarm();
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
        // A missing file has its sculpted figure; nothing here may keep the player waiting. Heroes are sculpted
        // with their units, in the colours of their side.
        const isSculptedHero = assetId.startsWith('hero_') && !client.assets.hasModelFile(assetId);
        if (!isSculptedHero) await client.assets.loadModelTemplate(assetId).catch(() => null);
        this.loadedModels++;
        const place = this.terrainLoaded ? '载入神将与建筑模型' : '同步加载 3D 峡谷地形与模型';
        this.report(`${place} (${this.loadedModels}/${this.listedModels})...`);
      }
    };
    await Promise.all(Array.from({ length: PARALLEL_MODEL_LOADS }, work));
  }

  private report(message: string, explicitPercent?: number): void {
    if (this.client.disposed) return;
    const models = this.listedModels > 0 ? (this.loadedModels / this.listedModels) * 50 : 50;
    const computed = Math.min(96, Math.round(12 + (this.terrainLoaded ? 30 : 0) + models));
    this.reportedPercent = Math.max(this.reportedPercent, explicitPercent ?? computed);
    this.progress(this.reportedPercent, message);
    this.client.session.transport.sendLoadProgress(this.reportedPercent);
  }

  private async prewarm(): Promise<void> {
    const { camera, renderer, latestUnits } = this.client;
    camera.update(0, this.client.getLocalHeroRenderState(), latestUnits);
    renderer.updateShadowTarget(camera.getFocusThree(), camera.getDistanceMeters());
    await renderer.prewarm(camera.camera).catch(() => {});
  }

  /** The first frames are the slowest: they run before anybody plays. The prewarm has drawn all that they would. */
  private async warmUp(): Promise<void> {
    const { client } = this;
    this.isWarmingUp = true;
    try {
      for (let frame = 0; frame < WARM_UP_FRAMES && !client.disposed; frame++) {
        await new Promise<void>((resolve) => {
          client.platform.requestAnimationFrame(() => resolve());
        });
        if (!client.disposed) client.stepFrame(WARM_UP_STEP_SEC);
      }
    } finally {
      this.isWarmingUp = false;
    }
    client.renderer.resetPerfSmoothing();
  }

  private pause(ms: number): Promise<void> {
    return new Promise((resolve) => {
      this.client.platform.setTimeout(resolve, ms);
    });
  }

  private now(): number {
    return Math.round(this.client.platform.now());
  }
}

/** What the first frame must have, and what can come while the match runs. */
function listAssets(client: GameClient): { blocking: string[]; deferred: string[] } {
  const { session, units, modeId } = client;
  const blocking = new Set<string>();
  const addHero = (id: number, heroId: string | undefined, skinId: string | undefined): void => {
    if (heroId)
      blocking.add(units.resolveHeroAssetSpec(heroId, units.getResolvedHeroSkinId(id, skinId)).assetId);
  };
  const heroes = session.getAllMatchHeroes(client.latestUnits);
  const local = heroes.find(({ id }) => id === session.getLocalHeroId());
  if (local) addHero(local.id, local.heroId, local.skinId);
  for (const assetId of STRUCTURE_ASSETS) blocking.add(assetId);
  for (const { id, heroId, skinId } of heroes) addHero(id, heroId, skinId);
  if (modeId === 'royale') return { blocking: [...blocking], deferred: [] };

  const minionsOf = (subTypes: readonly number[]): string[] =>
    subTypes.flatMap((subType) =>
      TEAMS.map((team) => units.resolveMinionAssetSpec({ subType, team }).assetId),
    );
  for (const assetId of minionsOf(FIRST_MINIONS)) blocking.add(assetId);
  const monsters = MONSTER_TEMPLATE_VISUALS.flatMap((visual) => visual?.assetId ?? []);
  return {
    blocking: [...blocking],
    deferred: [
      ...monsters.filter((assetId) => !EPIC_ASSET.test(assetId)),
      ...minionsOf(LATER_MINIONS),
      ...monsters.filter((assetId) => EPIC_ASSET.test(assetId)),
    ],
  };
}
