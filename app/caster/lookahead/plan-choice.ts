/*
 * Picks the next stretch of the match to talk about and describes it as a plan. The first upcoming
 * event that has not been used sets a deadline; if enough time is free before it, calm talk is
 * tried, and otherwise the event itself becomes an arc. Calm talk comes first so that the event
 * stays unused and can be found again by a later call. Choosing changes shared state (consumed
 * keys, topics, the opening flag), so a call is not a mere query and its result should be used.
 */
import { lookaheadEventKey } from '#app/caster/calls/headline-keys';
import { foretellKill } from '#app/caster/calls/kill-reactions';
import type { CasterDirector } from '#app/caster/caster-director';
import { heroSkillName } from '#app/caster/facts/hero-facts';
import { bestOf } from '#app/caster/facts/ranking';
import { isOnPlayfield } from '#app/caster/facts/zones';
import type { ArcPlan, CalmPlan, LookaheadPlan } from '#app/caster/lookahead/plan';
import type { CasterScript } from '#app/caster/script/script';
import type { LookaheadEvent, LookaheadEventKind, LookaheadHeroFact } from '#battle/host/lookahead-beat';
import { isWithin } from '#core/kernel/geometry';

type ArcKind = Pick<ArcPlan, 'priority'> & { event: string; shot: 'fight_arc' | 'objective' | 'siege' };

/**
 * Event kinds that are not listed here are passed over by the search in choosePlan, so a new kind
 * needs an entry before it gets lines.
 */
const ARCS: Partial<Record<LookaheadEventKind, ArcKind>> = {
  match_over: { event: 'victory', priority: 5, shot: 'siege' },
  kill: { event: 'solo_kill', priority: 3, shot: 'fight_arc' },
  objective_kill: { event: 'epic_objective', priority: 4, shot: 'objective' },
  teamfight_peak: { event: 'teamfight_live', priority: 4, shot: 'fight_arc' },
  tower_destroy: { event: 'turret_siege', priority: 3, shot: 'siege' },
  base_siege: { event: 'teamfight_live', priority: 4, shot: 'siege' },
  clutch_escape: { event: 'teamfight_live', priority: 3, shot: 'fight_arc' },
};
/** How long before a climax the first line starts and the camera moves. */
const LEAD_SEC = { line: 5, camera: 8.4 };
/** A siege lasts for minutes but is only announced once in this time. */
const ASSAULT_GAP_SEC = 120;
/** Less time than this between two events would not hold a calm sentence. */
const CALM = { restSec: 5, leastSec: 11, recapEverySec: 240, laningFromSec: 84, openingUntilSec: 35 };

/**
 * Chooses the next part of the match to plan: every event gets its lines, and the time between events is filled
 * with calm talk.
 */
export function choosePlan(desk: CasterDirector): LookaheadPlan | undefined {
  const { foresight, discourse, lastMatchTimeSec: playheadSec } = desk.state;
  // The first match wins, which is the earliest event only as long as the list is in time order.
  // An event within a second of the playhead is too close to prepare for.
  const next = foresight.events.find(
    (event) =>
      ARCS[event.kind] &&
      event.timeSec > playheadSec + 1 &&
      !foresight.consumedKeys.has(lookaheadEventKey(event)),
  );
  // With talk planned until 100 and the playhead at 98, calm talk could start at 105. An event at
  // 130 puts the deadline at 121.6, which leaves 16.6 s and is enough. An event at 120 leaves only
  // 6.6 s, so its arc is planned at once.
  const cursorSec = Math.max(foresight.plannedUntilSec + CALM.restSec, playheadSec + 2);
  const deadlineSec = (next?.timeSec ?? foresight.latestSimTimeSec) - LEAD_SEC.camera;
  const calm = deadlineSec - cursorSec >= CALM.leastSec && calmPlan(desk, cursorSec, deadlineSec);
  if (calm || !next) return calm || undefined;
  // The key is used up before the siege check, so that a siege turned down as a repetition is not
  // found again by the next call.
  foresight.consumedKeys.add(lookaheadEventKey(next));
  const isStale =
    next.kind === 'base_siege' && !discourse.takeTopic(`assault:${next.team}`, next.timeSec, ASSAULT_GAP_SEC);
  return isStale ? undefined : arcPlan(desk, next);
}

