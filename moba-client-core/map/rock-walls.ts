/*
 * Builds one geometry for all walls of a map. Each outline is converted to scene metres, given a
 * uniform direction and resampled, then handed to a shared stone builder as a rampart or a cliff.
 * Both shapes are stacks of rings, each with an offset from the outline and a height. Cliffs are
 * roughened by noise seeded with the wall's index, so the result is the same each time but depends
 * on the order of the walls.
 */
import { type BufferGeometry, Vector2 } from 'three';
import { randomAt } from '#client/assets/tiling-noise';
import { resampleOutline, type StoneLook, StoneMeshBuilder, type StoneRing } from '#client/map/stone-mesh';
import type { Vec2 } from '#core/model/basics';
import type { MapLayout, MapWall } from '#core/model/map-layout';

export const THIN_WALL_HEIGHT_M = 1.75;
export const WALL_HEIGHT_M = 2.85;

/** Follows the walls' outlines exactly at a walker's height; what juts out does so above or below. */
export function buildWallGeometry(layout: MapLayout): BufferGeometry {
  const builder = new StoneMeshBuilder();
  for (const [index, wall] of layout.walls.entries()) {
    // Fewer than three points enclose no area. The index still counts such walls, so skipping one
    // does not reseed the next.
    if (wall.polygon.length < 3) continue;
    const outline = toSceneOutline(wall.polygon);
    // Battlements are counted in points, so ramparts are sampled twice as finely as cliffs.
    if (isRampart(wall)) addRampart(builder, resampleOutline(outline, 0.34), wall);
    else addCliff(builder, resampleOutline(outline, 0.68), wall, index);
  }
  return builder.build();
}

export function wallHeight(wall: MapWall): number {
  return wall.thin ? THIN_WALL_HEIGHT_M : WALL_HEIGHT_M;
}

/** The walls of a base are built, those of the jungle are grown. */
export function isRampart(wall: MapWall): boolean {
  return wall.name.includes('城墙');
}

export function toSceneOutline(polygon: readonly Vec2[]): Vector2[] {
  // Map units become metres, and y is negated: (100, 200) becomes (1, -2).
  const outline = polygon.map(({ x, y }) => new Vector2(x / 100, -y / 100));
  // Reversing clockwise polygons gives all outlines one direction, so a positive offset means the
  // same side on every wall.
  return isClockwise(polygon) ? outline.reverse() : outline;
}

const CLIFF_LOOK: StoneLook = { side: 'rock', top: 'meadow', tint: 0xffffff };

function addCliff(builder: StoneMeshBuilder, outline: Vector2[], wall: MapWall, seed: number): void {
  const height = wallHeight(wall);
  // The foot starts 1 m below zero, which leaves no gap where the ground dips. Offsets stay near 0
  // at middle height and turn inward towards the top.
  const rings: StoneRing[] = [
    { out: 0.22, height: -1 },
    { out: 0.16, height: 0.12 * height },
    { out: 0.04, height: 0.42 * height },
    { out: 0.02, height: 0.7 * height },
    { out: -0.2, height: 0.93 * height },
    { out: -0.52, height: height * 1.02 },
  ];
  const last = rings.length - 1;
  builder.addBody(outline, rings, CLIFF_LOOK, (point, ring) => {
    if (ring === 0) return { out: 0, height: 0 };
    // Buttresses run the whole height; ledges and chips are shallow, and the crest rolls gently.
    const buttress = randomAt(seed * 8 + 7, point >> 1) - 0.5;
    // Rings use the seeds up to seed * 8 + 5 and buttresses use + 7, so neither meets the other or
    // the next wall's block of eight.
    const chip = randomAt(seed * 8 + ring, point) - 0.5;
    const crest = (0.16 * Math.sin(point * 0.37 + seed) + 0.1 * Math.sin(point * 0.83)) * (ring / last);
    // The top ring only rolls up and down, by at most 0.26, and keeps its inset.
    if (ring === last) return { out: 0, height: crest };
    return { out: 0.2 * buttress + 0.1 * chip, height: 0.07 * height * chip * (1 - ring / last) + crest };
  });
}

/** A walkway between two rows of battlements in the colour of the side. */
function addRampart(builder: StoneMeshBuilder, outline: Vector2[], wall: MapWall): void {
  const isBlue = wall.team === 'blue';
  const masonry: StoneLook = isBlue
    ? { side: 'jade', top: 'jade', tint: 0xf2f6f2 }
    : { side: 'cinnabar', top: 'cinnabar', tint: 0xffe4de };
  const crest: StoneLook = { ...masonry, tint: isBlue ? 0x7cc2b4 : 0xff7a62, isOpen: true };
  // The walkway has this height whether or not the wall is marked as thin.
  const walkway = THIN_WALL_HEIGHT_M;
  const body = [
    { out: 0.24, height: -1 },
    { out: 0.2, height: 0.34 },
    { out: 0.04, height: 0.46 },
    { out: 0, height: walkway },
  ];
  builder.addBody(outline, body, masonry);
  // Goes up the outer face, across the top and down the inner face, ending 0.03 above the walkway.
  const parapet = [
    { out: 0.1, height: walkway - 0.16 },
    { out: 0.1, height: walkway + 0.16 },
    { out: -0.2, height: walkway + 0.16 },
    { out: -0.2, height: walkway + 0.03 },
  ];
  const merlon = { out: 0, height: 0.34 };
  const gap = { out: 0, height: 0 };
  const isTop = (ring: number) => ring === 1 || ring === 2;
  // Two points up, two down. Only the two top rings rise, from 1.91 to 2.25, so the feet of the
  // parapet stay level.
  builder.addBody(outline, parapet, crest, (point, ring) => (isTop(ring) && point % 4 < 2 ? merlon : gap));
}

function isClockwise(polygon: readonly Vec2[]): boolean {
  let area = 0;
  // Starting from the last point includes the closing edge.
  let a = polygon[polygon.length - 1]!;
  for (const b of polygon) {
    area += a.x * b.y - b.x * a.y;
    a = b;
  }
  // The sum is twice the signed area, negative for clockwise with y pointing up. It must be taken
  // on map points, since negating y flips the sign.
  return area < 0;
}
