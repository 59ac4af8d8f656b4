/*
 * Creates, heals and moves the practice dummies of a match. Each dummy is a world unit plus a
 * record with its anchor, speed and walking direction, and the two are joined by the unit id.
 * Spawning writes both; the step then goes through the records, drops those whose unit is gone,
 * and sets health and position directly on the units that remain. Clearing removes the units first
 * and the records afterwards.
 */
import { TRAINING_DUMMY_NAME } from '#core/catalogs/content-names';
import { atan2, cos, sin } from '#core/kernel/deterministic-math';
import { dist } from '#core/kernel/geometry';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { UnitBaseStats } from '#core/model/unit-stats';
import { STILL_UNIT_STATS } from '#core/sessions/still-unit-stats';
import type {
  DummyTrajectory,
  TrainingDummyRecord,
  TrainingDummySpec,
} from '#core/sessions/training-records';
import type { MatchWorld } from '#core/world/match-world';

export const MAX_DUMMIES = 6;
const MOVING_SPEED = 320;
const PATROL_HALF_SPAN = 380;
/** A dummy is healed after this much time without damage. */
const HEAL_AFTER_SEC = 2.5;

/** A dummy stands still and resists a little, unless it is told otherwise. */
const DUMMY_STATS: UnitBaseStats = {
  ...STILL_UNIT_STATS,
  hp: 10_000,
  armor: 60,
  mr: 60,
  as: 0.5,
  collisionRadius: 65,
};

/** Distance in front of the hero at which a dummy is placed, so that it is in range. */
export const DUMMY_DISTANCE = 340;

/** The practice dummies of a training ground, in order of creation. */
export class TrainingDummies {
  /**
   * Keyed by unit id. The record of a unit that died stays here, and counts towards the maximum,
   * until the next step.
   */
  readonly records = new Map<number, TrainingDummyRecord>();
  private readonly world: MatchWorld;

  constructor(world: MatchWorld) {
    this.world = world;
  }

  /** Returns nothing if the maximum number is reached. */
  spawn(team: PlayTeam, spec: TrainingDummySpec, at: Vec2, hero: Unit | undefined): Unit | undefined {
    if (this.records.size >= MAX_DUMMIES) return undefined;
    const { world } = this;
    const { hp = DUMMY_STATS.hp, armor = DUMMY_STATS.armor, mr = DUMMY_STATS.mr } = spec;
    const { trajectory = 'stationary' } = spec;
    const moveSpeed = spec.moveSpeed ?? (trajectory === 'stationary' ? 0 : MOVING_SPEED);
    // The clamped point also becomes the anchor of the patrol, so the way is measured from where
    // the dummy really stands.
    const { x, y } = world.navGrid.clampToWalkable(at.x, at.y, team);
    // Without a hero this is false: the dummy then counts as an enemy and starts at level 1.
    const isAlly = team === hero?.team;
    // Requested values are rounded and bounded below: hp 50 becomes 100 and armor -5 becomes 0.
    const unit = world.spawnPveUnit({
      tag: isAlly ? 'ally' : 'enemy_hero_shadow',
      team,
      name: isAlly ? '友方木桩' : TRAINING_DUMMY_NAME,
      x,
      y,
      level: hero?.level ?? 1,
      isTrainingDummy: true,
      customState: { dummyTrajectory: trajectory },
      baseStats: {
        ...DUMMY_STATS,
        hp: Math.max(100, Math.round(hp)),
        armor: Math.max(0, Math.round(armor)),
        mr: Math.max(0, Math.round(mr)),
        ms: moveSpeed,
      },
    });
    unit.shields.length = 0;
    this.records.set(unit.id, {
      unitId: unit.id,
      anchorX: x,
      anchorY: y,
      trajectory,
      moveSpeed,
      patrolHalfSpan: spec.patrolHalfSpan ?? PATROL_HALF_SPAN,
      dirSign: 1,
    });
    return unit;
  }

  has(unitId: number | null): boolean {
    return unitId !== null && this.records.has(unitId);
  }

  clear(): void {
    for (const unitId of this.records.keys()) this.world.removePveUnit(unitId);
    this.records.clear();
  }

  /** Heals and moves the dummies. */
  step(dt: number): void {
    const { world, records } = this;
    for (const record of records.values()) {
      const unit = world.getUnit(record.unitId);
      if (!unit?.alive) {
        // Deleting the current entry does not disturb the iteration over a Map.
        records.delete(record.unitId);
        continue;
      }
      unit.shields.length = 0;
      unit.hp = Math.max(1, unit.hp);
      if (world.timeSec - unit.lastDamagedAt >= HEAL_AFTER_SEC) unit.hp = unit.stats.maxHp;
      if (record.trajectory !== 'stationary' && record.moveSpeed > 0) this.patrol(unit, record, dt);
    }
  }

  /** Turns at the ends of its way and at walls. */
  private patrol(unit: Unit, record: TrainingDummyRecord, dt: number): void {
    const { anchorX, anchorY, patrolHalfSpan, trajectory, moveSpeed, dirSign } = record;
    const direction = directionOf(trajectory);
    const step = moveSpeed * dt;
    let x = unit.x + direction.x * dirSign * step;
    let y = unit.y + direction.y * dirSign * step;
    // Signed distance from the anchor along the direction of the walk. With the default half span,
    // 385 is cut back to 380 and -385 to -380.
    const way = (x - anchorX) * direction.x + (y - anchorY) * direction.y;
    const isAtEnd = Math.abs(way) >= patrolHalfSpan;
    if (isAtEnd) {
      const end = Math.sign(way) * patrolHalfSpan;
      x = anchorX + direction.x * end;
      y = anchorY + direction.y * end;
    }
    const free = this.world.navGrid.clampToWalkable(x, y, unit.team);
    // Must run before the new position is stored, because it compares that position with the old
    // one. At speed 320 and 30 ticks per second a step is about 10.7, so a dummy that gets less
    // than about 5.3 away is taken as blocked and turns.
    if (isAtEnd || !hasWalkedFrom(unit, free, step / 2)) record.dirSign = dirSign > 0 ? -1 : 1;
    unit.x = free.x;
    unit.y = free.y;
    // Reads the sign from the record, not the local copy, so that a dummy that has just turned
    // already faces its new way.
    unit.facing = atan2(direction.y * record.dirSign, direction.x * record.dirSign);
  }
}

/** The point at this distance in the direction in which the hero faces. */
export function pointAhead({ x, y, facing }: Unit, distance: number, unknownFacing = 0): Vec2 {
  const angle = Number.isFinite(facing) ? facing : unknownFacing;
  return { x: x + cos(angle) * distance, y: y + sin(angle) * distance };
}

export function hasWalkedFrom(unit: Unit, from: Vec2, distance: number): boolean {
  return dist(unit.x, unit.y, from.x, from.y) >= distance;
}

/**
 * Both vectors have length 1, so speeds and spans mean the same distance on either path.
 */
function directionOf(trajectory: DummyTrajectory): Vec2 {
  return trajectory === 'strafe' ? { x: 1, y: 0 } : { x: Math.SQRT1_2, y: -Math.SQRT1_2 };
}
