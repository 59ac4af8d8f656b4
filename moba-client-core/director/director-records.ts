import type { ObjectiveRespawnTimes } from '#shared/transport/battle-transport';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { HeatLevel } from '#shared/view/spectate-records';

/* Places are map units, times match seconds. */

export type Words = readonly [zh: string, en: string];

/** What the director sees of one display frame. */
export interface DirectorFrame {
  timeSec: number;
  units: readonly InterpolatedUnit[];
  objectives?: ObjectiveRespawnTimes;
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

/** A place that the commentary holds the camera on. */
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

/** A place worth watching. */
export interface DirectorCandidate {
  /** The commentary's begin with "story_", quiet watches with "calm_". */
  id: string;
  score: number;
  /** 1 (calm) to 4; measured against the priorities of the commentary's cues. */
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

/** The commentary asks to be shown what it talks about. */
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
  /** False: the present shot is only held. */
  moveCamera: boolean;
  forceCut?: boolean;
  /** A shot of the commentary's own plan. */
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
