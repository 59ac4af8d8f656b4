/*
 * Plays stage runs to their end and checks each result as a server would. A ticket, for example
 * from ticketFor, becomes a run, which a scripted player steps until there is a result, while the
 * inputs are recorded. Result and trace form the claim, which is then verified together with the
 * ticket.
 */
import { findStageById } from '#adventure/stage/catalog/find-stage';
import { DAILY_STAGE_FLOOR } from '#adventure/stage/catalog/tower-floors';
import { recordStageInput, type StageInputTrace } from '#adventure/stage/run/input-trace';
import { createRunFromTicket, type StageTicket } from '#adventure/stage/run/run-from-ticket';
import type { StageRunResult } from '#adventure/stage/run/run-result';
import { type StageClaim, verifyStageRun } from '#adventure/stage/run/run-verification';
import { buildStartLoadout } from '#adventure/stage/run/stage-loadout';
import type { StageRun } from '#adventure/stage/run/stage-run';
import { chooseInput, chooseOtherwise } from './scripted-player';

export interface PlayedRun {
  run: StageRun;
  result: StageRunResult;
  claim: StageClaim;
  /** Whether a server that receives ticket and claim as JSON gets the same result. */
  holds: boolean;
  checkMs: number;
}

/** The ticket of an offline player for any stage, trial, floor or daily challenge. */
export function ticketFor(stageId: string, heroId: string, seed = 1): StageTicket {
  const common = { stageId, heroId, seed, build: buildStartLoadout(stageId, heroId) };
  const stage = findStageById(stageId);
  if (stage) return { ...common, kind: stage.isHeroTrial ? 'hero_trial' : 'campaign', floor: stage.index };
  if (stageId.startsWith('daily_')) return { ...common, kind: 'daily', floor: DAILY_STAGE_FLOOR };
  // What is left must be a tower id, because the floor is read from its digits: 'tower_f15' gives
  // 15.
  return { ...common, kind: 'tower', floor: Number(stageId.replace('tower_f', '')) };
}

/** Whoever loses tries once more, with other tactics. */
export function playWell(ticket: StageTicket): PlayedRun {
  const first = playTicket(ticket);
  return first.result.victory ? first : playTicket(ticket, chooseOtherwise);
}

export function playTicket(ticket: StageTicket, player = chooseInput): PlayedRun {
  const run = createRunFromTicket(ticket);
  const trace: StageInputTrace = [];
  // The run takes what the recorder returns, not the player's own object, so that trace and run
  // rest on the same input.
  while (!run.result) run.step(recordStageInput(trace, player(run)));
  const { result } = run;
  const claim = { ...result, trace };
  // JSON drops undefined fields, as sending would. The copy is made before the clock starts, so
  // checkMs measures the check alone.
  const sent: [StageTicket, StageClaim] = JSON.parse(JSON.stringify([ticket, claim]));
  const begun = performance.now();
  const { ok } = verifyStageRun(...sent);
  return { run, result, claim, holds: ok, checkMs: performance.now() - begun };
}
