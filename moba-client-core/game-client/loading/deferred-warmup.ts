import type { Object3D } from 'three';
import type { GameClient } from '#client/game-client/game-client';
import type { BattleAssets } from '#client/game-client/loading/battle-assets';
import { MINION_PROJECTILE_PROPS } from '#core/content/catalogs/minion-skins';
import type { PlatformTimer } from '#shared/platform/platform-adapter';

const FIRST_JOB_MS = 4500;
const PAUSE_MS = 350;
const CANNON_SHELL = 'prop_cannon_shell';

interface Job {
  assetId: string;
  /** A shot without a model is drawn as a comet, which is better than a substitute figure. */
  needsFile?: boolean;
  deliver(model: Object3D): void;
}

/** Loads what the first minute does not need while the match runs: one model at a time, so that no frame notices. */
export class DeferredWarmup {
  private jobs: Job[] = [];
  private isStarted = false;
  private timer: PlatformTimer;

  constructor(private readonly client: GameClient) {}

  plan({ blocking, deferred }: BattleAssets): void {
    const { renderer, vfx } = this.client;
    const models = [...new Set(deferred)].filter((assetId) => !blocking.includes(assetId));
    this.jobs = [
      ...models.map(
        (assetId): Job => ({ assetId, deliver: (model) => renderer.uploadObjectTextures(model) }),
      ),
      { assetId: CANNON_SHELL, needsFile: true, deliver: (model) => vfx.setCannonShellTemplate(model) },
      ...Object.entries(MINION_PROJECTILE_PROPS).map(
        ([key, assetId]): Job => ({
          assetId,
          needsFile: true,
          deliver: (model) => vfx.setMinionPropTemplates({ [key]: model }),
        }),
      ),
    ];
  }

  /** Does nothing before there is a plan, and nothing a second time. */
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

  private async run({ assetId, needsFile, deliver }: Job): Promise<void> {
    try {
      const { scene, isFallback } = await this.client.assets.loadModelTemplate(assetId);
      if (!this.client.disposed && !(needsFile && isFallback)) deliver(scene);
    } catch {
      // Whoever needs the model will ask for it again.
    }
    this.runNextIn(PAUSE_MS);
  }
}
