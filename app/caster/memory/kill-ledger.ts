import type { NarrativeKillOutcome } from '#app/caster/memory/narrative-memory';
import type { CasterScript } from '#app/caster/script/script';
import type { Team } from '#core/model/basics';
import type { HudSnapshot } from '#shared/view/hud-snapshot';

/** What an entry of the kill feed meant when it came. */
export interface Meaning extends Partial<NarrativeKillOutcome> {
  /** The killer's and the victim's, with this kill. */
  killStreak?: number;
  deathStreak?: number;
  /** What the two teams have taken in exchange. */
  tradeDetail?: string;
}

const TRADE = { withinSec: 28, everySec: 25 };

/** Streaks and exchanges. A call that is dropped may be tried again, so each entry is booked once and kept. */
export class KillLedger {
  /** By feed entry. */
  readonly meanings = new Map<number, Meaning>();
  private readonly killStreak = new Map<number, number>();
  private readonly deathStreak = new Map<number, number>();
  private scoredKills = 0;
  private recentMajorTakes: { timeSec: number; team: Team; label: string }[] = [];
  private lastTradeCallMatchSec = -Infinity;

  constructor(private readonly script: CasterScript) {}

  recordKill(killerId: number | undefined, victimId: number, isScored: boolean): Meaning {
    const deathStreak = (this.deathStreak.get(victimId) ?? 0) + 1;
    this.deathStreak.set(victimId, deathStreak);
    this.killStreak.delete(victimId);
    if (isScored) this.scoredKills++;
    if (killerId === undefined) return { deathStreak };
    const killStreak = (this.killStreak.get(killerId) ?? 0) + 1;
    this.killStreak.set(killerId, killStreak);
    this.deathStreak.delete(killerId);
    return { killStreak, deathStreak };
  }

  /** Casters who came late, or looked away, must not count aloud. */
  hasSeenEveryKill({ blueKills, redKills }: HudSnapshot): boolean {
    return this.scoredKills >= blueKills + redKills;
  }

  recordAndDetectResourceTrade(timeSec: number, team: Team, label: string): string | undefined {
    const takes = this.recentMajorTakes.filter((take) => timeSec - take.timeSec <= TRADE.withinSec);
    const answered = takes.find((take) => take.team !== team);
    this.recentMajorTakes = [...takes, { timeSec, team, label }];
    if (!answered || timeSec - this.lastTradeCallMatchSec < TRADE.everySec) return undefined;
    this.lastTradeCallMatchSec = timeSec;
    return this.script.words.exchange({ first: answered.label, second: label });
  }
}
