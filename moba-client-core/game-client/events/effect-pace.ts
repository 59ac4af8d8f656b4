import type { GameClient } from '#client/game-client/game-client';

const TIDY_ABOVE = 128;

/** Lets an effect show on each unit only so often, by the effects' own clock. */
export class EffectPace {
  private readonly nextAtSec = new Map<number, number>();

  constructor(
    private readonly client: GameClient,
    private readonly everySec: number,
  ) {}

  /** Counts the effect as shown when it answers true. */
  allows(unitId: number): boolean {
    const { nextAtSec } = this;
    const nowSec = this.client.vfx.stage.elapsedSec;
    if (nowSec < (nextAtSec.get(unitId) ?? 0)) return false;
    if (nextAtSec.size > TIDY_ABOVE)
      for (const [id, atSec] of nextAtSec) if (atSec <= nowSec) nextAtSec.delete(id);
    nextAtSec.set(unitId, nowSec + this.everySec);
    return true;
  }
}