function arcPlan(desk: CasterDirector, headline: LookaheadEvent): ArcPlan {
  const { state, engine, script } = desk;
  const { briefs } = script;
  const { foresight, lastMatchTimeSec } = state;
  const { kind, timeSec, x, y, actorId, targetId, heroIds = [], isFirstBlood, multiKill = 1 } = headline;
  const arc = ARCS[kind]!;
  // First blood wins over a multi-kill when the label is chosen. Either one raises the priority to
  // 4, which also brings a third turn and the cheer.
  const isFeat = isFirstBlood || multiKill >= 2;
  const event = isFirstBlood ? 'first_blood' : multiKill >= 2 ? 'teamfight_live' : arc.event;
  const priority = isFeat ? 4 : arc.priority;
  const isSiege = kind === 'tower_destroy';
  // Turrets fall all the time, and an escape has no end to wait for.
  const isMinor = (isSiege && !headline.detail.endsWith('水晶')) || kind === 'clutch_escape';
  // For a kill, the headline detail holds the foretold wording, which the planner speaks word for
  // word if the model gives no lines, while the briefing keeps the plain event description. The
  // priority ids start with the actor and the target, without gaps or duplicates. Only a tower
  // shot starts as late as the first line; the others start 8.4 s before the event.
  return {
    planKind: 'action_arc',
    headline: {
      ...headline,
      detail: kind === 'kill' ? foretellKill(desk, headline) : briefs.event(headline),
    },
    priority,
    targetSec: timeSec,
    climaxSec: timeSec,
    cursorSec: Math.max(lastMatchTimeSec, timeSec - LEAD_SEC.line),
    isSkirmishPlayByPlay: kind === 'teamfight_peak',
    wantBuildupFirst: true,
    victimHeroId: targetId,
    triggerCheer: priority >= 4,
    priorityHeroIds: [...new Set([actorId, targetId, ...heroIds].flatMap((id) => id ?? []))],
    focusAnchor: { x, y },
    strictFocusOnly: true,
    cameraCue: {
      x,
      y,
      heroId: actorId,
      kind: arc.shot,
      priority: isMinor ? 4 : 5,
      atSec: timeSec - (isSiege ? LEAD_SEC.line : LEAD_SEC.camera),
    },
    briefing: {
      event,
      scenePhase: 'live_combat',
      broadcastMode: 'burst_combat',
      maxTurns: priority >= 4 ? 3 : 2,
      ...(kind === 'kill' && {
        killerName: headline.actorName && script.name(headline.actorName),
        victimName: headline.targetName && script.name(headline.targetName),
        killSkillName: lethalSkillOf(script, headline),
      }),
      eventDetail: briefs.event(headline),
      zone: foresight.describeLookaheadZoneZh(engine.placeNameMap, headline, timeSec - 1),
      dialoguePattern: briefs.arcPattern,
      futureTimeline: [briefs.event(headline)],
      escaped: kind === 'clutch_escape' || undefined,
      isMatchOver: kind === 'match_over' || undefined,
    },
  };
}

/**
 * Gives undefined unless a skill dealt the final blow, so that no skill is credited by mistake.
 * The briefing and the kill facts for the writer both use it and therefore agree on the name.
 */
export function lethalSkillOf(
  { name }: CasterScript,
  { lethalCauseKind, actorHeroId, skillSlot }: LookaheadEvent,
): string | undefined {
  const skill = lethalCauseKind === 'skill' ? heroSkillName(actorHeroId, skillSlot) : undefined;
  return skill && name(skill);
}

