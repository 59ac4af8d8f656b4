import { tryNarrateOnCameraScene } from '#app/caster/analysis/camera-scene';
import { tryNarrateDeskBanter } from '#app/caster/analysis/desk-banter';
import { tryNarrateMacroStoryline } from '#app/caster/analysis/macro-story';
import { tryNarrateIntelligentTacticalLens } from '#app/caster/analysis/tactical-lenses';
import { tryCallLiveBurstTrade, tryCallLiveGankAmbush } from '#app/caster/calls/clash-calls';
import { reportHeadlines } from '#app/caster/calls/headlines';
import {
  tryCallItemSpike,
  tryCallLaneLevelSpike,
  tryCallMicroEvent,
  tryCallNarrowEscape,
} from '#app/caster/calls/hero-calls';
import { tryCallOnCameraMonsterFight, tryCallSiegePioneerOrBuffPlay } from '#app/caster/calls/jungle-calls';
import {
  tryCallActiveEpicFight,
  tryCallLiveTurretSiege,
  tryCallObjectiveStandoff,
} from '#app/caster/calls/objective-calls';
import {
  callVictory,
  noteGoldLead,
  tryCallComeback,
  tryCallOpening,
  tryPraiseSurvivor,
  tryWarnOfObjective,
} from '#app/caster/calls/set-pieces';
import { tryCallBasicSkill, tryCallKeyCast } from '#app/caster/calls/skill-calls';
import type { CasterDirector } from '#app/caster/caster-director';
import {
  tryWriteBanter,
  tryWriteEpicFight,
  tryWriteOpening,
  tryWriteRecap,
  tryWriteUltimate,
} from '#app/caster/language-model/written-pieces';
import type { Moment } from '#app/caster/moment';

interface Producer {
  id: string;
  /** Returns whether it added lines to the queue. */
  call(desk: CasterDirector, moment: Moment): boolean;
  /** Minimum match time between two uses. */
  gapSec: number;
  /**
   * Small talk. It is only used in a quiet moment, not in a fight or right after a headline or another line.
   */
  needsCalm?: true;
  /** Asks the language model. Skipped while the model is unavailable, busy or used for planning ahead. */
  isWritten?: true;
}

/** Decides who fills a pause, the most urgent first; the first one with something to say is used. */
const PRODUCERS: readonly Producer[] = [
  { id: 'opening', call: tryCallOpening, gapSec: 12 },
  { id: 'written_opening', call: tryWriteOpening, gapSec: 25, isWritten: true },
  { id: 'written_epic', call: tryWriteEpicFight, gapSec: 45, isWritten: true },
  { id: 'written_ultimate', call: tryWriteUltimate, gapSec: 30, isWritten: true },
  { id: 'epic', call: tryCallActiveEpicFight, gapSec: 10 },
  { id: 'key_cast', call: tryCallKeyCast, gapSec: 5 },
  { id: 'micro', call: tryCallMicroEvent, gapSec: 14 },
  { id: 'escape', call: tryCallNarrowEscape, gapSec: 12 },
  { id: 'siege', call: tryCallLiveTurretSiege, gapSec: 14 },
  { id: 'trade', call: tryCallLiveBurstTrade, gapSec: 9 },
  { id: 'gank', call: tryCallLiveGankAmbush, gapSec: 12 },
  { id: 'standoff', call: tryCallObjectiveStandoff, gapSec: 30 },
  { id: 'pioneer_or_buff', call: tryCallSiegePioneerOrBuffPlay, gapSec: 0 },
  { id: 'level', call: tryCallLaneLevelSpike, gapSec: 0 },
  { id: 'comeback', call: tryCallComeback, gapSec: 0 },
  { id: 'objective_clock', call: tryWarnOfObjective, gapSec: 30, needsCalm: true },
  { id: 'survivor', call: tryPraiseSurvivor, gapSec: 30, needsCalm: true },
  { id: 'skill', call: tryCallBasicSkill, gapSec: 12, needsCalm: true },
  { id: 'item', call: tryCallItemSpike, gapSec: 40, needsCalm: true },
  { id: 'monster', call: tryCallOnCameraMonsterFight, gapSec: 20, needsCalm: true },
  { id: 'written_recap', call: tryWriteRecap, gapSec: 240, needsCalm: true, isWritten: true },
  { id: 'written_banter', call: tryWriteBanter, gapSec: 30, needsCalm: true, isWritten: true },
  { id: 'macro', call: tryNarrateMacroStoryline, gapSec: 75, needsCalm: true },
  { id: 'lens', call: tryNarrateIntelligentTacticalLens, gapSec: 26, needsCalm: true },
  { id: 'banter', call: tryNarrateDeskBanter, gapSec: 70, needsCalm: true },
  { id: 'scene', call: tryNarrateOnCameraScene, gapSec: 18, needsCalm: true },
];

