/*
 * Samples both teams' net worth as the match runs and measures how the lead has moved since a team
 * got the baron's buff. Each step may add a sample first and then compares the current lead with
 * one from about the start of the buff.
 */
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { computeTeamNetWorth } from '#shared/view/net-worth';
import type { BaronPowerplay, GoldTimelinePoint } from '#shared/view/spectate-records';

const SAMPLE_SEC = 15;
const MOST_POINTS = 240;
const POWERPLAY_SEC = 180;
const HOLDERS = [undefined, 'blue', 'red'] as const;

/** The teams' gold over time, and how much the baron's buff has earned the team that holds it. */
export class GoldWatch {
  baronPowerplay: BaronPowerplay | null = null;
  private goldTimeline: GoldTimelinePoint[] = [];

  /** `baronTeam`: 0 for none, 1 for blue, 2 for red. */
  step(timeSec: number, heroes: readonly InterpolatedUnit[], baronTeam: number): void {
    const { goldTimeline: timeline, baronPowerplay: play } = this;
    const now = pointOf(timeSec, heroes);
    // An empty timeline counts as infinitely old, so the first step, also after a full rewind,
    // takes a sample and the search below has something to fall back on.
    const isDue = timeSec - (timeline.at(-1)?.timeSec ?? -Infinity) >= SAMPLE_SEC;
    if (isDue && timeline.push(now) > MOST_POINTS) timeline.shift();

    const team = HOLDERS[baronTeam];
    if (!team) this.baronPowerplay = null;
    else if (play?.team !== team || timeSec < play.startTimeSec) {
      this.baronPowerplay = { team, startTimeSec: timeSec, remainSec: POWERPLAY_SEC, goldDiffDelta: 0 };
    } else {
      // A sample up to 15 seconds older than the buff serves as the baseline: for a start at 100,
      // one from 90 will do.
      const before =
        timeline.find((point) => point.timeSec >= play.startTimeSec - SAMPLE_SEC) ?? timeline.at(-1)!;
      this.baronPowerplay = {
        ...play,
        remainSec: Math.max(0, POWERPLAY_SEC - (timeSec - play.startTimeSec)),
        goldDiffDelta: team === 'blue' ? now.diff - before.diff : before.diff - now.diff,
      };
    }
  }

  /** A copy that includes the current moment. */
  timelineAt(timeSec: number, heroes: readonly InterpolatedUnit[]): GoldTimelinePoint[] {
    const isStale = timeSec - (this.goldTimeline.at(-1)?.timeSec ?? -Infinity) >= 2;
    return isStale ? [...this.goldTimeline, pointOf(timeSec, heroes)] : [...this.goldTimeline];
  }

  /**
   * The power play stays; the next step restarts it if its start now lies ahead.
   */
  rewindTo(timeSec: number): void {
    this.goldTimeline = this.goldTimeline.filter((point) => point.timeSec <= timeSec);
  }
}

function pointOf(timeSec: number, heroes: readonly InterpolatedUnit[]): GoldTimelinePoint {
  const { blueGold, redGold } = computeTeamNetWorth(heroes);
  return { timeSec: Math.round(timeSec), blueGold, redGold, diff: blueGold - redGold };
}
