import type { SkillPrimitives } from '#core/combat/skill-primitives';
import { dist } from '#core/kernel/geometry';
import type { MonsterData } from '#core/model/monsters';
import type { TelemetrySink, UnitLookup } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { DamageCtx, PrimCtx } from '#core/model/world-contexts';
import type { NavGrid } from '#core/navigation/nav-grid';

/** The match state that monster rules use during one tick. */
export interface MonsterTick {
  now: number;
  dt: number;
  units: readonly Unit[];
  getUnit: UnitLookup;
  primitives: SkillPrimitives;
  primCtx: PrimCtx;
  damageCtx: DamageCtx;
  /** Without a grid, nothing blocks movement. */
  navGrid: NavGrid | undefined;
  telemetry: TelemetrySink | undefined;
}

const TICK = {} as MonsterTick;

/** All monsters share one record, because their ticks never overlap. */
export function fillMonsterTick(
  now: number,
  dt: number,
  units: readonly Unit[],
  getUnit: UnitLookup,
  primitives: SkillPrimitives,
  primCtx: PrimCtx,
  damageCtx: DamageCtx,
  navGrid: NavGrid | undefined,
  telemetry: TelemetrySink | undefined,
): MonsterTick {
  TICK.now = now;
  TICK.dt = dt;
  TICK.units = units;
  TICK.getUnit = getUnit;
  TICK.primitives = primitives;
  TICK.primCtx = primCtx;
  TICK.damageCtx = damageCtx;
  TICK.navGrid = navGrid;
  TICK.telemetry = telemetry;
  return TICK;
}

/** Distance between the edges of two bodies; negative while they overlap. */
export function edgeDistance(a: Unit, b: Unit): number {
  return dist(a.x, a.y, b.x, b.y) - a.radius - b.radius;
}

/** Leashes are measured from the centre of the camp, not from the monster's own spawn point. */
export function distanceToCamp(data: MonsterData, point: { x: number; y: number }): number {
  return dist(data.campX ?? data.spawnX, data.campY ?? data.spawnY, point.x, point.y);
}
