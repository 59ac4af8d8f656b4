import sharp from 'sharp';
import { MathUtils, Matrix4, Vector3 } from 'three';
import { castsShadow } from '#adventure/world-scene/map/instanced-scenery';
import type { WorldPropPlacement } from '#adventure/world-scene/map/map-meta';
import { SUN_OFFSET } from '#client/render/shadow-follow';
import { range } from '../modelling/shapes';
import { shapeOfProp } from './all-props';
import { fromTexture, type MapFrame, marginOf } from './map-frame';

/** Factors for the red, green and blue of the ground's texture, at most 2. */
export type Tone = readonly [red: number, green: number, blue: number];

export interface GroundLight extends MapFrame {
  props: readonly WorldPropPlacement[];
  toneAt(x: number, z: number): Tone;
  /** Texels along the map's square. */
  size: number;
}

/** Players walk on these props, so they leave no shade on the ground below. */
const WALKED_ON = /bridge|mist/;
const SHADOW = 0.56;
const CONTACT = 0.4;
/** Whatever is lower than this counts as touching the ground. */
const FOOT_M = 0.5;
/** Shadows are traced at this multiple of the stored resolution. */
const FINER = 2;
const SOFTNESS_M = { shadow: 0.16, contact: 0.55 };

/**
 * The light on a map's ground that never changes: its colour variation, the shadows of all props, and the
 * shade at their feet. Props that cast shadows while the game runs are left out.
 */
export async function paintGroundLight(light: GroundLight): Promise<Buffer> {
  const { size, toneAt } = light;
  const [shadow, contact] = await traceProps(light);
  const margin = marginOf(light, size);
  const width = size + 2 * margin;
  const texels = new Uint8Array(3 * width * width);
  const metres = (texel: number) => fromTexture(light, (texel + 0.5) / width);
  const shadeAt = (row: number, column: number) => {
    const inward = Math.min(row, column, size - 1 - row, size - 1 - column);
    if (inward < 0) return 1;
    const at = row * size + column;
    const shade = (1 - (SHADOW * shadow![at]!) / 255) * (1 - (CONTACT * contact![at]!) / 255);
    // No shadow is traced beyond the square, so none may end at its edge.
    return MathUtils.lerp(1, shade, MathUtils.smoothstep(inward / size, 0, 0.04));
  };
  for (const row of range(width)) {
    for (const column of range(width)) {
      const shade = shadeAt(row - margin, column - margin);
      for (const [channel, tone] of toneAt(metres(column), metres(row)).entries())
        texels[3 * (row * width + column) + channel] = MathUtils.clamp(127.5 * tone * shade, 0, 255);
    }
  }
  return sharp(texels, { raw: { width, height: width, channels: 3 } })
    .jpeg({ quality: 70, mozjpeg: true })
    .toBuffer();
}

/** Two masks of the map's size: what lies in the shadow of a prop, and what lies at its foot. */
function traceProps({ halfSize, props, size }: GroundLight): Promise<Buffer[]> {
  const traced = FINER * size;
  const [shadow, contact] = [new Uint8Array(traced * traced), new Uint8Array(traced * traced)];
  const perMetre = traced / (2 * halfSize);
  const counts = new Map<string, number>();
  for (const { type } of props) counts.set(type, (counts.get(type) ?? 0) + 1);
  const [stand, point] = [new Matrix4(), new Vector3()];
  for (const { type, x, z, rotY = 0, scale = 1 } of props) {
    if (Math.max(Math.abs(x), Math.abs(z)) > halfSize || WALKED_ON.test(type)) continue;
    const isCaster = castsShadow(type, counts.get(type)!);
    const shape = shapeOfProp(type);
    const position = shape.getAttribute('position');
    const corners = shape.index?.array ?? range(position.count);
    stand
      .makeRotationY(rotY)
      .scale(new Vector3(scale, scale, scale))
      .setPosition(x, 0, z);
    const spots = range(position.count).map((k) => {
      const { x: px, y, z: pz } = point.fromBufferAttribute(position, k).applyMatrix4(stand);
      const up = Math.max(0, y) / SUN_OFFSET.y;
      return {
        y,
        foot: [(px + halfSize) * perMetre, (pz + halfSize) * perMetre] as const,
        cast: [
          (px - up * SUN_OFFSET.x + halfSize) * perMetre,
          (pz - up * SUN_OFFSET.z + halfSize) * perMetre,
        ] as const,
      };
    });
    for (let k = 0; k < corners.length; k += 3) {
      const face = [spots[corners[k]!]!, spots[corners[k + 1]!]!, spots[corners[k + 2]!]!] as const;
      if (!isCaster)
        fillTriangle(
          shadow,
          traced,
          face.map(({ cast }) => cast),
        );
      if (face.some(({ y }) => y < FOOT_M))
        fillTriangle(
          contact,
          traced,
          face.map(({ foot }) => foot),
        );
    }
  }
  return Promise.all(
    [
      { mask: shadow, softness: SOFTNESS_M.shadow },
      { mask: contact, softness: SOFTNESS_M.contact },
    ].map(({ mask, softness }) =>
      sharp(mask, { raw: { width: traced, height: traced, channels: 1 } })
        .blur(Math.max(0.5, softness * perMetre))
        .resize(size, size, { kernel: 'cubic' })
        .extractChannel(0)
        .raw()
        .toBuffer(),
    ),
  );
}

type Spot = readonly [x: number, y: number];

function fillTriangle(mask: Uint8Array, size: number, corners: readonly Spot[]): void {
  const [a, b, c] = corners as [Spot, Spot, Spot];
  const first = Math.max(0, Math.ceil(Math.min(a[1], b[1], c[1]) - 0.5));
  const last = Math.min(size - 1, Math.floor(Math.max(a[1], b[1], c[1]) - 0.5));
  for (let row = first; row <= last; row += 1) {
    const y = row + 0.5;
    let [left, right] = [Infinity, -Infinity];
    for (const [from, to] of [
      [a, b],
      [b, c],
      [c, a],
    ] as const) {
      if (from[1] <= y === to[1] <= y) continue;
      const x = from[0] + ((to[0] - from[0]) * (y - from[1])) / (to[1] - from[1]);
      left = Math.min(left, x);
      right = Math.max(right, x);
    }
    if (left > right) continue;
    const end = Math.min(size, Math.floor(right + 0.5));
    mask.fill(255, row * size + Math.max(0, Math.ceil(left - 0.5)), row * size + end);
  }
}
