import type { CasterDirector } from '#app/caster/caster-director';
import type { CasterLineDraft, CasterQueuedLine, DropReason } from '#app/caster/desk/caster-line';
import { bestOf } from '#app/caster/facts/ranking';
import { HEARD_SEC } from '#app/caster/memory/discourse-memory';

const ON_CAMERA_REACH = 1550;
/** A line that has just started cannot be interrupted and would delay a planned one. */
const PLANNED_LINE_ROOM_SEC = 2;

/**
 * The waiting lines: decides which ones are accepted, which interrupt others, and which are outdated when
 * their turn comes.
 */
export class LineQueue {
  /** In the order in which they will be said. */
  waiting: CasterQueuedLine[] = [];

  constructor(private readonly desk: CasterDirector) {}

  /** Whether lines without a headline are accepted at the moment. */
  get isOpen(): boolean {
    return !this.desk.playback.busy && !this.waiting.some(({ headlineKey }) => headlineKey);
  }

  enqueueSequence(drafts: readonly CasterLineDraft[]): void {
    const { desk } = this;
    const { playback } = desk;
    const stamp = { enqueuedAtMatchMs: desk.state.lastMatchTimeSec * 1000, enqueuedWallMs: desk.wallMs };
    const lines = drafts.map((draft, turn) => ({ ...stamp, ...draft, answers: drafts[turn - 1]?.key }));
    const [first] = lines;
    if (!first || !desk.canBroadcast()) {
      for (const { headlineKey } of lines) desk.releasePendingHeadline(headlineKey);
      return;
    }
    if (first.headlineKey) {
      this.waiting = this.waiting.filter(({ headlineKey }) => headlineKey);
      if (this.cutsIn(first)) playback.stopCurrentPlaybackOnly();
    } else if (!this.isOpen) return;

    const firstOther = first.kill ? this.waiting.findIndex(({ kill }) => !kill) : -1;
    if (firstOther >= 0) this.waiting.splice(firstOther, 0, first);
    else this.waiting.push(...lines);
    for (const line of lines) playback.prefetch(line);
    this.pumpNext();
  }

  pumpNext(): void {
    const { desk } = this;
    const { playback } = desk;
    if (playback.busy) return;
    while (desk.canBroadcast() && this.waiting.length > 0) {
      if (!this.waiting[0]!.headlineKey && desk.schedule.isPlayDueWithin(PLANNED_LINE_ROOM_SEC)) break;
      const line = this.waiting.shift()!;
      const reason = this.reasonToDrop(line);
      if (reason) {
        this.drop(line, reason);
        continue;
      }
      const text = this.wordsOf(line);
      if (text && (line.headlineKey || !this.repeatedComment(text))) {
        playback.prepare({ ...line, text });
        return;
      }
      desk.releasePendingHeadline(line.headlineKey);
      this.forgetAnswersTo(line);
    }
    desk.onLineChange(null);
  }

  /** Fixes the text of the next line, so that its voice can be requested in advance. */
  settleHead(): CasterQueuedLine | undefined {
    const [head] = this.waiting;
    const text = head?.buildText && this.wordsOf(head);
    if (text) this.waiting[0] = { ...head, text, buildText: undefined };
    return this.waiting[0];
  }

  reasonToDrop(line: CasterQueuedLine): DropReason | undefined {
    const { latest, lastMatchTimeSec } = this.desk.state;
    const { requiresOnCamera: place } = line;
    if (lastMatchTimeSec * 1000 - line.enqueuedAtMatchMs > line.maxAgeMs) return 'stale_age';
    if (!latest) return undefined;
    if (line.stillValid?.(latest) === false) return 'invalidated';
    return place && !latest.isOnCamera(place, place.maxDist ?? ON_CAMERA_REACH)
      ? 'moved_off_camera'
      : undefined;
  }

  drop(
    { key, headlineKey, eventId = headlineKey, source, casterId, text, planned }: CasterQueuedLine,
    reason: DropReason,
  ): void {
    const { desk } = this;
    desk.releasePendingHeadline(headlineKey);
    this.forgetAnswersTo({ key });
    desk.sessionLogger.logLineDropped({
      pipeline: planned ? 'lookahead' : 'realtime',
      source: source ?? 'fallback',
      casterId,
      text,
      reason,
      matchSec: desk.state.lastMatchTimeSec,
      eventId,
      epoch: desk.playbackEpoch,
    });
  }

  /** Call it for a line that viewers have not heard, or only in part. */
  forgetAnswersTo({ key }: Pick<CasterQueuedLine, 'key'>): void {
    const answer = this.waiting.find(({ answers }) => answers === key);
    if (!answer) return;
    this.waiting = this.waiting.filter((line) => line !== answer);
    this.forgetAnswersTo(answer);
  }

  /** Whether the same text was recently used, possibly with another hero, place or number. */
  repeatedComment(text: string): boolean {
    const { spoken, discourse, lastMatchTimeSec: nowSec } = this.desk.state;
    const saidSec = spoken.get(this.desk.script.normalizeLineText(text)) ?? -Infinity;
    return nowSec - saidSec < HEARD_SEC || discourse.hasRecentTemplate(text, nowSec, HEARD_SEC);
  }

  /** Picks a text for a headline, which must be said even if every wording was heard before. */
  pickUnheard(poolKey: string, lines: readonly string[], seed: number): string {
    return this.freshAlternative(this.desk.state.discourse.pick(poolKey, lines, seed), lines);
  }

  /** The first version that is not a repetition, otherwise the one used longest ago. */
  freshAlternative(text: string, alternatives: readonly string[]): string {
    const { discourse } = this.desk.state;
    const lines = [text, ...alternatives];
    const fresh = lines.find((line) => !this.repeatedComment(line));
    return fresh ?? bestOf(lines, (line) => -discourse.lastHeardSec(line)) ?? text;
  }

  private wordsOf({ buildText, text }: CasterQueuedLine): string | undefined {
    const { latest } = this.desk.state;
    return (buildText && latest ? buildText(latest) : text)?.trim();
  }

  /** A headline never interrupts another headline, or a line that is about to end. */
  private cutsIn({ kill, priority }: CasterQueuedLine): boolean {
    const { current, activeLine } = this.desk.playback;
    if (!current || current.headlineKey) return false;
    const elapsedMs = activeLine ? this.desk.wallMs - activeLine.startedAtMs : Infinity;
    const remainingMs = activeLine ? activeLine.durationMs - elapsedMs : Infinity;
    const isColour = current.priority <= 2;
    const isAsWeighty = priority >= current.priority;
    if (kill === 'first') return remainingMs > 750;
    if (isColour && kill) return remainingMs > 1250;
    if (isColour && priority >= 4) return remainingMs > 900 && elapsedMs >= 500;
    if (isColour && isAsWeighty) return remainingMs > 1250 && elapsedMs >= 700;
    return isAsWeighty && remainingMs > 2400;
  }
}
