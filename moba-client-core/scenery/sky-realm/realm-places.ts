import { SCENE_MAP_EXTENT_M } from '#client/platform/scene-coordinates';

/** The centre of the battlefield, around which the realm is arranged. In scene metres. */
export const SKY_REALM_CENTER = { x: SCENE_MAP_EXTENT_M / 2, z: -SCENE_MAP_EXTENT_M / 2 } as const;

/** An angle in degrees from +x toward +z, a distance from the centre of the realm, and a height. */
export interface IslandPlace {
  angle: number;
  distance: number;
  height: number;
}

export const SANCTUARY_PLACES = {
  bluePalace: { angle: 154, distance: 206, height: -3.5 },
  rulaiTemple: { angle: 226, distance: 202, height: 0.5 },
  laojunPalace: { angle: 298, distance: 216, height: 1.5 },
  redPalace: { angle: -30, distance: 212, height: -2.5 },
  guanyinSanctuary: { angle: 40, distance: 200, height: 0 },
  kunlunHall: { angle: 100, distance: 210, height: -1.5 },
} as const satisfies Record<string, IslandPlace>;

export const PERIMETER = 'CloudTopPerimeterGroup';

/** Names by which a detailed model finds the part that it replaces. */
export const RULAI_TEMPLE = 'RulaiLeiyinTemple';
export const TEMPLE_FIGURE = 'RulaiTemple_SeatedFigure';

/** The heavenly gate is beyond the far edge of the battlefield. */
export const GATE_VISTA = { x: SKY_REALM_CENTER.x, z: -330 } as const;

export function pointOf({ angle, distance }: Pick<IslandPlace, 'angle' | 'distance'>) {
  const turn = (angle * Math.PI) / 180;
  return {
    x: SKY_REALM_CENTER.x + distance * Math.cos(turn),
    z: SKY_REALM_CENTER.z + distance * Math.sin(turn),
  };
}

/** Distance from the centre to the edge of a square with rounded corners. Along the axes it is `span`. */
export function roundedSquareRadius(span: number, angle: number): number {
  return span / (Math.abs(Math.cos(angle)) ** 3.2 + Math.abs(Math.sin(angle)) ** 3.2) ** (1 / 3.2);
}
