import { rayThroughScreenPoint } from '#client/camera/ground-picking';
import type { GameClient } from '#client/game-client/game-client';
import { distanceBetween, pointSegmentDistSq } from '#core/kernel/geometry';
import type { UnitKind, Vec2 } from '#core/model/basics';
import { isStructure } from '#core/model/unit-kinds';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { isPickup } from '#shared/wire/template-visuals';

/** A position in the view, from 0 to 1 along each side, with the aspect ratio of the view. */
type ViewPoint = Record<'nx' | 'ny' | 'aspect', number>;

const LEAST_PICK_RADIUS = 96;
const RAISED_REACH = 70;
const PICK_SLACK: Partial<Record<UnitKind, number>> = { hero: 68, turret: 76 };
const TOP_M: Partial<Record<UnitKind, number>> = { hero: 1.85, turret: 4.4, monster: 1.55 };

/** The place that a position in the view shows. During the opening flight, it would be far from the hero. */
export function groundAt({ camera, opening }: GameClient, nx: number, ny: number): Vec2 | null {
  return opening.isScene ? null : camera.screenToGroundCore(nx, ny);
}

/**
 * The unit in the air whose body is seen at a position in the view. Whoever points there means the place below it, not
 * the ground that is seen behind it.
 */
export function raisedUnitAt(client: GameClient, point: ViewPoint): InterpolatedUnit | undefined {
  const heroId = client.session.getLocalHeroId();
  let nearest: InterpolatedUnit | undefined;
  let nearestDistance = RAISED_REACH;
  for (const unit of client.latestUnits) {
    if (unit.z <= 0 || !unit.alive || !unit.visible || unit.id === heroId) continue;
    const distance = distanceToBody(client, point, unit, TOP_M[unit.kind] ?? 1);
    if (distance >= nearestDistance) continue;
    nearest = unit;
    nearestDistance = distance;
  }
  return nearest;
}

/** The unit that a finger on the view points at, whether on the ground or on the unit's body. */
export function pickUnitAtScreen(client: GameClient, nx: number, ny: number): InterpolatedUnit | undefined {
  const { session } = client;
  const ground = groundAt(client, nx, ny);
  if (!ground) return undefined;
  const point = { nx, ny, aspect: client.width / client.height };
  let best: InterpolatedUnit | undefined;
  let bestScore = Infinity;
  for (const unit of client.latestUnits) {
    if (!unit.alive || !unit.visible || unit.id === session.getLocalHeroId()) continue;
    if (unit.kind === 'flag' || isPickup(unit)) continue;
    const distance = Math.min(
      distanceBetween(ground, unit),
      distanceToBody(client, point, unit, TOP_M[unit.kind] ?? 1),
    );
    if (distance > Math.max(LEAST_PICK_RADIUS, unit.radius + (PICK_SLACK[unit.kind] ?? 48))) continue;
    const score =
      Math.max(0, distance - unit.radius) + 0.22 * distance + biasOf(unit, session.getViewerTeam());
    if (score >= bestScore) continue;
    best = unit;
    bestScore = score;
  }
  return best ?? epicFigureAt(client, point, ({ alive, visible }) => alive && visible);
}

/**
 * The dragon or baron whose figure is seen at a position in the view. Most of it is farther from the monster's
 * place than a click reaches.
 */
export function epicFigureAt(
  { camera, latestUnits, units }: GameClient,
  { nx, ny }: Pick<ViewPoint, 'nx' | 'ny'>,
  isCandidate: (unit: InterpolatedUnit) => boolean,
): InterpolatedUnit | undefined {
  return latestUnits.find(
    (unit) =>
      unit.isEpic &&
      isCandidate(unit) &&
      units.isFigureHit(unit.id, rayThroughScreenPoint(camera.camera, nx, ny)),
  );
}

function biasOf(unit: InterpolatedUnit, viewerTeam: string): number {
  if (unit.kind === 'hero') return unit.team === viewerTeam ? 14 : 0;
  if (unit.kind === 'monster') return 10;
  return isStructure(unit) ? 14 : 16;
}

/**
 * The distance from a position in the view to the line between a figure's foot and its top, in map units at
 * the camera's focus.
 */
export function distanceToBody(
  { camera }: GameClient,
  { nx, ny, aspect }: ViewPoint,
  { x, y, z }: Pick<InterpolatedUnit, 'x' | 'y' | 'z'>,
  topM: number,
): number {
  const footM = z / 100;
  const foot = camera.projectCoreToNormalized(x, y, footM);
  const top = camera.projectCoreToNormalized(x, y, footM + topM);
  if (!foot || !top) return Infinity;
  const unitsPerView = camera.getDistanceMeters() * 2 * Math.tan((camera.getFovDeg() * Math.PI) / 360) * 100;
  return (
    unitsPerView *
    Math.sqrt(pointSegmentDistSq(nx * aspect, ny, foot.x * aspect, foot.y, top.x * aspect, top.y))
  );
}
