import { appendFileSync, readFileSync } from 'node:fs';
import { parseArgs } from 'node:util';
import { mixLineUps } from './balance/line-ups';
import { printBalance } from './balance/print-balance';
import { JUDGED_MINUTE, type MatchRequest, type MatchScore } from './balance/scored-match';
import { playMatches } from './matches/match-pool';
import { BOT_TIERS } from './matches/match-seats';
import { known, orFail, wholeNumber } from './terminal/cli-options';

/*
 * Plays matches with mixed line-ups and reports who leads in gold after ten minutes, by hero, side, class and
 * seat:
 *
 *   npx tsx tools/balance.ts --matches 600 --from 1 --tier hard --save scores.jsonl
 *   npx tsx tools/balance.ts scores.jsonl more-scores.jsonl
 *
 * --from is the first seed, which also determines the line-ups. With --minutes 45 matches are played to their
 * end, and wins are counted too. --save appends each score to a file at once; if files are given instead,
 * they are summed up without playing. The exit code is 1 if a hero is not fair.
 */

const { values, positionals: files } = orFail(() =>
  parseArgs({
    allowPositionals: true,
    options: {
      matches: { type: 'string', default: '600' },
      from: { type: 'string', default: '1' },
      minutes: { type: 'string', default: String(JUDGED_MINUTE) },
      tier: { type: 'string', default: 'hard' },
      save: { type: 'string' },
    },
  }),
);
const scores = files.length > 0 ? files.flatMap(readScores) : await play();
if (printBalance(scores).length > 0) process.exitCode = 1;

function play(): Promise<MatchScore[]> {
  const { save } = values;
  const from = wholeNumber('from', values.from);
  const minutes = wholeNumber('minutes', values.minutes);
  const tier = known('tier', values.tier, BOT_TIERS);
  const lineUps = mixLineUps(wholeNumber('matches', values.matches), from);
  return playMatches<MatchRequest, MatchScore>(
    new URL('./balance/worker.ts', import.meta.url),
    lineUps.map((lineUp, index) => ({ seed: from + index, lineUp, tier, minutes })),
    save ? (score) => appendFileSync(save, `${JSON.stringify(score)}\n`) : undefined,
  );
}

function readScores(file: string): MatchScore[] {
  const lines = orFail(() => readFileSync(file, 'utf8')).split('\n');
  return lines.filter(Boolean).map((line) => JSON.parse(line));
}
