/*
 * Takes one plan at a time from choice to schedule. The pump checks whether work is possible, has
 * a plan chosen and its request built, and starts a run that books the camera, gets the words and
 * the voices, places the lines and then pumps again. Time passes during the waits, so a run
 * compares the generation it started with and asks again whether its plan is still wanted. The
 * planned-until time is shared with the plan choice: a run first raises it to an estimate and then
 * sets it to the real end of its lines.
 */
import { lookaheadEventKey } from '#app/caster/calls/headline-keys';
import type { CasterDirector } from '#app/caster/caster-director';
import { estimateSpokenMs, lineExposureSec } from '#app/caster/desk/line-playback';
import type { KillFacts } from '#app/caster/facts/kill-line-check';
import { isOnPlayfield } from '#app/caster/facts/zones';
import { type CasterLlmRequest, LLM_SOURCE } from '#app/caster/language-model/caster-request';
import type { CasterScheduledLine } from '#app/caster/lookahead/line-schedule';
import { type Placed, placeTurns, type TimedTurn } from '#app/caster/lookahead/placement';
import type { LookaheadPlan } from '#app/caster/lookahead/plan';
import { choosePlan, lethalSkillOf } from '#app/caster/lookahead/plan-choice';
import { buildLookaheadCasterRequest } from '#app/caster/lookahead/plan-request';
import type { StoryboardShot } from '#app/caster/lookahead/storyboard-shot';
import type { CasterScript } from '#app/caster/script/script';
import type { CasterTurn } from '#battle/services/local-ai-client';

/**
 * The audio duration is in real seconds, while the inherited exposure is in match seconds. They
 * must not be mixed when the playback rate is not 1.
 */
type VoicedTurn = TimedTurn & { audioBuffer: AudioBuffer | undefined; audioDurationSec: number };

interface Draft {
  plan: LookaheadPlan;
  shot: StoryboardShot | undefined;
  source: string;
}

const TIMEOUT_MS = 7800;
/**
 * While the AI service is unavailable, requests fail at once. Without this limit, plans would be made in an
 * endless loop.
 */
const PLAN_EVERY_MS = 250;
/**
 * In real seconds; it is multiplied by the playback rate before lines are placed.
 */
const GAP_SEC = 0.22;
const CALM_VOICES = ['moyuan', 'lingxi', 'xuanxiao'] as const;

/**
 * Prepares commentary for events that a delayed broadcast has not reached yet: has it worded, voiced and
 * scheduled.
 */
export class Planner {
  private lookaheadProducerBusy = false;
  /**
   * Counts the runs. It keeps the keys of scheduled lines apart and rotates the voices of calm
   * fallback lines.
   */
  private lookaheadArcSeq = 0;
  private lastPlanWallMs = -Infinity;

  constructor(private readonly desk: CasterDirector) {}

  pumpLookaheadProducer(): void {
    const { desk } = this;
    const { foresight, latest } = desk.state;
    if (this.lookaheadProducerBusy || !foresight.enabled || !latest || !desk.canBroadcast()) return;
    if (desk.wallMs - this.lastPlanWallMs < PLAN_EVERY_MS) return;
    // Set before choosing, so that a call which finds no plan also counts towards the limit.
    this.lastPlanWallMs = desk.wallMs;
    const plan = choosePlan(desk);
    // The latest beat would contain kills that viewers have not seen yet when these lines are said.
    const beat = plan && foresight.findLookaheadBeatNearest(plan.targetSec);
    // The run is not awaited. It sets the busy flag before its first wait, so a further pump
    // cannot start a second one alongside it.
    if (plan && beat) void this.dispatchLookaheadPlan(buildLookaheadCasterRequest(desk, beat, plan), plan);
  }

  /**
   * Frees the pump without stopping a run that is still waiting. That run leaves the flag alone
   * only if the generation has changed by the time it finishes.
   */
  interrupt(): void {
    this.lookaheadProducerBusy = false;
  }

