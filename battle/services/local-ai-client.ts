/*
 * Asks the optional AI service for its health, for commentary and for coaching, and turns its
 * replies into typed values. The three public requests share one private method that reduces each
 * outcome to an Answer, so a failure arrives as data and not as an exception. The readers at the
 * end then rebuild the reply field by field, replacing or dropping what does not fit. Health is
 * cached, while commentary and coaching have separate pauses, so a failure of one does not hold up
 * the other.
 */
import { LANES } from '#core/bots/awareness/lanes/lane-waves';
import type { MacroCoachDirective } from '#core/bots/command/team-plan';
import { MACRO_ORDERS } from '#core/bots/policy/macro-orders';

/** What the optional AI service beside the page says of itself. */
export interface LocalAiHealth {
  ok: boolean;
  model?: string;
  avgCasterMs?: number;
  ttsLoaded?: boolean;
}

export interface CasterLlmReply {
  turns: CasterTurn[];
  latencyMs: number;
  model?: string;
}

export interface CasterTurn {
  caster: 'xuanxiao' | 'lingxi' | 'moyuan';
  emotion: 'calm' | 'tension' | 'hype' | 'climax' | 'poetic';
  text: string;
}

/** The result of a request; the service's own texts are validated before they are used. */
type Answer = { ok: true; body: Record<string, unknown> } | { ok: false; status?: number };

const HEALTH_CACHE_MS = 12_000;
const HEALTH_TIMEOUT_MS = 2800;
const CASTER_TIMEOUT_MS = 7200;
const COACH_TIMEOUT_MS = 5500;
const CASTER_PAUSE_MS = 3500;
const BUSY_CASTER_PAUSE_MS = 6000;
const COACH_PAUSE_MS = 8000;
const BUSY = 503;
/**
 * In seconds on the clock that the caller passes as nowSec, unlike the wall-clock milliseconds
 * above.
 */
const DIRECTIVE_SEC = 18;

const EMOTIONS: ReadonlySet<string> = new Set(['calm', 'tension', 'hype', 'climax', 'poetic']);
const GUESTS: ReadonlySet<string> = new Set(['lingxi', 'moyuan']);

/**
 * Client of the optional local AI service. Never throws if the service is missing; after a failure, it
 * waits before the next request. Page and worker each have their own.
 */
export class LocalAiClient {
  private health: { result: LocalAiHealth; checkedAtMs: number } | undefined;
  private casterPausedUntilMs = 0;
  private coachPausedUntilMs = 0;
  private readonly send: typeof fetch | undefined;
  private readonly wallMs: () => number;

  /**
   * The default wraps fetch in an arrow function because browsers reject a fetch called as a
   * method of another object, as this.send(...) would do. Tests can pass their own sender and
   * clock.
   */
  constructor(
    send: typeof fetch | undefined = typeof fetch === 'undefined' ? undefined : (...args) => fetch(...args),
    wallMs: () => number = () => Date.now(),
  ) {
    this.send = send;
    this.wallMs = wallMs;
  }

  async probeLocalAiHealth(force = false): Promise<LocalAiHealth> {
    const now = this.wallMs();
    // A failed probe is cached as well: after one at 0 ms, a call at 11,999 ms still gets the old
    // result and one at 12,000 ms asks again.
    if (!force && this.health && now - this.health.checkedAtMs < HEALTH_CACHE_MS) return this.health.result;
    if (!this.send) return { ok: false };
    const answer = await this.request('local-ai-health', undefined, HEALTH_TIMEOUT_MS);
    const result = answer.ok ? readHealth(answer.body) : { ok: false };
    this.health = { result, checkedAtMs: now };
    return result;
  }

  /** What the last probe found. */
  isLocalAiHealthy(): boolean {
    return this.health?.result.ok === true;
  }

  /** The commentators' lines, or null if the normal commentary must be used. */
  async requestCasterLlmTurns(
    request: object,
    timeoutMs = CASTER_TIMEOUT_MS,
    signal?: AbortSignal,
  ): Promise<CasterLlmReply | null> {
    const now = this.wallMs();
    if (!this.send || signal?.aborted || now < this.casterPausedUntilMs) return null;
    const answer = await this.request('caster-llm', request, timeoutMs, signal);
    // A caller's abort also makes the request fail. Checking it first keeps a deliberate
    // cancellation from starting a pause.
    if (signal?.aborted) return null;
    if (!answer.ok) {
      // A status of 503 leads to the longer pause; a timeout or network error has no status and
      // gets the shorter one.
      this.casterPausedUntilMs = now + (answer.status === BUSY ? BUSY_CASTER_PAUSE_MS : CASTER_PAUSE_MS);
      return null;
    }
    const { turns, latencyMs, model } = answer.body;
    const lines = Array.isArray(turns) ? turns.flatMap(readTurn) : [];
    // A reply without a usable line gives null but starts no pause, since the service did answer.
    return lines.length > 0 ? { turns: lines, latencyMs: numberOr0(latencyMs), model: textOf(model) } : null;
  }

