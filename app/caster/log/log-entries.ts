/*
 * Describes the data that the session logger accepts: the match it belongs to, lines that were
 * shown or dropped, and calls to the language model. Shown and dropped lines extend one common
 * shape, so both can be compared by pipeline, source, caster and match time. Optional fields stand
 * for facts that a caller may not have, and they are simply absent from the JSON when undefined.
 */
import type { CasterEmotion, CasterId } from '#app/caster/desk/personas';
import type { CasterLlmRequest } from '#app/caster/language-model/caster-request';
import type { CasterGameState } from '#app/caster/log/game-state';
import type { ShowcaseRosterEntry } from '#battle/launch-config';
import type { CasterTurn } from '#battle/services/local-ai-client';

export type Pipeline = 'realtime' | 'lookahead';
export type TtsMode = 'text_only' | 'webspeech' | 'dynamic_tts' | 'prebaked_buffer';
/**
 * Serves as a key when outcomes are counted for the summary; a line without an outcome is left out
 * of that count.
 */
export type AudioOutcome = 'played' | 'muted' | 'locked' | 'failed' | 'text_only' | 'unknown';

export interface CasterMatchContext {
  matchId: string;
  mode: string;
  tierKey?: string;
  tierTitle?: string;
  tierBadge?: string;
  /**
   * Undefined and null are both written to the log as null.
   */
  avgMmr?: number | null;
  aiTier?: string;
  blueTeamName: string;
  redTeamName: string;
  roster?: readonly ShowcaseRosterEntry[];
}

interface LoggedLine {
  pipeline: Pipeline;
  source: string;
  casterId: CasterId;
  text: string;
  /**
   * Seconds of match time, not wall time; the logger rounds it to a tenth and derives the clock
   * text from it.
   */
  matchSec: number;
  eventId?: string;
  epoch?: number;
}

export interface DroppedLine extends LoggedLine {
  /**
   * Counted under this exact text in the summary, so different wordings of one reason would be
   * counted separately.
   */
  reason: string;
}

export interface ShownLine extends LoggedLine {
  lineId: string;
  casterName: string;
  emotion: CasterEmotion;
  priority: number;
  durationMs: number;
  ttsMode: TtsMode;
  /** Only for lines that were planned ahead. */
  scheduledAtMatchSec?: number;
  eventKey?: string;
  occurredTick?: number;
  clauseOffsets?: readonly number[];
  queueWaitMs?: number;
  ttsSynthMs?: number;
  decodeMs?: number;
  audioStartWallMs?: number;
  audioOutcome?: AudioOutcome;
  cameraReason?: string;
  /**
   * Null if there was no moment to capture when the line was said.
   */
  gameState: CasterGameState | null;
}

export interface LlmCall {
  pipeline: Pipeline;
  req: CasterLlmRequest;
  ok: boolean;
  /**
   * Enters the average latency only if `ok` is true, though the entry itself records it either
   * way.
   */
  latencyMs: number;
  model?: string;
  turns: readonly CasterTurn[];
}
