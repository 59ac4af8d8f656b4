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
import type { EpicKind } from '#shared/wire/template-visuals';

/**
 * All data of a running battle used by the HUD, the commentary and recorders. It is replaced several times
 * a second and must not be modified. Ids of list entries are increasing, so that new ones can be
 * recognised. Optional fields are omitted in the adventure modes.
 */
export interface HudSnapshot {
  /** Last server tick. */
  tick: number;
  matchTimeSec: number;
  modeId: string;
  /** True for everything except online matches. */
  isLocalSession: boolean;
  royaleZone?: RoyaleZoneView;
  scannerZones?: ScannerZoneView[];
  viewerTeam: PlayTeam;
  /** 0 when spectating. */
  localHeroId: number;
  cameraMode: CameraMode;
  fogViewMode: FogViewMode;

  blueKills: number;
  redKills: number;
  /** Turrets destroyed and dragons killed by the team. */
  blueTowers: number;
  redTowers: number;
  blueDragons: number;
  redDragons: number;
  isDragonSoulTaken?: boolean;
  /**
   * Seconds until the objective spawns, 0 if it is alive; absent if unknown, infinite if the map has no
   * such pit.
   */
  dragonRespawnSec?: number;
  baronRespawnSec?: number;

  /** The running vote of the player's team on a surrender. */
  surrenderVote?: { yes: number; no: number };

  rttMs: number;
  networkQuality?: NetworkQuality;
  fps: number;

  self: SelfHeroHudDetail | null;
  units: InterpolatedUnit[];
  /** All heroes of the match, including those currently not visible. */
  rosterHeroes?: InterpolatedUnit[];
  /** Recent entries. */
  killFeed: KillFeedEntry[];
  recommendedItems: RecommendedPurchase[];
  lockedTargetId: number | null;
  selectedTargetId?: number | null;
  mobileLayout?: HudLayoutProfile;
  winner: PlayTeam | null;
  /** Only while the local hero is dead; sorted by damage. */
  deathRecap?: DeathRecapEntry[];
  /** Who killed it: not always the one who dealt the most damage. */
  slayerName?: string;

  /** Only available for the free spectator camera. */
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

/** The shrinking ring as displayed. */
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
  /** "kill" by default; herald and elder dragon use "dragon". */
  kind?: 'kill' | 'tower' | 'dragon' | 'baron';
  /** Whose emblem is shown, if the victim is an epic monster. */
  epicKind?: EpicKind;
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
  /** The text for objectives. */
  label?: string;
  isFirstBlood?: boolean;
  isShutdown?: boolean;
  isAce?: boolean;
  /** Whether the killer has the longest kind of kill streak. */
  isLegendary?: boolean;
  /** Whether no hero got the kill or an assist. */
  isExecuted?: boolean;
  /** False if the kill does not count for the score. */
  scored?: boolean;
  isSteal?: boolean;
  isSmiteSteal?: boolean;
  isSmiteDuel?: boolean;
  objectiveVerdict?: ObjectiveVerdict;
  epicContested?: boolean;
  positionKnown?: boolean;
  coreX?: number;
  coreY?: number;
  /** The skill that killed, 0 to 3, if known to the viewer. */
  lethalSkillSlot?: number;
  eventId?: string;
}

export interface RecommendedPurchase {
  itemId: string;
  /** Item number in the network format, as used in Buy orders. */
  itemNumId: number;
  name: string;
  /** Price without the components the hero already owns. */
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
  /** Time on the platform's clock. */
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
  /** Time on the platform's clock. */
  timestampMs: number;
}
