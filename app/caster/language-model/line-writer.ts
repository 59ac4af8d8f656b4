import type { CasterDirector } from '#app/caster/caster-director';
import type { CasterQueuedLine } from '#app/caster/desk/caster-line';
import { isFeatInvented, isKillLineWrong, type KillFacts } from '#app/caster/facts/kill-line-check';
import {
  type CasterLlmRequest,
  LLM_SOURCE,
  sanitizeLlmTurns,
} from '#app/caster/language-model/caster-request';
import type { CasterDispatchOptions } from '#app/caster/language-model/dispatch-options';
import { buildLocalCasterRequest } from '#app/caster/language-model/live-request';
import type { Pipeline } from '#app/caster/log/log-entries';
import type { Moment } from '#app/caster/moment';
import { languageOf } from '#app/caster/voice/spoken-language';
import type { CasterTurn } from '#battle/services/local-ai-client';

type Assignment = CasterDispatchOptions & { eventTimeMs: number };

interface Question {
  pipeline: Pipeline;
  timeoutMs: number;
  /** Facts about a kill. If any part of an answer contradicts them, the whole answer is discarded. */
  kill: KillFacts | undefined;
  isWanted(): boolean;
}

const MAJOR = { maxAgeMs: 7500, timeoutMs: 5200 };
const MINOR = { maxAgeMs: 5500, timeoutMs: 5800 };
const TURN_AGE_MS = 4500;
const CAMERA_REACH = 1850;
const PLACELESS_EVENTS: ReadonlySet<string> = new Set(['draft_open', 'match_recap', 'victory', 'viewer_qa']);

/**
 * Asks the language model to word events, one at a time. If it fails for a headline, the plain fact is said.
 */
export class LineWriter {
  /** The event that the model is wording. */
  private asked: Assignment | undefined;
  private llmPendingEvents: Assignment[] = [];
  private requestController = new AbortController();

  constructor(private readonly desk: CasterDirector) {}

  get llmInflight(): boolean {
    return this.asked !== undefined;
  }

  /**
   * Returns whether the event was accepted. If nothing is going to be said about it, its headline key is
   * released.
   */
  queueOrDispatchLocal4b(moment: Moment, options: CasterDispatchOptions): boolean {
    const { desk } = this;
    const assignment = { eventTimeMs: moment.nowSec * 1000, ...options };
    if (!desk.localLlmOnline || !desk.canBroadcast() || !isCurrent(assignment, moment)) {
      desk.releasePendingHeadline(options.headlineKey);
      return false;
    }
    if (this.llmInflight) return this.putOff(assignment);
    void this.write(moment, assignment);
    return true;
  }

  /**
   * Returns the lines that may be said: an empty list if the model failed or made a mistake, and undefined if
   * the lines are no longer wanted.
   */
  async ask(
    req: CasterLlmRequest,
    { pipeline, timeoutMs, kill, isWanted }: Question,
  ): Promise<CasterTurn[] | undefined> {
    const { desk } = this;
    const sentMs = desk.wallMs;
    const reply = await desk.localAi.requestCasterLlmTurns(req, timeoutMs, this.requestController.signal);
    if (!isWanted()) return undefined;
    const { turns = [], latencyMs = 0, model } = reply ?? {};
    const call = {
      pipeline,
      req,
      turns,
      model,
      ok: turns.length > 0,
      latencyMs: latencyMs || desk.wallMs - sentMs,
    };
    desk.sessionLogger.logLlmCall(call);
    // A viewer may also be answered in the language of the question.
    const languages = [req.language, req.viewerQuestion && languageOf(req.viewerQuestion)];
    const clean = sanitizeLlmTurns(desk.script, turns).filter(({ text }) =>
      languages.includes(languageOf(text)),
    );
    // Feats that appear only in earlier lines do not belong to this event.
    const brief = JSON.stringify({ ...req, recentLines: undefined, prevDialogue: undefined });
    const isWrong = (text: string) =>
      kill ? isKillLineWrong(text, kill, desk.script) : isFeatInvented(text, brief, desk.script);
    return clean.some(({ text }) => isWrong(text)) ? [] : clean;
  }

  /** Returns whether the headline was still to be worded or said. The model's words for it are then dropped. */
  takeBack(headlineKey: string): boolean {
    const { queue } = this.desk;
    // Lines of the rules have no source, and wait longer.
    const line = queue.waiting.find((one) => one.headlineKey === headlineKey && one.source);
    if (line) queue.waiting = queue.waiting.filter((one) => one !== line);
    const event = [this.asked, ...this.llmPendingEvents].find((one) => one?.headlineKey === headlineKey);
    if (event) {
      event.headlineKey = undefined;
      event.stillValid = () => false;
    }
    return Boolean(line || event);
  }

  interrupt(): void {
    this.requestController.abort();
    this.requestController = new AbortController();
    this.asked = undefined;
    this.llmPendingEvents = [];
  }