/** A line is only started if it can end before the next planned line is due. */
const PLANNED_LINE_ROOM_SEC = { call: 2.5, talk: 9 };
/** In a delayed broadcast, nothing is started this shortly before a major event. */
const NEWS_ROOM_SEC = 2;
const HEADLINE_ECHO_SEC = 3;
const BREATH_MS = 3000;
/** After this much silence, producers may speak again after half of their usual gap. */
const LONG_SILENCE_MS = 14_000;
/** After a jump in time, casters watch for a while before they make small talk. */
const SETTLING_SEC = 13;

/** Processes one snapshot of the match. */
export function processHud(desk: CasterDirector, moment: Moment): void {
  const { state, queue } = desk;
  state.latest = moment;
  state.discourse.missing = moment.missing;
  if (!moment.followsOn) state.watchingSinceSec = moment.nowSec;
  void desk.refreshLocalLlmHealth();
  state.telemetry.recordTelemetrySamples(moment);
  state.liveStory.harvestLiveStoryTelemetry(moment);
  noteGoldLead(desk, moment);

  desk.planner.pumpLookaheadProducer();
  desk.schedule.dispatchDueLookaheadLines();
  if (moment.hud.winner) callVictory(desk, moment, moment.hud.winner);
  else reportHeadlines(desk, moment);
  desk.playback.catchUp();
  if (queue.waiting.length > 0) queue.pumpNext();
  // Only asked while the queue accepts lines: a producer whose line was refused would not try again soon.
  if (queue.isOpen && !moment.hud.winner) fillSilence(desk, moment);
}

function fillSilence(desk: CasterDirector, moment: Moment): void {
  const { lastCallSec } = desk.state;
  if (desk.schedule.isDueWithin(PLANNED_LINE_ROOM_SEC.call)) return;
  if (desk.state.foresight.isNewsWithin(moment.nowSec, NEWS_ROOM_SEC)) return;
  const calm = isCalm(desk, moment) && !desk.schedule.isDueWithin(PLANNED_LINE_ROOM_SEC.talk);
  const impatience = silenceMs(desk) >= LONG_SILENCE_MS ? 0.5 : 1;
  const mayAsk = desk.localLlmOnline && !desk.writer.llmInflight && !desk.state.foresight.enabled;
  for (const { id, call, gapSec, needsCalm, isWritten } of PRODUCERS) {
    if (isWritten && !mayAsk) continue;
    const isRested = moment.nowSec - (lastCallSec.get(id) ?? -Infinity) >= gapSec * impatience;
    if (!isRested || (needsCalm && !calm) || !call(desk, moment)) continue;
    lastCallSec.set(id, moment.nowSec);
    // The line may have been refused as a repetition. Then the next producer gets a chance.
    if (isWritten || desk.playback.busy || desk.queue.waiting.length > 0) return;
  }
}

function silenceMs({ state, wallMs }: CasterDirector): number {
  const last = state.recentTranscript.at(-1);
  return last ? wallMs - last.startedAtMs - last.durationMs : Infinity;
}

function isCalm(desk: CasterDirector, { nowSec }: Moment): boolean {
  const { state, writer } = desk;
  // The model's answer would be discarded if small talk were started now.
  if (writer.llmInflight || nowSec - state.watchingSinceSec < SETTLING_SEC) return false;
  return silenceMs(desk) >= BREATH_MS && nowSec - state.lastHeadlineSec >= HEADLINE_ECHO_SEC;
}
