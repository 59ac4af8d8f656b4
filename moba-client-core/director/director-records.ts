import type { ReplayMarker } from '#shared/replay/replay-file';
import type { ObjectiveRespawnTimes } from '#shared/transport/battle-transport';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { HeatLevel } from '#shared/view/spectate-records';

/* Positions are in map units, times in match seconds. */

/** What the director sees of one display frame. */
export interface DirectorFrame {
  timeSec: number;
  units: readonly InterpolatedUnit[];
  objectives?: ObjectiveRespawnTimes;
  /** Of a replay, in the order of time. The past is included. */
  coming?: readonly ReplayMarker[];
}

/** Events that may attract the director's attention. */
export type DirectorEvent = DirectorKill | DirectorCast | DirectorDamage;

interface Happening {
  timeSec: number;
  coreX: number;
  coreY: number;
}

export interface DirectorKill extends Happening {
  kind: 'kill';
  killerId: number;
  victimId: number;
  multiKill: number;
  isFirstBlood: boolean;
  isEpic: boolean;
  epicNameZh?: string;
}

interface DirectorCast extends Happening {
  kind: 'cast';
  casterId: number;
  slot: number;
  spellId?: string;
  destX?: number;
  destY?: number;
}

interface DirectorDamage extends Happening {
  kind: 'damage';
  targetId: number;
  amount: number;
  isHeroVsHero: boolean;
  isEpicTarget: boolean;
  isTurretTarget: boolean;
}

export interface HeatImpulse {
  timeSec: number;
  x: number;
  y: number;
  weight: number;
  kind: 'ult' | 'combat' | 'epic' | 'siege';
  targetId?: number;
}

export interface KillSpotlight {
  id: number;
  event: DirectorKill;
  /** Whether the camera has already shown it. */
  offered: boolean;
  isClimax: boolean;
  weight: number;
  labelZh: string;
  labelEn: string;
}

/** A position on which the commentary keeps the camera. */
export interface StoryLock {
  x: number;
  y: number;
  heroId: number | null;
  heroIds: number[];
  untilSec: number;
  priority: number;
  storyboardOwned: boolean;
  reasonZh: string;
  reasonEn: string;
}

/** The shot of an instant replay. */
export interface HighlightLock {
  x: number;
  y: number;
  heroId: number | null;
  untilSec: number;
  labelZh: string;
  labelEn: string;
}

export type PitType = 'dragon' | 'baron';

/** A position that is worth showing. */
export interface DirectorCandidate {
  /** Those of the commentary begin with "story_", quiet shots with "calm_". */
  id: string;
  score: number;
  /** From 1 (calm) to 4. Compared with the priorities of the commentary's cues. */
  priorityTier: number;
  x: number;
  y: number;
  /** Radius and extent of the action. */
  spread: number;
  spanX?: number;
  spanY?: number;
  pitType?: PitType;
  heatLevel: HeatLevel;
  focusHeroId: number | null;
  reasonZh: string;
  reasonEn: string;
  isUrgent: boolean;
  isHighlightReplay?: boolean;
  hasLaneOpponent?: boolean;
  epicHpRatio?: number;
  minHeroHpRatio?: number;
  isStructureSiege?: boolean;
  isGankAmbush?: boolean;
  fightPhase?: 'engage' | 'brawl' | 'chase';
}

/** A request of the commentary to show what it is talking about. */
export interface CommentaryCue {
  x: number;
  y: number;
  heroId?: number | null;
  heroIds?: readonly number[];
  /** 1 to 5; higher is more urgent. */
  priority: number;
  epoch?: number;
  validUntilSec?: number;
  holdWallSec: number;
  /** If false, the current shot is only kept. */
  moveCamera: boolean;
  forceCut?: boolean;
  /** The shot belongs to a sequence that the commentary has planned. */
  storyboardOwned?: boolean;
  reasonZh?: string;
  reasonEn?: string;
}

export type CueRejectReason =
  | 'paused'
  | 'manual_override'
  | 'disabled'
  | 'highlight_locked'
  | 'pov_locked'
  | 'stale_epoch'
  | 'expired'
  | 'not_visible_in_fog'
  | 'actor_off_target'
  | 'empty_scene'
  | 'off_screen_hold'
  | 'lower_priority'
  | 'cooldown'
  | 'bounce_back';

export interface CommentaryFocusReceipt {
  accepted: boolean;
  rejectReason?: CueRejectReason;
  shotId?: string;
  epoch: number;
  activeCandidateId: string | null;
  activePriorityTier: number;
  focusX: number;
  focusY: number;
}