  /**
   * All headlines wait for their turn. Of the other events only the latest waits, unless the one before was
   * more important.
   */
  private putOff(assignment: Assignment): boolean {
    const last = this.llmPendingEvents.at(-1);
    if (last && !last.headlineKey) {
      if (!assignment.headlineKey && last.priority > assignment.priority) return false;
      this.llmPendingEvents.pop();
    }
    this.llmPendingEvents.push(assignment);
    return true;
  }

  private async write(moment: Moment, assignment: Assignment): Promise<void> {
    const { desk } = this;
    const { generation } = desk;
    const { event, killerName, victimName, multiKill, lethalSkillName } = assignment;
    const firstBloodAllowed = event === 'first_blood';
    this.asked = assignment;
    const turns = await this.ask(buildLocalCasterRequest(desk, moment, assignment), {
      pipeline: 'realtime',
      timeoutMs: termsOf(assignment).timeoutMs,
      kill:
        killerName && victimName
          ? { killerName, victimName, firstBloodAllowed, multiKill, lethalSkillName }
          : undefined,
      isWanted: () => desk.canBroadcast(generation) && isFresh(assignment, desk.state.latest ?? moment),
    });
    if (generation !== desk.generation) return;
    this.asked = undefined;
    if (turns && isCurrent(assignment, desk.state.latest ?? moment)) this.air(assignment, turns);
    else desk.releasePendingHeadline(assignment.headlineKey);
    while (!this.llmInflight && this.llmPendingEvents.length > 0) {
      this.queueOrDispatchLocal4b(desk.state.latest ?? moment, this.llmPendingEvents.shift()!);
    }
  }

  private air(assignment: Assignment, turns: readonly CasterTurn[]): void {
    const { queue, wallMs } = this.desk;
    const lines = linesOf(assignment, turns, wallMs);
    if (lines[0] && queue.reasonToDrop(lines[0]) === 'moved_off_camera') {
      const { headlineKey, eventId = headlineKey } = lines[0];
      for (const line of lines) queue.drop({ ...line, eventId }, 'moved_off_camera');
    } else queue.enqueueSequence(lines);
  }
}

function termsOf({ priority }: Assignment) {
  return priority >= 4 ? MAJOR : MINOR;
}

function isFresh(assignment: Assignment, { nowSec }: Moment): boolean {
  return nowSec * 1000 - assignment.eventTimeMs <= termsOf(assignment).maxAgeMs;
}

function isCurrent(assignment: Assignment, moment: Moment): boolean {
  return isFresh(assignment, moment) && assignment.stillValid?.(moment) !== false;
}

function linesOf(assignment: Assignment, written: readonly CasterTurn[], wallMs: number): CasterQueuedLine[] {
  const { event, priority, stillValid, eventId, occurredTick, clauseOffsets, triggerCheer, cameraCue } =
    assignment;
  const isWritten = written.length > 0;
  if (!isWritten && !assignment.headlineKey) return [];
  const fact: CasterTurn = {
    caster: 'xuanxiao',
    emotion: triggerCheer ? 'climax' : 'hype',
    text: assignment.detail,
  };
  const key = `${isWritten ? 'llm' : 'fact'}_${event}_${Math.round(wallMs)}`;
  const opening = {
    eventId,
    occurredTick,
    clauseOffsets,
    triggerCheer,
    cameraCue,
    // With a key of its own, an answer to a viewer waits for the current line to end, as headlines do.
    headlineKey: assignment.viewerQuestion ? key : assignment.headlineKey,
    kill: assignment.killerName
      ? event === 'first_blood'
        ? ('first' as const)
        : ('scored' as const)
      : undefined,
  };
  return (isWritten ? written : [fact]).map(({ caster: casterId, emotion, text }, turn) => ({
    casterId,
    emotion,
    text,
    priority,
    stillValid,
    ...(turn === 0 && opening),
    key: `${key}_${turn}`,
    enqueuedAtMatchMs: assignment.eventTimeMs,
    enqueuedWallMs: wallMs,
    maxAgeMs: termsOf(assignment).maxAgeMs + turn * TURN_AGE_MS,
    requiresOnCamera: cameraTermOf(assignment),
    source: isWritten ? LLM_SOURCE : 'fallback',
  }));
}

/** A minor remark about a place is only said while the camera shows the place. */
function cameraTermOf({ requiresOnCamera, priority, event, focusAnchor, cameraCue }: Assignment) {
  if (requiresOnCamera) return { maxDist: CAMERA_REACH, ...requiresOnCamera };
  const anchor = focusAnchor ?? cameraCue;
  if (!anchor || priority >= 3 || PLACELESS_EVENTS.has(event) || cameraCue?.moveCamera) return undefined;
  return { x: anchor.x, y: anchor.y, maxDist: CAMERA_REACH };
}
