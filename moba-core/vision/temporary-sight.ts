import { fixRecordLayout } from '#core/kernel/record-shape';
import type { Unit } from '#core/model/unit';
import type { TempVisionZone, VisionScanner } from '#core/model/vision-records';
import { VISION_CONFIG } from '#core/vision/vision-config';
import type { VisionSystem } from '#core/vision/vision-system';

/** Each owner has one sweep; using it again extends it and updates its radius. */
export function activateScanner(vision: VisionSystem, scanner: VisionScanner): void {
  const running = vision.scanners.find((other) => other.ownerId === scanner.ownerId);
  if (!running) {
    vision.scanners.push(scanner);
    return;
  }
  running.expireAt = Math.max(running.expireAt, scanner.expireAt);
  running.radius = scanner.radius;
}

export function addTempVisionZone(vision: VisionSystem, zone: Omit<TempVisionZone, 'id'>): number {
  const id = vision.nextVisionZoneId++;
  // Written out, so that all zones share one internal layout: every update reads them for every unit.
  const { team, x, y, radius, expireAt, isTrueSight, isCrabShrine, targetUnitId, ownerId } = zone;
  const added = { id, team, x, y, radius, expireAt, isTrueSight, isCrabShrine, targetUnitId, ownerId };
  vision.tempZones.push(fixRecordLayout(added, ['id']));
  return id;
}

/** Attacking from a bush reveals the unit and its position. */
export function revealBushAttacker(unit: Unit, timeSec: number): void {
  const until = timeSec + VISION_CONFIG.revealAfterAttackSec;
  unit.bushAttackRevealUntil = Math.max(unit.bushAttackRevealUntil, until);
  unit.bushAttackRevealPos = { x: unit.x, y: unit.y };
}

export function dropEndedSight(vision: VisionSystem, timeSec: number): void {
  dropEnded(vision.tempZones, timeSec);
  dropEnded(vision.scanners, timeSec);
}

function dropEnded(list: { expireAt: number }[], timeSec: number): void {
  for (let i = list.length - 1; i >= 0; i--) if (list[i]!.expireAt <= timeSec) list.splice(i, 1);
}
