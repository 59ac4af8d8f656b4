/*
 * Packs battlefield objects that are not units into the general entity record and unpacks them for
 * display. They borrow fields meant for units: hp holds the size, mp and maxMp the remaining and
 * the whole time in tenths of a second, and maxHp the thickness of a wall. A converter starts with
 * objectEntity, adds team, subtype and place, and ends with withLife. entityToZone and
 * entityToWall read the same fields back, so a new meaning for a field has to be introduced on
 * both sides at once.
 */
import { castRangeAtRank } from '#core/combat/casts';
import { dist, lerp } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { AreaEffect, LineBarrier, TerrainRingWall } from '#core/model/skills';
import type { Unit } from '#core/model/unit';
import type { VisionScanner } from '#core/model/vision-records';
import type { WallRecord, ZoneRecord } from '#shared/view/battle-objects';
import { blankEntity, type WireEntity } from '#shared/wire/entity-record';
import {
  CAST_ZONE_SUBTYPE,
  RELIC_ZONE_SUBTYPE,
  SCANNER_ZONE_SUBTYPE,
  zoneVfxWireId,
} from '#shared/wire/template-ids';
import { EntityKind, WireTeam } from '#shared/wire/wire-enums';
import { sideToWire, teamFromCode, teamToWire } from '#shared/wire/wire-teams';

/*
 * Walls, areas and scanners are sent as entities with ids above those of units. The ranges do not overlap,
 * so ids are unique within a frame.
 */
const AREA_IDS = { first: 55000, count: 3000 };
/**
 * Follows the area ids without a gap, as the last of those is 55000 + 2999 = 57999. A larger count
 * for areas would run into the scanners.
 */
const SCANNER_IDS = { first: 58000, count: 1024 };
const CAST_IDS = { first: 59100, count: 800 };
const RELIC_IDS = { first: 59900, count: 100 };
const RING_WALL_IDS = { first: 60000, count: 1024 };
const LINE_BARRIER_IDS = { first: 62000, count: 1024 };

/** Maximum lifetime of each kind in tenths of a second; clients show the remaining time relative to it. */
const RING_WALL_LIFE = 35;
const LINE_BARRIER_LIFE = 40;
const SCANNER_LIFE = 60;
/** Relics wait until somebody takes them, so that their time does not run. */
const RELIC_LIFE = 100;
const LINE_BARRIER_THICKNESS = 50;

const RING = 0;
/**
 * entityToWall takes every other subtype for a ring.
 */
const LINE = 1;

export function ringWallToEntity(wall: TerrainRingWall, now: number): WireEntity {
  const entity = objectEntity(EntityKind.Wall, idIn(RING_WALL_IDS, wall.id), wall.ownerId, wall.innerR);
  entity.team = sideToWire(wall.team);
  entity.subType = RING;
  entity.x = wall.cx;
  entity.y = wall.cy;
  // For walls maxHp is the thickness, since hp already holds the inner radius.
  entity.maxHp = Math.round(wall.thickness);
  return withLife(entity, wall.expireAt - now, RING_WALL_LIFE);
}

export function lineBarrierToEntity(barrier: LineBarrier, now: number): WireEntity {
  const { ax, ay, bx, by } = barrier;
  const length = Math.sqrt((bx - ax) * (bx - ax) + (by - ay) * (by - ay));
  const entity = objectEntity(EntityKind.Wall, idIn(LINE_BARRIER_IDS, barrier.id), barrier.ownerId, length);
  entity.team = sideToWire(barrier.team);
  entity.subType = LINE;
  // A barrier travels as centre, angle and length instead of two ends: from (0, 0) to (300, 400)
  // it has the centre (150, 200) and the length 500.
  entity.x = (ax + bx) / 2;
  entity.y = (ay + by) / 2;
  entity.facing = Math.atan2(by - ay, bx - ax);
  entity.maxHp = LINE_BARRIER_THICKNESS;
  return withLife(entity, barrier.expireAt - now, LINE_BARRIER_LIFE);
}

export function areaToEntity(area: AreaEffect, now: number): WireEntity {
  const entity = objectEntity(EntityKind.Zone, idIn(AREA_IDS, area.id), area.ownerId, area.radius);
  entity.team = teamToWire(area.team);
  entity.subType = zoneVfxWireId(area.key);
  entity.x = area.x;
  entity.y = area.y;
  entity.facing = Math.atan2(area.dirY, area.dirX);
  // An area lasting from second 0 to second 9 gets 90. The minimum of 1 keeps the whole time, to
  // which clients relate the remaining time, from being 0.
  const life = Math.max(1, Math.round((area.expireAt - area.startAt) * 10));
  entity.maxHp = life;
  return withLife(entity, area.expireAt - now, life);
}

