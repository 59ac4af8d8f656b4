/*
 * Collects entries about a commentary session in a buffer, posts them in batches and keeps running
 * totals for a closing summary. A session opens with an explicit start, or by itself when a model
 * call or a shown line arrives first; drops before that are ignored. Entries pass through one
 * private method that stamps them and flushes a full buffer, while a timer flushes the rest.
 * Ending aborts a shared signal, which stops the timer and the page listener and makes later
 * logging calls return early, and then sends the summary as a beacon.
 */
import { formatCasterClock } from '#app/caster/facts/wording';
import { LLM_SOURCE } from '#app/caster/language-model/caster-request';
import { goldDifference, rounded } from '#app/caster/log/game-state';
import type { CasterMatchContext, DroppedLine, LlmCall, ShownLine } from '#app/caster/log/log-entries';
import type { HudSnapshot } from '#shared/view/hud-snapshot';

interface DeskSettings {
  style: string;
  voiceEnabled: boolean;
  localLlmOnline: boolean;
}

/**
 * A flush starts at 12 entries or after 3 seconds, whichever comes first. One request carries at
 * most 80 entries, and three failures in a row stop the sending.
 */
const FLUSH = { everyMs: 3000, atEntries: 12, mostEntries: 80, mostFailures: 3 };
const JSON_TYPE = 'application/json';

/**
 * Sends the local AI service what was said, dropped and requested, in small batches, as long as the service
 * responds.
 */
export class CasterSessionLogger {
  currentSessionId = '';
  private ctx: CasterMatchContext | undefined;
  private startedAtWallMs = 0;
  /**
   * Both the marker for the end of the session and the means of cleaning up: what is tied to its
   * signal goes away with the abort. An abort cannot be undone, so a new session needs a new
   * logger.
   */
  private readonly life = new AbortController();
  private consecutiveFailures = 0;
  private buffer: Record<string, unknown>[] = [];
  /**
   * Stays undefined until the first line is shown, which therefore has no gap.
   */
  private lastShownWallMs: number | undefined;
  private readonly gapsSec: number[] = [];
  private readonly driftsSec: number[] = [];
  private readonly latenciesMs: number[] = [];
  private readonly counts = {
    totalShown: 0,
    llmShown: 0,
    fallbackShown: 0,
    totalDropped: 0,
    llmCalls: 0,
    droppedByReason: {} as Record<string, number>,
    casterCounts: { xuanxiao: 0, lingxi: 0, moyuan: 0 },
    emotionCounts: {} as Record<string, number>,
    audioOutcomeCounts: {} as Record<string, number>,
  };

  constructor(private readonly endpoint = '/api/v1/caster-log') {}

  private get ended(): boolean {
    return this.life.signal.aborted;
  }

  /** If the log has already been started, only the context is replaced. */
  start(ctx: CasterMatchContext, { style: commentaryStyle, ...settings }: DeskSettings): void {
    if (this.ended) return;
    const isFirst = !this.ctx;
    // Must precede the first entry, because `log` reads the match id from the context. A later
    // call also gets this far, so the closing entry names the latest teams while the session id
    // stays as it was.
    this.ctx = ctx;
    if (!isFirst) return;
    this.startedAtWallMs = Date.now();
    // Characters other than letters, digits, underscores and hyphens become underscores, so "a:b"
    // gives "a_b_" followed by the start time in base 36. The time keeps two sessions of one match
    // apart.
    this.currentSessionId = `${ctx.matchId.replace(/[^\w-]/g, '_')}_${this.startedAtWallMs.toString(36)}`;
    const { mode, tierBadge = null, aiTier = null, roster = [] } = ctx;
    this.log('session_start', {
      ...matchFields(ctx),
      mode,
      tierBadge,
      aiTier,
      roster,
      commentaryStyle,
      ...settings,
    });
    const { signal } = this.life;
    const timer = setInterval(() => this.flush(), FLUSH.everyMs);
    signal.addEventListener('abort', () => clearInterval(timer));
    // The optional call lets the logger run where there is no global event target. The signal
    // removes the listener once the session has ended.
    globalThis.addEventListener?.('pagehide', () => this.end(), { signal });
    void this.flush();
  }

  ensureAutoStarted(blueTeamName: string, redTeamName: string): void {
    // A context that was given explicitly is never overwritten by these defaults.
    if (this.ctx) return;
    const matchId = `spectate_${Date.now().toString(36)}`;
    this.start(
      { matchId, mode: 'local_spectate', tierKey: 'custom', blueTeamName, redTeamName },
      { style: 'championship', voiceEnabled: false, localLlmOnline: false },
    );
  }

