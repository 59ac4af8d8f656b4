/*
 * Gives every line of a plan that is kept a start time in match seconds. Calm lines run forward
 * from the cursor and are dropped if they would end too far past the deadline. Arc lines are
 * anchored on the climax, with at most one lead-in fitted backwards in front of it. Both ways
 * chain their lines through the same helper, and no state is kept between calls, so the caller
 * passes in the current playhead each time.
 */
import type { ArcPlan, CalmPlan, LookaheadPlan } from '#app/caster/lookahead/plan';
import type { CasterTurn } from '#battle/services/local-ai-client';

/** A line and how long it takes to say, in match seconds. */
export type TimedTurn = CasterTurn & { exposureSec: number };

export interface Placed<Turn> {
  turn: Turn;
  index: number;
  atSec: number;
}

export interface Placement<Turn> {
  placed: Placed<Turn>[];
  /** Only for plans round a climax. */
  climaxIndex?: number;
}

interface Clock {
  playheadSec: number;
  gapSec: number;
  /** Matches text that gives away how a play ended. */
  result: RegExp;
}

const RESULT_EVENTS: ReadonlySet<string> = new Set([
  'victory',
  'first_blood',
  'solo_kill',
  'epic_objective',
  'turret_siege',
]);
/** Results are announced this long after they happen, so that viewers see them first. */
const REACTION_SEC = 0.25;
/**
 * A calm line may end this much after the deadline and still be kept.
 */
const OVERRUN_SEC = 0.35;

/** Decides at which match time each line of a plan is said. */
export function placeTurns<Turn extends TimedTurn>(
  plan: LookaheadPlan,
  turns: readonly Turn[],
  clock: Clock,
): Placement<Turn> {
  return plan.planKind === 'calm' ? placeCalm(plan, turns, clock) : placeArc(plan, turns, clock);
}

function placeCalm<Turn extends TimedTurn>(
  plan: CalmPlan,
  turns: readonly Turn[],
  clock: Clock,
): Placement<Turn> {
  const placed = backToBack(turns, Math.max(clock.playheadSec, plan.cursorSec), clock);
  return {
    placed: placed.filter(({ atSec, turn }) => atSec + turn.exposureSec <= plan.deadlineSec + OVERRUN_SEC),
  };
}

function placeArc<Turn extends TimedTurn>(
  plan: ArcPlan,
  turns: readonly Turn[],
  clock: Clock,
): Placement<Turn> {
  const { playheadSec, gapSec } = clock;
  const { climaxSec, fightStartSec } = plan;
  const { event, killerName, isMatchOver } = plan.briefing;
  if (plan.isSkirmishPlayByPlay) {
    return {
      placed: backToBack(turns, Math.max(playheadSec, (fightStartSec ?? climaxSec) - 0.5), clock),
      climaxIndex: 0,
    };
  }
  // A multi-kill is also labelled 'teamfight_live', so the killer's name tells it apart from a
  // fight that is still open.
  const isResult = !isMatchOver && (RESULT_EVENTS.has(event) || (event === 'teamfight_live' && killerName));
  const peakSec = Math.max(playheadSec, climaxSec + (isResult ? REACTION_SEC : 0));
  const loudest = turns.findIndex(({ emotion }) => emotion === 'climax' || emotion === 'hype');
  const [lead] = turns;
  const buildsUp = loudest === 1 || (plan.wantBuildupFirst && turns.length >= 3);
  // A lead that already tells the result would spoil it if said early, so in that case all lines
  // wait for the peak.
  if (!lead || !buildsUp || isMatchOver || clock.result.test(lead.text)) {
    return { placed: backToBack(turns, peakSec, clock), climaxIndex: Math.max(0, loudest) };
  }
  // At most two lines follow the lead. Their index is counted from the slice and has to be shifted
  // back to match the climax index of 1.
  const rest = backToBack(turns.slice(1, 3), peakSec, clock).map((line) => ({
    ...line,
    index: line.index + 1,
  }));
  // With a peak at 100.25, a lead of 3 s and a gap of 0.22, the latest start is 97.03. A fight
  // that starts at 95 pulls it forward to 94.3. If even the latest start has passed, the lead is
  // dropped so that the climax stays on time.
  const latestSec = peakSec - lead.exposureSec - gapSec;
  if (latestSec < playheadSec) return { placed: rest, climaxIndex: 1 };
  const atSec = Math.max(playheadSec, Math.min(latestSec, (fightStartSec ?? Infinity) - 0.7));
  return { placed: [{ turn: lead, index: 0, atSec }, ...rest], climaxIndex: 1 };
}

function backToBack<Turn extends TimedTurn>(
  turns: readonly Turn[],
  fromSec: number,
  { gapSec }: Clock,
): Placed<Turn>[] {
  let nextSec = fromSec;
  return turns.map((turn, index) => {
    const atSec = nextSec;
    nextSec += turn.exposureSec + gapSec;
    return { turn, index, atSec };
  });
}
