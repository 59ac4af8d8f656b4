import type { CasterEmotion, CasterGender, CasterId } from '#app/caster/desk/personas';
import type { StoryboardShot } from '#app/caster/lookahead/storyboard-shot';
import type { Moment } from '#app/caster/moment';
import type { CommentaryCue } from '#client/director/director-records';
import type { PlayTeam, Vec2 } from '#core/model/basics';

/** A camera cue as producers write it. The playback adds the epoch and the duration. */
export type LineCue = Omit<CommentaryCue, 'holdWallSec' | 'epoch'>;

export interface CasterQueuedLine {
  key: string;
  casterId: CasterId;
  emotion: CasterEmotion;
  text: string;
  /** Words the line at the moment it is said. If it returns nothing, the line is skipped. */
  buildText?: (moment: Moment) => string | undefined;
  /** 1 (small talk) to 4 (major event). */
  priority: number;
  /** Key of the event that the line announces. Only the first line of a sequence has one. */
  headlineKey?: string;
  kill?: 'first' | 'scored';
  /** When the event happened. The age of the line is measured from this time. */
  enqueuedAtMatchMs: number;
  enqueuedWallMs: number;
  maxAgeMs: number;
  stillValid?: (moment: Moment) => boolean;
  requiresOnCamera?: Vec2 & { maxDist?: number };
  cameraCue?: LineCue;
  triggerCheer?: boolean;
  /** Records what later lines may refer to. Viewers never hear a line that is dropped. */
  whenSaid?: () => void;
  clauseOffsets?: readonly number[];
  occurredTick?: number;
  eventId?: string;
  /** Counts as "fallback" when absent. */
  source?: string;
  /** Only for lines that were planned ahead. Their age is measured from the time when they are due. */
  planned?: {
    atMatchSec: number;
    shot: StoryboardShot | undefined;
    audioBuffer: AudioBuffer | undefined;
    audioDurationSec: number;
    /** Only for lines that close the match: the team they were written for. */
    winner: PlayTeam | undefined;
  };
}

/** A line as producers write it. It refers to the present moment unless it has a time of its own. */
export type CasterLineDraft = Omit<CasterQueuedLine, 'enqueuedAtMatchMs' | 'enqueuedWallMs'> &
  Partial<Pick<CasterQueuedLine, 'enqueuedAtMatchMs'>>;

export type DropReason =
  'stale_age' | 'invalidated' | 'moved_off_camera' | 'camera_rejected' | 'late_lookahead';

/** The line being said, as shown in the subtitle. */
export interface ActiveCasterLine {
  id: string;
  casterId: CasterId;
  casterName: string;
  casterRole: string;
  gender: CasterGender;
  emblem: string;
  accentColor: string;
  emotion: CasterEmotion;
  text: string;
  /** Time of the platform's clock. */
  startedAtMs: number;
  eventId?: string;
  clauseOffsets?: readonly number[];
  durationMs: number;
  source: string;
}
