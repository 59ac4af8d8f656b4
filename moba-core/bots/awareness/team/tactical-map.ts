/*
 * Holds what one team knows about the map and answers the bots' questions about it. An update
 * moves the grid origin, lists the living units and then hands the map itself to the refresh
 * functions, which work on its shared state. Between updates, the record methods add observations
 * of casts, shots and items. Positions become grid cells through one pair of clamped conversions,
 * which both stamping and sampling use. Cooldowns and dodge habits live on the blackboard, so the
 * methods for them only translate arguments and pass them on.
 */
import {
  fadedJukeBias,
  type JukeBias,
  type JukeProbe,
  learnJukeHabits,
  recordObservedEnemyCast,
  refreshKnownTraps,
  remainingCooldown,
} from '#core/bots/awareness/enemies/enemy-memory';
import { type EnemySighting, refreshSightings } from '#core/bots/awareness/enemies/enemy-sightings';
import { refreshFogBelief } from '#core/bots/awareness/enemies/fog-belief';
import type { FogMemory } from '#core/bots/awareness/enemies/fog-memory';
import {
  classifyLane,
  computeLaneDepth,
  computeLaneProgress,
} from '#core/bots/awareness/lanes/lane-progress';
import { createLaneWaveState, type LaneWaveState } from '#core/bots/awareness/lanes/lane-waves';
import { refreshLaneWaves } from '#core/bots/awareness/lanes/wave-refresh';
import { type AmbushBushChoice, findBestAmbushBush } from '#core/bots/awareness/places/bushes';
import { createGrid, GRID_SIZE, gridStart } from '#core/bots/awareness/team/influence-grid';
import { refreshInfluence } from '#core/bots/awareness/team/influence-refresh';
import { createTeamBlackboard, type TeamBlackboard } from '#core/bots/awareness/team/team-blackboard';
import { refreshFocus } from '#core/bots/awareness/team/team-focus';
import { clamp, dist } from '#core/kernel/geometry';
import { fixRecordLayout } from '#core/kernel/record-shape';
import { MAP_EXTENT } from '#core/map/layout-geometry';
import type { LaneId, PlayTeam } from '#core/model/basics';
import type { ObservedCastKind } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/**
 * Limit for shots waiting to be evaluated; beyond it the oldest is dropped.
 */
const MOST_PROBES = 24;

/**
 * A team's knowledge of the map: grids of strength and danger, lane waves, enemy cooldowns and shared
 * notes.
 */
export class TacticalMap {
  readonly team: PlayTeam;
  readonly cellWidth = MAP_EXTENT / GRID_SIZE;
  readonly cellHeight = MAP_EXTENT / GRID_SIZE;
  /**
   * Stays 0 until the first update, so cell lookups before that use a zero origin.
   */
  startX = 0;
  startY = 0;

  /**
   * Grids are flat and stored row by row: the cell for a column and row is at row * GRID_SIZE +
   * column.
   */
  readonly allyPower = createGrid();
  readonly enemyPower = createGrid();
  readonly turretDanger = createGrid();
  readonly danger = createGrid();
  readonly fogRisk = createGrid();

  readonly waves: Readonly<Record<LaneId, LaneWaveState>> = {
    top: createLaneWaveState('top', 1300, 13570),
    mid: createLaneWaveState('mid', 7435, 7435),
    bot: createLaneWaveState('bot', 13570, 1300),
  };
  readonly blackboard: TeamBlackboard = createTeamBlackboard();

  // Data used by updates and by the team's planning.
  /** One for each enemy hero, in spawn order. */
  readonly sightings: EnemySighting[] = [];
  /** Living lane minions, epic monsters and enemy traps as of the last update. */
  readonly minions: Unit[] = [];
  readonly epicMonsters: Unit[] = [];
  readonly enemyTraps: Unit[] = [];
  readonly seenTrapIds = new Set<number>();
  /** When the team last had vision of each pit. */
  readonly pitSeenAt = { dragon: 0, baron: 0 };
  /** When an enemy was last seen with the buff of each camp. */
  readonly enemyBuffSeenAt = { red: 0, blue: 0 };
  lastSkirmishConfirmedAt = -99;

  /** Number of finished items each enemy hero had when last seen. */
  readonly observedEnemyLegendaries = new Map<number, number>();
  /**
   * Oldest first, because `recordSkillshotFired` appends at the end and drops from the front.
   */
  readonly pendingJukeProbes: JukeProbe[] = [];

