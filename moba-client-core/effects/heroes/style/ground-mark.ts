import { type BufferAttribute, type BufferGeometry, Color, Mesh } from 'three';
import type { CastShape } from '#client/effects/heroes/style/cast-shape';
import { MARK_FIGURES, MARK_GLSL, type MarkFigure } from '#client/effects/heroes/style/mark-shader';
import { type EffectKind, type Lifetime, ordered } from '#client/effects/system/effect-pool';
import { createEffectMaterial, deriveDeepColor, REACH_MARKS } from '#client/effects/toolkit/effect-material';
import { createSurface } from '#client/effects/toolkit/strip-geometries';
import { terrainElevationAtCore } from '#client/platform/terrain-height';

/** Size of the grid that makes a mark follow the ground. */
const COLUMNS = 8;
const ROWS = 14;
const CORNERS = (COLUMNS + 1) * (ROWS + 1);
const MARGIN_M = 0.2;
const KINDS: readonly CastShape['kind'][] = ['field', 'lane', 'fan'];
/** Marks that are no wider than a body are not fitted to the ground. */
const LEVEL_M = 1.3;
/** A mark that follows its caster is only fitted again after this distance. */
const REFIT_M = 0.12;

export interface MarkLook {
  sideHex: number;
  colorHex: number;
  accentHex: number;
  figure: MarkFigure;
}

/**
 * The mark that warns of a skill on the ground. Its rim has the team's colour, its shape shows the area, it
 * fills up until the hit, and the figure inside identifies the kind of skill. The texture coordinates are
 * metres relative to the mark, with y pointing forward.
 */
export interface GroundMark {
  root: Mesh<BufferGeometry, ReturnType<typeof createMarkMaterial>>;
  fittedAt: { x: number; z: number; yaw: number };
  /** Set when the skill has hit. From then on the mark burns away. */
  spentFrom: number;
}

export const GROUND_MARK: EffectKind<GroundMark> = {
  spares: 16,
  create: () => ({
    root: ordered(new Mesh(createGrid(), createMarkMaterial()), 17),
    fittedAt: { x: Number.NaN, z: 0, yaw: 0 },
    spentFrom: Number.NaN,
  }),
  pose({ root, age, life, spentFrom }, _t, dtSec) {
    const { uTime, uSpent } = root.material.uniforms;
    uTime.value += dtSec;
    uSpent.value = age >= spentFrom ? (age - spentFrom) / (life - spentFrom) : 0;
  },
};

/** Sets shape and colours of a new mark. */
export function dressMark(
  mark: GroundMark & Lifetime,
  { kind, wide, longM }: CastShape,
  look: MarkLook,
): void {
  const { uniforms } = mark.root.material;
  mark.fittedAt.x = Number.NaN;
  mark.spentFrom = Number.NaN;
  uniforms.uSide.value.setHex(look.sideHex);
  uniforms.uPrimary.value.setHex(look.colorHex);
  uniforms.uAccent.value.setHex(look.accentHex);
  deriveDeepColor(look.colorHex, 0.3, uniforms.uDeep.value);
  uniforms.uKind.value = KINDS.indexOf(kind);
  uniforms.uWide.value = wide;
  uniforms.uLong.value = longM;
  uniforms.uFigure.value = MARK_FIGURES.indexOf(look.figure);
  uniforms.uProgress.value = 0;
  uniforms.uSpent.value = 0;
  uniforms.uOpacity.value = 1;
  uniforms.uTime.value = 0;
  const aside = kind === 'fan' ? longM * Math.sin(Math.min(wide, Math.PI / 2)) : wide;
  const [back, ahead] =
    kind === 'field' ? [-wide, wide] : [kind === 'fan' && wide > Math.PI / 2 ? -longM : 0, longM];
  const uv = mark.root.geometry.getAttribute('uv');
  for (let row = 0; row <= ROWS; row += 1) {
    for (let column = 0; column <= COLUMNS; column += 1) {
      const x = (aside + MARGIN_M) * ((2 * column) / COLUMNS - 1);
      const y = back - MARGIN_M + ((ahead - back + 2 * MARGIN_M) * row) / ROWS;
      uv.setXY(row * (COLUMNS + 1) + column, x, y);
    }
  }
  uv.needsUpdate = true;
}

