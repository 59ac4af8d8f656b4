import { fractalNoiseField } from '#client/assets/tiling-noise';
import {
  distanceToPolyline,
  fieldAt,
  mapScale,
  type TerrainFields,
} from '#client/map/procedural/terrain-fields';
import { clamp, dist } from '#core/kernel/geometry';
import type { MapLayout } from '#core/model/map-layout';

const SPLAT_SIZE = 256;
const DETAIL_SIZE = 512;

/**
 * Which ground is where: the pavement of lanes in red, the river bed in green, the blue base in blue and the
 * red base in alpha. Everything else is meadow.
 */
export function paintSplatMap(layout: MapLayout, fields: TerrainFields): Uint8Array<ArrayBuffer> {
  const { size, riverSpine, nexus } = layout;
  const scale = mapScale(layout);
  return paintMap(SPLAT_SIZE, size, (x, y) => {
    const toRoad = fieldAt(fields, fields.toLane, x, y) / scale;
    const toRiver = distanceToPolyline(x, y, riverSpine) / scale;
    return [
      toRoad < 620 ? 1 - (toRoad - 360) / 260 : 0,
      toRiver < 760 ? 1 - (toRiver - 440) / 320 : 0,
      1 - (dist(x, y, nexus.blue.x, nexus.blue.y) / scale - 2400) / 900,
      1 - (dist(x, y, nexus.red.x, nexus.red.y) / scale - 2400) / 900,
    ];
  });
}

/**
 * Details of the ground: bare earth in red, shade beside walls and under bushes in green, carved stone of
 * pits and plazas in blue, and how light the grass is in alpha.
 */
export function paintDetailMap(layout: MapLayout, fields: TerrainFields): Uint8Array<ArrayBuffer> {
  const wear = fractalNoiseField(DETAIL_SIZE, { frequency: 18, octaves: 4, seed: 91 });
  const lushness = fractalNoiseField(DETAIL_SIZE, { frequency: 7, octaves: 3, seed: 17 });
  return paintMap(DETAIL_SIZE, layout.size, (x, y, texel) => {
    const toTrail = fieldAt(fields, fields.toTrail, x, y);
    const toCamp = nearestCamp(layout, x, y);
    const toWall = fieldAt(fields, fields.toWall, x, y);
    const toEdge = fieldAt(fields, fields.toEdge, x, y);
    const ragged = ((wear[texel] ?? 0.5) - 0.5) * 2;
    const trail = 1 - (toTrail - 30 - ragged * 130) / 190;
    const clearing = 1 - (toCamp - 330 - ragged * 160) / 230;
    const foot = 0.75 - (toWall - 20 - ragged * 50) / 130;
    const wallShade = 1 - Math.min(toWall, toEdge) / 190;
    const toBush = fieldAt(fields, fields.toBush, x, y);
    const bushShade = 0.8 - toBush / 120;
    // Bushes have overgrown the earth, and where the grass is darkest, also the pavement.
    const bareness = (toBush - 20) / 90;
    let carved = 0;
    for (const { center, radius } of layout.pits) {
      carved = Math.max(carved, 1 - (dist(x, y, center.x, center.y) - radius * 0.72) / 110);
    }
    return [
      Math.min(Math.max(clamp(trail, 0, 0.78), clamp(clearing, 0, 0.95), clamp(foot, 0, 0.7)), bareness),
      Math.max(clamp(wallShade, 0, 1) ** 2, clamp(bushShade, 0, 0.8)),
      carved,
      Math.min(lushness[texel] ?? 0.5, bareness),
    ];
  });
}

function nearestCamp({ camps }: MapLayout, x: number, y: number): number {
  let nearest = Number.POSITIVE_INFINITY;
  for (const { pos } of camps) nearest = Math.min(nearest, dist(x, y, pos.x, pos.y));
  return nearest;
}

type MapPainter = (x: number, y: number, texel: number) => readonly [number, number, number, number];

/** The texel in row i and column j is the map point (j, i) / (size - 1), as a share of the map's size. */
function paintMap(size: number, mapSize: number, paint: MapPainter): Uint8Array<ArrayBuffer> {
  const texels = new Uint8Array(size * size * 4);
  for (let row = 0, texel = 0; row < size; row += 1) {
    for (let column = 0; column < size; column += 1, texel += 1) {
      const values = paint((column / (size - 1)) * mapSize, (row / (size - 1)) * mapSize, texel);
      for (let k = 0; k < 4; k += 1) texels[texel * 4 + k] = Math.round(clamp(values[k]!, 0, 1) * 255);
    }
  }
  return texels;
}
