import type { CasterEmotion, CasterGender, CasterId } from '#app/caster/desk/personas';
import type { StoryboardShot } from '#app/caster/lookahead/storyboard-shot';
import type { Moment } from '#app/caster/moment';
import type { CommentaryCue } from '#client/director/director-records';
import type { PlayTeam, Vec2 } from '#core/model/basics';

/** The desk adds the epoch and how long the shot is held. */
export type LineCue = Omit<CommentaryCue, 'holdWallSec' | 'epoch'>;

export interface CasterQueuedLine {
  key: string;
  casterId: CasterId;
  emotion: CasterEmotion;
  text: string;
  /** Words the line when its turn comes; without words it is skipped. */
  buildText?: (moment: Moment) => string | undefined;
  /** 1 to 4. */
  priority: number;
  /** The event that it calls. Only the first line of a sequence has one. */
  headlineKey?: string;
  kill?: 'first' | 'scored';
  /** When the event happened: its age counts from here. */
  enqueuedAtMatchMs: number;
  enqueuedWallMs: number;
  maxAgeMs: number;
  stillValid?: (moment: Moment) => boolean;
  requiresOnCamera?: Vec2 & { maxDist?: number };
  cameraCue?: LineCue;
  triggerCheer?: boolean;
  clauseOffsets?: readonly number[];
  occurredTick?: number;
  eventId?: string;
  /** "fallback" when absent. */
  source?: string;
  /** Of a line that was planned ahead; its age counts from when it is due. */
  planned?: {
    atMatchSec: number;
    shot: StoryboardShot | undefined;
    audioBuffer: AudioBuffer | undefined;
    audioDurationSec: number;
    /** Of the lines that close the match. */
    winner: PlayTeam | undefined;
  };
}

/** As a producer hands it in: of the present moment, unless it says otherwise. */
export type CasterLineDraft = Omit<CasterQueuedLine, 'enqueuedAtMatchMs' | 'enqueuedWallMs'> &
  Partial<Pick<CasterQueuedLine, 'enqueuedAtMatchMs'>>;

export type DropReason =
  'stale_age' | 'invalidated' | 'moved_off_camera' | 'camera_rejected' | 'late_lookahead';

/** The line on air: what a subtitle shows. */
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
  /** Platform clock. */
  startedAtMs: number;
  eventId?: string;
  clauseOffsets?: readonly number[];
  durationMs: number;
  source: string;
}
