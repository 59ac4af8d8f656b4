import type { PlayTeam, Team } from '#core/model/basics';
import type { DoctrineTeamSnapshot } from '#core/model/doctrine';
import type { ObjectiveVerdict } from '#core/model/objective-evidence';
import type { HudLayoutProfile } from '#shared/hud/hud-layout-profile';
import type { FogViewMode } from '#shared/transport/battle-transport';
import type { NetworkQuality } from '#shared/view/battle-objects';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';
import type {
  DirectorSnapshot,
  HighlightMoment,
  MicroEvent,
  RecentSkillCast,
  SpectateAnalytics,
} from '#shared/view/spectate-records';

/**
 * Everything that a head-up display, the commentary and the recorders read of a running battle. A new
 * record replaces the old one several times a second; readers never write. Ids of list entries only
 * grow, so that readers can tell new ones. Adventure views leave the optional members out.
 */
export interface HudSnapshot {
  /** Last server tick. */
  tick: number;
  matchTimeSec: number;
  modeId: string;
  /** Anything but an online match. */
  isLocalSession: boolean;
  royaleZone?: RoyaleZoneView;
  scannerZones?: ScannerZoneView[];
  viewerTeam: PlayTeam;
  /** 0 when spectating. */
  localHeroId: number;
  cameraMode: CameraMode;
  /** The heroes' arrival fills the picture: nothing should lie over it. */
  isOpeningScene?: boolean;
  fogViewMode: FogViewMode;

  blueKills: number;
  redKills: number;
  /** Towers that the side has destroyed, dragons that it has taken. */
  blueTowers: number;
  redTowers: number;
  blueDragons: number;
  redDragons: number;
  /** Seconds until the objective is next up, 0 when it is; absent while unknown, endless where the map has no such pit. */
  dragonRespawnSec?: number;
  baronRespawnSec?: number;

  rttMs: number;
  networkQuality?: NetworkQuality;
  fps: number;

  self: SelfHeroHudDetail | null;
  units: InterpolatedUnit[];
  /** Every hero of the match, remembered ones included. */
  rosterHeroes?: InterpolatedUnit[];
  /** Entries of the last seconds. */
  killFeed: KillFeedEntry[];
  recommendedItems: RecommendedPurchase[];
  lockedTargetId: number | null;
  selectedTargetId?: number | null;
  mobileLayout?: HudLayoutProfile;
  winner: PlayTeam | null;
  /** Only while the local hero is dead; largest total first. */
  deathRecap?: DeathRecapEntry[];

  /** These come only with the free spectator camera. */
  spectatorDirector?: DirectorSnapshot;
  spectateAnalytics?: SpectateAnalytics;
  recentSkillCasts?: RecentSkillCast[];
  recentMicroEvents?: MicroEvent[];

  highlights?: HighlightMoment[];
  minionDoctrine?: DoctrineTeamSnapshot | null;
  lastShopFeedback?: ShopFeedback | null;
  hudToast?: BattleHudToast | null;
}

export type CameraMode = 'pc' | 'mobile' | 'free';

/** The shrinking ring. */
export interface RoyaleZoneView {
  centerX: number;
  centerY: number;
  currentRadius: number;
  phaseIndex: number;
  shrinking: boolean;
}

export interface ScannerZoneView {
  id: number;
  team: Team;
  x: number;
  y: number;
  radius: number;
  /** 0 to 1. */
  remainRatio: number;
}

export interface KillFeedEntry {
  id: number;
  timeSec: number;
  /** Absent counts as "kill"; the herald and the elder dragon arrive as "dragon". */
  kind?: 'kill' | 'tower' | 'dragon' | 'baron';
  killerEntityId?: number;
  victimEntityId?: number;
  killerName: string;
  victimName: string;
  killerHeroId?: string;
  victimHeroId?: string;
  killerTeam: Team;
  victimTeam: Team;
  /** 0 for objectives. */
  multiKill: number;
  /** The line shown for objectives. */
  label?: string;
  isFirstBlood?: boolean;
  isShutdown?: boolean;
  isAce?: boolean;
  /** The killer is on the longest kind of streak. */
  isLegendary?: boolean;
  /** No hero got the kill or an assist. */
  isExecuted?: boolean;
  /** False when the kill did not count for the score. */
  scored?: boolean;
  isSteal?: boolean;
  isSmiteSteal?: boolean;
  isSmiteDuel?: boolean;
  objectiveVerdict?: ObjectiveVerdict;
  epicContested?: boolean;
  positionKnown?: boolean;
  coreX?: number;
  coreY?: number;
  /** 0 to 3 when a skill killed and the viewer may know it. */
  lethalSkillSlot?: number;
  eventId?: string;
}

export interface RecommendedPurchase {
  itemId: string;
  /** Wire item index, as a Buy order carries it. */
  itemNumId: number;
  name: string;
  /** Without the components that the hero owns. */
  cost: number;
  affordable: boolean;
  owned: boolean;
  descZh?: string;
}

export interface DeathRecapEntry {
  sourceId: number;
  sourceName: string;
  heroId?: string;
  physical: number;
  magical: number;
  trueDmg: number;
  total: number;
}

export interface ShopFeedback {
  id: number;
  /** Platform clock. */
  timestampMs: number;
  kind: 'error' | 'buy' | 'upgrade' | 'sell' | 'undo' | 'swap' | 'trinket' | 'enchant' | 'consume';
  ok: boolean;
  itemId?: string;
  itemName?: string;
  itemNameEn?: string;
  /** 6 for the trinket. */
  slotIndex?: number;
  stackCount?: number;
  /** Negative when gold was spent. */
  goldDelta?: number;
  messageZh: string;
  messageEn: string;
}

export interface BattleHudToast {
  id: number;
  tone: 'info' | 'warn' | 'error' | 'success';
  messageZh: string;
  messageEn: string;
  durationMs: number;
  /** Platform clock. */
  timestampMs: number;
}
