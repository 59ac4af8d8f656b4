import type { GameClient } from '#client/game-client/game-client';

const TIDY_ABOVE = 128;

/** Limits how often an effect is shown on each unit, in the effects' own time. */
export class EffectPace {
  private readonly nextAtSec = new Map<number, number>();

  constructor(
    private readonly client: GameClient,
    private readonly everySec: number,
  ) {}

  /** If it returns true, the effect counts as shown. */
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
