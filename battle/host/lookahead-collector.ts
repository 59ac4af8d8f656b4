import type { LookaheadBeat } from '#battle/host/lookahead-beat';
import type { MatchEvent } from '#core/model/match-events';
import type { SeatRole } from '#core/model/systems';
import type { World } from '#core/model/world-api';

export interface LookaheadOptions {
  matchId?: string;
  displayTimeSec?: number;
  delaySec?: number;
  prerollDone?: boolean;
  roleResolver?: (unitId: number) => SeatRole | undefined;
}

/** Condenses what a match does ahead of its delayed broadcast. */
export class LookaheadBeatCollector {
  matchId = 'local';

  reset(matchId = this.matchId): void {
    this.matchId = matchId;
  }

  ingestTick(
    _world: World,
    _events: readonly MatchEvent[],
    _options: LookaheadOptions = {},
  ): LookaheadBeat | undefined {
    return undefined;
  }
}
