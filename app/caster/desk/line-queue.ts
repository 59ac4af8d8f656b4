import type { CasterDirector } from '#app/caster/caster-director';
import type { CasterLineDraft, CasterQueuedLine, DropReason } from '#app/caster/desk/caster-line';

const ON_CAMERA_REACH = 1550;
/** How long a headline's wording is avoided, and how long other lines are not said again. */
const HEARD_SEC = { headline: 60, comment: 300 };
/** Which flaw of a line is named first, when its turn comes and when its voice has arrived. */
const FLAWS = {
  chosen: ['stale_age', 'invalidated', 'moved_off_camera'],
  voiced: ['moved_off_camera', 'stale_age', 'invalidated'],
} as const satisfies Record<string, readonly DropReason[]>;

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
    const lines = drafts.map((draft) => ({ ...stamp, ...draft }));
    const [first] = lines;
    if (!first || !desk.canBroadcast()) {
      for (const { headlineKey } of lines) desk.releasePendingHeadline(headlineKey);
      return;
    }
    if (first.headlineKey) {
      this.waiting = this.waiting.filter(({ headlineKey }) => headlineKey);
      if (this.cutsIn(first)) playback.stopCurrentPlaybackOnly();
    } else if (!this.isOpen) return;

    // A kill overtakes other news, but without the line that says what it means.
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

  reasonToDrop(line: CasterQueuedLine, stage: keyof typeof FLAWS = 'chosen'): DropReason | undefined {
    const { latest, lastMatchTimeSec } = this.desk.state;
    const { requiresOnCamera: place } = line;
    const has = {
      stale_age: lastMatchTimeSec * 1000 - line.enqueuedAtMatchMs > line.maxAgeMs,
      invalidated: latest && line.stillValid?.(latest) === false,
      moved_off_camera: place && latest?.isOnCamera(place, place.maxDist ?? ON_CAMERA_REACH) === false,
    };
    return FLAWS[stage].find((flaw) => has[flaw]);
  }

  drop(
    { headlineKey, eventId = headlineKey, source, casterId, text, planned }: CasterQueuedLine,
    reason: DropReason,
  ): void {
    const { desk } = this;
    desk.releasePendingHeadline(headlineKey);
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

  /** Whether the same text was recently used, possibly with another hero, place or number. */
  repeatedComment(text: string): boolean {
    const { spoken, discourse, lastMatchTimeSec: nowSec } = this.desk.state;
    const nameless = this.maskHeroes(text);
    const saidSec = spoken.get(this.desk.script.normalizeLineText(nameless)) ?? -Infinity;
    return (
      nowSec - saidSec < HEARD_SEC.comment || discourse.hasRecentTemplate(nameless, nowSec, HEARD_SEC.comment)
    );
  }

  /** Picks a text for a headline, which must be said even if every wording was heard before. */
  pickUnheard(poolKey: string, lines: readonly string[], seed: number): string {
    return this.freshAlternative(this.desk.state.discourse.pick(poolKey, lines, seed), lines);
  }

  /** The text, or the first alternative if it repeats a recent line but for its heroes and numbers. */
  freshAlternative(text: string, alternatives: readonly string[]): string {
    const { recentTranscript, lastMatchTimeSec: nowSec } = this.desk.state;
    const aired = recentTranscript.filter(
      ({ startedAtMatchSec }) => nowSec - startedAtMatchSec <= HEARD_SEC.headline,
    );
    const waiting = this.waiting.filter(({ headlineKey }) => headlineKey);
    const keyOf = (line: string) =>
      this.desk.script.normalizeLineText(this.maskHeroes(line, 'X').replace(/\d+/g, '0'));
    const taken = new Set([...aired, ...waiting].map((line) => keyOf(line.text)));
    return [text, ...alternatives].find((line) => !taken.has(keyOf(line))) ?? text;
  }

  maskHeroes(text: string, mask = ''): string {
    const { latest } = this.desk.state;
    const names = latest ? latest.roster.map((hero) => latest.nameOf(hero)) : [];
    // A longer name may contain a shorter one.
    return names
      .sort((a, b) => b.length - a.length)
      .reduce((masked, name) => masked.replaceAll(name, mask), text);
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
