import { type Object3D, PlaneGeometry } from 'three';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import { MARK_FRAGMENT_END, MarkLayer } from '#client/render/mark-layer';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';
import type { PlayTeam, Team, UnitKind } from '#core/model/basics';

/** The drawings of the ground shader. */
export const GROUND = {
  shadow: 0,
  ring: 1,
  ownRing: 2,
  enemyRing: 3,
  recall: 4,
  root: 5,
  slow: 6,
  pick: 7,
} as const;

export interface FactionStyle {
  color: number;
  kind: number;
  heightM: number;
}

const OWN: FactionStyle = { color: 0xd4a64a, kind: GROUND.ownRing, heightM: 0.068 };
const ENEMY: FactionStyle = { color: 0xe04040, kind: GROUND.enemyRing, heightM: 0.062 };
const ALLY: FactionStyle = { color: 0x4fb6d6, kind: GROUND.ring, heightM: 0.062 };
const NEUTRAL: FactionStyle = { color: 0xc9b458, kind: GROUND.ring, heightM: 0.056 };

/** For players who cannot tell red from green or blue: orange against blue, white for neutral. */
const CLEAR_ENEMY: FactionStyle = { ...ENEMY, color: 0xff8a00 };
const CLEAR_ALLY: FactionStyle = { ...ALLY, color: 0x3f8cff };
const CLEAR_NEUTRAL: FactionStyle = { ...NEUTRAL, color: 0xf2f2f2 };

export interface Viewer {
  viewerTeam: PlayTeam;
  localHeroId: number;
  isColorblind: boolean;
}

export function factionStyleOf(unit: { id: number; team: Team }, viewer: Viewer): FactionStyle {
  const clear = viewer.isColorblind;
  if (unit.id === viewer.localHeroId) return OWN;
  if (unit.team === 'neutral') return clear ? CLEAR_NEUTRAL : NEUTRAL;
  if (unit.team !== viewer.viewerTeam) return clear ? CLEAR_ENEMY : ENEMY;
  return clear ? CLEAR_ALLY : ALLY;
}

/** Radius of a unit as its marks show it, in metres. */
export function markRadiusM(radius: number): number {
  return Math.max(0.35, radius / 100);
}

/** Side of the soft shadow under a unit; 0 for those that have none. */
export function contactShadowSize(
  unit: { kind: UnitKind; radius: number },
  isCrystal: boolean,
  scale: number,
): number {
  const radius = markRadiusM(unit.radius);
  switch (unit.kind) {
    case 'turret':
    case 'inhibitor':
    case 'nexus':
      return Math.max(2.1, 1.55 * radius);
    case 'hero':
      return Math.max(1.05, 1.55 * radius) * scale;
    case 'minion':
    case 'monster':
      return Math.max(0.85, 1.38 * radius) * scale;
    case 'summon':
      return isCrystal ? 0.92 * scale : 0;
    default:
      return 0;
  }
}

/** The marks that lie on the ground: shadows, rings of the factions, and the circles of recalls, roots and slows. */
export class GroundMarks {
  readonly layer = new MarkLayer({
    name: 'UnitGroundMarks',
    geometry: new PlaneGeometry(2, 2).rotateX(-Math.PI / 2),
    vertexShader: VERTEX,
    fragmentShader: FRAGMENT,
    renderOrder: 14,
    polygonOffset: -2,
  });

  constructor(parent: Object3D) {
    parent.add(this.layer.mesh);
  }

  /** `size` is the mark's radius, `progress` what the drawing makes of it. */
  lay(record: UnitVisualRecord, kind: number, look: GroundLook): void {
    const { mark } = this.layer;
    const { position } = record.root;
    mark.x = position.x;
    mark.y = record.groundY + look.heightM;
    mark.z = position.z;
    mark.size = look.size;
    mark.a = record.slopeX;
    mark.b = record.slopeZ;
    mark.c = look.progress;
    mark.kind = kind;
    mark.color = look.color;
    mark.alpha = look.alpha;
    this.layer.add();
  }

  dispose(): void {
    this.layer.dispose();
  }
}

export interface GroundLook {
  size: number;
  heightM: number;
  color: number;
  alpha: number;
  progress: number;
}

const SAMPLE = 50;
const STEEPEST = 0.36;
const LEVEL_M = 0.008;

