/*
 * Supplies map layouts, walls and bushes as plain data. Given parts are spread last, so each
 * replaces a whole default section: a nexus override must name both teams.
 */
import type { Vec2 } from '#core/model/basics';
import type { MapBush, MapLayout, MapWall } from '#core/model/map-layout';

/** An empty square map with a fountain and nexus in two corners; add what a test needs. */
export function openMap(parts: Partial<MapLayout> & { size?: number } = {}): MapLayout {
  // The red corner follows the size: 6000 puts its fountain at 5600 and its nexus at 5100.
  const size = parts.size ?? 8000;
  const far = size - 400;
  return {
    variant: 'classic_5v5',
    size,
    width: size,
    height: size,
    turrets: [],
    inhibitors: [],
    nexus: { blue: { x: 900, y: 900 }, red: { x: size - 900, y: size - 900 } },
    fountain: { blue: { x: 400, y: 400 }, red: { x: far, y: far } },
    camps: [],
    pits: [],
    crabs: [],
    riverSpine: [],
    lanes: {
      top: [],
      mid: [
        { x: 900, y: 900 },
        { x: size - 900, y: size - 900 },
      ],
      bot: [],
    },
    gates: [],
    bushes: [],
    walls: [],
    visionLayerZones: [],
    healthRelics: [],
    ...parts,
  };
}

/**
 * Corners go round the rectangle, so neighbours in the list share an edge; another order could
 * make the outline cross itself.
 */
export function box(x0: number, y0: number, x1: number, y1: number): Vec2[] {
  return [
    { x: x0, y: y0 },
    { x: x1, y: y0 },
    { x: x1, y: y1 },
    { x: x0, y: y1 },
  ];
}

/**
 * Walls share one id unless the options give another.
 */
export function wall(polygon: Vec2[], options: Partial<MapWall> = {}): MapWall {
  return {
    id: 'wall',
    name: 'wall',
    team: 'neutral',
    thin: false,
    thickness: 100,
    blocksVision: true,
    polygon,
    ...options,
  };
}

/**
 * The polygon stays empty, so centre and radius alone describe the shape.
 */
export function roundBush(bushId: number, x: number, y: number, radius = 200): MapBush {
  const id = `bush_${bushId}`;
  return { bushId, id, name: id, team: 'neutral', center: { x, y }, radius, polygon: [] };
}
