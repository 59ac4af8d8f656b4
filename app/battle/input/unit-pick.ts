/*
 * Decides which unit a point on the map refers to. One filter sorts out units that may not be
 * chosen, and both searches share it. The search for clicks then drops what lies outside a unit's
 * pick radius and takes the lowest score, which grows with distance and depends on the kind of
 * unit. The other search skips radius and score and takes the closest unit.
 */
import type { ViewPointer } from '#app/battle/input/view-pointer';
import type { GameClient } from '#client/game-client/game-client';
import { distanceToBody, epicFigureAt } from '#client/game-client/unit-picking';
import type { UnitKind, Vec2 } from '#core/model/basics';
import { CC_MASK_UNREACHABLE } from '#core/model/crowd-control';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { isPickup } from '#shared/wire/template-visuals';

export type UnitFilter = 'any' | 'enemy' | 'ally' | 'monster';

export interface PickOptions {
  filter: UnitFilter;
  championsOnly?: boolean;
  preferredUnitId?: number;
  heroesOnly?: boolean;
  kinds?: readonly UnitKind[];
  excludeSelf?: boolean;
  origin?: Vec2 | null;
  maxRange?: number;
  strictMaxRange?: boolean;
  /** Requires the click to hit the body of the unit. */
  strictDirectBody?: boolean;
  hitRadiusBonus?: number;
  /** Also finds what heroes collect by walking over it. */
  withPickups?: boolean;
}

/**
 * Kinds not listed here count as 0.95 high when the distance to the body is measured.
 */
const TOP_M: Partial<Record<UnitKind, number>> = { hero: 1.8, turret: 4.4, monster: 1.5 };
const KIND_PENALTY: Partial<Record<UnitKind, number>> = {
  hero: 0,
  monster: 6,
  minion: 10,
  ward: 10,
  summon: 10,
};
const OTHER_PENALTY = 18;
const PREFERRED_RADIUS_BONUS = 24;
const PREFERRED_SCORE = -26;
/** They touch their neighbours, who would be hard to hit otherwise. */
const NEVER_PREFERRED: ReadonlySet<UnitKind> = new Set(['minion', 'monster', 'summon']);
const PREFERRED_EDGE = 34;
const OUT_OF_RANGE_PENALTY = 85;
const UNLIMITED_RANGE = 9000;
const SAME_SCORE = 0.001;
/** About twenty pixels on a minimap. */
const NEAREST_REACH = 1200;

/** Finds the unit meant by a click on the map. Tall units can be clicked anywhere on their body. */
export function pickUnitNearCore(
  engine: GameClient,
  pointer: ViewPointer,
  point: Vec2,
  options: PickOptions,
): InterpolatedUnit | undefined {
  const { session } = engine;
  const viewerTeam = session.getViewerTeam();
  const localHeroId = session.getLocalHeroId();
  const view = { nx: pointer.nx, ny: pointer.ny, aspect: pointer.aspect() };
  let best: InterpolatedUnit | undefined;
  let bestScore = Infinity;
  for (const unit of engine.latestUnits) {
    if (!isCandidate(unit, viewerTeam, localHeroId, options)) continue;
    const isPreferred = unit.id === options.preferredUnitId;
    const ground = Math.hypot(unit.x - point.x, unit.y - point.y);
    const distance = Math.min(ground, distanceToBody(engine, view, unit, TOP_M[unit.kind] ?? 0.95));
    // The radius decides whether a unit can be hit at all, the score only which of the hit units
    // wins.
    if (distance > pickRadius(unit, options, isPreferred)) continue;
    const score = scoreOf(unit, distance, options, isPreferred);
    // Scores this close count as equal and the lower id wins, so the order of the units does not
    // decide between two equal ones.
    const isTie = best !== undefined && Math.abs(score - bestScore) <= SAME_SCORE;
    if (isTie ? unit.id < best!.id : score < bestScore) {
      best = unit;
      bestScore = score;
    }
  }
  // Only asked when no unit was within its radius. It gets the same filter, so it cannot return a
  // unit that the options rule out.
  return best ?? epicFigureAt(engine, view, (unit) => isCandidate(unit, viewerTeam, localHeroId, options));
}

