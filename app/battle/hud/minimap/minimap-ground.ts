/*
 * Paints the ground of the minimap on a canvas of its own. The constructor draws the terrain once
 * and keeps a copy; each call of cover then restores that copy and lays the current fog over it.
 * MapSquare converts map units to fractions of the square, so terrain and fog line up on maps with
 * a single lane too. All drawing shares one context, whose colours and line settings carry over
 * from step to step.
 */
import type { MapSquare } from '#app/battle/hud/minimap/map-square';
import type { Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';
import { FOG_GRID_SIDE } from '#shared/wire/fog-codec';

/**
 * Out of 255, so hidden ground is darkened but stays recognisable.
 */
const FOG_ALPHA = 100;

/** Creates a context that draws without the graphics card, which is faster for many tiny shapes. */
export function contextOf(canvas: HTMLCanvasElement, side: number): CanvasRenderingContext2D {
  canvas.width = side;
  canvas.height = side;
  return canvas.getContext('2d', { willReadFrequently: true })!;
}

/** The background of the minimap: the terrain, drawn once, and the fog on top of it. */
export class MinimapGround {
  readonly picture = document.createElement('canvas');
  private readonly context: CanvasRenderingContext2D;
  private readonly land: HTMLCanvasElement;
  private readonly mist = contextOf(document.createElement('canvas'), FOG_GRID_SIDE);
  /**
   * New image data is all zero and only alpha is ever written, so the fog is black. It needs the
   * context above, hence the order of the fields.
   */
  private readonly cells = this.mist.createImageData(FOG_GRID_SIDE, FOG_GRID_SIDE);

  constructor(
    map: MapLayout,
    private readonly square: MapSquare,
    private readonly side: number,
  ) {
    this.context = contextOf(this.picture, side);
    this.paintLand(map);
    // Some browsers don't let pages read pixels back, so the land is kept as a canvas.
    const land = contextOf(document.createElement('canvas'), side);
    land.drawImage(this.picture, 0, 0);
    this.land = land.canvas;
  }

  /** Each cell of the fog is drawn as one pixel and then enlarged, which makes its edges soft. */
  cover(fog: Uint8Array | null | undefined): void {
    const { context, cells, square, side } = this;
    // The land covers the whole square and so wipes the fog of the last call; without this, fog
    // would add up and grow darker.
    context.drawImage(this.land, 0, 0);
    if (!fog) return;
    const { data } = cells;
    for (let row = 0, bit = 0; row < FOG_GRID_SIDE; row++) {
      // Row 0 of the fog is the bottom of the map but image rows start at the top, so rows are
      // written in reverse. The 3 picks alpha among the four bytes of a pixel.
      let alpha = (FOG_GRID_SIDE - 1 - row) * FOG_GRID_SIDE * 4 + 3;
      for (let column = 0; column < FOG_GRID_SIDE; column++, bit++, alpha += 4) {
        // Bits are packed lowest first: cell 10 is bit 2 of byte 1. A set bit means seen and
        // clears the fog; bytes past the end count as unseen.
        data[alpha] = (fog[bit >> 3] ?? 0) & (1 << (bit & 7)) ? 0 : FOG_ALPHA;
      }
    }
    this.mist.putImageData(cells, 0, 0);
    // putImageData replaces pixels without blending or scaling, so the fog has to pass through its
    // own small canvas to be enlarged over the land.
    context.drawImage(this.mist.canvas, 0, square.top * side, side, square.depth * side);
  }

  /**
   * Later shapes cover earlier ones, so lanes cross over the river, and bushes and walls end up on
   * top.
   */
  private paintLand(map: MapLayout): void {
    const { context, square, side } = this;
    const pixels = (units: number) => square.u(units) * side;
    const meadow = context.createLinearGradient(0, side, side, 0);
    meadow.addColorStop(0, '#3f7f6a');
    meadow.addColorStop(0.5, '#4d7d52');
    meadow.addColorStop(1, '#77694a');
    context.fillStyle = '#0a181d';
    context.fillRect(0, 0, side, side);
    context.fillStyle = meadow;
    if (map.outerBoundary) this.area(map.outerBoundary);
    else context.fillRect(0, square.top * side, side, square.depth * side);
    context.lineJoin = 'round';
    context.lineCap = 'round';
    this.line(map.riverSpine, '#2f7488', pixels(1000));
    this.line(map.riverSpine, '#4aa3b5', pixels(520));
    // A line from a point to itself with round caps shows as a disc as wide as the line, hence
    // twice the radius.
    for (const { center, radius } of map.pits) this.line([center, center], '#2f7488', pixels(2 * radius));
    context.fillStyle = '#8d9583';
    for (const { layer, polygon } of map.visionLayerZones) if (layer === 2) this.area(polygon);
    for (const lane of Object.values(map.lanes)) this.line(lane, '#bfae84', pixels(520));
    context.fillStyle = '#2a7a45';
    for (const { polygon } of map.bushes) this.area(polygon);
    context.fillStyle = '#16292b';
    for (const { polygon, isPropObstacle } of map.walls) if (!isPropObstacle) this.area(polygon);
  }

  private line(points: readonly Vec2[], color: string, width: number): void {
    this.trace(points);
    this.context.strokeStyle = color;
    this.context.lineWidth = width;
    this.context.stroke();
  }

  private area(points: readonly Vec2[]): void {
    this.trace(points);
    this.context.fill();
  }

  private trace(points: readonly Vec2[]): void {
    const { context, square, side } = this;
    context.beginPath();
    // On an empty path the first lineTo only sets the starting point, so no moveTo is needed.
    for (const { x, y } of points) context.lineTo(square.u(x) * side, square.v(y) * side);
  }
}