/** Places the mark on the ground at a scene point. Does nothing if it is already there. */
export function layMark({ root, fittedAt }: GroundMark, x: number, z: number, yaw: number): void {
  const { position, rotation, geometry, material } = root;
  const { uKind, uWide } = material.uniforms;
  const hasMoved = !(Math.abs(fittedAt.x - x) + Math.abs(fittedAt.z - z) < REFIT_M);
  const isLevel = uKind.value === 0 && uWide.value <= LEVEL_M;
  rotation.y = yaw;
  position.set(x, isLevel ? terrainElevationAtCore(100 * x, -100 * z) : 0, z);
  if ((!hasMoved && fittedAt.yaw === yaw) || (isLevel && !Number.isNaN(fittedAt.x))) return;
  Object.assign(fittedAt, { x, z, yaw });
  const uv = geometry.getAttribute('uv');
  const places = geometry.getAttribute('position');
  if (isLevel) HEIGHTS.fill(0);
  else readHeights(uv, x, z, yaw);
  for (let k = 0; k < CORNERS; k += 1) places.setXYZ(k, uv.getX(k), liftedHeight(k), uv.getY(k));
  places.needsUpdate = true;
  geometry.computeBoundingSphere();
}

/** Reused for each mark that is being placed. */
const HEIGHTS = new Float32Array(CORNERS);

function readHeights(
  uv: ReturnType<BufferGeometry['getAttribute']>,
  x: number,
  z: number,
  yaw: number,
): void {
  const cos = Math.cos(yaw);
  const sin = Math.sin(yaw);
  for (let k = 0; k < CORNERS; k += 1) {
    const aside = uv.getX(k);
    const ahead = uv.getY(k);
    const sceneX = x + aside * cos + ahead * sin;
    const sceneZ = z - aside * sin + ahead * cos;
    HEIGHTS[k] = terrainElevationAtCore(100 * sceneX, -100 * sceneZ);
  }
}

/**
 * Each corner is at least half as high as its highest neighbour. Otherwise the edge of a slope would stick
 * through the mark.
 */
function liftedHeight(corner: number): number {
  const own = HEIGHTS[corner]!;
  const column = corner % (COLUMNS + 1);
  const left = column > 0 ? HEIGHTS[corner - 1]! : own;
  const right = column < COLUMNS ? HEIGHTS[corner + 1]! : own;
  const back = HEIGHTS[corner - COLUMNS - 1] ?? own;
  const front = HEIGHTS[corner + COLUMNS + 1] ?? own;
  return Math.max(own, (own + Math.max(left, right, back, front)) / 2);
}

/** Shows the hit: the mark flares up and burns away within `lifeSec`. */
export function spendMark(mark: GroundMark & Lifetime, lifeSec: number): void {
  mark.root.material.uniforms.uProgress.value = 1;
  mark.spentFrom = mark.age;
  mark.life = mark.age + lifeSec;
}

function createGrid(): BufferGeometry {
  const indices: number[] = [];
  for (let row = 0; row < ROWS; row += 1) {
    for (let column = 0; column < COLUMNS; column += 1) {
      const here = row * (COLUMNS + 1) + column;
      const next = here + COLUMNS + 1;
      indices.push(here, next, here + 1, here + 1, next, next + 1);
    }
  }
  const grid = createSurface(
    new Array<number>(3 * CORNERS).fill(0),
    new Array<number>(2 * CORNERS).fill(0),
    indices,
  );
  for (const attribute of Object.values(grid.attributes)) (attribute as BufferAttribute).setUsage(DYNAMIC);
  return grid;
}

const DYNAMIC = 35048;

function createMarkMaterial() {
  const colors = { uSide: new Color(), uPrimary: new Color(), uAccent: new Color(), uDeep: new Color() };
  const shape = { uKind: 0, uWide: 1, uLong: 0, uFigure: 0 };
  return createEffectMaterial({
    name: 'GroundMark',
    uniforms: { ...colors, ...shape, uProgress: 0, uSpent: 0, uOpacity: 1, uTime: 0 },
    drawing: MARK,
    isOnGround: true,
  });
}

/**
 * Moves the mark closer to the camera without changing its place on the screen, so that slopes do not cover
 * parts of it.
 */
const MARK_VERTEX = /* glsl */ `
void main() {
  place(position);
  vec4 seen = modelViewMatrix * vec4(position, 1.0);
  seen.xyz -= 0.45 * normalize(seen.xyz);
  gl_Position = projectionMatrix * seen;
}`;

const MARK = REACH_MARKS.add(MARK_GLSL, MARK_VERTEX);