/** Only compares distances on the ground. */
export function findNearestUnit(
  { session, latestUnits }: GameClient,
  point: Vec2,
  options: PickOptions,
): InterpolatedUnit | undefined {
  let nearest: InterpolatedUnit | undefined;
  let nearestDistance = NEAREST_REACH;
  for (const unit of latestUnits) {
    const distance = Math.hypot(unit.x - point.x, unit.y - point.y);
    // A unit exactly at the limit is not found, and of two equally distant units the first one
    // stays.
    if (distance >= nearestDistance) continue;
    if (!isCandidate(unit, session.getViewerTeam(), session.getLocalHeroId(), options)) continue;
    nearest = unit;
    nearestDistance = distance;
  }
  return nearest;
}

function isCandidate(
  unit: InterpolatedUnit,
  viewerTeam: string,
  localHeroId: number,
  options: PickOptions,
): boolean {
  const { filter, origin, maxRange } = options;
  if (!unit.alive || !unit.visible || unit.kind === 'flag') return false;
  if (isPickup(unit) && !options.withPickups) return false;
  // With the filter 'any', units that cannot be reached may still be picked, for example to look
  // at them.
  if (filter !== 'any' && (unit.ccFlags & CC_MASK_UNREACHABLE) !== 0) return false;
  if (options.excludeSelf && unit.id === localHeroId) return false;
  if (filter === 'enemy' && unit.team === viewerTeam) return false;
  if (filter === 'ally' && unit.team !== viewerTeam) return false;
  if (filter === 'monster' && unit.kind !== 'monster') return false;
  // `championsOnly` has an effect only together with the filter 'enemy', `heroesOnly` with every
  // filter.
  const heroesOnly = options.heroesOnly || (options.championsOnly && filter === 'enemy');
  if (heroesOnly && unit.kind !== 'hero') return false;
  if (options.kinds && !options.kinds.includes(unit.kind)) return false;
  // Without `strictMaxRange`, the range excludes nobody here and only worsens the score. It also
  // excludes nobody if the range or its origin is missing.
  if (!options.strictMaxRange || maxRange === undefined || !origin) return true;
  // Measured between centres: with a range of 550 and a radius of 50, a unit may be up to 650
  // away.
  return Math.hypot(unit.x - origin.x, unit.y - origin.y) <= maxRange + unit.radius + 50;
}

function pickRadius(unit: InterpolatedUnit, options: PickOptions, isPreferred: boolean): number {
  const { strictDirectBody, hitRadiusBonus = 0 } = options;
  if (strictDirectBody) return Math.max(46, unit.radius + 14) + hitRadiusBonus;
  const slack = unit.kind === 'hero' ? 30 : unit.kind === 'turret' ? 40 : 28;
  // Small units get at least 66: a hero with radius 30 would reach 60 and gets 66, or 90 if
  // preferred. One with radius 50 gets 80.
  return Math.max(66, unit.radius + slack) + (isPreferred ? PREFERRED_RADIUS_BONUS : 0) + hitRadiusBonus;
}

function scoreOf(
  unit: InterpolatedUnit,
  distance: number,
  { origin, maxRange, strictDirectBody }: PickOptions,
  isPreferred: boolean,
): number {
  const edge = Math.max(0, distance - unit.radius);
  // Lower is better. A hero with radius 50 at distance 60 scores 10 + 13.2 + 0 = 23.2. A minion
  // with radius 30 at distance 30 scores 0 + 6.6 + 10 = 16.6 and wins, unless the hero is
  // preferred and drops to -2.8.
  let score = edge + 0.22 * distance + (KIND_PENALTY[unit.kind] ?? OTHER_PENALTY);
  // A unit whose own circle contains the point keeps its score even when it is out of range. For
  // others, with a range of 600 and a radius of 50, the penalty starts beyond 690 from the origin.
  if (edge > 0 && origin && maxRange !== undefined && maxRange < UNLIMITED_RANGE) {
    const reach = Math.hypot(unit.x - origin.x, unit.y - origin.y) - unit.radius;
    if (reach > maxRange + 40) score += OUT_OF_RANGE_PENALTY;
  }
  if (isPreferred && !strictDirectBody && edge <= PREFERRED_EDGE && !NEVER_PREFERRED.has(unit.kind))
    score += PREFERRED_SCORE;
  return score;
}
