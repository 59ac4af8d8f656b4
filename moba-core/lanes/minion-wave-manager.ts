import { truncate } from '#core/kernel/reused-list';
import type { SpatialHashGrid } from '#core/kernel/spatial-hash-grid';
import {
  addAuraSource,
  clearAuraSources,
  createMinionAuras,
  noteAuraMinion,
  refreshMinionAuras,
} from '#core/lanes/minion-auras';
import { minionCallForHelp } from '#core/lanes/minion-call-for-help';
import { estimateIncomingMinionDps } from '#core/lanes/minion-damage-estimate';
import { stepMinionHealer } from '#core/lanes/minion-healing';
import { stepMinionMovement } from '#core/lanes/minion-movement';
import { computeMinionStats, type MinionStatsResult } from '#core/lanes/minion-stats';
import { pickMinionTarget } from '#core/lanes/minion-targeting';
import {
  callUpLaneWave,
  type PendingMinionSpawn,
  waveLanesOf,
  waveTraits,
} from '#core/lanes/wave-composition';
import { spawnDueMinions } from '#core/lanes/wave-spawning';
import type { LaneId } from '#core/model/basics';
import { PLAY_TEAMS } from '#core/model/basics';
import type { MapLayout, ModeRules } from '#core/model/map-layout';
import type { TeamVisibilityTest, TelemetrySink, UnitLookup } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { MinionCallbacks } from '#core/model/world-contexts';
import type { NavGrid } from '#core/navigation/nav-grid';

const MOST_ALIVE = 220;
const MOST_ALIVE_IN_CROWD = 260;
const CROWD_TEAM_SIZE = 10;
const RETARGET_SEC = 0.25;

/** Fields that replace those of the callbacks for one step. */
export interface MinionStepOverride {
  getUnit?: UnitLookup;
  navGrid?: NavGrid;
  spatialHash?: SpatialHashGrid;
  telemetry?: TelemetrySink;
}

/** The lane minions of a match: when waves spawn, what they consist of, and how each minion acts. */
export class MinionWaveManager {
  /** Waves created so far. */
  waveNumber = 0;
  nextWaveAt: number;
  /** While true, no wave starts and no queued minion spawns. */
  paused = false;
  readonly pendingSpawns: PendingMinionSpawn[] = [];

  private readonly waveLanes: readonly LaneId[];
  private readonly auras = createMinionAuras();
  /** The living lane minions of this tick. */
  private readonly minions: Unit[] = [];

  constructor(
    readonly map: MapLayout,
    readonly mode: ModeRules,
  ) {
    this.nextWaveAt = mode.firstWaveSec;
    this.waveLanes = waveLanesOf(map, mode);
  }

  static computeMinionStats(minionType: string, scaleCount: number): MinionStatsResult | undefined {
    return computeMinionStats(minionType, scaleCount);
  }

  getWaveNumber(): number {
    return this.waveNumber;
  }

  /** Seconds until the next wave; 0 in a mode without waves. */
  getNextWaveInSec(now: number): number {
    return this.nextWaveAt < Infinity ? Math.max(0, this.nextWaveAt - now) : 0;
  }

  /** Makes nearby minions of the victim's team attack the hero who harmed it. */
  onHeroHarmHero(
    units: readonly Unit[],
    attacker: Unit,
    victim: Unit,
    now: number,
    telemetry: TelemetrySink | undefined,
    isTargetVisible: TeamVisibilityTest,
    getUnit?: UnitLookup,
  ): void {
    minionCallForHelp(units, attacker, victim, now, telemetry, isTargetVisible, { getUnit });
  }

  /** Minions respond when the attack starts; an order alone may still be cancelled. */
  onHeroAttackOrder(): void {}

