/*
 * Gathers counters per hero, counters for the environment and three capped lists of records in
 * memory. Recording calls check the shared enabled flag first, while registration, the getters and
 * the reset ignore it. A hero has to be registered before anything is counted for it. The getters
 * hand out the live objects, except where a new array is built, so later recording and a reset
 * show through them.
 */
import type { BotIntent } from '#core/bots/policy/bot-intents';
import type {
  AiEnvCounters,
  EnvCounter,
  HeroAiMetrics,
  HeroCounter,
  MacroDecisionRecord,
  ScoutingRecord,
  TelemetryLogEntry,
} from '#core/match-facts/telemetry-records';
import { ENV_COUNTERS, HERO_COUNTERS } from '#core/match-facts/telemetry-records';
import type { PlayTeam } from '#core/model/basics';
import type { SeatRole, TelemetryLogExtra, TelemetrySink } from '#core/model/systems';

/**
 * The cut is made in batches so that a full list is not shifted on every append. Once full, the
 * log moves between 3001 and 4000 entries.
 */
const LOG_LIMIT = { most: 4000, dropped: 1000 };
const RECORD_LIMIT = { most: 1200, dropped: 300 };

/**
 * Counts actions of bots, monsters, minions and turrets for tuning. Disabled by default; a call then only
 * checks a flag.
 */
export class AiTelemetry implements TelemetrySink {
  enabled = false;
  readonly heroMetrics = new Map<number, HeroAiMetrics>();
  readonly logs: TelemetryLogEntry[] = [];
  readonly decisionRecords: MacroDecisionRecord[] = [];
  readonly scoutingRecords: ScoutingRecord[] = [];
  /**
   * The object stays the same for the lifetime of the instance; a reset overwrites its values.
   */
  readonly env: AiEnvCounters = zeroCounters(ENV_COUNTERS);

  setEnabled(on: boolean): void {
    this.enabled = on;
  }

  /** Also works while recording is disabled; a hero already registered keeps its counts. */
  registerHero(unitId: number, playerId: string, team: PlayTeam, tier: string, role: SeatRole): void {
    if (this.heroMetrics.has(unitId)) return;
    const identity = { playerId, unitId, team, tier, role };
    // Each hero gets its own counters and its own map, so no tallies are shared between heroes.
    this.heroMetrics.set(unitId, { ...identity, ...zeroCounters(HERO_COUNTERS), intentTicks: new Map() });
  }

  incHero(unitId: number, counter: HeroCounter, n = 1): void {
    if (!this.enabled) return;
    const metrics = this.heroMetrics.get(unitId);
    // Counts for an unregistered unit are silently dropped.
    if (metrics) metrics[counter] += n;
  }

  recordIntent(unitId: number, intent: BotIntent): void {
    if (!this.enabled) return;
    const ticks = this.heroMetrics.get(unitId)?.intentTicks;
    // The first tick of an intent starts from 0, and an unregistered hero is skipped.
    ticks?.set(intent, (ticks.get(intent) ?? 0) + 1);
  }

  incEnv(counter: EnvCounter, n = 1): void {
    if (this.enabled) this.env[counter] += n;
  }

  maxEnv(counter: EnvCounter, value: number): void {
    // Counters start at 0, so a value of 0 or less leaves a fresh one unchanged.
    if (this.enabled && value > this.env[counter]) this.env[counter] = value;
  }

  log(timeSec: number, category: string, message: string, extra?: TelemetryLogExtra): void {
    if (!this.enabled) return;
    // The time is kept to hundredths: 1000.3456 becomes 1000.35. The message comes after the
    // spread, so nothing in the extra fields can replace it.
    append(this.logs, { timeSec: Math.round(timeSec * 100) / 100, category, ...extra, message }, LOG_LIMIT);
  }

  recordDecision(record: MacroDecisionRecord): void {
    if (this.enabled) append(this.decisionRecords, record, RECORD_LIMIT);
  }

  recordScouting(record: ScoutingRecord): void {
    if (this.enabled) append(this.scoutingRecords, record, RECORD_LIMIT);
  }

  getHeroMetrics(unitId: number): HeroAiMetrics | undefined {
    return this.heroMetrics.get(unitId);
  }

  /** In order of registration. */
  getAllHeroMetrics(): HeroAiMetrics[] {
    return [...this.heroMetrics.values()];
  }

  getLogs(): readonly TelemetryLogEntry[] {
    return this.logs;
  }

  getDecisionRecords(team?: PlayTeam): readonly MacroDecisionRecord[] {
    // With a team the result is a new array; without one it is the live list, which keeps growing
    // and is emptied by a reset.
    return team ? this.decisionRecords.filter((record) => record.team === team) : this.decisionRecords;
  }

  getScoutingRecords(): readonly ScoutingRecord[] {
    return this.scoutingRecords;
  }

  /** Clears everything except whether recording is enabled. */
  reset(): void {
    this.heroMetrics.clear();
    // Truncating in place keeps the arrays that callers may already hold in step with this object.
    this.logs.length = 0;
    this.decisionRecords.length = 0;
    this.scoutingRecords.length = 0;
    Object.assign(this.env, zeroCounters(ENV_COUNTERS));
  }
}

function zeroCounters<Counter extends string>(counters: readonly Counter[]): Record<Counter, number> {
  return Object.fromEntries(counters.map((counter) => [counter, 0])) as Record<Counter, number>;
}

/** A full list loses its oldest entries first. */
function append<Entry>(list: Entry[], entry: Entry, limit: { most: number; dropped: number }): void {
  // The check comes before the push, so a list never grows beyond its limit.
  if (list.length >= limit.most) list.splice(0, limit.dropped);
  list.push(entry);
}
