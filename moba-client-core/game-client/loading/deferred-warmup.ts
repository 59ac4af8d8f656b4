import type { Object3D } from 'three';
import { createSpriteBillboard } from '#client/effects/toolkit/sprite-billboard';
import { VFX_SPRITE_KEYS } from '#client/effects/toolkit/sprite-textures';
import type { GameClient } from '#client/game-client/game-client';
import type { BattleAssets } from '#client/game-client/loading/battle-assets';
import { MINION_PROJECTILE_PROPS } from '#core/catalogs/minion-skins';
import type { PlatformTimer } from '#shared/platform/platform-adapter';

const FIRST_JOB_MS = 4500;
const PAUSE_MS = 350;
const CANNON_SHELL = 'prop_cannon_shell';

type Job = () => void | Promise<void>;

interface ModelOrder {
  assetId: string;
  /**
   * Skipped if there is no model file. A shot without a model is drawn as a comet, which is better than a
   * generated one.
   */
  needsFile?: boolean;
  deliver(model: Object3D): void;
}

/**
 * Loads everything not needed during the first minute while the match is running, one item at a time, so
 * that it is not noticeable.
 */
export class DeferredWarmup {
  private jobs: Job[] = [];
  private isStarted = false;
  private timer: PlatformTimer;

  constructor(private readonly client: GameClient) {}

  plan({ blocking, deferred }: BattleAssets): void {
    const { renderer, vfx } = this.client;
    const models = [...new Set(deferred)].filter((assetId) => !blocking.includes(assetId));
    const orders: ModelOrder[] = [
      ...models.map((assetId) => ({
        assetId,
        deliver: (model: Object3D) => renderer.uploadObjectTextures(model),
      })),
      { assetId: CANNON_SHELL, needsFile: true, deliver: (model) => vfx.setCannonShellTemplate(model) },
      ...Object.entries(MINION_PROJECTILE_PROPS).map(([key, assetId]) => ({
        assetId,
        needsFile: true,
        deliver: (model: Object3D) => vfx.setMinionPropTemplates({ [key]: model }),
      })),
    ];
    this.jobs = [
      ...orders.map((order) => () => this.load(order)),
      ...VFX_SPRITE_KEYS.map((key) => () => renderer.uploadObjectTextures(createSpriteBillboard(key, 1))),
      ...vfx.debrisSurfaceJobs.map((paint) => async () => {
        const debris = await paint();
        if (!this.client.disposed) renderer.uploadObjectTextures(debris);
      }),
    ];
  }

  /** Does nothing before there is a plan, or if it was already called. */
  schedule(): void {
    if (this.isStarted || this.jobs.length === 0) return;
    this.isStarted = true;
    this.runNextIn(FIRST_JOB_MS);
  }

  dispose(): void {
    this.client.platform.clearTimeout(this.timer);
    this.jobs = [];
  }

  private runNextIn(delayMs: number): void {
    const job = this.jobs.shift();
    if (job) this.timer = this.client.platform.setTimeout(() => this.run(job), delayMs);
  }

  private async run(job: Job): Promise<void> {
    try {
      if (!this.client.disposed) await job();
    } catch {
      // If this fails, the asset is requested again when it is needed.
    }
    this.runNextIn(PAUSE_MS);
  }

  private async load({ assetId, needsFile, deliver }: ModelOrder): Promise<void> {
    const { scene, isFallback } = await this.client.assets.loadModelTemplate(assetId);
    if (!this.client.disposed && !(needsFile && isFallback)) deliver(scene);
  }
}