  private async dispatchLookaheadPlan(request: CasterLlmRequest, plan: LookaheadPlan): Promise<void> {
    const { desk } = this;
    // The generation is copied here on purpose: it is later compared with the current one on the
    // desk.
    const { generation, state } = desk;
    const headlineKey = plan.headline && lookaheadEventKey(plan.headline);
    const { validUntilSec, endSec } = spanOf(plan);
    // The writer gets this check too, and it is repeated after voicing. A plan is given up when
    // the match has moved past it or when its headline is already among the known ones.
    const isWanted = () =>
      desk.canBroadcast(generation) &&
      state.lastMatchTimeSec <= validUntilSec &&
      !(headlineKey && state.headlines.has(headlineKey));
    this.lookaheadProducerBusy = true;
    this.lookaheadArcSeq++;
    // The estimate stays if the lines are dropped later, so the next calm talk starts after this
    // stretch instead of repeating it.
    state.foresight.plannedUntilSec = Math.max(state.foresight.plannedUntilSec, endSec);
    const shot = this.bookShot(plan, endSec);
    const question = {
      pipeline: 'lookahead',
      timeoutMs: TIMEOUT_MS,
      kill: killOf(desk.script, plan),
      isWanted,
    } as const;
    // An empty list, which is also used while the model is offline, leads to one fallback line. A
    // missing answer ends the run with nothing said.
    const written = desk.localLlmOnline ? await desk.writer.ask(request, question) : [];
    if (written) {
      const turns =
        written.length > 0
          ? written
          : [fallbackTurn(desk.script, { request, plan, seq: this.lookaheadArcSeq })];
      // Live talk would make room for this text, which would then be dropped as a repetition.
      const isVain = written.length === 0 && !plan.headline && desk.queue.repeatedComment(turns[0]!.text);
      if (isVain) {
        // The camera would otherwise stay reserved for a text that nobody says.
        if (shot) desk.storyboard.release(shot);
      } else {
        // The lines are voiced in parallel, but the results keep the order of the turns.
        const voiced = await Promise.all(turns.map((turn) => this.voice(turn)));
        if (isWanted())
          this.place(voiced, { plan, shot, source: written.length > 0 ? LLM_SOURCE : 'fallback' });
      }
    }
    // After a change of generation the busy flag may belong to a newer run, so this one must not
    // clear it.
    if (generation !== desk.generation) return;
    this.lookaheadProducerBusy = false;
    this.pumpLookaheadProducer();
  }

  /**
   * Books the shot with estimated times before any text exists. Once the real line lengths are
   * known, the place method moves it.
   */
  private bookShot(plan: LookaheadPlan, endSec: number): StoryboardShot | undefined {
    const { cameraCue: cue, briefing } = plan;
    if (!cue) return undefined;
    const isArc = plan.planKind === 'action_arc';
    const cued = cue.heroId === undefined ? [] : [cue.heroId];
    // Without a time of its own, the cue starts 1.2 s before the cursor but not before the
    // playhead. A recap lists no priority heroes, so the hero of its cue becomes the focus.
    return this.desk.storyboard.registerStoryboardShot({
      kind: cue.kind ?? (isArc ? 'fight_arc' : 'tactical_desk'),
      camStartSec: cue.atSec ?? Math.max(this.desk.state.lastMatchTimeSec, plan.cursorSec - 1.2),
      endSec: endSec + 1.5,
      climaxSec: isArc ? plan.climaxSec : undefined,
      reasonZh: this.desk.script.captions.story(briefing),
      camPriority: cue.priority,
      focusHeroIds: plan.priorityHeroIds.length > 0 ? plan.priorityHeroIds : cued,
      primaryHeroId: cue.heroId,
      fallback: { x: cue.x, y: cue.y },
      isEmergencyFight: false,
    });
  }

  private async voice(turn: CasterTurn): Promise<VoicedTurn> {
    const { playback, playbackRate } = this.desk;
    const audioBuffer = await playback.voiceAhead(turn);
    // Very short audio still counts as 1.5 s. Without audio, the length is estimated from the
    // text, so the line can be scheduled all the same.
    const audioDurationSec = audioBuffer
      ? Math.max(1.5, audioBuffer.duration)
      : estimateSpokenMs(turn.text, this.desk.script.characterMs.spoken) / 1000;
    // At playback rate 2, a line that takes 3 real seconds covers 6 match seconds.
    return {
      ...turn,
      audioBuffer,
      audioDurationSec,
      exposureSec: playbackRate * lineExposureSec(audioDurationSec),
    };
  }

