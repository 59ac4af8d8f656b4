import { PlaneGeometry } from 'three';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import { COLORBLIND_COLORS } from '#client/render/colorblind-colors';
import { addMarkDrawing, MarkLayer } from '#client/render/mark-layer';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';
import { clamp } from '#core/kernel/geometry';
import type { PlayTeam, Team } from '#core/model/basics';
import { isSummonOf, SummonTemplate } from '#shared/wire/template-visuals';

/** Numbers of the drawings in the ground shader. */
export const GROUND = { shadow: 0, ring: 1, ownRing: 2, enemyRing: 3 } as const;

export interface FactionStyle {
  color: number;
  kind: number;
}

const OWN: FactionStyle = { color: 0xd4a64a, kind: GROUND.ownRing };
const ENEMY: FactionStyle = { color: 0xe04040, kind: GROUND.enemyRing };
const ALLY: FactionStyle = { color: 0x4fb6d6, kind: GROUND.ring };
const NEUTRAL: FactionStyle = { color: 0xc9b458, kind: GROUND.ring };

const COLORBLIND_ENEMY: FactionStyle = { ...ENEMY, color: COLORBLIND_COLORS.enemy };
const COLORBLIND_ALLY: FactionStyle = { ...ALLY, color: COLORBLIND_COLORS.ally };
const COLORBLIND_NEUTRAL: FactionStyle = { ...NEUTRAL, color: COLORBLIND_COLORS.neutral };

export interface Viewer {
  viewerTeam: PlayTeam;
  localHeroId: number;
  isColorblind: boolean;
}

export function factionStyleOf(unit: { id: number; team: Team }, viewer: Viewer): FactionStyle {
  const clear = viewer.isColorblind;
  if (unit.id === viewer.localHeroId) return OWN;
  if (unit.team === 'neutral') return clear ? COLORBLIND_NEUTRAL : NEUTRAL;
  if (unit.team !== viewer.viewerTeam) return clear ? COLORBLIND_ENEMY : ENEMY;
  return clear ? COLORBLIND_ALLY : ALLY;
}

const RING_HEIGHT_M = { structure: 0.036, neutral: 0.056, other: 0.062, own: 0.068 };
/** From the lowest up. Where rings overlap, the higher one must be drawn over the lower one. */
export const RING_HEIGHTS_M = Object.values(RING_HEIGHT_M);

export function ringHeightOf(
  { id, team, isStructure }: Pick<UnitVisualRecord, 'id' | 'team' | 'isStructure'>,
  viewer: Viewer,
): number {
  if (id === viewer.localHeroId) return RING_HEIGHT_M.own;
  if (team === 'neutral') return RING_HEIGHT_M.neutral;
  return isStructure ? RING_HEIGHT_M.structure : RING_HEIGHT_M.other;
}

/** The radius that a unit's marks on the ground use, in metres. */
export function markRadiusM(radius: number): number {
  return Math.max(0.35, radius / 100);
}

/** Size of the soft shadow below a unit, or 0 if it has none. */
export function contactShadowSize({ lastState, isStructure, kind, baseScale }: UnitVisualRecord): number {
  const radius = markRadiusM(lastState.radius);
  if (isStructure) return Math.max(2.1, 1.55 * radius);
  if (kind === 'hero') return Math.max(1.05, 1.55 * radius) * baseScale;
  if (kind === 'minion' || kind === 'monster') return Math.max(0.85, 1.38 * radius) * baseScale;
  return isSummonOf(lastState, SummonTemplate.SpiritCrystal) ? 0.92 * baseScale : 0;
}

/** For shadows or rings. A mark's `a` and `b` hold the slope of the ground. */
export function createGroundLayer(name: string, renderOrder: number): MarkLayer {
  return new MarkLayer({
    name,
    geometry: new PlaneGeometry(2, 2).rotateX(-Math.PI / 2),
    drawing: DRAWING,
    renderOrder,
    polygonOffset: -2,
  });
}

/** Distance in map units between the points where the height of the ground is measured. */
const SAMPLE = 50;
/** Marks lean by 0.36 radians at most. */
const STEEPEST = Math.tan(0.36);
const LEVEL_M = 0.008;

/** Stores the slope below a unit that has moved, so that its marks lie flat on the ground. */
export function alignToSlope(record: UnitVisualRecord): void {
  const { groundY, lastCoreX: coreX, lastCoreY: coreY } = record;
  const riseX = terrainElevationAtCore(coreX + SAMPLE, coreY) - groundY;
  const riseZ = groundY - terrainElevationAtCore(coreX, coreY + SAMPLE);
  const isLevel = Math.abs(riseX) < LEVEL_M && Math.abs(riseZ) < LEVEL_M;
  record.slopeX = isLevel ? 0 : slopeOf(riseX);
  record.slopeZ = isLevel ? 0 : slopeOf(riseZ);
}

/** Metres upward per metre along the axis. */
function slopeOf(rise: number): number {
  return clamp((rise * 100) / SAMPLE, -STEEPEST, STEEPEST);
}

const VERTEX = /* glsl */ `
void main() {
  passMark(position.xz);
  vec2 way = position.xz * markPlace.w;
  vec3 place = markPlace.xyz + vec3(way.x, dot(way, markShape.xy), way.y);
  // Moves marks toward the camera, except for shadows, which would darken the feet.
  gl_Position = projectNearer(viewMatrix * vec4(place, 1.0), markShape.w < 0.5 ? 0.0 : 0.012);
}`;

const FRAGMENT = /* glsl */ `
void main() {
  float r = length(vAt);
  if (r > 1.0) discard;
  float angle = atan(vAt.y, vAt.x);
  float kind = vShape.w;
  float light = 0.0;
  float shadow = 0.0;
  // Light alone would turn white on pale stone, so rings cover most of the ground below them.
  float cover = 0.85;
  if (kind < 0.5) {
    shadow = 0.52 * (1.0 - smoothstep(0.12, 1.0, r));
  } else if (kind < 1.5) {
    light = band(r, 0.86, 0.075) + 0.16 * smoothstep(0.35, 0.86, r) * step(r, 0.86);
  } else if (kind < 2.5) {
    // The player's own hero: four arcs that move around a complete ring. It is brighter than the others.
    cover = 0.5;
    float arcs = smoothstep(0.15, 0.3, abs(sin(2.0 * angle + 0.9 * uTime)));
    light = band(r, 0.8, 0.06) + arcs * band(r, 0.95, 0.05) + 0.22 * smoothstep(0.3, 0.8, r) * step(r, 0.8);
  } else {
    // Enemies: a toothed ring.
    float teeth = 0.055 * abs(fract(angle * 1.9098593) * 2.0 - 1.0);
    light = band(r, 0.84 + teeth, 0.075) + 0.2 * smoothstep(0.35, 0.86, r) * step(r, 0.86);
  }
  light = min(1.0, light);
  paint(light * vColor.a, (shadow + cover * light) * vColor.a);
}`;

const DRAWING = addMarkDrawing(VERTEX, FRAGMENT);
