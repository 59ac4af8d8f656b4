import type { CasterLlmRequest } from '#app/caster/language-model/caster-request';
import type { LookaheadEvent } from '#battle/host/lookahead-beat';
import type { Vec2 } from '#core/model/basics';

type Briefing = 'event' | 'zone' | 'scenePhase' | 'broadcastMode' | 'maxTurns';
type Hints = 'analysisGoal' | 'dialoguePattern' | 'killerName' | 'victimName' | 'killSkillName' | 'escaped';

/** What is to be said of one stretch of the match, and how its lines are placed. Times are match seconds. */
export type LookaheadPlan = ArcPlan | CalmPlan;

/** Lines round a climax. */
export interface ArcPlan extends Plan {
  planKind: 'action_arc';
  headline: LookaheadEvent;
  climaxSec: number;
  fightStartSec?: number;
  /** Its lines run from the fight's start, not round the climax. */
  isSkirmishPlayByPlay?: boolean;
  wantBuildupFirst?: boolean;
  /** A lead-in is not said of the dead. */
  victimHeroId?: number;
  triggerCheer?: boolean;
}

/** Lines from the cursor up to a deadline. */
export interface CalmPlan extends Plan {
  planKind: 'calm';
  headline?: undefined;
  deadlineSec: number;
}

interface Plan {
  /** What the lines speak about. */
  targetSec: number;
  /** The earliest for the first line. */
  cursorSec: number;
  /** 1 to 5; from 4 on a major moment. */
  priority: number;
  /** Goes into the request as it is. */
  briefing: Pick<
    CasterLlmRequest,
    Briefing | Hints | 'eventDetail' | 'isMatchOver' | 'futureTimeline' | 'itemNotes'
  >;
  priorityHeroIds: readonly number[];
  focusAnchor?: Vec2;
  /** Only the heroes right at the anchor are told of. */
  strictFocusOnly?: boolean;
  /** Books a shot of the priority heroes. */
  cameraCue?: Vec2 & { priority: number; heroId?: number; atSec?: number; kind?: ShotKind };
}

export type ShotKind = 'fight_arc' | 'tactical_desk' | 'objective' | 'siege' | 'opening' | 'recap';
