/*
 * Adds vision score to units, both over time for standing wards and at once when a ward dies. The
 * periodic part depends on where the ward stands, how close other allied sight sources are and how
 * recently it saw an enemy. It keeps its timer in the ward's own data, so it can be called as
 * often as the match updates.
 */
import { distSq } from '#core/kernel/geometry';
import type { UnitLookup } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { VisionSystem } from '#core/vision/vision-system';

const SCORE_INTERVAL_SEC = 10;
/**
 * Six intervals make a minute, so a ward earns 1 point a minute before the factors.
 */
const SCORE_PER_INTERVAL = 1 / 6;
const BASE_EDGE = 5500;
const FORWARD_FACTOR = 1.25;
const CROWDED_RADIUS = 450;
const IDLE_SEC = 60;

/** Gives vision score for active wards to their owners. */
export function updateWardVisionScores(
  vision: VisionSystem,
  units: readonly Unit[],
  timeSec: number,
  getUnit: UnitLookup,
): void {
  for (const ward of units) {
    const data = ward.wardData;
    if (!data || !ward.alive || data.disabled || timeSec - data.lastScoreAt < SCORE_INTERVAL_SEC) continue;
    // Set to the current time, not moved on by ten seconds, so a late call pays one interval and
    // does not catch up.
    data.lastScoreAt = timeSec;
    const owner = getUnit(data.ownerId);
    if (!owner) continue;
    const crowded = isCrowded(ward, units);
    const idle = timeSec - data.lastEnemySeenAt >= IDLE_SEC;
    // A forward ward that is crowded but not idle earns 1/6 * 1.25 * 0.5, about 0.104.
    owner.visionScore +=
      SCORE_PER_INTERVAL * placementFactor(vision, ward) * (crowded ? 0.5 : 1) * (idle ? 0.5 : 1);
  }
}

/** 0 for a ward in the owner's base; higher on low ground or in the enemy's half. */
function placementFactor({ width, height }: VisionSystem, ward: Unit): number {
  const { x, y, team, visionLayer } = ward;
  const blue = team === 'blue';
  if (visionLayer === 2) {
    const atHome = blue ? x < BASE_EDGE && y < BASE_EDGE : x > width - BASE_EDGE && y > height - BASE_EDGE;
    if (atHome) return 0;
  }
  // The line x + y = width divides the halves; blue's side has the smaller sums.
  const forward = blue ? x + y > width : x + y < width;
  return visionLayer === 0 || forward ? FORWARD_FACTOR : 1;
}

function isCrowded(ward: Unit, units: readonly Unit[]): boolean {
  for (const other of units) if (isNearSight(other, ward)) return true;
  return false;
}

function isNearSight(other: Unit, ward: Unit): boolean {
  if (other === ward || !other.alive || other.team !== ward.team) return false;
  if (other.kind !== 'ward' && other.kind !== 'turret') return false;
  return distSq(other.x, other.y, ward.x, ward.y) < CROWDED_RADIUS * CROWDED_RADIUS;
}

/** Gives vision score to the killer and to everyone else who revealed the ward. */
export function awardWardKillVisionScore(
  ward: Unit,
  killer: Unit | null,
  timeSec: number,
  getUnit: UnitLookup,
): void {
  const data = ward.wardData;
  if (!data) return;
  if (killer?.kind === 'hero') {
    // A ward without an end time counts as 60 seconds. For a stealth ward, 90 seconds left give
    // 1.5 points and 10 seconds give the minimum of 0.5.
    const remaining = Number.isFinite(data.expireAt) ? Math.max(0, data.expireAt - timeSec) : 60;
    killer.visionScore += data.kind === 'stealth' ? Math.max(0.5, remaining / 60) : 1.5;
  }
  for (const id of data.revealerIds) {
    // The killer is skipped here even if it also revealed the ward.
    const revealer = id === killer?.id ? undefined : getUnit(id);
    if (revealer?.kind === 'hero') revealer.visionScore += 1;
  }
}
