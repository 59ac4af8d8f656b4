import type { CasterLlmRequest } from '#app/caster/language-model/caster-request';
import type { ShotKind } from '#app/caster/lookahead/storyboard-shot';
import type { LookaheadEvent } from '#battle/host/lookahead-beat';
import type { Vec2 } from '#core/model/basics';

type Briefing = 'event' | 'zone' | 'scenePhase' | 'broadcastMode' | 'maxTurns';
type Hints = 'analysisGoal' | 'dialoguePattern' | 'killerName' | 'victimName' | 'killSkillName' | 'escaped';

/** What is going to be said about one part of the match, and when. All times are match seconds. */
export type LookaheadPlan = ArcPlan | CalmPlan;

/** Lines round the climax of an event. */
export interface ArcPlan extends Plan {
  planKind: 'action_arc';
  headline: LookaheadEvent;
  climaxSec: number;
  fightStartSec?: number;
  /** The lines start with the fight instead of leading up to the climax. */
  isSkirmishPlayByPlay?: boolean;
  wantBuildupFirst?: boolean;
  /** The introduction is dropped if this hero has already died. */
  victimHeroId?: number;
  triggerCheer?: boolean;
}

/** Calm talk between two times. */
export interface CalmPlan extends Plan {
  planKind: 'calm';
  headline?: undefined;
  deadlineSec: number;
}

interface Plan {
  /** The time that the lines are about. */
  targetSec: number;
  /** The earliest time for the first line. */
  cursorSec: number;
  /** From 1 to 5; major moments have 4 or more. */
  priority: number;
  /** Copied into the request to the language model. */
  briefing: Pick<
    CasterLlmRequest,
    Briefing | Hints | 'eventDetail' | 'isMatchOver' | 'futureTimeline' | 'itemNotes'
  >;
  priorityHeroIds: readonly number[];
  focusAnchor?: Vec2;
  /** Mentions only heroes close to `focusAnchor`. */
  strictFocusOnly?: boolean;
  /** Reserves the camera for the priority heroes. */
  cameraCue?: Vec2 & { priority: number; heroId?: number; atSec?: number; kind?: ShotKind };
}
