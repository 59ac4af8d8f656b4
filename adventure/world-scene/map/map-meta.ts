import type { ColorRepresentation } from 'three';

/** The file that describes a region or arena. Units are metres; y points up. */
export interface WorldMapMeta {
  halfSize: number;
  fogColor: ColorRepresentation;
  fogDensity: number;
  sunColor: ColorRepresentation;
  sunIntensity: number;
  skyTop: ColorRepresentation;
  skyHorizon: ColorRepresentation;
  /** "magma", "cloud_sea"; anything else is water. */
  waterType: string;
  props: WorldPropPlacement[];
}

export interface WorldPropPlacement {
  type: string;
  x: number;
  y: number;
  z: number;
  rotY?: number;
  scale?: number;
}

/** The time in seconds used by all animated surfaces of a map, as a shared uniform. */
export interface SharedTime {
  value: number;
}

export const GROUND_TEXTURE_FILES = {
  grass: '/assets/map/textures/grass_moss.jpg',
  earth: '/assets/map/textures/jungle_earth.jpg',
  road: '/assets/map/textures/stone_road.jpg',
  river: '/assets/map/textures/riverbed_pebbles.jpg',
  jade: '/assets/map/textures/jade_courtyard.jpg',
  demon: '/assets/map/textures/demon_courtyard.jpg',
  cliff: '/assets/map/textures/cliff_rock.jpg',
} as const;

export type GroundKind = keyof typeof GROUND_TEXTURE_FILES;

export function worldMapFiles(mapId: string) {
  const stem = `/assets/world/${mapId}`;
  return {
    meta: `${stem}_meta.json`,
    terrain: `${stem}.glb`,
    /** The distribution of the ground textures. */
    splat: `${stem}_splat.png`,
    /** The brightness of the ground. */
    light: `${stem}_light.jpg`,
  };
}

export function propModelFile(type: string): string {
  return `/assets/map/props/${type}.glb`;
}

/** Whether the map is a region and not an arena. */
export function isLargeMap(halfSize: number): boolean {
  return halfSize > 80;
}
