import { OfflineCoreTransport } from '#battle/host/offline-core-transport';
import { GameClient } from '#client/game-client/game-client';
import type { GameClientOptions } from '#client/game-client/game-client-options';
import { HeadlessPlatformAdapter } from '#client/platform/headless-adapter';
import type { SpawnHeroOptions, Unit } from '#core/model/unit';
import type { WireEvent } from '#shared/wire/event-record';

const FRAME_SEC = 1 / 30;

export interface StagedBattleOptions extends Partial<Omit<GameClientOptions, 'platform' | 'transport'>> {
  platform?: HeadlessPlatformAdapter;
  hero?: Partial<SpawnHeroOptions>;
  enemy?: Partial<SpawnHeroOptions>;
  others?: readonly SpawnHeroOptions[];
}

/**
 * A real battle view without a screen, with a real match of two heroes or more and no bots. Time only passes in
 * `play`.
 */
export class StagedBattle {
  readonly platform: HeadlessPlatformAdapter;
  readonly host: OfflineCoreTransport;
  readonly client: GameClient;
  readonly hero: Unit;
  readonly enemy: Unit;

  constructor({ hero, enemy, others = [], platform, ...view }: StagedBattleOptions = {}) {
    this.platform = platform ?? new HeadlessPlatformAdapter({ useRealClock: false });
    this.host = new OfflineCoreTransport({
      platform: this.platform,
      modeId: view.modeId,
      spectate: view.cameraMode === 'free',
      skipSpawners: true,
      localTeam: hero?.team,
      heroes: [
        { playerId: 'local_player', heroId: 'lyra', team: 'blue', ...hero },
        { playerId: 'enemy', heroId: 'vagner', team: 'red', ...enemy },
        ...others,
      ],
    });
    [this.hero, this.enemy] = this.host.world.heroes as [Unit, Unit];
    // The match has no barrier, so its heroes can act at once.
    const look = { quality: 'low', openingMeteorIntroEnabled: false } as const;
    this.client = new GameClient({ ...look, ...view, platform: this.platform, transport: this.host });
  }

  /** Use this instead of `init` if no terrain is needed. */
  async connect(): Promise<this> {
    await this.client.session.connect();
    this.client.adoptSession();
    this.play(0.2);
    return this;
  }

  play(seconds: number): void {
    for (let frame = 0; frame < Math.round(seconds / FRAME_SEC); frame++) {
      this.platform.advanceTime(1000 * FRAME_SEC);
      this.client.stepFrame(FRAME_SEC);
    }
  }

  /** Handles an event as if the match had reported it. */
  tell(event: WireEvent): void {
    this.client.session.handleDecodedEvent({ eventSeq: 0, tick: 0, event });
  }
}
