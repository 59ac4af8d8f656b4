import { Vector3 } from 'three';
import { coreToScene } from '#client/platform/scene-coordinates';
import { LANE_GUIDE_REFERENCE_WIDTH } from '#client/scenery/opening/lane-routes';
import type { MeteorArrivalSlot } from '#client/scenery/opening/meteor-schedule';
import { clamp, clamp01, smoothShare } from '#core/kernel/geometry';
import { roundHalfUp } from '#core/map/layout-geometry';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';

/** The path of a meteor: down a spiral to the anchor, then straight to its landing point. In scene metres. */
export interface MeteorRoute extends MeteorArrivalSlot {
  helixDir: 1 | -1;
  helixStart: Vector3;
  helixSplitAnchor: Vector3;
  landingPoint: Vector3;
}

/** The common centre and scale of the spirals of all meteors on a map. */
export interface HelixFrame {
  mapCenter: Vector3;
  /** All distances of the intro grow with the size of the map. */
  mapScale: number;
  start: Vector3;
  anchor: Vector3;
  basisU: Vector3;
  basisV: Vector3;
}

const HELIX_RAD = 3.85 * Math.PI;
const START_M = [14, 128, 10] as const;
const ANCHOR_M = [26, 78, 24] as const;
const FAN = { stepRad: 0.34, reach: 245 };
const COLUMN = { reach: 240, step: 145 };

export function smoothstepRange(from: number, to: number, value: number): number {
  return smoothShare((value - from) / Math.max(1e-6, to - from));
}

export function smootherstepRange(from: number, to: number, value: number): number {
  const r = clamp01((value - from) / Math.max(1e-6, to - from));
  return r * r * r * (r * (6 * r - 15) + 10);
}

export function buildHelixFrame({ width, height }: MapLayout): HelixFrame {
  const { x, z } = coreToScene(width / 2, height / 2);
  const mapCenter = new Vector3(x, 0, z);
  const mapScale = Math.max(0.68, width / LANE_GUIDE_REFERENCE_WIDTH);
  const place = (metres: readonly [number, number, number]) =>
    new Vector3(...metres).multiplyScalar(mapScale).add(mapCenter);
  const start = place(START_M);
  const anchor = place(ANCHOR_M);
  const axis = anchor.clone().sub(start).normalize();
  const basisU = axis
    .clone()
    .cross(new Vector3(0, 1, 0))
    .normalize();
  const basisV = basisU.clone().cross(axis).normalize();
  return { mapCenter, mapScale, start, anchor, basisU, basisV };
}

/**
 * Writes the position of the meteor at that time and returns it. Before its start and after its impact it
 * does not move.
 */
export function evalMeteorPosAtTime(
  meteor: MeteorRoute,
  { basisU, basisV, mapScale }: HelixFrame,
  timeSec: number,
  out: Vector3,
): Vector3 {
  const { startSec, splitSec, impactSec, helixPhaseRad, helixDir, helixRadiusM } = meteor;
  const t = clamp(timeSec, startSec, impactSec);
  const scaledRadius = helixRadiusM * mapScale;
  if (t <= splitSec) {
    const u = clamp01((t - startSec) / Math.max(0.1, splitSec - startSec));
    const angle = helixPhaseRad + helixDir * HELIX_RAD * u;
    const radius = (0.28 + 0.92 * smoothstepRange(0, 0.42, u)) * scaledRadius;
    return out
      .lerpVectors(meteor.helixStart, meteor.helixSplitAnchor, 0.2 * u + 0.8 * u ** 1.32)
      .addScaledVector(basisU, Math.cos(angle) * radius)
      .addScaledVector(basisV, Math.sin(angle) * radius);
  }
  const w = clamp01((t - splitSec) / Math.max(0.1, impactSec - splitSec));
  const endAngle = helixPhaseRad + helixDir * HELIX_RAD;
  out
    .copy(meteor.helixSplitAnchor)
    .addScaledVector(basisU, 1.2 * Math.cos(endAngle) * scaledRadius)
    .addScaledVector(basisV, 1.2 * Math.sin(endAngle) * scaledRadius)
    .lerp(meteor.landingPoint, 0.25 * w + 0.75 * w ** 1.48);
  const weave = (1 - smoothstepRange(0, 0.3, w)) * 1.4 * mapScale;
  if (weave > 0.01) {
    const aside = Math.cos(helixPhaseRad + helixDir * (HELIX_RAD + 4 * w)) * weave;
    out.x += basisU.x * aside;
    out.z += basisU.z * aside;
  }
  return out;
}

/** Expected position of a team's hero at the start of the match, in map units. */
export function getIntroHeroSpawnPoint(
  { variant, width, fountain }: MapLayout,
  team: PlayTeam,
  slot: number,
): Vec2 {
  const { x, y } = fountain[team];
  const side = team === 'blue' ? 1 : -1;
  const place = (((slot % 5) + 5) % 5) - 2;
  if (variant === 'aram') return { x: x + COLUMN.reach * side, y: y + place * COLUMN.step };
  const angle = Math.PI / 4 + place * FAN.stepRad;
  const reach = (side * FAN.reach * width) / LANE_GUIDE_REFERENCE_WIDTH;
  return { x: roundHalfUp(x + Math.cos(angle) * reach), y: roundHalfUp(y + Math.sin(angle) * reach) };
}
