/*
 * Writes a running log of a match to standard output and gathers faults in the caster's lines.
 * Snapshots go to watch and changes of the active line to hear; the two share the speaking flag,
 * from which silences are measured. Faults are held back until conclude prints them below the
 * totals and the times in costsMs, which this class reads but does not fill.
 */
import { formatMatchClock } from '#app/battle/hud/hud-texts';
import type { CasterDirector } from '#app/caster/caster-director';
import type { ActiveCasterLine } from '#app/caster/desk/caster-line';
import type { CasterScript } from '#app/caster/script/script';
import { isWithin } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { HudSnapshot } from '#shared/view/hud-snapshot';

const REPEAT_SEC = 60;
const SHORTEST_STEM = 4;
const CUT_OFF_MS = 1200;
const UNFILLED = /undefined|null|NaN|false|，，|，。|\s[,.!]|,,|,\.|\s\s/;
const CHINESE = /\p{Script=Han}/u;
const SHOWN_REACH = 1550;

/** Prints events and lines as they occur, and collects weaknesses. */
export class Transcript {
  readonly costsMs: number[] = [];
  private readonly faults: string[] = [];
  /** The last line that began with each stem. */
  private readonly said = new Map<string, { text: string; atSec: number }>();
  private readonly calledEvents = new Set<string>();
  private lastEntryId = 0;
  private isSpeaking = false;
  private lastStartMs = -Infinity;
  private silence = { sinceSec: 0, longestSec: 0 };

  constructor(private readonly script: CasterScript) {}

  watch(hud: HudSnapshot, camera: Vec2): void {
    const { matchTimeSec: nowSec, spectateAnalytics: analytics } = hud;
    // The filter finishes before the loop moves lastEntryId, so several new entries in one
    // snapshot are all printed. Ids have to rise within the feed, or a later snapshot would print
    // some again.
    for (const entry of hud.killFeed.filter(({ id }) => id > this.lastEntryId)) {
      this.lastEntryId = entry.id;
      const marks = Object.entries(entry).flatMap(([key, value]) =>
        key.startsWith('is') && value ? key : [],
      );
      const { coreX: x, coreY: y } = entry;
      if (x !== undefined && y !== undefined && !isWithin({ x, y }, camera, SHOWN_REACH))
        marks.push('off camera');
      const gold = (analytics?.blueTotalGold ?? 0) - (analytics?.redTotalGold ?? 0);
      const deed = `${entry.killerTeam} ${entry.killerName} > ${entry.victimName} x${entry.multiKill}`;
      print(nowSec, `    * ${deed} ${marks.join(' ')} (${hud.blueKills}:${hud.redKills}, gold ${gold})`);
    }
    // While a line is active, the start moves along with the clock. If the last such snapshot is
    // at 100 s and nobody has spoken by 112 s, the silence is 12 s.
    if (this.isSpeaking) this.silence.sinceSec = nowSec;
    this.silence.longestSec = Math.max(this.silence.longestSec, nowSec - this.silence.sinceSec);
  }

  hear(line: ActiveCasterLine | null, nowSec: number): void {
    this.isSpeaking = line !== null;
    if (!line) return;
    const { text, eventId, startedAtMs } = line;
    // Starts at 5000 and 5900 ms are 900 ms apart, which is a fault. The same line passed twice
    // would be 0 ms apart, so callers pass each line once. The initial -Infinity exempts the first
    // line.
    if (startedAtMs - this.lastStartMs < CUT_OFF_MS)
      this.fault(nowSec, `cut the line before it short: ${text}`);
    this.lastStartMs = startedAtMs;
    // Printed later, so that it is not counted as the desk's processor time.
    setImmediate(print, nowSec, `${line.casterName}: ${text}`);
    if (UNFILLED.test(text)) this.fault(nowSec, `unfilled slot: ${text}`);
    if (this.script.locale !== 'zh-CN' && CHINESE.test(text + line.casterName))
      this.fault(nowSec, `not in English: ${text}`);
    // A line that differs only in names and numbers counts as a repetition.
    const begins = this.script.lineStem(text);
    // A very short stem would group unrelated lines, so the whole text is compared instead.
    const stem = begins.length < SHORTEST_STEM ? text : begins;
    const before = this.said.get(stem);
    if (before && nowSec - before.atSec < REPEAT_SEC) {
      this.fault(nowSec, `again after ${Math.round(nowSec - before.atSec)} s: ${text} | ${before.text}`);
    }
    if (eventId && this.calledEvents.has(eventId)) this.fault(nowSec, `called twice: ${eventId}`);
    // Stored after the check, even when it found a fault, so the next gap counts from this line.
    this.said.set(stem, { text, atSec: nowSec });
    if (eventId) this.calledEvents.add(eventId);
  }

  conclude({ sessionLogger }: CasterDirector): void {
    const { totalShown, droppedByReason, casterCounts } = sessionLogger.buildSummary();
    const meanMs = this.costsMs.reduce((sum, ms) => sum + ms, 0) / this.costsMs.length;
    const sorted = this.costsMs.toSorted((a, b) => a - b);
    // Picks by rank: with 200 costs, a share of 0.5 reads index 100. Without costs the result is
    // 0.
    const within = (share: number) => (sorted[Math.floor(share * sorted.length)] ?? 0).toFixed(2);
    const summary = [
      `\n${totalShown} lines ${JSON.stringify(casterCounts)}, dropped ${JSON.stringify(droppedByReason)}`,
      `longest silence ${this.silence.longestSec.toFixed(0)} s, a snapshot: mean ${meanMs.toFixed(2)} ms, half within ${within(0.5)} ms, 95 % within ${within(0.95)} ms`,
      ...(this.faults.length > 0 ? this.faults : ['no faults']),
    ];
    process.stdout.write(`${summary.join('\n')}\n`);
  }

  private fault(nowSec: number, what: string): void {
    this.faults.push(`${formatMatchClock(Math.floor(nowSec))} ${what}`);
  }
}

function print(nowSec: number, text: string): void {
  process.stdout.write(`${formatMatchClock(Math.floor(nowSec))} ${text}\n`);
}
