/*
 * Folds hits and kills into one running record and turns it into a summary when asked. Recording
 * opens a fight if none is running or the last one has gone quiet; `step` closes it, hands the
 * summary to `onEnd` and later drops the finished one. `step` must therefore run regularly: a hit
 * that finds a quiet fight replaces it without a report. `shownAt` only reads.
 */
import type { Team } from '#core/model/basics';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { computeTeamNetWorth, knowsGoldOf } from '#shared/view/net-worth';
import type { TeamfightHeroRow, TeamfightSummary } from '#shared/view/spectate-records';

/** A fight ends after this long without a hit, and is shown for a while longer. */
const QUIET_SEC = 6;
/**
 * Counted from the moment `step` closes the fight, so a result stays until about 6 + 8.5 = 14.5 s
 * after the last hit.
 */
const SHOWN_SEC = 8.5;
const MOST_ROWS = 10;

interface TeamfightRecord {
  startTimeSec: number;
  lastEventSec: number;
  startGoldDiff: number | undefined;
  blueKills: number;
  redKills: number;
  participants: Map<number, { damage: number; kills: number }>;
}

/** Groups the hits between heroes into fights. */
export class Teamfights {
  private active: TeamfightRecord | null = null;
  private lastFinished: { summary: TeamfightSummary; endedAtSec: number } | null = null;

  constructor(
    private readonly heroes: () => readonly InterpolatedUnit[],
    private readonly onEnd: (summary: TeamfightSummary, lastEventSec: number) => void,
  ) {}

  recordTeamfightDamage(timeSec: number, sourceId: number, targetId: number, amount: number): void {
    const fight = this.fightAt(timeSec);
    // `join` returns the object stored in the map, so adding to it updates the record. The target
    // joins as well, but damage is credited to the source alone.
    join(fight, sourceId).damage += amount;
    join(fight, targetId);
  }

  recordTeamfightKill(timeSec: number, killerId: number, victimId: number, killerTeam: Team): void {
    const fight = this.fightAt(timeSec);
    // Without a positive killer id nobody is credited, yet the victim still joins and the kill
    // still counts for the killer's team.
    if (killerId > 0) join(fight, killerId).kills++;
    join(fight, victimId);
    if (killerTeam !== 'neutral') fight[`${killerTeam}Kills`]++;
  }

  step(timeSec: number): void {
    const { active } = this;
    if (active && timeSec - active.lastEventSec > QUIET_SEC) {
      // Must come before `active` is cleared, because the summary is built from it. A fight too
      // small for a summary ends silently and leaves the previous result in place.
      const summary = this.buildTeamfightSummary(timeSec, false);
      this.active = null;
      if (summary) {
        this.lastFinished = { summary, endedAtSec: timeSec };
        this.onEnd(summary, active.lastEventSec);
      }
    }
    if (this.lastFinished && timeSec - this.lastFinished.endedAtSec > SHOWN_SEC) this.lastFinished = null;
  }

  /** The current fight, or else the one that has just ended. */
  shownAt(timeSec: number): TeamfightSummary | null {
    // While a new fight is still too small to count, the summary is null and the finished one
    // stays visible.
    return this.buildTeamfightSummary(timeSec, true) ?? this.lastFinished?.summary ?? null;
  }

  forget(): void {
    this.active = this.lastFinished = null;
  }

  private fightAt(timeSec: number): TeamfightRecord {
    const isOver = !this.active || timeSec - this.active.lastEventSec > QUIET_SEC;
    if (isOver) {
      this.active = {
        startTimeSec: timeSec,
        lastEventSec: timeSec,
        startGoldDiff: goldDiffOf(this.heroes()),
        blueKills: 0,
        redKills: 0,
        participants: new Map(),
      };
    }
    this.active!.lastEventSec = timeSec;
    return this.active!;
  }

  /** Returns null for a duel between two heroes. */
  private buildTeamfightSummary(timeSec: number, active: boolean): TeamfightSummary | null {
    if (!this.active) return null;
    const { startTimeSec, lastEventSec, startGoldDiff, blueKills, redKills, participants } = this.active;
    // Two participants with one kill give nothing; two with two kills, or three with none, give a
    // summary.
    if (participants.size < 3 && blueKills + redKills < 2) return null;
    const heroes = this.heroes();
    const rows = heroes.flatMap(({ id, heroId = '', name, team, alive }): TeamfightHeroRow[] => {
      const part = team !== 'neutral' && participants.get(id);
      return part
        ? [{ entityId: id, heroId, name, team, alive, kills: part.kills, damage: Math.round(part.damage) }]
        : [];
    });
    const goldDiff = goldDiffOf(heroes);
    // Adds up the rounded damage of all rows, before the list is cut to ten, so a side's total can
    // exceed what the shown rows add up to.
    const damageOf = (side: Team) =>
      rows.reduce((sum, { team, damage }) => sum + (team === side ? damage : 0), 0);
    // A finished fight is measured to its last hit, leaving out the quiet wait: from 100 s with a
    // last hit at 112.4 s it lasts 12 s, even if `step` closes it at 118.5 s.
    return {
      active,
      startTimeSec,
      durationSec: Math.max(1, Math.round((active ? timeSec : lastEventSec) - startTimeSec)),
      blueKills,
      redKills,
      blueDamage: damageOf('blue'),
      redDamage: damageOf('red'),
      goldSwing: goldDiff === undefined || startGoldDiff === undefined ? 0 : goldDiff - startGoldDiff,
      heroes: rows.sort((a, b) => b.damage - a.damage).slice(0, MOST_ROWS),
    };
  }
}

function join({ participants }: TeamfightRecord, id: number): { damage: number; kills: number } {
  const part = participants.get(id) ?? { damage: 0, kills: 0 };
  participants.set(id, part);
  return part;
}

/**
 * Undefined if the gold of one team is unknown. Then only its items could be compared, and those that its heroes
 * show when they appear would look like a swing.
 */
function goldDiffOf(heroes: readonly InterpolatedUnit[]): number | undefined {
  if (!knowsGoldOf(heroes)) return undefined;
  const { blueGold, redGold } = computeTeamNetWorth(heroes);
  // Positive when blue is ahead, so a positive swing means that blue gained on red.
  return blueGold - redGold;
}
