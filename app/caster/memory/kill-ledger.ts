import type { NarrativeKillOutcome } from '#app/caster/memory/narrative-memory';
import type { CasterScript } from '#app/caster/script/script';
import type { Team } from '#core/model/basics';
import type { HudSnapshot } from '#shared/view/hud-snapshot';

/** What an entry of the kill feed meant at the time it appeared. */
export interface Meaning extends Partial<NarrativeKillOutcome> {
  /** Kill streak of the killer and death streak of the victim, including this kill. */
  killStreak?: number;
  deathStreak?: number;
  /** Text about what both teams have just taken from each other. */
  tradeDetail?: string;
}

const TRADE = { withinSec: 28, everySec: 25 };

/**
 * Counts streaks and exchanges. Each entry is counted once and its meaning is kept, because an announcement
 * that was dropped may be tried again.
 */
export class KillLedger {
  /** By id of the feed entry. */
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

  /** Casters who missed a kill would give wrong numbers. */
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
