import { kindFromSnapshot, teamFromCode } from '#battle/client/entity-view';
import { steerHeroAroundUnits } from '#core/collision/hero-steering';
import { minionTypeFromSubtype } from '#core/content/catalogs/minion-skins';
import { createPlaceholderHeroDef } from '#core/heroes/hero-registry';
import { SpatialHashGrid } from '#core/kernel/spatial-hash-grid';
import { TICKS_PER_SECOND, type Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { NavGrid } from '#core/navigation/nav-grid';
import type { SteerResult } from '#core/navigation/path-follower';
import { createUnitRecord } from '#core/world/unit-record';
import type { WireEntity } from '#shared/wire/entity-record';
import { EntityKind, WireCcFlags } from '#shared/wire/wire-enums';

/** Bodies farther away are out of the hero's way for as long as it is predicted. */
const NEARBY = 700;
const BODY_STATS = createPlaceholderHeroDef('body').baseStats;
/** The status bits of the wire that the simulation shares. */
const SIMULATION_CC = (1 << 23) - 1;

interface Body {
  /** Stands in for the unit: the simulation's steering reads its place, size and kind. */
  unit: Unit;
  /** In the last frame. */
  lastX: number;
  lastY: number;
  lastTick: number;
}

/**
 * The units around the local hero, as far as its player sees them. The match leads walking heroes around others;
 * a prediction that did not would part from it at every minion wave.
 */
export class PredictionCrowd {
  private readonly bodies = new Map<number, Body>();
  private readonly nearby: Unit[] = [];
  private readonly spatialHash = new SpatialHashGrid();
  private readonly scratch: Unit[] = [];
  private hero: Unit | undefined;

  clear(): void {
    this.bodies.clear();
    this.hero = undefined;
  }

  /** Takes the bodies of a frame over and moves them on to where they are by now, if they keep going. */
  update(entities: ReadonlyMap<number, WireEntity>, heroId: number, tick: number, aheadSec: number): void {
    const { bodies, nearby } = this;
    const hero = entities.get(heroId);
    while (nearby.length > 0) nearby.pop();
    for (const id of bodies.keys()) if (!entities.has(id)) bodies.delete(id);
    if (!hero) return;
    for (const entity of entities.values()) {
      if (Math.abs(entity.x - hero.x) > NEARBY || Math.abs(entity.y - hero.y) > NEARBY) continue;
      if (!hasBody(entity)) continue;
      const body = this.bodyOf(entity, tick);
      moveOn(body, entity, tick, aheadSec);
      nearby.push(body.unit);
    }
    this.hero = bodies.get(heroId)?.unit;
    this.spatialHash.rebuildAlive(nearby);
  }

  /** Where the hero, standing at that point, goes instead; nothing without a hero. */
  steer(
    { x, y }: Readonly<Vec2>,
    dirX: number,
    dirY: number,
    goalDistance: number,
    isFinalLeg: boolean,
    navGrid: NavGrid,
  ): Readonly<SteerResult> | undefined {
    const { hero, spatialHash, scratch } = this;
    if (!hero) return undefined;
    hero.x = x;
    hero.y = y;
    return steerHeroAroundUnits(
      hero,
      dirX,
      dirY,
      goalDistance,
      isFinalLeg,
      null,
      spatialHash,
      navGrid,
      scratch,
    );
  }

  private bodyOf(entity: WireEntity, tick: number): Body {
    const { id, x, y } = entity;
    let body = this.bodies.get(id);
    if (!body) {
      const kind = kindFromSnapshot(entity);
      const unit = createUnitRecord(
        { kind, team: teamFromCode(entity.team), name: '', x, y, baseStats: BODY_STATS },
        { id, matchSeed: 0, ids: { nextRecordId: 1 } },
      );
      if (kind === 'minion') {
        unit.minionData = { minionType: minionTypeFromSubtype(entity.subType) } as Unit['minionData'];
      } else if (kind === 'monster') {
        const monster = { isLarge: entity.subType === 1, isEpic: entity.subType === 2 };
        unit.monsterData = monster as Unit['monsterData'];
      }
      body = { unit, lastX: x, lastY: y, lastTick: tick };
      this.bodies.set(id, body);
    }
    return body;
  }
}

function hasBody({ kind }: WireEntity): boolean {
  return kind === EntityKind.Hero || kind === EntityKind.Minion || kind === EntityKind.Monster;
}

function moveOn(body: Body, entity: WireEntity, tick: number, aheadSec: number): void {
  const { unit } = body;
  const ticks = tick - body.lastTick;
  if (ticks > 0) {
    unit.vx = ((entity.x - body.lastX) * TICKS_PER_SECOND) / ticks;
    unit.vy = ((entity.y - body.lastY) * TICKS_PER_SECOND) / ticks;
  }
  body.lastX = entity.x;
  body.lastY = entity.y;
  body.lastTick = tick;
  unit.x = entity.x + unit.vx * aheadSec;
  unit.y = entity.y + unit.vy * aheadSec;
  unit.radius = entity.radius;
  unit.alive = entity.alive;
  unit.ccMask = entity.ccFlags & SIMULATION_CC;
  unit.stats.ghosted = (entity.ccFlags & WireCcFlags.GHOST) !== 0;
}
