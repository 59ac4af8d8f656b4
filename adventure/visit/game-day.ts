import type { WorldPlayerState } from '#adventure/world/state/world-player-state';
import { economyDayKey } from '#shared/economy/economy-day';

const CHECK_SEC = 60;

/** Resets the daily bounties of worlds without a server. */
export class GameDay {
  private sinceCheckSec = CHECK_SEC;

  constructor(
    private readonly world: WorldPlayerState,
    private readonly hasServer: boolean,
  ) {}

  /** Called in every frame. */
  step(dtSec: number): void {
    this.sinceCheckSec += dtSec;
    if (this.hasServer || this.sinceCheckSec < CHECK_SEC) return;
    this.sinceCheckSec = 0;
    this.world.setRewardDay(economyDayKey(Date.now()).slice(2));
  }
}
