/*
 * Gives skills, items and other callers one object through which to start and advance casts,
 * motions, missiles, areas and ring walls. The instance owns the record lists and scratch buffers,
 * while the rules live in functions of the neighbouring modules. Methods whose effects are kept in
 * those lists pass `this` along as the records; the cast and order methods pass just the unit and
 * their arguments. Things are started by the begin, start and spawn methods and then advanced by
 * the matching step methods, which the caller has to run.
 */
import { spawnArea, stepAreas } from '#core/combat/areas';
import { beginCast, commitCastNow, enterRecovery, stepCasts } from '#core/combat/casts';
import {
  isBlockedByBarrier,
  matchesFilter,
  spawnBarrier,
  spawnMissile,
  stepMissiles,
} from '#core/combat/missiles';
import { bufferCommand, clearBufferedCommands, getCommandBufferPriority } from '#core/combat/order-buffer';
import { removeTerrainWall, spawnTerrainRingWall, stepTerrainWalls } from '#core/combat/ring-walls';
import {
  applyDisplace,
  ensureWalkable,
  executeBlink,
  getMotionWallRadius,
  startDash,
  stepUnitMotions,
} from '#core/combat/unit-motions';
import { closestPointOnSegment, distSq } from '#core/kernel/geometry';
import type { Team, Vec2, WorldIds } from '#core/model/basics';
import type {
  AreaEffect,
  AreaSpec,
  BlinkResult,
  CastState,
  CastTarget,
  DashMotion,
  DashSpec,
  DisplaceSpec,
  LineBarrier,
  Missile,
  MissileSpec,
  PayCost,
  PrimitiveRecords,
  TargetFilter,
  TerrainRingWall,
  TerrainRingWallSpec,
} from '#core/model/skills';
import type { SkillSlotState, Unit } from '#core/model/unit';
import type { UnitCommand } from '#core/model/unit-command';
import type { PrimCtx } from '#core/model/world-contexts';

/** Squared length up to which a segment counts as its start point. */
const POINT_LENGTH_SQ = 1e-6;

/**
 * The building blocks of skills, items, summoner spells, turrets and monsters: casts, buffered orders,
 * motions, missiles, areas and ring walls. There is one instance per world. It keeps no reference to the
 * world but receives a context with every call. Hooks may call back into it while it steps.
 */
export class SkillPrimitives implements PrimitiveRecords {
  /**
   * `readonly` protects the reference, not the contents: functions that receive this instance as
   * their records add and remove entries in place, so a list must not be replaced by a new array.
   */
  readonly missiles: Missile[] = [];
  readonly areas: AreaEffect[] = [];
  readonly barriers: LineBarrier[] = [];
  /**
   * Holds walls in the order they were spawned. Removal splices the list, which is why stepping
   * runs from the end to the start: an expired wall can go without the next one being skipped.
   */
  readonly terrainWalls: TerrainRingWall[] = [];
  /**
   * This and the two buffers below exist once per instance, so code that fills one must be done
   * with it before a hook can lead to another use of the same buffer.
   */
  readonly queryScratch: Unit[] = [];
  readonly areaMatchedScratch: Unit[] = [];
  readonly areaCurrentIdsScratch = new Set<number>();

  /** Takes the counters that every unit of the world carries. */
  constructor(readonly ids: WorldIds) {}

  // ---------------------------------------------------------------- casts and waiting orders

  beginCast(unit: Unit, slot: number, skill: SkillSlotState, target: CastTarget, now: number): CastState {
    // Inside a method the bare name means the imported function, not the method itself, so this
    // delegates instead of recursing. The same holds for the other methods of equal name.
    return beginCast(unit, slot, skill, target, now);
  }

  /**
   * The result can be null, so a caller has to check it before using the cast.
   */
  enterRecovery(
    unit: Unit,
    slot: number,
    skill: SkillSlotState,
    now: number,
    angle: number,
    target?: CastTarget,
  ): CastState | null {
    return enterRecovery(unit, slot, skill, now, angle, target);
  }

  commitCastNow(ctx: PrimCtx, unit: Unit, cast: CastState, payCost: PayCost, skipRecovery = false): boolean {
    return commitCastNow(ctx, unit, cast, payCost, skipRecovery);
  }