/** Takes the ground's rise under a unit that has moved, so that its marks lie on it. */
export function alignToSlope(record: UnitVisualRecord, coreX: number, coreY: number): void {
  const { groundY } = record;
  const riseX = terrainElevationAtCore(coreX + SAMPLE, coreY) - groundY;
  const riseZ = groundY - terrainElevationAtCore(coreX, coreY + SAMPLE);
  const isLevel = Math.abs(riseX) < LEVEL_M && Math.abs(riseZ) < LEVEL_M;
  record.slopeX = isLevel ? 0 : slopeOf(riseX);
  record.slopeZ = isLevel ? 0 : slopeOf(riseZ);
}

/** Metres up for each metre along the axis, as steep as marks may lie. */
function slopeOf(rise: number): number {
  return Math.min(STEEPEST, Math.max(-STEEPEST, (rise * 100) / SAMPLE));
}

const VERTEX = /* glsl */ `
void main() {
  passMark(position.xz);
  vec2 way = position.xz * markPlace.w;
  vec3 place = markPlace.xyz + vec3(way.x, dot(way, markShape.xy), way.y);
  gl_Position = projectionMatrix * viewMatrix * vec4(place, 1.0);
}`;

const FRAGMENT = /* glsl */ `
void main() {
  float r = length(vAt);
  if (r > 1.0) discard;
  float angle = atan(vAt.y, vAt.x);
  float kind = vShape.w;
  float light = 0.0;
  float cover = 0.0;
  if (kind < 0.5) {
    cover = 0.52 * (1.0 - smoothstep(0.12, 1.0, r));
  } else if (kind < 1.5) {
    light = band(r, 0.86, 0.075) + 0.16 * smoothstep(0.35, 0.86, r) * step(r, 0.86);
    cover = 0.5;
  } else if (kind < 2.5) {
    // The player's own: four arcs that wander round a whole ring.
    float arcs = smoothstep(0.15, 0.3, abs(sin(2.0 * angle + 0.9 * uTime)));
    light = band(r, 0.8, 0.06) + arcs * band(r, 0.95, 0.05) + 0.22 * smoothstep(0.3, 0.8, r) * step(r, 0.8);
    cover = 0.55;
  } else if (kind < 3.5) {
    // Enemies: a toothed ring.
    float teeth = 0.055 * abs(fract(angle * 1.9098593) * 2.0 - 1.0);
    light = band(r, 0.84 + teeth, 0.075) + 0.2 * smoothstep(0.35, 0.86, r) * step(r, 0.86);
    cover = 0.5;
  } else if (kind < 4.5) {
    // A recall draws its circle shut.
    float way = fract(angle / 6.2831853 + 0.25);
    float drawn = step(way, vShape.z);
    float runes = step(0.45, fract(angle * 3.8197186 - 0.4 * uTime)) * band(r, 0.72, 0.07);
    light = (0.25 + drawn) * band(r, 0.92, 0.045) + runes + 0.5 * band(r, 0.55, 0.03);
    light += 0.28 * (1.0 - r) * (0.7 + 0.3 * sin(5.0 * uTime));
    cover = 0.15;
  } else if (kind < 5.5) {
    // Thorns that hold a foot.
    float spikes = abs(fract(angle * 1.2732395) * 2.0 - 1.0);
    light = step(r, 0.62 + 0.36 * spikes * spikes) * smoothstep(0.35, 0.6, r) + band(r, 0.5, 0.06);
    cover = 0.75;
  } else if (kind < 6.5) {
    float swirl = 0.5 + 0.5 * sin(3.0 * angle + 9.0 * r - 3.0 * uTime);
    light = 0.55 * swirl * smoothstep(0.1, 0.6, r) * (1.0 - smoothstep(0.75, 1.0, r));
    cover = 0.3;
  } else {
    // The chosen target: four corners that breathe.
    float corner = smoothstep(0.55, 0.75, abs(cos(2.0 * angle)));
    light = corner * band(r, 0.88 + 0.05 * sin(5.0 * uTime), 0.08);
    cover = 0.6;
  }
  float alpha = min(1.0, light) * vColor.a;
  if (kind < 0.5) gl_FragColor = vec4(0.0, 0.0, 0.0, cover * vColor.a);
  else gl_FragColor = vec4(vColor.rgb * alpha, alpha * cover);
  ${MARK_FRAGMENT_END}
}`;
