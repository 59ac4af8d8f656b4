import type { BattleTransport, ConnectionState } from '#shared/transport/battle-transport';
import type { NetworkQuality } from '#shared/view/battle-objects';

const PING_INTERVAL_MS = 1000;
const LOSS_WINDOW_PINGS = 8;
const KEPT_SAMPLES = 16;
const MIN_SAMPLES_FOR_OUTLIERS = 4;
/** An answer that takes this much longer than the one before was held up by a stall. */
const STALL_MS = 200;
/** A line on which stalls follow each other this closely is uneven. */
const NEXT_STALL_MS = 8000;

/** Levels of connection quality, starting with the worst; each applies from these values on. */
const CRITICAL = { rttMs: 260, lossPct: 8 };
const POOR = { rttMs: 150, jitterMs: 45, lossPct: 3 };
const FAIR = { rttMs: 80, jitterMs: 20 };
/** Below these values, the warning about the connection disappears. */
const RECOVERED = { rttMs: 130, jitterMs: 30 };

/** Measures an online connection with a ping every second. */
export class ConnectionQuality {
  state: ConnectionState = 'connected';
  /** A bot plays the local hero while its player is away. */
  aiTakeoverActive = false;
  netDegraded = false;

  rttMs = 0;
  jitterMs = 0;
  packetLossPct = 0;
  /** The latest round trip as it was measured. */
  private lastRawRttMs: number | undefined;
  private stallEndMs = Number.NEGATIVE_INFINITY;
  /** Server time minus local time. */
  clockOffsetMs = 0;
  hasClockSync = false;

  private readonly rttSamples: number[] = [];
  private pingsSentWindow = 0;
  private pongsRecvWindow = 0;
  private lastPingSentMs = Number.NEGATIVE_INFINITY;

  syncClock(serverMs: number, nowMs: number): void {
    this.clockOffsetMs = serverMs - nowMs;
    this.hasClockSync = true;
  }

  noteState(state: ConnectionState): void {
    this.state = state;
    if (state === 'reconnecting') this.aiTakeoverActive = true;
    if (state === 'connected') this.netDegraded = false;
  }

  /** The reply may arrive during `sendPing`. */
  pingWhenDue(transport: BattleTransport, nowMs: number): void {
    if (this.state !== 'connected' || nowMs - this.lastPingSentMs < PING_INTERVAL_MS) return;
    this.lastPingSentMs = nowMs;
    this.pingsSentWindow++;
    if (this.pingsSentWindow >= LOSS_WINDOW_PINGS) this.closeLossWindow();
    transport.sendPing(nowMs);
  }

  /**
   * The newest ping is excluded, because its reply may still arrive. Counters are halved, so that older
   * pings matter less.
   */
  private closeLossWindow(): void {
    const sent = this.pingsSentWindow;
    const lost = Math.max(0, sent - this.pongsRecvWindow - 1);
    this.packetLossPct = Math.min(100, Math.round((lost / sent) * 100));
    this.pingsSentWindow = Math.round(sent / 2);
    this.pongsRecvWindow = Math.round(this.pongsRecvWindow / 2);
  }

  notePong(clientTimeMs: number, serverTimeMs: number, nowMs: number): void {
    const raw = Math.max(0, nowMs - clientTimeMs);
    this.pongsRecvWindow++;
    if (this.isLoneStall(raw, clientTimeMs, nowMs)) return;
    if (this.lastRawRttMs !== undefined) {
      const change = Math.abs(raw - this.lastRawRttMs);
      this.jitterMs = this.jitterMs === 0 ? change : 0.8 * this.jitterMs + 0.2 * change;
    }
    this.lastRawRttMs = raw;
    this.rttSamples.push(raw);
    if (this.rttSamples.length > KEPT_SAMPLES) this.rttSamples.shift();
    if (this.isOutlier(raw)) {
      this.rttMs = 0.92 * this.rttMs + 0.08 * raw;
      return;
    }
    this.rttMs = this.hasClockSync ? 0.8 * this.rttMs + 0.2 * raw : raw;
    if (this.rttMs < RECOVERED.rttMs && this.jitterMs < RECOVERED.jitterMs) this.netDegraded = false;

    const offset = serverTimeMs + raw / 2 - nowMs;
    if (this.hasClockSync) this.clockOffsetMs += 0.15 * (offset - this.clockOffsetMs);
    else this.syncClock(serverTimeMs + raw / 2, nowMs);
  }

  /** One stall says nothing about the line, however many answers it has held up. */
  private isLoneStall(raw: number, clientTimeMs: number, nowMs: number): boolean {
    if (clientTimeMs < this.stallEndMs) return true;
    if (raw < (this.lastRawRttMs ?? raw) + STALL_MS) return false;
    const isAnother = nowMs - this.stallEndMs < NEXT_STALL_MS;
    this.stallEndMs = nowMs;
    return !isAnother;
  }

  private isOutlier(raw: number): boolean {
    if (this.rttSamples.length < MIN_SAMPLES_FOR_OUTLIERS) return false;
    const median = medianOf(this.rttSamples);
    const spread = medianOf(this.rttSamples.map((sample) => Math.abs(sample - median)));
    return raw > median + Math.max(15, 2 * spread);
  }

  report(interpDelayMs: number, reconnectAttempt: number): NetworkQuality {
    const level = this.grade();
    return {
      state: this.state,
      level,
      rttMs: Math.round(this.rttMs),
      jitterMs: Math.round(this.jitterMs),
      packetLossPct: this.packetLossPct,
      interpDelayMs,
      reconnectAttempt,
      aiTakeoverActive: this.aiTakeoverActive,
      degraded: this.netDegraded || level === 'poor' || level === 'critical',
    };
  }

  private grade(): NetworkQuality['level'] {
    const { state, packetLossPct } = this;
    const rttMs = Math.round(this.rttMs);
    const jitterMs = Math.round(this.jitterMs);
    if (state === 'reconnecting' || state === 'closed') return 'critical';
    if (rttMs >= CRITICAL.rttMs || packetLossPct >= CRITICAL.lossPct) return 'critical';
    if (rttMs >= POOR.rttMs || jitterMs >= POOR.jitterMs || packetLossPct >= POOR.lossPct) return 'poor';
    if (this.netDegraded) return 'poor';
    return rttMs >= FAIR.rttMs || jitterMs >= FAIR.jitterMs ? 'fair' : 'good';
  }
}

/** A match on this machine has no connection to speak of. */
export const LOCAL_QUALITY: Readonly<NetworkQuality> = {
  state: 'connected',
  level: 'good',
  rttMs: 0,
  jitterMs: 0,
  packetLossPct: 0,
  interpDelayMs: 0,
  reconnectAttempt: 0,
  aiTakeoverActive: false,
  degraded: false,
};

function medianOf(values: readonly number[]): number {
  return values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]!;
}
