import type { LaneId, PlayTeam, Team, Vec2 } from '#core/model/basics';

export type MapVariant = 'classic_5v5' | 'classic_1v1' | 'classic_3v3' | 'aram';

export type CampType = 'blue' | 'red' | 'wolf' | 'bird' | 'golem' | 'gromp';

export type TurretTier = 'T1' | 'T2' | 'T3' | 'nexus';

export type TurretLane = LaneId | 'nexus';

/**
 * Every fixed site of one battlefield, in map units (100 to the metre). A layout is read-only once
 * it is built: worlds, navigation grids and clients share it.
 */
export interface MapLayout {
  variant: MapVariant;
  /** Always equal to `width`. */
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
  /** Waypoints from the blue base to the red base; empty where the variant has no such lane. */
  lanes: Record<LaneId, Vec2[]>;
  gates: MapGate[];
  bushes: MapBush[];
  walls: MapWall[];
  /** Closed outline of the playable area; absent on maps that use their whole rectangle. */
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
  /** Point in front of the opening; the pit's monster looks that way. */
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
  /** From 1; the vision system uses 0 for "in no bush". */
  bushId: number;
  id: string;
  name: string;
  team: Team;
  center: Vec2;
  /** Radius round `center` that encloses the whole polygon. */
  radius: number;
  /** With fewer than 3 points the bush is the circle (`center`, `radius`). */
  polygon: Vec2[];
  /** The spine that the bush is dressed along, with its width at each point. */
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
  /** Set on scenery that blocks the way but is no cliff: minimap and movement masks skip it. */
  isPropObstacle?: boolean;
}

export interface VisionLayerZone {
  id: string;
  /** 0: river and pits, 2: base high ground; everything else is layer 1. */
  layer: 0 | 2;
  polygon: Vec2[];
}

export interface MapHealthRelic {
  id: string;
  pos: Vec2;
}

/** The part of a ring round a team's fountain that is drawn while the opening barrier stands. */
export interface FountainBarrierArc {
  team: PlayTeam;
  cx: number;
  cy: number;
  innerR: number;
  thickness: number;
  arcStartRad: number;
  arcEndRad: number;
}

/** The rules of one game mode, fixed for a whole match. Times are seconds of match time. */
export interface ModeRules {
  /** The mode id as asked for, also when no such mode is known. */
  id: string;
  mapVariant: MapVariant;
  teamSize: number;
  startingGold: number;
  startingLevel: number;
  goldMult: number;
  xpMult: number;
  passiveGoldStartSec: number;
  /** Gold per 10 s and hero. */
  passiveGoldPer10s: number;
  /** Infinite where no wave ever comes. */
  firstWaveSec: number;
  waveIntervalSec: number;
  minionScaleIntervalSec: number;
  /** 0: turrets never start fortified. */
  turretFortifyDurationSec: number;
  openingIntroDurationSec: number;
  /** Counted from the end of the intro; 0: no barrier, and then no intro either. */
  fountainBarrierDurationSec: number;
  turretHpMult: number;
  allowRecall: boolean;
  fountainHeals: boolean;
  isAramShopLock: boolean;
  urfMode: boolean;
  zeroSkillCost: boolean;
  /** Every seat of a team plays the same hero. */
  isCloneMode: boolean;
  /** The red team's stats are scaled by `doomTier`. */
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
  /** The pioneer holds the baron pit before the baron does. */
  pioneerFirstSpawnSec: number;
  pioneerDespawnSec: number;
  aramClarityCd?: number;
  doomTier?: number;
}

/** One step of the shrinking ring: it holds `startRadius`, then closes to `endRadius`. */
export interface RoyalePhase {
  phase: number;
  startRadius: number;
  endRadius: number;
  waitSec: number;
  shrinkSec: number;
  /** Share of maximum health that a hero outside the ring loses each second. */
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
