/*
 * Pins the one-line notes word for word, in Chinese, and the choice between the two daily-limit
 * texts.
 */
import { expect, test } from 'vitest';
import type { RankMove } from '#shared/matchmaking/rank-record';
import { rankNote } from './rank-news';

/**
 * Division 4 has to be the entry division of this tier in the ranked config, or the first case
 * would read as a plain promotion.
 */
const jindan = (division: number): RankMove['rank'] => ({ tierId: 'jindan', tierIndex: 3, division });
const series = { active: true, wins: 1, losses: 0, helperReady: false };

test.each<[Parameters<typeof rankNote>[0], string | undefined]>([
  [{ lpDelta: 0, rankMove: { event: 'promoted', rank: jindan(4) } }, '突破境界 · 金丹 IV'],
  [{ lpDelta: 20, rankMove: { event: 'promoted', rank: jindan(3) } }, '晋级 · 金丹 III +20 LP'],
  [
    { lpDelta: 0, rankMove: { rank: { ...jindan(1), promo: series } } },
    '晋级赛 1–\u20600，先胜 2 场 · 金丹 I',
  ],
  // A newer server may know more than this page.
  [{ lpDelta: -9, rankMove: { event: 'eclipse' as 'placed', rank: jindan(1) } }, '金丹 I -9 LP'],
  [{ lpDelta: 20 }, undefined],
])('%o reads %s', (ranked, note) => {
  // An empty list of players will do, because none of these cases sets givesNoPoints, the one path
  // that reads it.
  expect(rankNote(ranked, [])).toBe(note);
});

test('what gives no more points today is bots or newcomers', () => {
  const read = (isBot: boolean) => {
    const players = [
      { isMe: true, isBot: false },
      { isMe: false, isBot },
    ];
    // The note also carries the rank, so only a telling word of the limit text is compared.
    return rankNote({ givesNoPoints: true, rankMove: { rank: jindan(1) } }, players);
  };
  expect([read(true), read(false)]).toEqual([
    expect.stringContaining('人机'),
    expect.stringContaining('新人'),
  ]);
});
