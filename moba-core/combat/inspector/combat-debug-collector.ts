import {
  buildCombatDebugPayload,
  type CombatDebugStore,
  indexAfterTrace,
} from '#core/combat/inspector/debug-payload';
import type { CombatDebugPayload, CombatDebugPayloadRequest, DamageTrace } from '#core/model/damage-trace';
import type { Unit } from '#core/model/unit';
import type { UnitStatExplanation } from '#core/model/unit-stats';
import type { World } from '#core/model/world-api';

const DEFAULT_MAX_TRACES = 1500;
const MIN_MAX_TRACES = 100;
/** How far the history may outgrow its limit, so that trimming is rare. */
const TRIM_SLACK = 100;

/** Identifies one state of a unit's stats; the key changes with every recomputation. */
function breakdownKeyOf(unit: Unit): string {
  return `${unit.id}:${unit.statRevision}`;
}

/**
 * Keeps one world's recent hits and the stats behind them for the analysis panels. It only observes: a
 * match plays out the same with or without it.
 */
export class CombatDebugCollector implements CombatDebugStore {
  world: World;
  readonly maxTraces: number;
  /** Oldest first, with rising ids. */
  traces: DamageTrace[] = [];
  readonly statSnapshots = new Map<string, UnitStatExplanation>();
  paused = false;
  attached = false;

  constructor(world: World, maxTraces = DEFAULT_MAX_TRACES) {
    this.world = world;
    this.maxTraces = Math.max(MIN_MAX_TRACES, maxTraces);
  }

  attach(): void {
    if (this.attached) return;
    this.attached = true;
    this.world.setCombatDebugHooks({
      resolveUnitBreakdownKey: (unit) => this.explainOnce(unit),
      onDamageTrace: (trace) => this.keep(trace),
    });
  }

  detach(): void {
    if (!this.attached) return;
    this.attached = false;
    this.world.setCombatDebugHooks(null);
  }

  rebindWorld(world: World): void {
    const wasAttached = this.attached;
    this.detach();
    this.world = world;
    if (wasAttached) this.attach();
  }

  setPaused(paused: boolean): void {
    this.paused = paused;
  }

  isPaused(): boolean {
    return this.paused;
  }

  clearHistory(): void {
    this.traces = [];
    this.statSnapshots.clear();
  }

  getTraces(): DamageTrace[] {
    return this.traces;
  }

  getSnapshot(key: string): UnitStatExplanation | undefined {
    return this.statSnapshots.get(key);
  }

  hasNewTracesSince(traceId: number): boolean {
    return indexAfterTrace(this.traces, traceId) < this.traces.length;
  }

  pruneUnreferencedSnapshots(): void {
    const named = new Set<string | undefined>();
    for (const trace of this.traces) named.add(trace.attackerBreakdownKey).add(trace.targetBreakdownKey);
    for (const key of this.statSnapshots.keys()) if (!named.has(key)) this.statSnapshots.delete(key);
  }

  /** Returns only what the panel does not have yet, according to its request. */
  buildPayload(request: CombatDebugPayloadRequest): { latestTraceId: number; payload: CombatDebugPayload } {
    return buildCombatDebugPayload(this, request);
  }

  private explainOnce(unit: Unit): string | undefined {
    if (this.paused) return undefined;
    const key = breakdownKeyOf(unit);
    if (!this.statSnapshots.has(key)) {
      const explanation = this.world.explainUnitStats(unit);
      if (explanation) this.statSnapshots.set(key, explanation);
    }
    return key;
  }

  private keep(trace: DamageTrace): void {
    if (this.paused) return;
    this.traces.push(trace);
    if (this.traces.length <= this.maxTraces + TRIM_SLACK) return;
    this.traces.splice(0, this.traces.length - this.maxTraces);
    this.pruneUnreferencedSnapshots();
  }
}
