/*
 * Keeps a bounded list of highlights and decides whether a reported one is new, a repeat or the
 * growth of a streak. Repeats are dropped, a further kill is merged into the hero's earlier one,
 * and the rest is appended with an id and a replay window. Only an append can push out an older
 * entry.
 */
import type { Vec2 } from '#core/model/basics';
import type { HighlightKind, HighlightMoment } from '#shared/view/spectate-records';

export type HighlightInput = Vec2 &
  Omit<HighlightMoment, 'id' | 'startSec' | 'endSec' | 'focusCoreX' | 'focusCoreY'> & {
    /** When the first of two kills was, which may have been no highlight. */
    begunSec?: number;
  };

const KILL_KINDS: readonly HighlightKind[] = ['first_blood', 'solo_kill', 'multi_kill'];
export const WINDOW = { beforeSec: 6, afterSec: 4, afterStreakSec: 4.5 };
const STREAK_SEC = 10.5;
const DUPLICATE_SEC = 1.2;
const KEPT = { most: 40, newest: 5, skills: 4 };

/**
 * The highlights of a match in the order of their recording. A highlight that grows is replaced by a new
 * record.
 */
export class HighlightReel {
  readonly moments: HighlightMoment[] = [];
  private nextSeq = 1;

  recordHighlightMoment({ x: focusCoreX, y: focusCoreY, begunSec, ...input }: HighlightInput): void {
    const { moments } = this;
    const { kind, timeSec, focusHeroId } = input;
    const own = moments.filter((moment) => moment.focusHeroId === focusHeroId);
    // Stays empty for fights and other kinds, so these pass the streak check below.
    const kills = KILL_KINDS.includes(kind) ? own.filter((moment) => KILL_KINDS.includes(moment.kind)) : [];
    // After a jump back in time, the kills of a streak are reported again.
    if (
      kills.some(
        (streak) =>
          streak.multiKill > input.multiKill && timeSec >= streak.startSec && timeSec <= streak.timeSec,
      )
    )
      return;

    // Looks both ways in time, so a streak told again after a rewind finds its own record and
    // merges with it.
    const begun =
      kind === 'multi_kill' && focusHeroId
        ? kills.findLast((moment) => Math.abs(moment.timeSec - timeSec) <= STREAK_SEC)
        : undefined;
    if (begun) {
      // Replacing in place keeps the id, the start and the order: kills at 300 and 308 give a
      // window from 294 to 312.5.
      moments[moments.indexOf(begun)] = { ...grown(begun, input), focusCoreX, focusCoreY };
      return;
    }
    if (own.some((moment) => moment.kind === kind && Math.abs(moment.timeSec - timeSec) <= DUPLICATE_SEC))
      return;
    moments.push({
      ...input,
      id: `hl_${this.nextSeq++}_${Math.round(timeSec)}`,
      timeSec: tenths(timeSec),
      startSec: tenths(Math.max(0, (begunSec ?? timeSec) - WINDOW.beforeSec)),
      endSec: tenths(timeSec + WINDOW.afterSec),
      focusCoreX,
      focusCoreY,
    });
    if (moments.length <= KEPT.most) return;
    // With 41 entries the first 36 compete, and the oldest of the lowest scores goes. The newest
    // five are exempt, or a weak new highlight would vanish at once.
    const scores = moments.slice(0, -KEPT.newest).map(({ score }) => score);
    moments.splice(scores.indexOf(Math.min(...scores)), 1);
  }

  /** Follows the kill. Whoever had help has no solo kill. */
  noteAssist(killerId: number, timeSec: number): void {
    const last = this.moments.at(-1);
    const isOfKill = last?.focusHeroId === killerId && Math.abs(timeSec - last.timeSec) <= DUPLICATE_SEC;
    if (isOfKill && last.kind === 'solo_kill') this.moments.pop();
  }
}

function grown(begun: HighlightMoment, input: Omit<HighlightInput, 'x' | 'y'>): HighlightMoment {
  const { kind, timeSec, titleZh, titleEn, summaryZh, summaryEn, facts } = input;
  // Skills of earlier kills come first, so they survive the limit of four.
  const skills = new Set([...(begun.facts?.skillsUsed ?? []), ...(facts?.skillsUsed ?? [])]);
  return {
    ...begun,
    kind,
    timeSec,
    titleZh,
    titleEn,
    summaryZh,
    summaryEn,
    endSec: Math.max(begun.endSec, timeSec + WINDOW.afterStreakSec),
    multiKill: Math.max(begun.multiKill, input.multiKill),
    goldSwing: Math.max(begun.goldSwing, input.goldSwing),
    score: Math.max(begun.score, input.score),
    facts: facts ? { ...facts, skillsUsed: [...skills].slice(0, KEPT.skills) } : begun.facts,
  };
}

function tenths(seconds: number): number {
  return Math.round(seconds * 10) / 10;
}