  constructor(team: PlayTeam) {
    this.team = team;
    // Field initialisers have run and the team is set by now, so the record already has its
    // declared fields.
    fixRecordLayout(this);
  }

  /** Called before each decision of the commander with the memories of the team's seats. */
  update(world: World, fogMemories: readonly FogMemory[]): void {
    // The origin has to be set before anything in this update converts positions to cells.
    this.startX = gridStart(world.map.width);
    this.startY = gridStart(world.map.height);
    // Must come before `refreshFocus`, which measures damage on the monsters listed here.
    this.listUnits(world.units);
    refreshSightings(this, world, fogMemories);
    refreshLaneWaves(this, world);
    refreshInfluence(this, world);
    refreshFogBelief(this, world);
    // Reads the sightings and also the previous focus target, which is still on the blackboard.
    // That target's value is multiplied by 1.25: at 2.0 it counts as 2.5, so a rival at 2.4 does
    // not replace it.
    refreshFocus(this, world);
    refreshKnownTraps(this, world);
    learnJukeHabits(this, world);
    // Written last, so during the refreshes it still holds the time of the previous update.
    this.blackboard.lastUpdatedAt = world.timeSec;
  }

  private listUnits(units: readonly Unit[]): void {
    // The arrays are emptied and refilled in place. Whoever keeps a reference sees the new
    // contents after the next update and must copy the list to preserve it.
    const { minions, epicMonsters, enemyTraps } = this;
    minions.length = 0;
    epicMonsters.length = 0;
    enemyTraps.length = 0;
    for (const unit of units) {
      if (!unit.alive) continue;
      if (unit.kind === 'minion') {
        if (unit.minionData) minions.push(unit);
      } else if (unit.kind === 'monster') {
        // Other monsters end here too and are never tested as traps.
        if (unit.monsterData?.isEpic) epicMonsters.push(unit);
      } else if (unit.summonData?.isTrap && unit.team !== this.team) {
        // Vision is not checked here, nor for epic monsters above; `refreshFocus` tests visibility
        // itself before it measures a monster.
        enemyTraps.push(unit);
      }
    }
  }

  // ---------------------------------------------------------------- grids

  gx(x: number): number {
    // Positions outside the map fall into the nearest border column, so the result is a valid
    // index. A point 2.5 cell widths from the origin gives column 2.
    return clamp(Math.floor((x - this.startX) / this.cellWidth), 0, GRID_SIZE - 1);
  }

  gy(y: number): number {
    return clamp(Math.floor((y - this.startY) / this.cellHeight), 0, GRID_SIZE - 1);
  }

  /** Adds a circle whose values decrease towards its edge. */
  stampRadius(grid: Float32Array, x: number, y: number, radiusCells: number, value: number): void {
    // The circle is centred on the cell, not on the exact position. The radius is in cells, loses
    // its fraction and is at least 1.
    const column = this.gx(x);
    const row = this.gy(y);
    const r = Math.max(1, Math.trunc(radiusCells));
    // Clipping both loops to the grid keeps a stamp at the border from spilling into the
    // neighbouring row of the flat array.
    for (let cy = Math.max(0, row - r); cy <= Math.min(GRID_SIZE - 1, row + r); cy++) {
      for (let cx = Math.max(0, column - r); cx <= Math.min(GRID_SIZE - 1, column + r); cx++) {
        const d = dist(cx, cy, column, row);
        if (d > r + 0.5) continue;
        const cell = cy * GRID_SIZE + cx;
        // Adds to the cell, so overlapping stamps accumulate. With radius 2 and value 10, the
        // centre gains 10, a cell one step away about 6.4 and one two steps away about 2.9; the
        // corners, 2.83 away, are skipped.
        grid[cell] = grid[cell]! + value * Math.max(0, 1 - d / (r + 0.8));
      }
    }
  }

  sampleDanger(x: number, y: number): number {
    return this.sample(this.danger, x, y);
  }

  sampleAllyPower(x: number, y: number): number {
    return this.sample(this.allyPower, x, y);
  }

  sampleEnemyPower(x: number, y: number): number {
    return this.sample(this.enemyPower, x, y);
  }

  sampleFogRisk(x: number, y: number): number {
    return this.sample(this.fogRisk, x, y);
  }