  private place(turns: readonly VoicedTurn[], draft: Draft): void {
    const { schedule, state, playbackRate, script } = this.desk;
    const { plan, shot } = draft;
    // Read again here, because the match went on while the lines were written and voiced.
    const playheadSec = state.lastMatchTimeSec;
    const { placed, climaxIndex } = placeTurns(plan, turns, {
      playheadSec,
      gapSec: GAP_SEC * playbackRate,
      result: script.claims.result,
    });
    const [first, last] = [placed[0], placed.at(-1)];
    if (!first || !last) {
      // No calm line fitted before the deadline. If a usable gap remains, it is marked as planned
      // up to the deadline, so that it is not tried over and over with lines that are too long.
      if (plan.planKind === 'calm' && plan.deadlineSec - Math.max(playheadSec, plan.cursorSec) >= 2.2) {
        state.foresight.plannedUntilSec = plan.deadlineSec;
      }
      return;
    }
    // Only an arc asks for room. This has to happen before its own lines are added, or they would
    // be in the schedule when it is cleared.
    if (plan.planKind === 'action_arc') schedule.clearRoomFrom(first.atSec);
    schedule.add(placed.map((line) => this.lineOf(line, climaxIndex, draft)));
    const lastEndSec = last.atSec + last.turn.exposureSec;
    // This replaces the estimate and may also lower it. A last line at 100.25 with an exposure of
    // 4 s gives 104.7.
    state.foresight.plannedUntilSec = Math.max(playheadSec + 0.5, lastEndSec + 0.45);
    if (shot) {
      // An arc shot may start earlier than booked but not later, because the camera has to be
      // there for the build-up. A calm shot simply follows its first line.
      const isArc = plan.planKind === 'action_arc';
      const startSec = Math.max(playheadSec, first.atSec - (isArc ? 1.6 : 1.2));
      this.desk.storyboard.retime(
        shot,
        isArc ? Math.min(shot.camStartSec, startSec) : startSec,
        lastEndSec + 0.5,
      );
    }
    // The first line may be placed right at the playhead and is then due at once.
    schedule.dispatchDueLookaheadLines();
  }

  private lineOf(
    { turn, index, atSec }: Placed<VoicedTurn>,
    climaxIndex: number | undefined,
    draft: Draft,
  ): CasterScheduledLine {
    const { plan, shot, source } = draft;
    const { caster: casterId, emotion, text, audioBuffer, audioDurationSec } = turn;
    const { event } = plan.briefing;
    const arc = plan.planKind === 'action_arc' ? plan : undefined;
    // A calm plan has no climax index, so none of its lines count as coming before one.
    const isBefore = index < (climaxIndex ?? 0);
    const isLeadIn = isBefore || arc?.isSkirmishPlayByPlay;
    // If the victim is known, only that hero matters; otherwise the first two priority heroes do.
    const subjects = arc?.victimHeroId === undefined ? plan.priorityHeroIds.slice(0, 2) : [arc.victimHeroId];
    // Lines from the climax on do not ask for living heroes, since the victim is expected to be
    // dead by then. A skirmish counts as lead-in throughout.
    const requireAliveHeroIds = isLeadIn || event === 'macro_analysis' ? subjects : [];
    return {
      casterId,
      emotion,
      text,
      source,
      key: `la_${this.lookaheadArcSeq}_${index}_${Math.round(atSec * 10)}`,
      priority: isBefore ? Math.max(2, plan.priority - 1) : 2,
      ...(arc &&
        index === climaxIndex && {
          priority: arc.priority,
          headlineKey: lookaheadEventKey(arc.headline),
          triggerCheer: arc.triggerCheer,
        }),
      enqueuedAtMatchMs: atSec * 1000,
      enqueuedWallMs: this.desk.wallMs,
      maxAgeMs: 1000 * (isLeadIn ? 1.6 : patienceSec(plan)),
      // Checked against the moment of speaking. A hero that the moment does not know passes, and
      // only one known to be dead blocks the line.
      stillValid: (moment) =>
        requireAliveHeroIds.every((id) => moment.hero(id)?.alive !== false) &&
        // It says that everybody is still shopping.
        !(event === 'draft_open' && moment.inSight.some((hero) => isOnPlayfield(moment.map, hero))),
      planned: { atMatchSec: atSec, shot, audioBuffer, audioDurationSec, winner: arc?.headline.winner },
    };
  }
}