  async requestAiCoachDirective(
    payload: object,
    nowSec: number,
    timeoutMs = COACH_TIMEOUT_MS,
  ): Promise<MacroCoachDirective | null> {
    const now = this.wallMs();
    if (!this.send || now < this.coachPausedUntilMs) return null;
    const answer = await this.request('ai-coach', payload, timeoutMs);
    if (answer.ok) return readDirective(answer.body.directive, nowSec);
    // Counted from the start of the request: one that times out after 5500 ms leaves 2500 ms of
    // the pause.
    this.coachPausedUntilMs = now + COACH_PAUSE_MS;
    return null;
  }

  /**
   * Callers must have checked that send exists. Without a body this is a plain GET; with one, a
   * JSON POST.
   */
  private async request(
    endpoint: string,
    body: object | undefined,
    timeoutMs: number,
    signal?: AbortSignal,
  ): Promise<Answer> {
    // Created before the try block, and it also covers reading the body, so a reply that stalls
    // halfway is given up too.
    const timeout = AbortSignal.timeout(timeoutMs);
    try {
      const reply = await this.send!(`/api/v1/${endpoint}`, {
        signal: signal ? AbortSignal.any([signal, timeout]) : timeout,
        ...(body && {
          method: 'POST',
          headers: { 'Content-Type': 'application/json' },
          body: JSON.stringify(body),
        }),
      });
      if (!reply.ok) return { ok: false, status: reply.status };
      const json: unknown = await reply.json();
      // JSON that is not an object becomes an empty record, which the readers treat as one with
      // all fields missing.
      return { ok: true, body: recordOf(json) };
    } catch {
      return { ok: false };
    }
  }
}

function readHealth({ ok, model, avgCasterMs, ttsLoaded }: Record<string, unknown>): LocalAiHealth {
  const name = textOf(model);
  return { ok: Boolean(ok), model: name, avgCasterMs: numberOr0(avgCasterMs), ttsLoaded: Boolean(ttsLoaded) };
}

/**
 * Returns a list so that flatMap can drop a turn without text. An unknown caster becomes
 * 'xuanxiao' and an unknown emotion 'calm', so a good line is not lost over its labels.
 */
function readTurn(turn: unknown): CasterTurn[] {
  const { caster, emotion, text } = recordOf(turn);
  const line = textOf(text)?.trim();
  if (!line) return [];
  return [
    {
      caster: (GUESTS.has(String(caster)) ? caster : 'xuanxiao') as CasterTurn['caster'],
      emotion: (EMOTIONS.has(String(emotion)) ? emotion : 'calm') as CasterTurn['emotion'],
      text: line,
    },
  ];
}

/** The aggression is limited: advice may influence a decision, but not force it. */
function readDirective(directive: unknown, nowSec: number): MacroCoachDirective | null {
  const { primaryOrder, strongSide, focusLane, bossBaitTrap, aggression, reasonZh } = recordOf(directive);
  // Without a known order the whole directive is dropped; the other fields have fallbacks.
  const order = MACRO_ORDERS.find((known) => known === primaryOrder);
  if (!order) return null;
  // For example, an aggression of 1.7 becomes 1 and the string "0.5" becomes 0. A directive issued
  // at second 100 expires at 118.
  return {
    primaryOrder: order,
    strongSide: strongSide === 'top' || strongSide === 'bot' ? strongSide : undefined,
    focusLane: LANES.find((lane) => lane === focusLane),
    bossBaitTrap: Boolean(bossBaitTrap),
    aggression: Math.min(1, Math.max(0, numberOr0(aggression))),
    reasonZh: textOf(reasonZh) ?? '',
    issuedAtSec: nowSec,
    expiresAtSec: nowSec + DIRECTIVE_SEC,
    source: 'local-4b-llm',
  };
}

function recordOf(value: unknown): Record<string, unknown> {
  return typeof value === 'object' && value !== null ? (value as Record<string, unknown>) : {};
}

function textOf(value: unknown): string | undefined {
  return typeof value === 'string' ? value : undefined;
}

/**
 * Rejects NaN and the infinities too, so they cannot pass through the clamp or reach a sum.
 */
function numberOr0(value: unknown): number {
  return typeof value === 'number' && Number.isFinite(value) ? value : 0;
}
