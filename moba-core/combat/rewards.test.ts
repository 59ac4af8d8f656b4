/*
 * Pins down the numbers for kill bounties, gold, experience, respawn delays and skill ranks. Most
 * cases call one function with plain values; the grants also change a unit made by `makeUnit`, and
 * their events are drained from an `EventBus`. Draining matters to the order, because a test reads
 * only what was emitted up to then.
 */
import { expect, it } from 'vitest';
import { respawnDelaySec } from '#core/combat/respawn-times';
import {
  computeKillBounty,
  grantGold,
  grantXp,
  levelGapXpFactor,
  shareMonsterXp,
  xpShareFactor,
} from '#core/combat/rewards';
import { canRankUpSkill } from '#core/combat/skill-ranks';
import { EventBus } from '#core/kernel/event-bus';
import { makeUnit } from '#core/testing/fixtures';

// First blood adds 100 even on top of a bounty of 1000, as the last row shows. A farm lead of 999
// changes nothing while 1000 adds 50, and a hero on a death streak is no shutdown even with a lead
// of 5000.
it.each([
  // Columns: kill streak, death streak, first blood, farm lead, bounty, shutdown.
  [0, 0, false, 0, 300, false],
  [0, 0, true, 0, 400, false],
  [3, 0, false, 0, 600, true],
  [12, 0, false, 0, 1000, true],
  [0, 2, false, 0, 220, false],
  [0, 9, false, 0, 100, false],
  [0, 0, false, 999, 300, false],
  [0, 0, false, 1000, 350, true],
  [0, 0, false, 2500, 400, true],
  [0, 0, false, 20000, 800, true],
  [5, 0, false, 5000, 1000, true],
  [0, 1, false, 5000, 274, false],
  [7, 0, true, 0, 1100, true],
])(
  'prices streaks %i and %i (first blood %s, farm lead %i) at %i',
  (kills, deaths, first, lead, bounty, isShutdown) => {
    expect(computeKillBounty(kills, deaths, first, lead)).toEqual({ bounty, isShutdown });
  },
);

it('grants gold with its multiplier and counts farm gold for heroes only', () => {
  const events = new EventBus();
  const hero = makeUnit();
  const minion = makeUnit({ kind: 'minion' });
  expect(grantGold(hero, 0, 'monster_kill', events)).toBe(0);
  // 100 × 1.8 = 180. The hero kill below adds 20 to the gold but not to the farm count, and
  // without a bus it emits nothing.
  expect(grantGold(hero, 100, 'monster_kill', events, 3, 0.1, 1.8)).toBe(180);
  grantGold(hero, 20, 'hero_kill');
  grantGold(minion, 50, 'monster_kill');
  expect(hero).toMatchObject({ gold: 200, totalGoldEarned: 200, customState: { _farmGoldSinceDeath: 180 } });
  expect(minion.customState).toEqual({});
  // Exactly one event: the grant of 0 must not emit any.
  expect(events.drain()).toMatchObject([{ type: 'Gold', tick: 3, amount: 180, reason: 'monster_kill' }]);
});

it('levels heroes up to 18, one event and one skill point for each level', () => {
  const events = new EventBus();
  const hero = makeUnit();
  expect(grantXp(hero, 1140, events)).toBe(3);
  expect(hero).toMatchObject({ level: 4, skillPoints: 3, xp: 1140 });
  expect(events.drain().map((event) => event.type === 'LevelUp' && event.level)).toEqual([2, 3, 4]);
  hero.customState.xpBonusMult = 1.5;
  // 100000 × 1.5 = 150000, added to 1140, gives 151140: experience from the grant that reaches
  // level 18 is kept whole, while a later grant gains no levels.
  grantXp(hero, 100000);
  expect(hero).toMatchObject({ level: 18, xp: 151140 });
  expect(grantXp(hero, 100)).toBe(0);
  expect(grantXp(makeUnit({ set: { alive: false } }), 5000)).toBe(0);
  expect(grantXp(makeUnit({ kind: 'summon' }), 5000)).toBe(0);
});

it('shares experience so that the team gets more in total, but each hero less', () => {
  expect([1, 2, 5, 7].map((count) => xpShareFactor(count) * count)).toEqual([1, 1.24, 1.9, 1.9]);
  // 1600 is still in range and 1601 is not. The far, dead and red heroes must not count as sharers
  // either, so two remain and each gets 200 × 1.24 / 2 = 124.
  const near = makeUnit({ x: 1600 });
  const far = makeUnit({ x: 1601 });
  const dead = makeUnit({ set: { alive: false } });
  const other = makeUnit({ x: -5 });
  shareMonsterXp([near, far, dead, other, makeUnit({ team: 'red' })], 'blue', 0, 0, 200);
  expect([near.xp, far.xp, dead.xp, other.xp]).toEqual([124, 0, 0, 124]);
});

it('lets heroes who are behind catch up', () => {
  expect(levelGapXpFactor(5, 5)).toBe(1);
  expect(levelGapXpFactor(5, 7)).toBeCloseTo(1.32, 12);
  // A gap of 17 levels gives 2 for the hero behind and, below, 0.3 for the hero ahead.
  expect(levelGapXpFactor(1, 18)).toBe(2);
  expect(levelGapXpFactor(7, 5)).toBeCloseTo(0.8, 12);
  expect(levelGapXpFactor(18, 1)).toBe(0.3);
});

it.each([
  [1, 0, 10],
  [18, 900, 52.5],
  [18, 1650, 68.25],
  [18, 2400, 84],
  [18, 9000, 84],
])('keeps a hero of level %i that dies at %i s dead for %f s', (level, timeSec, delay) => {
  expect(respawnDelaySec(level, timeSec, 90, 1.6)).toBeCloseTo(delay, 9);
  // With a limit of 30 the long delays are cut, but the 10 s of level 1 stay as they are.
  expect(respawnDelaySec(level, timeSec, 30, 1.6)).toBe(Math.min(30, delay));
});

it('opens skill ranks with the hero level', () => {
  // Lists the current ranks from which one more rank may be taken. Rank 5 is among the candidates
  // to show that slot 0 ends at five ranks, even at level 18.
  const ranksAt = (level: number, slot: number) =>
    [0, 1, 2, 3, 4, 5].filter((rank) => canRankUpSkill(level, slot, rank));
  expect([1, 2, 3, 9, 18].map((level) => ranksAt(level, 0).length)).toEqual([1, 1, 2, 5, 5]);
  expect([5, 6, 10, 11, 16].map((level) => ranksAt(level, 3).length)).toEqual([0, 1, 1, 2, 3]);
  expect(canRankUpSkill(18, 0, 1, 1)).toBe(false);
});
