import { isOutOfPlay } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import { isPickup, isSiegePioneer, isStructure } from '#core/model/unit-kinds';
import { NAV_HERO_STRUCTURE_PAD, NAV_SMALL_STRUCTURE_PAD } from '#core/navigation/nav-constants';

/** Two minions keep this multiple of their summed collision radii apart. */
export const MINION_PAIR_SPACING = 1.25;

/** Units may stand this much closer to a structure than walking allows, so that its push never fights the ground. */
const STRUCTURE_SLACK = 2;

interface BodyShare {
  /** Collision radius as a share of the body radius. */
  share: number;
  least: number;
  most?: number;
}

const HERO_BODY: BodyShare = { share: 0.56, least: 24 };
const MINION_BODY: BodyShare = { share: 0.55, least: 20, most: 30 };
const SIEGE_MINION_BODY: BodyShare = { share: 0.56, least: 30, most: 40 };
const SUPER_BODY: BodyShare = { share: 0.53, least: 36, most: 50 };
const SUPER_RANGED_BODY: BodyShare = { share: 0.55, least: 32, most: 44 };
const EPIC_BODY: BodyShare = { share: 0.82, least: 70 };
const LARGE_MONSTER_BODY: BodyShare = { share: 0.72, least: 40 };
const MONSTER_BODY: BodyShare = { share: 0.6, least: 24 };
const PIONEER_BODY: BodyShare = { share: 0.72, least: 52 };
const FRUIT_PLANT_BODY: BodyShare = { share: 0.58, least: 26 };
const SUMMON_BODY: BodyShare = { share: 0.62, least: 18 };

/** The radius with which a unit pushes others: smaller than its body, so that crowds can pass each other. */
export function getCollisionRadius(unit: Unit): number {
  const body = bodyShareOf(unit);
  if (!body) return unit.radius;
  const radius = Math.max(body.least, Math.round(body.share * unit.radius));
  return Math.min(unit.radius, body.most === undefined ? radius : Math.min(body.most, radius));
}

function bodyShareOf(unit: Unit): BodyShare | null {
  switch (unit.kind) {
    case 'hero':
      return HERO_BODY;
    case 'minion':
      switch (unit.minionData?.minionType) {
        case 'super':
          return SUPER_BODY;
        case 'super_ranged':
          return SUPER_RANGED_BODY;
        case 'cannon':
        case 'warlord':
          return SIEGE_MINION_BODY;
        default:
          return MINION_BODY;
      }
    case 'monster':
      if (unit.monsterData?.isEpic) return EPIC_BODY;
      return unit.monsterData?.isLarge ? LARGE_MONSTER_BODY : MONSTER_BODY;
    case 'summon':
      if (isSiegePioneer(unit)) return PIONEER_BODY;
      return unit.summonData?.templateId === 'spirit_fruit_plant' ? FRUIT_PLANT_BODY : SUMMON_BODY;
    default:
      return null;
  }
}

/** The distance between two units' centres below which they overlap. */
export function pairCollisionDistance(a: Unit, b: Unit): number {
  if (isStructure(a)) return structureCollisionDistance(a, b);
  if (isStructure(b)) return structureCollisionDistance(b, a);
  return bodyCollisionDistance(a, getCollisionRadius(a), b, getCollisionRadius(b));
}

/** `pairCollisionDistance` of a structure and another unit. */
export function structureCollisionDistance(structure: Unit, other: Unit): number {
  const radius = structure.baseStats.terrainRadius ?? structure.radius;
  if (other.kind === 'hero') return radius + Math.min(other.radius, NAV_HERO_STRUCTURE_PAD - STRUCTURE_SLACK);
  if (other.kind === 'minion')
    return radius + Math.min(other.radius, NAV_SMALL_STRUCTURE_PAD - STRUCTURE_SLACK);
  return radius + other.radius;
}

/** `pairCollisionDistance` of two units that are no structures and whose collision radii are known. */
export function bodyCollisionDistance(a: Unit, radiusA: number, b: Unit, radiusB: number): number {
  const sum = radiusA + radiusB;
  return a.kind === 'minion' && b.kind === 'minion' ? Math.round(sum * MINION_PAIR_SPACING) : sum;
}

/** Whether others bump into the unit at all. */
export function isCollidable(unit: Unit): boolean {
  if (!unit.alive || unit.kind === 'ward' || unit.kind === 'flag') return false;
  if (unit.summonData && (unit.summonData.isTrap || isPickup(unit))) return false;
  if (unit.stats.ghosted || isOutOfPlay(unit)) return false;
  // A hero that was boxed in may walk through other bodies for a moment.
  if (unit.kind === 'hero' && unit.customState._unwedgeTicks) return false;
  return !unit.activeDash?.ignoresUnitCollision;
}

export function isMovingUnit(unit: Unit): boolean {
  return unit.vx * unit.vx + unit.vy * unit.vy >= 1;
}

export function isStationaryHero(unit: Unit): boolean {
  return unit.kind === 'hero' && !unit.activeDash && !unit.activeDisplace && !isMovingUnit(unit);
}

export function isMinionLike(unit: Unit): boolean {
  return unit.kind === 'minion' || (unit.kind === 'summon' && !isSiegePioneer(unit));
}

export function isSmallMonsterLike(unit: Unit): boolean {
  return unit.kind === 'monster' ? !unit.monsterData?.isEpic : isSiegePioneer(unit);
}

export function isEpicMonster(unit: Unit): boolean {
  return unit.kind === 'monster' && unit.monsterData?.isEpic === true;
}
