import type { PlayTeam, Team } from '#core/model/basics';

/** Data about a running match for spectators, commentary and highlights. Times are match seconds. */
export interface SpectateAnalytics {
  blueTotalGold: number;
  redTotalGold: number;
  /** Living wards. */
  blueWards: number;
  redWards: number;
  /** 0 none, 1 blue, 2 red. */
  dragonSoulTeam: number;
  baronTeam: number;
  /** Oldest first; the last entry contains the current totals. */
  goldTimeline: GoldTimelinePoint[];
  baronPowerplay: BaronPowerplay | null;
  /** False if the viewer came late or jumped ahead: damage and healing of that time are unknown. */
  hasFullTotals: boolean;
  teamfight: TeamfightSummary | null;
}

export interface GoldTimelinePoint {
  timeSec: number;
  blueGold: number;
  redGold: number;
  /** Blue team's minus red team's. */
  diff: number;
}

export interface BaronPowerplay {
  team: PlayTeam;
  startTimeSec: number;
  remainSec: number;
  /** How much the team's lead has grown since it killed the baron. */
  goldDiffDelta: number;
}

export interface TeamfightSummary {
  active: boolean;
  startTimeSec: number;
  durationSec: number;
  blueKills: number;
  redKills: number;
  blueDamage: number;
  redDamage: number;
  /** Positive for blue, and 0 for viewers who do not know the gold of both teams. */
  goldSwing: number;
  /** Sorted by damage. */
  heroes: TeamfightHeroRow[];
}

export interface TeamfightHeroRow {
  entityId: number;
  heroId: string;
  name: string;
  team: Team;
  damage: number;
  kills: number;
  alive: boolean;
}

export interface RecentSkillCast {
  id: number;
  timeSec: number;
  heroEntityId: number;
  heroId: string;
  heroName?: string;
  team?: Team;
  /** The skill, 0 to 3. */
  slot: number;
  /** Only for summoner spells. */
  spellId?: string;
  coreX?: number;
  coreY?: number;
  /** Destination of a teleport, if known. */
  destX?: number;
  destY?: number;
}

export interface MicroEvent {
  id: number;
  timeSec: number;
  kind: 'turret_dive_swap' | 'cc_chain' | 'parry_block';
  heroEntityId: number;
  heroId: string;
  heroName: string;
  team: Team;
  otherHeroEntityId?: number;
  otherHeroName?: string;
  coreX: number;
  coreY: number;
  detailNum?: number;
}

export type HighlightKind = 'first_blood' | 'solo_kill' | 'multi_kill' | 'epic_objective' | 'teamfight';

export interface HighlightMoment {
  id: string;
  matchId?: string;
  kind: HighlightKind;
  timeSec: number;
  /** When it was recorded, if that was later: a fight only after its end. */
  notedSec?: number;
  /** Start of the part worth replaying. */
  startSec: number;
  endSec: number;
  focusCoreX: number;
  focusCoreY: number;
  focusHeroId?: number | null;
  heroId?: string;
  heroName: string;
  victimName: string;
  team: Team;
  multiKill: number;
  goldSwing: number;
  /** 0 to 100. */
  score: number;
  titleZh: string;
  titleEn: string;
  summaryZh: string;
  summaryEn: string;
  facts?: HighlightFacts;
}

export interface HighlightFacts {
  zoneZh?: string;
  blueKills?: number;
  redKills?: number;
  blueTowers?: number;
  redTowers?: number;
  blueDragons?: number;
  redDragons?: number;
  blueTotalGold?: number;
  redTotalGold?: number;
  killerLevel?: number;
  killerKills?: number;
  killerDeaths?: number;
  killerAssists?: number;
  killerHpPct?: number;
  lethalSkillName?: string;
  skillsUsed?: string[];
  nearbyAllies?: number;
  nearbyEnemies?: number;
  epicContested?: boolean;
  isSteal?: boolean;
  isSoulPoint?: boolean;
  tfBlueKills?: number;
  tfRedKills?: number;
  tfDurationSec?: number;
  tfTopDealerName?: string;
  tfTopDealerDamage?: number;
}

export const DIRECTOR_STYLES = ['auto', 'cinematic', 'tactical', 'pov'] as const;
export type DirectorStyle = (typeof DIRECTOR_STYLES)[number];
export type HeatLevel = 'calm' | 'skirmish' | 'teamfight' | 'objective';

/** State of the automatic spectator camera. */
export interface DirectorSnapshot {
  enabled: boolean;
  style: DirectorStyle;
  reasonZh: string;
  reasonEn: string;
  shotTagZh: string;
  shotTagEn: string;
  heatLevel: HeatLevel;
  focusHeroId: number | null;
  focusCoreX: number;
  focusCoreY: number;
  manualOverride: boolean;
}
