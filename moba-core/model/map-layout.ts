import type { LaneId, PlayTeam, Team, Vec2 } from '#core/model/basics';

export type MapVariant = 'classic_5v5' | 'classic_1v1' | 'classic_3v3' | 'aram';

export type CampType = 'blue' | 'red' | 'wolf' | 'bird' | 'golem' | 'gromp';

export type TurretTier = 'T1' | 'T2' | 'T3' | 'nexus';

export type TurretLane = LaneId | 'nexus';

/**
 * All fixed positions of a map, in map units (100 per metre). A finished layout is read-only, because
 * worlds, navigation grids and clients share it.
 */
export interface MapLayout {
  variant: MapVariant;
  /** Same as `width`. */
  size: number;
  width: number;
  height: number;
  turrets: MapTurretSite[];
  inhibitors: MapInhibitorSite[];
  nexus: Record<PlayTeam, Vec2>;
  fountain: Record<PlayTeam, Vec2>;
  camps: MapCampSite[];
  pits: MapPit[];
  crabs: MapCrabSite[];
  /** Centre line of the river, from the top-left corner to the bottom-right one. */
  riverSpine: Vec2[];
  /** Waypoints from the blue base to the red one; empty if the map has no such lane. */
  lanes: Record<LaneId, Vec2[]>;
  gates: MapGate[];
  bushes: MapBush[];
  walls: MapWall[];
  /** Outline of the playable area; absent if the whole rectangle is playable. */
  outerBoundary?: Vec2[];
  visionLayerZones: VisionLayerZone[];
  healthRelics: MapHealthRelic[];
}

export interface MapTurretSite {
  id: string;
  /** The id without its team suffix. */
  baseId: string;
  team: PlayTeam;
  lane: TurretLane;
  tier: TurretTier;
  pos: Vec2;
}

export interface MapInhibitorSite {
  id: string;
  baseId: string;
  team: PlayTeam;
  lane: LaneId;
  pos: Vec2;
}

export interface MapCampSite {
  id: string;
  baseId: string;
  /** The side of the jungle that the camp lies in. */
  team: PlayTeam;
  campType: CampType;
  pos: Vec2;
  /** Direction in (-PI, PI] that the camp's monsters face when they spawn. */
  facing: number;
}

export interface MapPit {
  id: 'pit_dragon' | 'pit_baron';
  name: string;
  center: Vec2;
  radius: number;
  /** Point in front of the pit's entrance, which its monster faces. */
  mouthTarget: Vec2;
  mouthWidth: number;
}

export interface MapCrabSite {
  id: string;
  pos: Vec2;
}

export interface MapGate {
  id: string;
  name: string;
  team: PlayTeam;
  pos: Vec2;
  width: number;
}

export interface MapBush {
  /** Starts at 1; the vision system uses 0 for "not in a bush". */
  bushId: number;
  id: string;
  name: string;
  team: Team;
  center: Vec2;
  /** Radius around `center` that contains the whole polygon. */
  radius: number;
  /** With fewer than 3 points, the bush is a circle given by `center` and `radius`. */
  polygon: Vec2[];
  /** Centre line along which the bush's plants are placed, with its width at each point. */
  centerline?: Vec2[];
  widths?: number[];
}

export interface MapWall {
  id: string;
  name: string;
  team: Team;
  /** A low wall that some dashes may cross. */
  thin: boolean;
  thickness: number;
  blocksVision: boolean;
  polygon: Vec2[];
  /**
   * Scenery that blocks movement without being a cliff; it is not drawn on the minimap or in movement
   * masks.
   */
  isPropObstacle?: boolean;
}

export interface VisionLayerZone {
  id: string;
  /** 0: river and pits, 2: raised ground of the bases; everywhere else is layer 1. */
  layer: 0 | 2;
  polygon: Vec2[];
}

export interface MapHealthRelic {
  id: string;
  pos: Vec2;
}

/** The section of a ring around a team's fountain that is drawn while the opening barrier is up. */
export interface FountainBarrierArc {
  team: PlayTeam;
  cx: number;
  cy: number;
  innerR: number;
  thickness: number;
  arcStartRad: number;
  arcEndRad: number;
}

/** The rules of a game mode, which do not change during a match. Times are seconds of match time. */
export interface ModeRules {
  /** The requested mode id, even if no such mode exists. */
  id: string;
  mapVariant: MapVariant;
  teamSize: number;
  startingGold: number;
  startingLevel: number;
  goldMult: number;
  xpMult: number;
  passiveGoldStartSec: number;
  /** Gold per hero every 10 s. */
  passiveGoldPer10s: number;
  /** Infinite if the mode has no waves. */
  firstWaveSec: number;
  waveIntervalSec: number;
  minionScaleIntervalSec: number;
  /** 0 if turrets are never fortified. */
  turretFortifyDurationSec: number;
  openingIntroDurationSec: number;
  /** Starts after the intro. 0 means no barrier and no intro. */
  fountainBarrierDurationSec: number;
  turretHpMult: number;
  allowRecall: boolean;
  fountainHeals: boolean;
  isAramShopLock: boolean;
  urfMode: boolean;
  zeroSkillCost: boolean;
  /** Whether all players of a team use the same hero. */
  isCloneMode: boolean;
  /** Whether `doomTier` strengthens the red team. */
  isDoomMode: boolean;
  isTrainingMode: boolean;
  isRoyaleMode: boolean;
  duelWinConditions: boolean;
  bannedSpells: string[];
  smiteCdMult: number;
  aramMeleeMrBonus: number;
  maxRespawnSec: number;
  maxRespawnMult: number;
  dragonFirstSpawnSec: number;
  baronFirstSpawnSec: number;
  /** The pioneer occupies the baron pit before the baron's first spawn. */
  pioneerFirstSpawnSec: number;
  pioneerDespawnSec: number;
  aramClarityCd?: number;
  doomTier?: number;
}

/** One phase of the shrinking ring: it stays at `startRadius`, then shrinks to `endRadius`. */
export interface RoyalePhase {
  phase: number;
  startRadius: number;
  endRadius: number;
  waitSec: number;
  shrinkSec: number;
  /** Share of maximum health that heroes outside the ring lose per second. */
  dpsMaxHpPct: number;
}

export interface RoyaleZone {
  centerX: number;
  centerY: number;
  currentRadius: number;
  /** Index into the ring's phases, from 0. */
  phaseIndex: number;
  phaseElapsed: number;
  shrinking: boolean;
  dpsMaxHpPct: number;
}
