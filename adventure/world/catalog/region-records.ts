/*
 * Gives the shape of a region and of everything placed in it, together with the list of region
 * ids. RegionId is derived from that list, so adding an id there makes the tables keyed by it
 * incomplete until they are extended. Species carry no id or position; those are joined to them
 * when a spawn is made.
 */
import type { MaterialId } from '#adventure/world/catalog/economy';
import type { ScenePoint } from '#core/sessions/arena-scene';

/* Metres on the ground: x runs east, z runs south. */

/** In the order of travel. */
export const REGION_IDS = ['taoyuan', 'yujing', 'yunhai', 'yaoyu'] as const;
export type RegionId = (typeof REGION_IDS)[number];

export const DEFAULT_REGION: RegionId = 'taoyuan';

/**
 * Narrows untrusted values such as stored or received ids; matching is exact, including case.
 */
export function isRegionId(value: unknown): value is RegionId {
  return REGION_IDS.includes(value as RegionId);
}

type Place = Readonly<ScenePoint>;

export interface WorldRegion {
  readonly id: RegionId;
  readonly nameZh: string;
  readonly nameEn: string;
  readonly subtitleZh: string;
  readonly subtitleEn: string;
  readonly mapAssetId: string;
  readonly halfSize: number;
  /**
   * REGION_FRAME sets 108 against a halfSize of 120, so 12 metres of ground remain beyond the
   * playable circle along each axis.
   */
  readonly playableRadius: number;
  /** Where heroes arrive, revive and can use the shop. */
  readonly spawnPoint: Place;
  readonly recommendedLevel: readonly [min: number, max: number];
  readonly pvpRule: 'safe' | 'contested' | 'free_pk';
  readonly spawns: readonly RegionMobSpawn[];
  readonly gatherNodes: readonly RegionGatherNode[];
  readonly npcs: readonly RegionNpc[];
  readonly teleports: readonly RegionTeleport[];
}

export interface MobSpecies {
  readonly nameZh: string;
  readonly nameEn: string;
  readonly modelId: string;
  readonly modelScale: number;
  readonly level: number;
  readonly hp: number;
  readonly ad: number;
  readonly radius: number;
  /** Measured from the mob's edge. Mobs with a range of 6 or more shoot. */
  readonly attackRange: number;
  readonly moveSpeed: number;
  readonly color: string;
  readonly expReward: number;
  readonly stoneReward: number;
  readonly dropMaterial: MaterialId;
  readonly isElite?: boolean;
  readonly isWorldBoss?: boolean;
}

/**
 * The species fields are copied into each spawn, so a spawn can be read without looking up its
 * species.
 */
export interface RegionMobSpawn extends MobSpecies, Place {
  readonly id: string;
}

export interface RegionGatherNode extends Place {
  readonly id: string;
  readonly materialId: MaterialId;
  readonly nameZh: string;
  readonly nameEn: string;
  readonly modelId: string;
  readonly respawnSec: number;
  readonly expReward: number;
  readonly yieldMin?: number;
  /**
   * Set to 3 for spirit herbs and 1 for jade essence. Star iron and demon cores leave it out, so
   * readers need a bound of their own.
   */
  readonly yieldMax?: number;
}

export interface RegionNpc extends Place {
  readonly id: string;
  readonly nameZh: string;
  readonly nameEn: string;
  readonly modelId: string;
  readonly modelScale: number;
  readonly facing: number;
  /** Shown when the player talks to this person. */
  readonly greetingZh: string;
  readonly greetingEn: string;
}

export interface RegionTeleport extends Place {
  readonly id: string;
  readonly nameZh: string;
  readonly nameEn: string;
  readonly targetRegion: RegionId;
}
