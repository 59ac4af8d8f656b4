/*
 * Paints the still background of the minimap: ground, river, lanes, walls, bushes and bases, or a
 * rough sketch when there is no map. Map points pass through a view created here without a turn,
 * so the caller must turn the pen itself for a flipped minimap. Later shapes cover earlier ones,
 * which makes the order of painting matter.
 */
import type { HudPen, Stops } from '#client/touch-hud/draw/hud-pen';
import { MinimapView } from '#client/touch-hud/draw/minimap/minimap-view';
import type { Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';

const GROUND: Stops = [
  [0, '#1F565A'],
  [0.5, '#2C6F6D'],
  [1, '#3B827B'],
];

/** The terrain from above as the blue team sees it, in a square around the origin. */
export function renderStaticMinimapTerrain(pen: HudPen, map: MapLayout | null, side: number): void {
  const half = side / 2;
  // The gradient runs from the bottom left corner, the darkest, to the top right.
  pen.rect(-half, -half, side, side).fill(pen.linear(-half, half, half, -half, GROUND));
  if (map) paintMap(pen, map, new MinimapView(map, side));
  else paintSketch(pen, side);
}

function paintMap(pen: HudPen, map: MapLayout, view: MinimapView): void {
  const trace = (points: readonly Vec2[]) =>
    points.reduce((path, { x, y }) => path.to(view.x(x), view.y(y)), pen.path());
  const disc = ({ x, y }: Vec2, r: number) => pen.circle(view.x(x), view.y(y), r);
  trace(map.riverSpine).stroke('rgba(62, 210, 224, 0.88)', 5.2);
  // The minimum radius keeps a small pit visible on a small minimap.
  for (const { center, radius } of map.pits)
    disc(center, Math.max(2, view.length(radius))).fill('rgba(42, 168, 188, 0.74)');
  for (const lane of Object.values(map.lanes)) trace(lane).stroke('rgba(226, 234, 222, 0.70)', 2.5);
  for (const { polygon, isPropObstacle } of map.walls)
    if (!isPropObstacle) trace(polygon).fill('rgba(10, 30, 36, 0.92)');
  // A bush with fewer than three corners has no area to fill, so a disc stands in for it. Either
  // branch only leaves a path, and the fill after it paints both.
  for (const { polygon, center, radius } of map.bushes) {
    if (polygon.length >= 3) trace(polygon);
    else disc(center, Math.max(1.2, view.length(radius)));
    pen.fill('rgba(42, 134, 76, 0.84)');
  }
  disc(map.nexus.blue, 0.12 * view.side).fill('rgba(76, 150, 210, 0.26)');
  disc(map.nexus.red, 0.12 * view.side).fill('rgba(200, 90, 104, 0.24)');
}

/** Three lanes and a river, for scenes without a map layout. */
function paintSketch(pen: HudPen, side: number): void {
  // Turns a share of the side into an offset from the centre: for a side of 100, 0.08 becomes -42.
  const at = (share: number) => (share - 0.5) * side;
  pen.from(at(0.08), at(0.08)).to(at(0.92), at(0.92)).stroke('rgba(132, 162, 190, 0.62)', 4.2);
  // All three lanes join the same two bases; only the bend differs, and the one at the centre
  // gives a straight lane.
  for (const [x, y] of [
    [0.09, 0.1],
    [0.91, 0.9],
    [0.5, 0.5],
  ] as const)
    pen.from(at(0.1), at(0.9)).to(at(x), at(y)).to(at(0.9), at(0.1)).stroke('rgba(176, 172, 158, 0.42)', 1.3);
  pen.circle(at(0.11), at(0.89), 0.15 * side).fill('rgba(76, 208, 255, 0.42)');
  pen.circle(at(0.89), at(0.11), 0.15 * side).fill('rgba(251, 96, 122, 0.38)');
}