/** How late the lines of a plan may be said, in seconds. */
function patienceSec({ priority, briefing }: LookaheadPlan): number {
  if (briefing.event === 'draft_open') return 9.5;
  return priority >= 4 ? 6.5 : 4.5;
}

/**
 * Gives the latest match time at which a plan is still wanted and an estimated end of its lines.
 * An arc of priority 4 with its climax at 100 yields 106.5 and 103.5. A calm plan from 105 with
 * its deadline at 121.6 yields 109.5 and 111.5.
 */
function spanOf(plan: LookaheadPlan): { validUntilSec: number; endSec: number } {
  const { cursorSec } = plan;
  return plan.planKind === 'action_arc'
    ? { validUntilSec: plan.climaxSec + patienceSec(plan), endSec: Math.max(cursorSec, plan.climaxSec) + 3.5 }
    : {
        validUntilSec: Math.min(plan.deadlineSec, cursorSec + patienceSec(plan)),
        endSec: Math.min(plan.deadlineSec, cursorSec + 6.5),
      };
}

function killOf(script: CasterScript, { headline }: LookaheadPlan): KillFacts | undefined {
  // Without both names there is nothing to check a line against, so such a kill is treated like
  // any other event.
  if (headline?.kind !== 'kill' || !headline.actorName || !headline.targetName) return undefined;
  const { actorName, targetName, isFirstBlood = false, multiKill } = headline;
  return {
    killerName: script.name(actorName),
    victimName: script.name(targetName),
    multiKill,
    firstBloodAllowed: isFirstBlood,
    lethalSkillName: lethalSkillOf(script, headline),
  };
}

interface FallbackContext {
  request: CasterLlmRequest;
  plan: LookaheadPlan;
  seq: number;
}

function fallbackTurn(script: CasterScript, { request, plan, seq }: FallbackContext): CasterTurn {
  const { headline } = plan;
  // An arc already carries its wording in the headline, so it can be announced without the model.
  // Raw minion ids in that text are replaced by a word that can be spoken.
  if (headline)
    return {
      caster: 'xuanxiao',
      emotion: 'climax',
      text: headline.detail.replace(/minion_\w*/g, script.words.minion),
    };
  // The number is raised before its first use, so run 1 speaks as 'lingxi' and run 3 as 'moyuan'.
  return {
    caster: CALM_VOICES[seq % CALM_VOICES.length]!,
    emotion: 'calm',
    text: calmFallback(script, request, plan),
  };
}

function calmFallback(
  { briefs: { calm } }: CasterScript,
  request: CasterLlmRequest,
  { priorityHeroIds }: LookaheadPlan,
): string {
  const { event, scenePhase, blueTeam, redTeam, goldDiff, cameraHeroes } = request;
  const zone = request.zone || '中路';
  const [hero] = cameraHeroes;
  // The request may also contain heroes who are far away.
  const opponent =
    priorityHeroIds.length > 1 ? cameraHeroes.find(({ team }) => team !== hero?.team) : undefined;
  // A difference of -800 names red as the leader. For 499 or 0 the choice made here does not
  // matter, because the next line calls the gold even.
  const lead = goldDiff > 0 ? calm.blueLead(blueTeam) : calm.redLead(redTeam);
  const gold = Math.abs(goldDiff) < 500 ? calm.evenGold : lead;
  if (event === 'draft_open') return calm.opening({ blue: blueTeam, red: redTeam });
  if (scenePhase === 'lv1_setup') return calm.levelOne({ zone, hero: hero?.hero });
  // A duel needs a rival from the plan as well as an enemy among the camera heroes; otherwise the
  // text speaks only of farming in the zone.
  return hero && opponent
    ? calm.duel({ zone, hero: hero.hero, other: opponent.hero, gold })
    : calm.farming({ zone, gold });
}