  private sample(grid: Float32Array, x: number, y: number): number {
    // Returns the value of a single cell without blending neighbours. The index is in range
    // because both conversions clamp.
    return grid[this.gy(y) * GRID_SIZE + this.gx(x)]!;
  }

  // ---------------------------------------------------------------- lanes and bushes

  getWave(lane: LaneId): LaneWaveState {
    return this.waves[lane];
  }

  computeLaneProgress(world: World, lane: LaneId, x: number, y: number): number {
    // Calls the imported function of the same name, not this method; it adds the team's point of
    // view.
    return computeLaneProgress(world, this.team, lane, x, y);
  }

  computeLaneDepth(world: World, x: number, y: number): number {
    return computeLaneDepth(world, this.team, x, y);
  }

  classifyLane(world: World, x: number, y: number): LaneId {
    return classifyLane(world, x, y);
  }

  findBestAmbushBush(world: World, x: number, y: number, maxDist: number): AmbushBushChoice | null {
    return findBestAmbushBush(this, world, x, y, maxDist);
  }

  // ---------------------------------------------------------------- enemies

  recordObservedEnemyCast(
    enemyId: number,
    kind: ObservedCastKind,
    cooldownSec: number,
    nowSec: number,
  ): void {
    // Turns the duration into a match time: a cooldown of 60 seconds observed at second 300 is
    // stored as ready at 360.
    recordObservedEnemyCast(this.blackboard, enemyId, kind, nowSec + cooldownSec);
  }

  isEnemyFlashOnCd(enemyId: number, nowSec: number): boolean {
    // Exactly 0 seconds remaining counts as ready.
    return this.getEnemyFlashRemainingSec(enemyId, nowSec) > 0;
  }

  isEnemyUltOnCd(enemyId: number, nowSec: number): boolean {
    return this.getEnemyUltRemainingSec(enemyId, nowSec) > 0;
  }

  isEnemyHardCcOnCd(enemyId: number, nowSec: number): boolean {
    return remainingCooldown(this.blackboard, enemyId, 'cc', nowSec) > 0;
  }

  isEnemyTpOnCd(enemyId: number, nowSec: number): boolean {
    return this.getEnemyTpRemainingSec(enemyId, nowSec) > 0;
  }

  isEnemyStasisOnCd(enemyId: number, nowSec: number): boolean {
    return remainingCooldown(this.blackboard, enemyId, 'stasis', nowSec) > 0;
  }

  isEnemyBothSummonersOnCd(enemyId: number, nowSec: number): boolean {
    // Only flash and stasis count here; teleport has its own query.
    return this.isEnemyFlashOnCd(enemyId, nowSec) && this.isEnemyStasisOnCd(enemyId, nowSec);
  }

  getEnemyFlashRemainingSec(enemyId: number, nowSec: number): number {
    return remainingCooldown(this.blackboard, enemyId, 'flash', nowSec);
  }

  getEnemyUltRemainingSec(enemyId: number, nowSec: number): number {
    return remainingCooldown(this.blackboard, enemyId, 'ult', nowSec);
  }

  getEnemyTpRemainingSec(enemyId: number, nowSec: number): number {
    return remainingCooldown(this.blackboard, enemyId, 'tp', nowSec);
  }

  /** Records a skill used on an enemy hero, so that the following updates can observe how it dodges. */
  recordSkillshotFired(
    targetId: number,
    dirX: number,
    dirY: number,
    startX: number,
    startY: number,
    firedAt: number,
  ): void {
    // Makes room before adding, so the list never grows past the limit through this method.
    if (this.pendingJukeProbes.length >= MOST_PROBES) this.pendingJukeProbes.shift();
    this.pendingJukeProbes.push({ targetId, firedAt, dirX, dirY, startX, startY });
  }

  getEnemyJukeBias(enemyId: number, nowSec: number): JukeBias | null {
    return fadedJukeBias(this.blackboard.enemyJukeHabits.get(enemyId), nowSec);
  }

  recordObservedEnemyInventory(enemyId: number, legendaryCount: number): void {
    // Replaces the earlier count, so the latest observation wins even if it is lower.
    this.observedEnemyLegendaries.set(enemyId, legendaryCount);
  }

  getObservedEnemyLegendaries(enemyId: number): number {
    // 0 can mean that nothing was recorded or that no finished item was seen.
    return this.observedEnemyLegendaries.get(enemyId) ?? 0;
  }

  getObservedEnemyGold(enemy: Unit): number {
    return enemy.totalGoldEarned;
  }
}
