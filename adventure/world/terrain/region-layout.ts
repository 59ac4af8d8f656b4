import type { Spot } from '#adventure/world/catalog/regions/populate';

/*
 * The layout of a region. The rules use it for heights and obstacles, the map generator for meshes,
 * textures and props, so that the visible and the walkable ground match. Metres; x runs east, z south; the
 * liquid's surface is at height 0.
 */

export interface RegionLayout {
  readonly seed: number;
  readonly atmosphere: RegionAtmosphere;
  /** The height of the open land varies around `height` by up to `roughness`. */
  readonly land: { readonly height: number; readonly roughness: number };
  /** Height of the land outside the playable circle: mountains, or a drop into the clouds. */
  readonly rimHeight: number;
  readonly hills: readonly Hill[];
  readonly rivers: readonly Course[];
  readonly pools: readonly Pool[];
  readonly terraces: readonly Terrace[];
  /** Roads are never under a liquid. Where they cross one, they are raised, and there may be a bridge. */
  readonly roads: readonly Course[];
  readonly landmarks: readonly Landmark[];
  readonly groves: readonly Grove[];
}

export interface RegionAtmosphere {
  readonly fogColor: string;
  readonly fogDensity: number;
  readonly sunColor: string;
  readonly sunIntensity: number;
  readonly skyTop: string;
  readonly skyHorizon: string;
  readonly waterType: 'water' | 'cloud_sea' | 'magma';
}

export type Paving = 'road' | 'jade' | 'demon';

export interface Disc {
  readonly at: Spot;
  readonly radius: number;
}

/** A hill, or a hollow if the height is negative. */
export interface Hill extends Disc {
  readonly height: number;
}

/**
 * Players can walk through rivers and pools, except for pools with their own depth, which can only be crossed
 * by flying.
 */
export interface Pool extends Disc {
  readonly depth?: number;
}

/** A level area with a name, connected to the land by a slope. */
export interface Terrace extends Hill {
  readonly nameZh: string;
  readonly nameEn: string;
  readonly ground?: Paving;
}

export interface Course {
  readonly width: number;
  readonly through: readonly Spot[];
}

/**
 * Props of one kind at fixed positions. At a yaw of 0, the front of a prop points along z, and a bridge leads
 * along z.
 */
export interface Landmark {
  readonly type: PropType;
  readonly at: readonly Spot[];
  readonly rotY?: number;
  readonly scale?: number;
}

/** Props of one kind, placed randomly where there is nothing else. */
export interface Grove extends Disc {
  readonly type: PropType;
  readonly count: number;
}

/** The radius in which a prop of scale 1 blocks the way; 0 for props that do not block it. */
export const PROP_FOOTPRINTS = {
  prop_peach_tree: 0.7,
  prop_old_peach: 0.7,
  prop_willow: 0.8,
  prop_pine: 0.7,
  prop_bamboo: 0.6,
  prop_dead_tree: 0.6,
  prop_boulder: 1.6,
  prop_basalt_boulder: 1.6,
  prop_stone_spire: 2.4,
  prop_obsidian_spike: 1.4,
  prop_spirit_flower: 0,
  prop_reeds: 0,
  prop_ribcage: 0,
  prop_horned_skull: 0,
  prop_serpent_bones: 0,
  prop_stone_lantern: 0.5,
  prop_brazier: 0.7,
  prop_war_banner: 0.3,
  prop_jade_pillar: 1.1,
  prop_stele: 1,
  prop_cottage: 3.6,
  prop_tent: 2.8,
  prop_pavilion: 3.2,
  prop_hall: 6.5,
  prop_pagoda: 4.2,
  prop_shrine: 2.2,
  prop_fountain: 2.6,
  prop_well: 1.3,
  prop_palisade: 1.5,
  prop_watchtower: 2.2,
  prop_moon_gate: 0,
  prop_tusk_gate: 0,
  prop_memorial_arch: 0,
  prop_stone_bridge: 0,
  prop_short_bridge: 0,
} as const;

export type PropType = keyof typeof PROP_FOOTPRINTS;
