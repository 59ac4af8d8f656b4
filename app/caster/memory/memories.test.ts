/*
 * Exercises the casters' three memories with the Chinese script, so the expected texts are
 * Chinese. Each test starts with a fresh memory and passes match seconds by hand, which makes the
 * order of calls within a test part of the case: what an earlier call stored decides what a later
 * one returns.
 */
import { expect, test } from 'vitest';
import { DiscourseMemory } from '#app/caster/memory/discourse-memory';
import { KillLedger } from '#app/caster/memory/kill-ledger';
import { type NarrativeKill, NarrativeMemory } from '#app/caster/memory/narrative-memory';
import { CASTER_SCRIPT } from '#app/caster/script/zh/caster-script';

test('all lines of a pool are used before any is repeated, and never one twice in a row', () => {
  const discourse = new DiscourseMemory(CASTER_SCRIPT);
  const draws = Array.from({ length: 30 }, (_, seed) => discourse.pick('pool', ['甲', '乙', '丙'], seed));
  // With three lines in the pool, each block of three draws must hold three different ones.
  for (let at = 0; at < draws.length; at += 3) expect(new Set(draws.slice(at, at + 3)).size).toBe(3);
  // Catches repeats across the border of two blocks, such as draws 2 and 3, which the check above
  // cannot see.
  expect(draws.filter((draw, at) => draw === draws[at - 1])).toEqual([]);
});

test('teammates are not mentioned in a duel, as long as there is something else to say', () => {
  const discourse = new DiscourseMemory(CASTER_SCRIPT);
  discourse.missing = ['mates'];
  const lines = ['贴着队友站', '别漏身位'];
  const exchanges = lines.map((text) => ({ turns: [{ text }] }));
  // Several seeds are tried, so that the second line cannot win by a lucky draw.
  for (let seed = 0; seed < 4; seed++) {
    expect(discourse.pick('lines', lines, seed)).toBe(lines[1]);
    expect(discourse.pick('exchanges', exchanges, seed)).toBe(exchanges[1]);
  }
  // The line about teammates is the whole pool here, so it is drawn after all.
  expect(discourse.pick('only', lines.slice(0, 1))).toBe(lines[0]);
});

test('a pair of heroes has its line once, in either order', () => {
  const discourse = new DiscourseMemory(CASTER_SCRIPT);
  expect(discourse.consumePairFlavor('vagner', 'lyra')).toContain('瓦格纳');
  expect(discourse.consumePairFlavor('lyra', 'vagner')).toBeNull();
});

test('kills are remembered as revenge, as rivalries and as predictions that come true', () => {
  const narrative = new NarrativeMemory(CASTER_SCRIPT);
  const tell = (matchSec: number, more: Partial<NarrativeKill> = {}) =>
    narrative.recordKill(
      {
        matchSec,
        killerId: 1,
        victimId: 2,
        killerTeam: 'blue',
        killerName: '甲',
        victimName: '乙',
        zone: '中路',
        ...more,
      },
      new DiscourseMemory(CASTER_SCRIPT),
    );
  const answer = { killerId: 3, victimId: 4, killerTeam: 'red' } as const;
  // Both warnings name hero 2 but differ in topic, so they are stored side by side.
  for (const topic of ['no_flash', 'unspent_gold'])
    narrative.setCallout({ topic, heroId: 2, casterId: 'moyuan', madeAtSec: 90 });
  expect(tell(100)).toMatchObject({
    nemesisLine: null,
    calloutReply: { text: expect.stringContaining('墨渊') },
  });
  // Blue killed at 100, so red's answer at 105 comes after 5 seconds and counts, while the one at
  // 107 comes after 7, beyond the limit of 6.5.
  expect([tell(105, answer).isQuickTrade, tell(107, answer).isQuickTrade]).toEqual([true, false]);
  expect(tell(130)).toMatchObject({
    nemesisCount: 2,
    nemesisLine: expect.stringContaining('2'),
    calloutReply: null,
  });
});

// Blue at 100 and red at 120 make the trade; blue's next objective at 130 gets no second line.
test('objectives taken by both teams count as a trade, but not every time', () => {
  const ledger = new KillLedger(CASTER_SCRIPT);
  expect([
    ledger.recordAndDetectResourceTrade(100, 'blue', '拿龙'),
    ledger.recordAndDetectResourceTrade(120, 'red', '推塔'),
    ledger.recordAndDetectResourceTrade(130, 'blue', '推塔'),
  ]).toEqual([undefined, '拿龙，另一边推塔', undefined]);
});
