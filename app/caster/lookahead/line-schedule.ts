/*
 * Holds lines with a planned match time and hands them to playback when that time comes. On each
 * dispatch, lines that have become unusable are dropped, the camera is updated, and at most the
 * first line is played, either into silence or by interrupting a less important one. The list is
 * kept sorted by due time, which the checks on its first element depend on. Shots belong to the
 * storyboard and are released once no remaining line needs them.
 */
import { VICTORY_KEY } from '#app/caster/calls/headline-keys';
import type { CasterDirector } from '#app/caster/caster-director';
import type { CasterQueuedLine, DropReason } from '#app/caster/desk/caster-line';
import { lineExposureSec } from '#app/caster/desk/line-playback';
import type { PlayTeam } from '#core/model/basics';

/**
 * Makes the plan mandatory, so the due time can be read without a check.
 */
export type CasterScheduledLine = CasterQueuedLine & Required<Pick<CasterQueuedLine, 'planned'>>;

const SMALL_TALK = 2;
const MINOR = 3;

/**
 * The lines planned ahead for a delayed broadcast, until they are due. They take turns with the lines of the
 * queue.
 */
export class LineSchedule {
  /** In the order in which they are due. */
  lines: CasterScheduledLine[] = [];

  constructor(private readonly desk: CasterDirector) {}

  add(lines: readonly CasterScheduledLine[]): void {
    // The sort is stable: lines due at the same time stay in the order in which they were added.
    this.lines = [...this.lines, ...lines].sort((a, b) => a.planned.atMatchSec - b.planned.atMatchSec);
  }

  /** Removes small talk that would overlap with the lines for an event. */
  clearRoomFrom(fromSec: number): void {
    // Speech lasts real seconds, so the playback rate converts it to match time: a line at 100
    // with an exposure of 3 seconds ends at 106 at double speed.
    const endOf = ({ planned }: CasterScheduledLine) =>
      planned.atMatchSec + this.desk.playbackRate * lineExposureSec(planned.audioDurationSec);
    this.lines = this.lines.filter((line) => line.priority > SMALL_TALK || endOf(line) <= fromSec - 0.15);
  }

  isDueWithin(seconds: number): boolean {
    // An empty schedule counts as infinitely far away, so the answer is false.
    return (this.lines[0]?.planned.atMatchSec ?? Infinity) - this.desk.state.lastMatchTimeSec <= seconds;
  }

  /** Clears the schedule and returns the lines that were written for the victory of this team. */
  takeVictoryLines(winner: PlayTeam): CasterScheduledLine[] {
    const lines = this.lines.filter(({ planned }) => planned.winner === winner);
    this.lines = [];
    return lines;
  }

  dispatchDueLookaheadLines(): void {
    const { desk } = this;
    const { latest: moment, foresight } = desk.state;
    if (!moment || !foresight.enabled || !desk.canBroadcast()) return;
    const { nowSec } = moment;
    // Works on a reversed copy, since dropping a line replaces `this.lines`. Lines more than a
    // quarter of a second before their time are not examined yet.
    for (const line of this.lines.toReversed()) {
      if (nowSec < line.planned.atMatchSec - 0.25) continue;
      const reason = desk.queue.reasonToDrop(line);
      // An outdated planned line gets a reason of its own, which keeps it apart from outdated
      // lines of the queue in the log.
      if (reason) this.dropScheduledLine(line, reason === 'stale_age' ? 'late_lookahead' : reason);
    }
    desk.storyboard.driveUnifiedStoryboardCamera(moment);
    const fights = desk.storyboard.fightShotsAt(nowSec);
    // While fights are being shown, a line of minor priority or below must belong to one of their
    // shots; more important lines are exempt. Shots are compared by identity, so a copy would not
    // match.
    const isElsewhere = ({ priority, planned }: CasterScheduledLine) =>
      priority <= MINOR && fights.length > 0 && !fights.some((shot) => shot === planned.shot);
    // Ends because each drop removes the first line.
    while (this.isDueWithin(0.6) && isElsewhere(this.lines[0]!))
      this.dropScheduledLine(this.lines[0]!, 'moved_off_camera');

    const [line] = this.lines;
    // A victory line is not played from here; it waits until `takeVictoryLines` collects it.
    if (!line || !this.isDueWithin(0) || line.headlineKey === VICTORY_KEY) return;
    if (!line.headlineKey && desk.queue.repeatedComment(line.text))
      this.dropScheduledLine(line, 'invalidated');
    else if (!desk.playback.busy || this.cutsIn(line, nowSec)) this.playScheduledLineNow(line);
  }

  private cutsIn({ priority }: CasterScheduledLine, nowSec: number): boolean {
    const { current, activeLine, activeEndSec } = this.desk.playback;
    const onAir = this.desk.state.recentTranscript.at(-1);
    // A headline on air is never interrupted.
    if (!current || !activeLine || !onAir || current.headlineKey) return false;
    // The line on air first gets time to be heard: 1650 ms, or 400 ms if the new one has priority
    // 5 or more.
    if ((nowSec - onAir.startedAtMatchSec) * 1000 < (priority >= 5 ? 400 : 1650)) return false;
    if (priority > MINOR) return current.priority <= MINOR;
    // A minor line interrupts only small talk, and only with more than 0.35 s of it left;
    // otherwise waiting is shorter than the cut is worth.
    return priority === MINOR && current.priority <= SMALL_TALK && activeEndSec - nowSec > 0.35;
  }

  private playScheduledLineNow(line: CasterScheduledLine): void {
    const { playback, state, storyboard } = this.desk;
    // Relies on the line being the first one, as it is when dispatched.
    this.lines.shift();
    if (playback.current) playback.stopCurrentPlaybackOnly();
    if (line.headlineKey) state.headlines.set(line.headlineKey, 'pending');
    playback.prepare(line);
    // The camera could not move in advance for a line that interrupted another one.
    if (line.planned.shot && state.latest) storyboard.driveUnifiedStoryboardCamera(state.latest);
  }

  private dropScheduledLine(line: CasterScheduledLine, reason: DropReason): void {
    const { queue, playback, storyboard } = this.desk;
    const { shot } = line.planned;
    // Removed before the shot is checked, or the line itself would count as still needing it.
    this.lines = this.lines.filter((other) => other !== line);
    queue.drop(line, reason);
    const isNeeded = [playback.current, ...this.lines].some((other) => other?.planned?.shot === shot);
    if (shot && !isNeeded) storyboard.release(shot);
  }
}
