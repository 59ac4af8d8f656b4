import { nothing } from '#client/game-client/ports/nothing';
import type { FogViewMode } from '#shared/transport/battle-transport';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { DirectorSnapshot, DirectorStyle } from '#shared/view/spectate-records';

/** Chooses what spectators see, and leads the free camera there. */
export interface Director {
  setEnabled(on: boolean): void;
  /** Answers whether it is on now. */
  toggle(): boolean;
  setStyle(style: DirectorStyle): void;
  cycleStyle(): DirectorStyle;
  nextCinematicShot(): void;
  notifyManualOverride(): void;
  setFogViewMode(view: FogViewMode): void;
  notifyEvent(event: DirectorEvent): void;
  cueCommentaryFocusWithReceipt(cue: CommentaryCue): CommentaryFocusReceipt;
  releaseCommentaryFocus(): void;
  setStoryboardActive(on: boolean): void;
  setEpoch(epoch: number): void;
  getSnapshot(): DirectorSnapshot | undefined;
  /** Every frame of the free camera, before that moves. */
  update(dtSec: number, units: readonly InterpolatedUnit[]): void;
  /** The veil over a hard cut. */
  drawCutTransition(context: CanvasRenderingContext2D, width: number, height: number): void;
}

/** What draws the director's eye, at a match time and a place of the map. */
export type DirectorEvent = { timeSec: number; coreX: number; coreY: number } & (
  | {
      kind: 'kill';
      killerId: number;
      victimId: number;
      multiKill: number;
      isFirstBlood: boolean;
      isEpic: boolean;
      epicNameZh?: string;
    }
  | { kind: 'cast'; casterId: number; slot: number; spellId?: string; destX?: number; destY?: number }
  | {
      kind: 'damage';
      targetId: number;
      amount: number;
      isHeroVsHero: boolean;
      isEpicTarget: boolean;
      isTurretTarget: boolean;
    }
);

/** The commentary asks to be shown what it talks about. */
export interface CommentaryCue {
  x: number;
  y: number;
  heroId?: number;
  heroIds?: number[];
  /** 1 to 5; higher is more urgent. */
  priority: number;
  epoch?: number;
  validUntilSec?: number;
  holdWallSec: number;
  /** False: the present shot is only held. */
  moveCamera: boolean;
  forceCut?: boolean;
  storyboardOwned?: boolean;
  reasonZh?: string;
  reasonEn?: string;
}

export interface CommentaryFocusReceipt {
  accepted: boolean;
  rejectReason?: string;
  shotId?: string;
  epoch: number;
  activeCandidateId: string | null;
  activePriorityTier: number;
  focusX: number;
  focusY: number;
}

/** Spectators lead the camera themselves. */
export const NO_DIRECTOR: Director = {
  setEnabled: nothing,
  toggle: () => false,
  setStyle: nothing,
  cycleStyle: () => 'auto',
  nextCinematicShot: nothing,
  notifyManualOverride: nothing,
  setFogViewMode: nothing,
  notifyEvent: nothing,
  cueCommentaryFocusWithReceipt: ({ epoch = 0, x, y }) => ({
    accepted: false,
    rejectReason: 'disabled',
    epoch,
    activeCandidateId: null,
    activePriorityTier: 0,
    focusX: x,
    focusY: y,
  }),
  releaseCommentaryFocus: nothing,
  setStoryboardActive: nothing,
  setEpoch: nothing,
  getSnapshot: () => undefined,
  update: nothing,
  drawCutTransition: nothing,
};
