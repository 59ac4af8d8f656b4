import type { IdSet } from '#core/kernel/id-set';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/** One bit per fog cell, row by row; bit 0 of each word is its first cell. */
export type FogBitmap = Uint32Array;

/** Why a hidden unit is hidden, or which rule reveals a visible one. */
export type HideReason = 'fog' | 'bush' | 'stealth';

export interface VisibilityResult {
  visible: boolean;
  hideReason: HideReason;
  /** Whether the unit is stealthed but revealed. */
  revealedStealth: boolean;
  /** Who is credited with the reveal. */
  revealerOwnerId: number | undefined;
}

/** The position of a viewer or target; every unit is one. */
export type SightPoint = Readonly<Pick<Unit, 'x' | 'y' | 'visionLayer' | 'bushId'>>;

/** A unit that provides vision to its team. */
export interface VisionObserver {
  unit: Unit;
  radius: number;
  radiusSq: number;
}

/** Detection of stealthed units around a hero for a few seconds. */
export interface VisionScanner {
  ownerId: number;
  team: PlayTeam;
  radius: number;
  expireAt: number;
}

export interface TempVisionZone {
  id: number;
  team: PlayTeam;
  x: number;
  y: number;
  radius: number;
  expireAt: number;
  isTrueSight: boolean;
  /** Walls and bushes limit its vision. */
  isCrabShrine?: boolean;
  /** If set, it follows this unit and reveals only it. */
  targetUnitId?: number;
  ownerId?: number;
}

/** The actual state of a jungle camp. */
export interface CampAliveInfo {
  alive: boolean;
  respawnAt?: number | undefined;
  clearedAt?: number | undefined;
  isEpic: boolean;
  x: number;
  y: number;
}

/** What a team knows about a camp. */
export interface CampSnapshot {
  campId: string;
  alive: boolean;
  x: number;
  y: number;
  respawnAt: number | undefined;
}

export interface VisionWallBounds {
  polygon: readonly Vec2[];
  minX: number;
  maxX: number;
  minY: number;
  maxY: number;
}

export interface TeamVisionState {
  visibleBitmap: FogBitmap;
  prevBitmap: FogBitmap;
  trueSightBitmap: FogBitmap;
  /** Combined vision of the fountain, structures and wards. */
  cachedStaticVisible: FogBitmap;
  cachedStaticTrueSight: FogBitmap;
  cachedStaticHash: number;
  cachedStaticCount: number;
  visibleUnits: IdSet;
  prevVisibleUnits: IdSet;
  prevRevealedStealth: IdSet;
  /** Time of the update that made `visibleUnits`. */
  updatedAt: number;
  /** Updated when a unit goes out of sight. */
  lastSeenAt: Map<number, number>;
  /** Where each enemy hero was at the last update in which the team saw him. */
  heroPlaces: Map<number, Vec2>;
  /** Bushes into which the team has vision. */
  litBushes: IdSet;
  knownCampAlive: Map<string, boolean>;
  knownCampRespawnAt: Map<string, number | undefined>;
  lastDiffByteSize: number;
}