/** Detection of stealthed units around a hero. */
export function scannerToEntity(
  scanner: VisionScanner,
  owner: { x: number; y: number; facing: number },
  now: number,
): WireEntity {
  const { ownerId, radius, team, expireAt } = scanner;
  // The id is derived from the owner, not from the scanner, so two scanners of one hero in the
  // same frame would share an id.
  const entity = objectEntity(EntityKind.Zone, idIn(SCANNER_IDS, ownerId), ownerId, radius);
  entity.team = sideToWire(team);
  entity.subType = SCANNER_ZONE_SUBTYPE;
  entity.x = owner.x;
  entity.y = owner.y;
  entity.facing = owner.facing;
  entity.maxHp = SCANNER_LIFE;
  return withLife(entity, expireAt - now, SCANNER_LIFE);
}

export function relicToEntity({ x, y }: Vec2, index: number, reach: number): WireEntity {
  const entity = objectEntity(EntityKind.Zone, idIn(RELIC_IDS, index), 0, reach);
  entity.team = WireTeam.Neutral;
  entity.subType = RELIC_ZONE_SUBTYPE;
  entity.x = x;
  entity.y = y;
  // Sent as 10 of 10 seconds in every frame.
  return withLife(entity, RELIC_LIFE / 10, RELIC_LIFE);
}

/** Where a unit's current ground skill will hit, or undefined. */
export function castAimOf({ x, y, castState }: Unit): Vec2 | undefined {
  if (castState?.phase !== 'windup' || !castState.targetPos) return undefined;
  const { def, skill, targetPos } = castState;
  if (def.targetType !== 'ground' || def.windupZoneKey) return undefined;
  // A skill without a range hits the target position itself. With a range of 900 and a target 2000
  // away, the share is 0.45, so the aim is pulled back to 900 from the unit.
  const range = castRangeAtRank(def, skill.rank) ?? Infinity;
  const distance = dist(x, y, targetPos.x, targetPos.y);
  const share = distance > range ? range / distance : 1;
  return { x: lerp(x, targetPos.x, share), y: lerp(y, targetPos.y, share) };
}

export function castToEntity({ id, team, facing, castState }: Unit, aim: Vec2, now: number): WireEntity {
  // Call this only for a unit for which castAimOf has just returned an aim, because castState must
  // exist here.
  const { def, startTime, endTime } = castState!;
  const entity = objectEntity(EntityKind.Zone, idIn(CAST_IDS, id), id, def.indicator?.radius ?? 0);
  entity.team = teamToWire(team);
  entity.subType = CAST_ZONE_SUBTYPE;
  entity.x = aim.x;
  entity.y = aim.y;
  entity.facing = facing;
  return withLife(entity, endTime - now, Math.max(1, Math.round((endTime - startTime) * 10)));
}

/** Converts a Zone entity into the record used for display. */
export function entityToZone(entity: WireEntity): ZoneRecord {
  const { id, subType, ownerId, x, y, facing } = entity;
  return {
    id,
    subType,
    ownerId,
    team: teamFromCode(entity.team),
    x,
    y,
    radius: entity.hp,
    facing,
    remainSec: entity.mp / 10,
    maxSec: entity.maxMp / 10,
  };
}

/** Converts a Wall entity into the record used for display. */
export function entityToWall(entity: WireEntity): WallRecord {
  const { id, ownerId, x, y, facing, hp } = entity;
  const isLine = entity.subType === LINE;
  return {
    id,
    shape: isLine ? 'line' : 'ring',
    ownerId,
    team: teamFromCode(entity.team),
    x,
    y,
    facing,
    innerRadius: isLine ? 0 : hp,
    length: isLine ? hp : 0,
    thickness: entity.maxHp,
    remainSec: entity.mp / 10,
    maxSec: entity.maxMp / 10,
  };
}

/**
 * Ids wrap around within their range: area 3001 becomes 55001. Objects of one kind get the same id
 * if their own ids differ by a multiple of the count, so fewer than that many consecutive ids may
 * be alive together.
 */
function idIn({ first, count }: { first: number; count: number }, id: number): number {
  return first + (id % count);
}

function objectEntity(kind: EntityKind, id: number, ownerId: number, size: number): WireEntity {
  const entity = blankEntity();
  entity.kind = kind;
  entity.id = id;
  entity.ownerId = ownerId;
  // The radius is coarse and stops at 255, which a size of about 1020 reaches. The exact size,
  // rounded to a whole number, is in hp, and the reading functions use that one.
  entity.radius = Math.min(255, Math.round(size / 4));
  entity.hp = Math.round(size);
  entity.level = 1;
  return entity;
}

/**
 * Time that has run out is sent as 0, never as a negative number; 2.34 seconds left become 23.
 */
function withLife(entity: WireEntity, leftSec: number, whole: number): WireEntity {
  entity.mp = Math.max(0, Math.round(leftSec * 10));
  entity.maxMp = whole;
  return entity;
}