  updateLocalLlmOnline(localLlmOnline: boolean): void {
    if (!this.ctx || this.ended) return;
    const opening = this.buffer.find(({ kind }) => kind === 'session_start');
    if (opening) opening.localLlmOnline = localLlmOnline;
    else this.log('llm_status', { localLlmOnline });
  }

  logLlmCall({ pipeline, req, ok, latencyMs, model, turns }: LlmCall): void {
    if (this.ended) return;
    // Has to come before the entry is logged, or it would carry an empty session id and no match
    // id.
    this.ensureAutoStarted(req.blueTeam, req.redTeam);
    this.counts.llmCalls++;
    // Failed calls are left out, so the length of this list is also the number of successes.
    if (ok) this.latenciesMs.push(Math.max(0, latencyMs));
    const {
      matchSec = null,
      clock,
      broadcastMode = null,
      scenePhase = null,
      event,
      zone,
      score,
      goldDiff,
    } = req;
    this.log('llm_call', {
      pipeline,
      matchSec,
      clock,
      broadcastMode,
      scenePhase,
      event,
      zone,
      score,
      goldDiff,
      ok,
      detail: req.eventDetail.slice(0, 260),
      cameraHeroes: req.cameraHeroes.map(({ hero, team, lv, hpPct, kda, cs }) => ({
        hero,
        team,
        lv,
        hpPct,
        kda,
        cs,
      })),
      futureTimeline: unlessEmpty(req.futureTimeline?.slice(0, 4)),
      tacticalSignals: unlessEmpty(req.tacticalSignals?.slice(0, 4)),
      latencyMs: rounded(latencyMs, 1),
      model: model ?? null,
      turnsReturned: turns,
    });
  }

  logLineShown(line: ShownLine): void {
    if (this.ended) return;
    this.ensureAutoStarted('天庭战队', '妖盟战队');
    const { counts, lastShownWallMs } = this;
    const { matchSec, scheduledAtMatchSec: plannedSec, queueWaitMs, ttsSynthMs, decodeMs } = line;
    this.lastShownWallMs = Date.now();
    // Measured in wall time between two shown lines: 10,000 ms and then 12,500 ms give 2.5
    // seconds.
    const gapSec = lastShownWallMs === undefined ? null : (this.lastShownWallMs - lastShownWallMs) / 1000;
    if (gapSec !== null) this.gapsSec.push(gapSec);
    // The average uses the size of the drift, so early and late lines do not cancel out, while the
    // entry keeps the sign. A line planned for 60 and shown at 59.5 adds 0.5 here and is logged
    // with -0.5.
    if (plannedSec !== undefined) this.driftsSec.push(Math.abs(matchSec - plannedSec));
    counts.totalShown++;
    counts[line.source === LLM_SOURCE ? 'llmShown' : 'fallbackShown']++;
    counts.casterCounts[line.casterId]++;
    tally(counts.emotionCounts, line.emotion);
    if (line.audioOutcome) tally(counts.audioOutcomeCounts, line.audioOutcome);
    // The raw line is spread first so that the rounded values after it replace its own.
    this.log('line_shown', {
      ...line,
      ...clockFields(matchSec),
      ...(plannedSec !== undefined && {
        scheduledAtMatchSec: rounded(plannedSec, 1),
        syncDriftSec: rounded(matchSec - plannedSec, 2),
      }),
      charCount: line.text.length,
      gapSincePrevLineSec: gapSec && rounded(gapSec, 2),
      clauseOffsets: unlessEmpty(line.clauseOffsets),
      queueWaitMs: queueWaitMs && Math.round(queueWaitMs),
      ttsSynthMs: ttsSynthMs && Math.round(ttsSynthMs),
      decodeMs: decodeMs && Math.round(decodeMs),
    });
  }

  logLineDropped(line: DroppedLine): void {
    // Unlike a shown line or a model call, a drop does not open a session.
    if (!this.ctx || this.ended) return;
    this.counts.totalDropped++;
    tally(this.counts.droppedByReason, line.reason);
    this.log('line_dropped', { ...line, ...clockFields(line.matchSec), text: line.text.slice(0, 120) });
  }

