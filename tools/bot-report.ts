import { parseArgs } from 'node:util';
import { MODE_IDS } from '#core/map/mode-rules';
import { printDetail, printSummary } from './bot-report/print-report';
import type { MatchReport, MatchRequest } from './bot-report/watched-match';
import { playMatches } from './matches/match-pool';
import { BOT_TIERS } from './matches/match-seats';
import { known, orFail, wholeNumber } from './terminal/cli-options';

/*
 * Plays several matches of bots in parallel and summarises how they played:
 *
 *   npx tsx tools/bot-report.ts --seeds 8 --minutes 60 --mode classic_5v5 --blue hard --red hard --detail
 *
 * Seeds start at 1, or at --from.
 */

const { seeds, from, minutes, mode, blue, red, detail } = orFail(
  () =>
    parseArgs({
      options: {
        seeds: { type: 'string', default: '4' },
        from: { type: 'string', default: '1' },
        minutes: { type: 'string', default: '60' },
        mode: { type: 'string', default: 'classic_5v5' },
        blue: { type: 'string', default: 'hard' },
        red: { type: 'string', default: 'hard' },
        detail: { type: 'boolean', default: false },
      },
    }).values,
);
const firstSeed = wholeNumber('from', from);
const match = {
  modeId: known('mode', mode, MODE_IDS),
  minutes: wholeNumber('minutes', minutes),
  tiers: { blue: known('tier', blue, BOT_TIERS), red: known('tier', red, BOT_TIERS) },
};
const reports = await playMatches<MatchRequest, MatchReport>(
  new URL('./bot-report/worker.ts', import.meta.url),
  Array.from({ length: wholeNumber('seeds', seeds) }, (_, index) => ({ ...match, seed: firstSeed + index })),
);
if (detail) printDetail(reports);
printSummary(reports);
