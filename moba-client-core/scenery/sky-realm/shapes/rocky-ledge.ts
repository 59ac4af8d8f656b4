import { BoxGeometry, type BufferGeometry, Float32BufferAttribute } from 'three';
import { blend, type CliffStyle, rockColoursOf } from '#client/scenery/sky-realm/shapes/rock-colours';
import { smoothNoise2D } from '#client/scenery/sky-realm/shapes/rock-noise';
import { clamp01 } from '#core/kernel/geometry';

interface LedgePlan {
  sizeX: number;
  sizeZ: number;
  thickness: number;
  /** Two ledges of one size differ by it. */
  seed: number;
  style: CliffStyle;
}

const CELL = 3;

/** A terrace of rough rock, green on top; its origin is the middle of the level top. It hangs down unevenly. */
export function createRockyLedgeGeo({ sizeX, sizeZ, thickness, seed, style }: LedgePlan): BufferGeometry {
  const columns = Math.max(2, Math.round(sizeX / CELL));
  const rows = Math.max(2, Math.round(sizeZ / CELL));
  const ledge = new BoxGeometry(sizeX, thickness, sizeZ, columns, 4, rows).toNonIndexed();
  const { position, normal } = ledge.attributes;
  const { grassDark, grassLight, low, high } = rockColoursOf(style);
  const colours: number[] = [];
  for (let k = 0; k < position!.count; k += 1) {
    const x = position!.getX(k);
    const z = position!.getZ(k);
    const down = 0.5 - position!.getY(k) / thickness;
    const bump = smoothNoise2D(0.22 * x + seed, 0.22 * z + 3 * down, 3) - 0.5;
    const rim = Math.max(Math.abs(2 * x) / sizeX, Math.abs(2 * z) / sizeZ);
    // The flanks lean inward, with ribs and hollows; the underside is deepest in the middle.
    const out = 1 - 0.24 * down * down;
    const rough = rim > 0.99 ? 2.2 * bump * (0.25 + down) : 0;
    const inX = Math.abs(2 * x) > 0.99 * sizeX ? Math.sign(x) * rough : 0;
    const inZ = Math.abs(2 * z) > 0.99 * sizeZ ? Math.sign(z) * rough : 0;
    const depth = down * thickness * (1 + 0.9 * bump + (down > 0.99 ? 0.7 * (1 - rim) : 0));
    const isTop = normal!.getY(k) > 0.5;
    const colour = isTop
      ? blend(grassDark, grassLight, clamp01(0.55 + 1.4 * bump))
      : blend(high, low, clamp01(down + bump));
    colour.toArray(colours, k * 3);
    position!.setXYZ(k, x * (sizeX > sizeZ ? 1 : out) + inX, -depth, z * (sizeZ > sizeX ? 1 : out) + inZ);
  }
  ledge.setAttribute('color', new Float32BufferAttribute(colours, 3));
  ledge.deleteAttribute('uv');
  ledge.computeVertexNormals();
  return ledge;
}