  stepCasts(ctx: PrimCtx, payCost: PayCost): void {
    stepCasts(ctx, payCost);
  }

  getCommandBufferPriority(cmd: UnitCommand): number {
    return getCommandBufferPriority(cmd);
  }

  /**
   * An omitted `window` is passed on as undefined, which lets a default parameter of the called
   * function still apply.
   */
  bufferCommand(unit: Unit, cmd: UnitCommand, now: number, window?: number): void {
    bufferCommand(unit, cmd, now, window);
  }

  clearBufferedCommands(unit: Unit): void {
    clearBufferedCommands(unit);
  }

  // ---------------------------------------------------------------- motions

  executeBlink(ctx: PrimCtx, unit: Unit, x: number, y: number, range: number, isFlash = false): BlinkResult {
    return executeBlink(ctx, unit, x, y, range, isFlash);
  }

  /**
   * Takes the records but no context; the context and the time step come in with
   * `stepUnitMotions`.
   */
  startDash(unit: Unit, spec: DashSpec): DashMotion {
    return startDash(this, unit, spec);
  }

  applyDisplace(ctx: PrimCtx, target: Unit, spec: DisplaceSpec): boolean {
    return applyDisplace(this, ctx, target, spec);
  }

  stepUnitMotions(ctx: PrimCtx, dt: number): void {
    stepUnitMotions(this, ctx, dt);
  }

  getMotionWallRadius(unit: Unit): number {
    return getMotionWallRadius(unit);
  }

  ensureWalkable(ctx: PrimCtx, unit: Unit, team: Team): void {
    ensureWalkable(ctx, unit, team);
  }

  // ---------------------------------------------------------------- missiles and barriers

  spawnMissile(ctx: PrimCtx, spec: MissileSpec): Missile {
    return spawnMissile(this, ctx, spec);
  }

  stepMissiles(ctx: PrimCtx, dt: number): void {
    stepMissiles(this, ctx, dt);
  }

  matchesFilter(
    team: Team,
    ownerId: number,
    unit: Unit,
    filter: TargetFilter,
    canDamageStructures = false,
  ): boolean {
    return matchesFilter(team, ownerId, unit, filter, canDamageStructures);
  }

  closestPointOnSegment(px: number, py: number, ax: number, ay: number, bx: number, by: number): Vec2 {
    // A segment no longer than 0.001 (squared: 1e-6) has no usable direction, so its start point
    // is returned, as a new object.
    if (distSq(ax, ay, bx, by) <= POINT_LENGTH_SQ) return { x: ax, y: ay };
    return closestPointOnSegment(px, py, ax, ay, bx, by);
  }

  spawnBarrier(
    ownerId: number,
    team: Team,
    ax: number,
    ay: number,
    bx: number,
    by: number,
    durationSec: number,
    now: number,
  ): LineBarrier {
    // The arguments are nearly all plain numbers, so the compiler would not notice two of them
    // swapped; keep this order equal to that of the called function.
    return spawnBarrier(this, ownerId, team, ax, ay, bx, by, durationSec, now);
  }

  isBlockedByBarrier(ax: number, ay: number, bx: number, by: number, radius: number, team: Team): boolean {
    return isBlockedByBarrier(this.barriers, ax, ay, bx, by, radius, team);
  }

  // ---------------------------------------------------------------- areas and ring walls

  spawnArea(ctx: PrimCtx, spec: AreaSpec): AreaEffect {
    return spawnArea(this, ctx, spec);
  }

  stepAreas(ctx: PrimCtx): void {
    stepAreas(this, ctx);
  }

  /**
   * The wall enters the navigation grid before caught units are moved, so their new positions are
   * clamped against a grid that already contains it. Paths are invalidated last. A wall spawned at
   * second 10 for 3 seconds expires at the first step with a time of 13 or more.
   */
  spawnTerrainRingWall(ctx: PrimCtx, spec: TerrainRingWallSpec): TerrainRingWall {
    return spawnTerrainRingWall(this, ctx, spec);
  }

  /**
   * An unknown id, such as that of a wall already expired, changes nothing and returns false.
   */
  removeTerrainWall(ctx: PrimCtx, id: number): boolean {
    return removeTerrainWall(this, ctx, id);
  }

  stepTerrainWalls(ctx: PrimCtx): void {
    stepTerrainWalls(this, ctx);
  }
}
