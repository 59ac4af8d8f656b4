import { matchesFilter } from '#core/combat/missiles';
import { cos } from '#core/kernel/deterministic-math';
import { distSq, normalize, pointInCone, pointInOrientedRect } from '#core/kernel/geometry';
import { truncate } from '#core/kernel/reused-list';
import { TIME_SLACK } from '#core/model/basics';
import type { AreaEffect, AreaSpec, PrimitiveRecords } from '#core/model/skills';
import type { Unit } from '#core/model/unit';
import type { PrimCtx } from '#core/model/world-contexts';

// Areas on the ground that notice who enters and leaves them and repeatedly hit the units inside.

/** Just under one tick: an area beats at most once per tick. */
const MIN_TICK_INTERVAL_SEC = 0.033;

export function spawnArea(prims: PrimitiveRecords, ctx: PrimCtx, spec: AreaSpec): AreaEffect {
  const direction = normalize(spec.dirX ?? 1, spec.dirY ?? 0);
  const startAt = ctx.timeSec + (spec.delaySec ?? 0);
  const area: AreaEffect = {
    id: prims.ids.nextRecordId++,
    ownerId: spec.ownerId,
    team: spec.team,
    key: spec.key,
    shape: spec.shape,
    x: spec.x,
    y: spec.y,
    dirX: direction.x,
    dirY: direction.y,
    radius: spec.radius,
    innerRadius: spec.innerRadius ?? 0,
    length: spec.length ?? spec.radius,
    halfWidth: spec.halfWidth ?? spec.radius,
    cosHalfAngle: cos((spec.coneAngleRad ?? Math.PI / 2) / 2),
    startAt,
    expireAt: startAt + Math.max(0, spec.durationSec),
    tickInterval: Math.max(MIN_TICK_INTERVAL_SEC, spec.tickIntervalSec),
    nextTickAt: startAt,
    followOwner: spec.followOwner === true,
    targetFilter: spec.targetFilter ?? 'enemy',
    canDamageStructures: spec.canDamageStructures === true,
    insideSet: new Set(),
    alive: true,
    onTick: spec.onTick,
    onEnter: spec.onEnter,
    onExit: spec.onExit,
    onExpire: spec.onExpire,
    windup: undefined,
  };
  prims.areas.push(area);
  return area;
}

/**
 * Steps every area. Walks from the last to the first, so that areas spawned by a hook wait for the
 * next tick and ended ones can leave the list on the way.
 */
export function stepAreas(prims: PrimitiveRecords, ctx: PrimCtx): void {
  const { areas } = prims;
  for (let i = areas.length - 1; i >= 0; i--) {
    const area = areas[i];
    if (!area || stepArea(prims, ctx, area)) continue;
    if (areas[i] === area) areas.splice(i, 1);
  }
}

/** False when the area is over. */
function stepArea(prims: PrimitiveRecords, ctx: PrimCtx, area: AreaEffect): boolean {
  if (!area.alive) return false;
  const owner = area.followOwner || area.windup ? ctx.getUnit(area.ownerId) : undefined;
  if (area.windup && owner?.castState !== area.windup) {
    area.alive = false;
    return false;
  }
  if (area.followOwner) {
    if (!owner?.alive) return expire(ctx, area);
    area.x = owner.x;
    area.y = owner.y;
  }
  const now = ctx.timeSec;
  if (now < area.startAt) return true;
  const isDue = area.onTick !== undefined && now + TIME_SLACK >= area.nextTickAt;
  if (isDue || area.onEnter || area.onExit) {
    updateMembers(prims, ctx, area);
    if (isDue && area.alive) {
      area.nextTickAt += area.tickInterval;
      area.onTick?.(prims.areaMatchedScratch, area);
    }
  }
  // A hook may clear `alive` to remove the area without its expiry effects.
  if (!area.alive) return false;
  return now < area.expireAt || expire(ctx, area);
}

/** Collects the units now inside into the `matched` scratch list and calls the enter and leave hooks. */
function updateMembers(prims: PrimitiveRecords, ctx: PrimCtx, area: AreaEffect): void {
  const { queryScratch: found, areaMatchedScratch: matched, areaCurrentIdsScratch: current } = prims;
  const { insideSet } = area;
  // Truncating by `pop` keeps the list's memory for the next area.
  truncate(matched, 0);
  current.clear();
  const count = ctx.spatialHash.queryRadius(area.x, area.y, searchRadius(area), found);
  for (let i = 0; i < count; i++) {
    const unit = found[i] as Unit;
    if (!matchesFilter(area.team, area.ownerId, unit, area.targetFilter, area.canDamageStructures)) continue;
    if (!isInside(area, unit)) continue;
    matched.push(unit);
    current.add(unit.id);
    if (insideSet.has(unit.id)) continue;
    insideSet.add(unit.id);
    area.onEnter?.(unit, area);
  }
  // Everybody found is in the set, so equal sizes mean that nobody left.
  if (insideSet.size === current.size) return;
  for (const id of insideSet) {
    if (current.has(id)) continue;
    insideSet.delete(id);
    callExit(ctx, area, id);
  }
}

function searchRadius(area: AreaEffect): number {
  if (area.shape !== 'rect') return area.radius;
  return Math.sqrt(area.length * area.length + area.halfWidth * area.halfWidth);
}

function isInside(area: AreaEffect, unit: Unit): boolean {
  const { x, y, dirX, dirY, radius } = area;
  const pad = unit.radius;
  switch (area.shape) {
    case 'circle':
      return distSq(x, y, unit.x, unit.y) <= (radius + pad) * (radius + pad);
    case 'ring': {
      const inner = Math.max(0, area.innerRadius - pad);
      const d = distSq(x, y, unit.x, unit.y);
      return d <= (radius + pad) * (radius + pad) && d >= inner * inner;
    }
    case 'cone':
      return pointInCone(unit.x, unit.y, x, y, dirX, dirY, radius, area.cosHalfAngle, pad);
    case 'rect':
      return pointInOrientedRect(unit.x, unit.y, x, y, dirX, dirY, area.length, area.halfWidth, pad);
    default:
      return false;
  }
}

/** Calls the leave hooks for everybody inside and ends the area. */
function expire(ctx: PrimCtx, area: AreaEffect): false {
  for (const id of area.insideSet) callExit(ctx, area, id);
  area.insideSet.clear();
  area.alive = false;
  area.onExpire?.(area);
  return false;
}

function callExit(ctx: PrimCtx, area: AreaEffect, unitId: number): void {
  if (!area.onExit) return;
  const unit = ctx.getUnit(unitId);
  if (unit) area.onExit(unit, area);
}