/**
 * Tries the opening first, then the recap, then talk about one hero. Undefined means that there is
 * nothing calm to say, and choosePlan then turns to the next event even if it is still far off.
 */
function calmPlan(
  { state, engine, script }: CasterDirector,
  cursorSec: number,
  deadlineSec: number,
): CalmPlan | undefined {
  const { foresight, discourse } = state;
  const { briefs } = script;
  const map = engine.placeNameMap;
  const beat = foresight.findLookaheadBeatNearest(cursorSec);
  // Heroes from a beat further away than this would not be where the text says they are.
  if (!beat || Math.abs(beat.simTimeSec - cursorSec) > 2) return undefined;
  const inPlay = beat.heroes.filter((hero) => hero.alive && isOnPlayfield(map, hero));
  // This is the first enemy found in range, not necessarily the nearest one.
  const rivalOf = (hero: LookaheadHeroFact) =>
    inPlay.find((other) => other.team !== hero.team && isWithin(other, hero, 1400));
  const isRested = ({ id }: LookaheadHeroFact) => discourse.canEmitTopic(`calm:${id}`, cursorSec, 60);
  // Rest outweighs a duel: a rested hero alone scores 2, one discussed lately with a rival nearby
  // scores 1, and a rested hero with a rival scores 3.
  const subject = bestOf(inPlay, (hero) => (isRested(hero) ? 2 : 0) + (rivalOf(hero) ? 1 : 0));
  const zone = subject ? foresight.describeLookaheadZoneZh(map, subject, cursorSec) : '中路';
  const plan = {
    planKind: 'calm',
    cursorSec,
    deadlineSec,
    targetSec: cursorSec,
    priority: 2,
    priorityHeroIds: [],
  } as const;
  const talk = { zone, maxTurns: 2, scenePhase: 'peaceful_farm', broadcastMode: 'desk_flow' } as const;

  // The opening needs an empty playfield, because the planner refuses to say this line once a hero
  // is out there. The flag is set when the plan is made, not when the line is spoken.
  if (!foresight.openingDone && cursorSec < CALM.openingUntilSec && inPlay.length === 0) {
    foresight.openingDone = true;
    const opening = {
      event: 'draft_open',
      scenePhase: 'fountain_start',
      broadcastMode: 'opening_chat',
    } as const;
    return { ...plan, briefing: { ...talk, ...opening, eventDetail: briefs.introduceTeams } };
  }
  // The time is tested first so that the topic is not taken before a recap is possible. A recap
  // also works without a subject and then has no camera cue.
  if (cursorSec >= CALM.recapEverySec && discourse.takeTopic('recap', cursorSec, CALM.recapEverySec)) {
    return {
      ...plan,
      cameraCue: subject && { x: subject.x, y: subject.y, heroId: subject.id, priority: 2, kind: 'recap' },
      briefing: {
        ...talk,
        event: 'match_recap',
        broadcastMode: 'match_recap',
        eventDetail: briefs.reviewLanes,
      },
    };
  }
  if (!subject) return undefined;
  const { id, x, y, name } = subject;
  // Marking the hero lets somebody else score higher in the calm plans of the next minute.
  discourse.markTopic(`calm:${id}`, cursorSec);
  // A rival's id in second place is what later allows the fallback text to speak of a duel.
  return {
    ...plan,
    priorityHeroIds: [id, rivalOf(subject)?.id].flatMap((heroId) => heroId ?? []),
    focusAnchor: { x, y },
    cameraCue: { x, y, heroId: id, priority: 2 },
    briefing: {
      ...talk,
      event: 'macro_analysis',
      scenePhase: cursorSec < CALM.laningFromSec ? 'lv1_setup' : 'peaceful_farm',
      eventDetail: briefs.heroAt({ hero: name, zone }),
      analysisGoal: discourse.pick('calm_goal', briefs.calmGoals, cursorSec),
      dialoguePattern: briefs.calmPattern,
    },
  };
}
