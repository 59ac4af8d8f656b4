/*
 * Scripted players play the stage mode without a screen, and the server's check verifies each run.
 *
 *   --hero ID    who plays the floors (pk_jianxian)
 *   --seed N     (1)
 *   --stage ID   only this stage, trial or floor, with every hero
 *
 * Fails if a check gives a different result, more than two heroes who play well lose a campaign stage, no hero
 * earns a stage's three stars, a combo lesson is not passed, or checking a run of three minutes takes a second.
 */
import { parseArgs } from 'node:util';
import { stageBlessings } from '#adventure/stage/catalog/affixes-and-blessings';
import { campaignStages } from '#adventure/stage/catalog/campaign-stages';
import { heroTrials } from '#adventure/stage/catalog/hero-trials';
import { FIRST_STAGE_ID } from '#adventure/stage/catalog/stage-lessons';
import type { StageTicket } from '#adventure/stage/run/run-from-ticket';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { type PlayedRun, playTicket, playWell, ticketFor } from './stages/played-run';
import { standAndPress } from './stages/standing-player';
import { known, orFail, wholeNumber } from './terminal/cli-options';
import { clock, print } from './terminal/report-text';

const HEROES = [...HERO_DATA_TABLE.keys()];
const GENERATED = [...Array.from({ length: 10 }, (_, index) => `tower_f${index + 1}`), 'daily_2026-01-01'];
const STAGE_IDS = [...campaignStages.map(({ id }) => id), ...GENERATED];
const CHECK_BUDGET_MS = 1000;
/** Scripted players are not perfect, so a few heroes may lose with them. */
const MOST_LOSERS = 2;

const { values } = orFail(() =>
  parseArgs({ options: { hero: { type: 'string' }, seed: { type: 'string' }, stage: { type: 'string' } } }),
);
const heroId = known('hero', values.hero ?? 'pk_jianxian', HEROES);
const seed = wholeNumber('seed', values.seed ?? '1');
const faults: string[] = [];

if (values.stage) {
  const stageId = known('stage', values.stage, [...STAGE_IDS, ...heroTrials.map(({ stage }) => stage.id)]);
  for (const hero of HEROES) show(play(ticketFor(stageId, hero, seed)));
} else {
  for (const stageId of GENERATED) show(play(ticketFor(stageId, heroId, seed)));
  playTrials();
  playCampaign();
  timeLongestCheck();
}
print(faults.length === 0 ? '\nAll holds.' : `\n${faults.join('\n')}`);
process.exitCode = faults.length === 0 ? 0 : 1;

function playTrials(): void {
  for (const trial of heroTrials) {
    const played = play(ticketFor(trial.stage.id, trial.heroId, seed));
    show(played);
    if (played.result.trialSegments?.some(({ passed }) => !passed))
      faults.push(`${trial.stage.id}: combo not passed`);
  }
}

function playCampaign(): void {
  print(`\nOf ${HEROES.length} heroes win      played well   three stars   standing still`);
  for (const { id } of campaignStages) {
    const results = HEROES.map((hero) => play(ticketFor(id, hero, seed)).result);
    const losers = HEROES.filter((_, index) => !results[index]!.victory);
    const best = results.filter(({ stars }) => stars === 3).length;
    const standing = HEROES.filter((hero) => play(ticketFor(id, hero, seed), standAndPress).result.victory);
    const counts = [HEROES.length - losers.length, best, standing.length];
    print(`${id.padEnd(18)}${counts.map((count) => String(count).padStart(14)).join('')}`);
    if (losers.length > MOST_LOSERS) faults.push(`${id}: ${losers.join(', ')} can't win`);
    if (best === 0) faults.push(`${id}: no hero earns three stars`);
  }
}

/** The last boss stage with a hero who can neither die nor win, so that it lasts until the time limit. */
function timeLongestCheck(): void {
  const body = stageBlessings.find(({ id }) => id === 'immortal_body')!;
  const ticket = {
    ...ticketFor('c6_s6', heroId, seed),
    build: ticketFor(FIRST_STAGE_ID, heroId).build,
    blessings: [{ ...body, bonusMaxHpPct: 5000, bonusAdPct: -0.9 }],
  };
  const played = play(ticket);
  print(`\nA run of ${clock(played.result.elapsedSec)} is checked in ${Math.round(played.checkMs)} ms.`);
  if (played.checkMs >= CHECK_BUDGET_MS) faults.push('the check of the longest run is too slow');
}

function play(ticket: StageTicket, player?: typeof standAndPress): PlayedRun {
  const played = player ? playTicket(ticket, player) : playWell(ticket);
  if (!played.holds)
    faults.push(`${ticket.stageId} with ${ticket.heroId}: the check comes to another result`);
  return played;
}

function show({ run, result, checkMs }: PlayedRun): void {
  const outcome = result.victory ? '*'.repeat(result.stars) : 'lost';
  const figures = `${clock(result.elapsedSec)}  health ${String(result.remainingHpPct).padStart(3)}%`;
  const check = `${result.verificationHash} ${String(Math.round(checkMs)).padStart(4)} ms`;
  print(
    `${run.stage.id.padEnd(18)}${run.player.heroId.padEnd(21)}${outcome.padEnd(6)}${figures}  ${check}  ${result.completedSummaryZh}`,
  );
}