  step(
    now: number,
    dt: number,
    units: readonly Unit[],
    callbacks: MinionCallbacks,
    override?: MinionStepOverride,
  ): void {
    const { pendingSpawns } = this;
    if (!this.paused) {
      if (now >= this.nextWaveAt) this.startWave(now, units, callbacks);
      if (pendingSpawns.length > 0) spawnDueMinions(pendingSpawns, this.map, now, callbacks);
    }
    this.stepMinions(now, dt, units, callbacks, override);
  }

  /**
   * After a long pause, each tick starts one of the missed waves. Queued minions count towards the limit, so the
   * base is never flooded.
   */
  private startWave(now: number, units: readonly Unit[], callbacks: MinionCallbacks): void {
    const { mode, pendingSpawns } = this;
    const limit = mode.teamSize >= CROWD_TEAM_SIZE ? MOST_ALIVE_IN_CROWD : MOST_ALIVE;
    if (countMinions(units) + pendingSpawns.length >= limit) {
      this.nextWaveAt = now + mode.waveIntervalSec;
      return;
    }
    this.waveNumber++;
    const traits = waveTraits(this.waveNumber, now, mode);
    for (const team of PLAY_TEAMS) {
      const downed = callbacks.getDownEnemyInhibitors(team);
      const supersPerLane = downed.size >= (this.waveLanes.length === 3 ? 3 : 2) ? 2 : 1;
      for (const lane of this.waveLanes) {
        const request = {
          ...traits,
          team,
          lane,
          startAt: now,
          superCount: downed.has(lane) ? supersPerLane : 0,
          doctrine: callbacks.consumeLaneDoctrine?.(team, lane),
        };
        callUpLaneWave(request, pendingSpawns);
      }
    }
    this.nextWaveAt += mode.waveIntervalSec;
  }

  /** Runs every tick for every minion; allocates nothing in the steady state. */
  private stepMinions(
    now: number,
    dt: number,
    units: readonly Unit[],
    callbacks: MinionCallbacks,
    override: MinionStepOverride | undefined,
  ): void {
    const getUnit = override?.getUnit ?? callbacks.getUnit;
    const navGrid = override?.navGrid ?? callbacks.navGrid;
    const spatialHash = override?.spatialHash ?? callbacks.spatialHash;
    const telemetry = override?.telemetry ?? callbacks.telemetry;
    const { isTargetVisible, healUnit } = callbacks;
    const { map, auras, minions } = this;
    this.muster(units, callbacks);
    for (let i = 0; i < minions.length; i++) {
      const minion = minions[i]!;
      const data = minion.minionData!;
      refreshMinionAuras(auras, minion, data, now);
      if (data.minionType === 'healer' && healUnit) stepMinionHealer(minion, data, units, now, dt, healUnit);
      data.retargetTimer -= dt;
      if (data.retargetTimer <= 0) {
        data.retargetTimer = RETARGET_SEC;
        pickMinionTarget(minion, units, now, isTargetVisible, getUnit, telemetry, spatialHash, map);
      }
      stepMinionMovement(minion, dt, map, getUnit, navGrid, telemetry, now, isTargetVisible);
    }
    estimateIncomingMinionDps(minions, getUnit);
  }

  /** Collects the living minions, and all units that strengthen others. */
  private muster(units: readonly Unit[], callbacks: MinionCallbacks): void {
    const { auras, minions } = this;
    clearAuraSources(auras);
    let count = 0;
    for (let i = 0; i < units.length; i++) {
      const unit = units[i]!;
      if (!unit.alive) continue;
      if (unit.kind === 'hero') {
        if (callbacks.hasBaronBuff(unit)) addAuraSource(auras.baronHeroes, unit);
      } else if (unit.kind === 'minion' && unit.minionData) {
        minions[count++] = unit;
        noteAuraMinion(auras, unit, unit.minionData.minionType);
      }
    }
    truncate(minions, count);
  }
}

function countMinions(units: readonly Unit[]): number {
  let count = 0;
  for (const unit of units) if (unit.kind === 'minion' && unit.alive) count++;
  return count;
}
