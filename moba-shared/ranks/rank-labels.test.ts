/*
 * Pins down the exact wording of rank labels in both languages, and which member's rank stands for
 * a team.
 */
import { expect, test } from 'vitest';
import { formatRankLabel, summarizeTeamRank } from '#shared/ranks/rank-labels';

// The unknown rank in the first row shows no points although they are requested. An index of -3 is
// raised to the first realm, and an unknown tierId falls back to the index.
test.each([
  [undefined, { includePoints: true }, '筑基 IV'],
  [{ tierId: 'jindan', tierIndex: 9, division: 2, points: 35 }, { includePoints: true }, '金丹 II · 35胜点'],
  [{ tierIndex: 14 }, {}, '至尊'],
  [{ tierIndex: -3, division: 7 }, {}, '凡尘 7'],
  [{ tierId: 'nowhere', tierIndex: 4 }, {}, '元婴'],
  [{ placement: true, placementLeft: 3 }, { includePoints: true }, '定级赛 · 余3场'],
  [{ placement: true }, { compact: true }, '定级(0)'],
  [
    { tierId: 'lianqi', division: 2, points: 35 },
    { includePoints: true, locale: 'en-US' as const },
    'Qi Condensation II · 35 LP',
  ],
])('%j with %j reads %s', (rank, options, label) => {
  expect(formatRankLabel(rank, options)).toBe(label);
});

test('a team is shown by its first member past placement', () => {
  const placing = { rank: { placement: true, placementLeft: 2, stars: -1 } };
  const ranked = { rank: { tierId: 'dujie', division: 1 } };
  // The ranked member has no stars and gets the default of 2; below, the -1 of the placing member
  // is raised to 0.
  expect(summarizeTeamRank([{}, placing, ranked], { defaultStars: 2 })).toEqual({
    label: '渡劫 I',
    stars: 2,
  });
  expect(summarizeTeamRank([{}, placing], { defaultStars: 2 })).toEqual({ label: '定级(2)', stars: 0 });
  expect(summarizeTeamRank([{}], { defaultStars: 2 })).toEqual({ label: '定级中', stars: 0 });
});