  /**
   * The nested counts are cloned, so counting on does not change a summary already handed out.
   * Without data the averages and the longest gap are 0, but the drift is null, which tells
   * "nothing was planned" from "exactly on time".
   */
  buildSummary() {
    const { gapsSec, driftsSec, latenciesMs } = this;
    return {
      ...structuredClone(this.counts),
      llmSuccess: latenciesMs.length,
      llmAvgLatencyMs: rounded(mean(latenciesMs), 1),
      avgGapSec: rounded(mean(gapsSec), 2),
      maxGapSec: rounded(Math.max(0, ...gapsSec), 2),
      avgSyncDriftSec: driftsSec.length > 0 ? rounded(mean(driftsSec), 2) : null,
    };
  }

  end(hud?: HudSnapshot): void {
    if (this.ended) return;
    // Comes before the closing entry, so that a buffer filled by it does not start an ordinary
    // flush and the entry remains for the beacon below. It also happens without a context, after
    // which the logger can no longer be started.
    this.life.abort();
    if (!this.ctx) return;
    this.log('session_end', {
      ...matchFields(this.ctx),
      durationWallSec: rounded((Date.now() - this.startedAtWallMs) / 1000, 1),
      durationMatchSec: hud ? rounded(hud.matchTimeSec, 1) : null,
      finalScore: hud ? `${hud.blueKills}:${hud.redKills}` : null,
      finalGoldDiff: hud ? goldDifference(hud.rosterHeroes ?? []) : null,
      summary: this.buildSummary(),
    });
    void this.flush(true);
  }

  /** A batch that fails is lost. Beacons are still sent while the page is being closed. */
  async flush(beacon = false): Promise<void> {
    // Entries are still buffered and counted after the third failure, but thrown away here, which
    // keeps the buffer small. As no new request goes out, only a reply still under way could reset
    // the count.
    if (this.consecutiveFailures >= FLUSH.mostFailures) this.buffer = [];
    if (this.buffer.length === 0) return;
    // The entries leave the buffer before the request is made, so a flush that overlaps with this
    // one cannot send them twice.
    const body = JSON.stringify({
      sessionId: this.currentSessionId,
      entries: this.buffer.splice(0, FLUSH.mostEntries),
    });
    // `sendBeacon` returns false if the browser does not accept the data; the batch then goes out
    // by `fetch`, with `keepalive` so that it may outlast the page.
    if (beacon && globalThis.navigator?.sendBeacon?.(this.endpoint, new Blob([body], { type: JSON_TYPE })))
      return;
    const request = { method: 'POST', headers: { 'Content-Type': JSON_TYPE }, body, keepalive: beacon };
    // A network error becomes undefined and so counts as a failure, just like a status outside the
    // 200 range. Callers need not catch anything, which matters as most of them do not await the
    // flush.
    const reply = await fetch(this.endpoint, request).catch(() => undefined);
    this.consecutiveFailures = reply?.ok ? 0 : this.consecutiveFailures + 1;
  }

  private log(kind: string, fields: object): void {
    const now = new Date();
    const stamp = { wallMs: now.getTime(), wallIso: now.toISOString(), sessionId: this.currentSessionId };
    // The fields come last, so one named like a part of the stamp would replace it.
    this.buffer.push({ ...stamp, matchId: this.ctx?.matchId ?? null, kind, ...fields });
    if (this.buffer.length >= FLUSH.atEntries && !this.ended) void this.flush();
  }
}

function matchFields({
  tierKey = 'custom',
  tierTitle,
  avgMmr,
  blueTeamName,
  redTeamName,
}: CasterMatchContext) {
  return { tierKey, tierTitle: tierTitle ?? null, avgMmr: avgMmr ?? null, blueTeamName, redTeamName };
}

function clockFields(matchSec: number) {
  return { matchSec: rounded(matchSec, 1), clock: formatCasterClock(matchSec) };
}

/**
 * An empty list becomes undefined, which JSON leaves out, so the entry stays short.
 */
function unlessEmpty<List extends readonly unknown[]>(list: List | undefined): List | undefined {
  return list?.length ? list : undefined;
}

function tally(counts: Record<string, number>, key: string): void {
  counts[key] = (counts[key] ?? 0) + 1;
}

/**
 * The divisor is at least 1, so an empty list gives 0 instead of NaN.
 */
function mean(values: readonly number[]): number {
  return values.reduce((sum, value) => sum + value, 0) / Math.max(1, values.length);
}
