import type { SkillPrimitives } from '#core/combat/skill-primitives';
import { dist } from '#core/kernel/geometry';
import type { MonsterData } from '#core/model/monsters';
import type { AiTelemetry, UnitLookup } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { DamageCtx, PrimCtx } from '#core/model/world-contexts';
import type { NavGrid } from '#core/navigation/nav-grid';

/** What a monster's rules know of the match in one tick. */
export interface MonsterTick {
  now: number;
  dt: number;
  units: readonly Unit[];
  getUnit: UnitLookup;
  primitives: SkillPrimitives;
  primCtx: PrimCtx;
  damageCtx: DamageCtx;
  /** Without one every way is free. */
  navGrid: NavGrid | undefined;
  telemetry: AiTelemetry | undefined;
}

const TICK = {} as MonsterTick;

/** One record serves every monster's tick, since the steps never run inside each other. */
export function fillMonsterTick(
  now: number,
  dt: number,
  units: readonly Unit[],
  getUnit: UnitLookup,
  primitives: SkillPrimitives,
  primCtx: PrimCtx,
  damageCtx: DamageCtx,
  navGrid: NavGrid | undefined,
  telemetry: AiTelemetry | undefined,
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

/** From edge to edge; below 0 while the bodies overlap. */
export function edgeDistance(a: Unit, b: Unit): number {
  return dist(a.x, a.y, b.x, b.y) - a.radius - b.radius;
}

/** All leashes are tied to the middle of the camp, not to the monster's own place in it. */
export function distanceToCamp(data: MonsterData, point: { x: number; y: number }): number {
  return dist(data.campX ?? data.spawnX, data.campY ?? data.spawnY, point.x, point.y);
}
