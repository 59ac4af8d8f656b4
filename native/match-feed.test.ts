/*
 * Feeds hand-made wire events into `MatchFeed` and checks what it keeps: names of killers, counts
 * by side, limits and expiry. `feedAt` supplies a stub client with a few known units and a clock
 * that the test can move. Its `report` wraps an event in a record and hands it to the feed's
 * listener.
 */
import { expect, test } from 'vitest';
import type { BattleClient } from '#battle/client/battle-client';
import { blankUnit } from '#battle/client/entity-view';
import { MatchFeed } from '#native/match-feed';
import { UnitVisuals } from '#native/unit-visuals';
import type { WireEvent } from '#shared/wire/event-record';
import { KillFlags, ObjectiveKind, WireEventType, WireTeam } from '#shared/wire/wire-enums';

const { Cast, Damage, Kill, TowerDestroy, ObjectiveKill, Ping } = WireEventType;

/** Hero 1 and turret 3 are visible. Hero 2 is not, but earlier events have named it. */
function feedAt(now: { sec: number }) {
  const shown = { ...blankUnit(1), kind: 'hero' as const, team: 'blue' as const, name: '云', heroId: 'lyra' };
  const hidden = { name: '影', heroId: 'kazim', team: 'red' };
  const turret = { ...blankUnit(3), kind: 'turret' as const, team: 'red' as const, name: '防御塔' };
  const client = {
    getLastInterpolatedUnit: (id: number) => [shown, turret].find((unit) => unit.id === id),
    roster: { get: (id: number) => (id === 2 ? hidden : undefined) },
    // Reads the object at each call, so a test moves match time by changing `now.sec`.
    getMatchTimeSec: () => now.sec,
    getViewerTeam: () => 'blue',
  };
  // The cast is needed because the stub has just the members that the feed calls here.
  const feed = new MatchFeed(client as unknown as BattleClient, new UnitVisuals());
  const report = (event: WireEvent) => feed.recordHostFeedEvent({ eventSeq: 1, tick: 1, event });
  return { feed, report };
}

const kill = { type: Kill, victimId: 1, killerId: 2, multiKill: 2, streak: 2, x: 0, y: 0 };
const tower = { type: TowerDestroy, towerId: 9, killerId: 1, lane: 0, x: 0, y: 0 };
/**
 * Killer 0 matches neither a unit nor the roster, so the entry names the side instead.
 */
const objective = { type: ObjectiveKill, killerId: 0, subKind: 0, x: 0, y: 0 };

test('the feed names killers in the fog, and counts turrets and dragons but no inhibitors', () => {
  const { feed, report } = feedAt({ sec: 100 });
  report({ ...kill, flags: KillFlags.FIRST_BLOOD });
  report({ ...tower, team: WireTeam.Red, tier: 1 });
  // An inhibitor: it adds neither a count nor an entry, so `towers.blue` stays 1.
  report({ ...tower, team: WireTeam.Red, tier: 4 });
  report({ ...objective, team: WireTeam.Red, objectiveKind: ObjectiveKind.ElderDragon });
  // The crab leaves no entry either: six reports give four rows.
  report({ ...objective, team: WireTeam.Red, objectiveKind: ObjectiveKind.Crab });
  report({ ...objective, team: WireTeam.Blue, objectiveKind: ObjectiveKind.Baron });
  expect(feed.killFeed).toMatchObject([
    {
      kind: 'kill',
      killerName: '影',
      killerHeroId: 'kazim',
      victimName: '云',
      multiKill: 2,
      firstBlood: true,
    },
    { kind: 'tower', killerName: '云', killerTeam: 'blue', victimName: '妖盟防御塔', victimTeam: 'red' },
    { kind: 'dragon', killerName: '妖盟', killerTeam: 'red', victimName: '苍龙灵兽' },
    { kind: 'baron', killerName: '天庭', killerTeam: 'blue', victimName: '混沌魔尊', victimTeam: 'neutral' },
  ]);
  expect([feed.towers, feed.dragons]).toEqual([
    { blue: 1, red: 0 },
    { blue: 0, red: 1 },
  ]);
});

test('the feed names the turret to which a hero fell in sight', () => {
  const { feed, report } = feedAt({ sec: 100 });
  report({ type: Damage, targetId: 1, sourceId: 3, amount: 900, damageType: 0, flags: 0 });
  // Neither kill names a killer. The first falls back to the last striker, turret 3; the second
  // has a hidden victim, so the striker is not used and the general name appears.
  for (const flags of [KillFlags.EXECUTED, KillFlags.EXECUTED | KillFlags.VICTIM_HIDDEN])
    report({ ...kill, killerId: 0, flags });
  expect(feed.killFeed.map(({ killerName }) => killerName)).toEqual(['防御塔', '仙兵']);
});

test('what is shown for a while goes by match time, and there is never too much of it', () => {
  const now = { sec: 50 };
  const { feed, report } = feedAt(now);
  // Seven kills numbered 1 to 7 against a limit of six: the first is pushed out.
  for (let count = 0; count < 7; count++) report({ ...kill, multiKill: count + 1, flags: 0 });
  expect(feed.killFeed.map(({ multiKill }) => multiKill)).toEqual([2, 3, 4, 5, 6, 7]);
  // Twelve pings, of which the ten newest remain.
  for (let x = 0; x < 120; x += 10)
    report({ type: Ping, senderId: 2, pingType: 3, flags: 0, x, y: 0, targetId: 0 });
  expect(feed.pings).toHaveLength(10);
  feed.addPing({ x: 110.4, y: 0, pingType: 3 }, 'blue');
  expect(feed.pings).toHaveLength(10);
  // A hit on a unit that is not visible has no visible effect.
  for (const targetId of [1, 2])
    report({ type: Damage, targetId, sourceId: 0, amount: 5, damageType: 0, flags: 0 });
  report({ type: Cast, casterId: 1, skillId: 4, slot: 3, x: 70, y: 80, angle: 0 });
  expect(feed.effects).toEqual([
    [0, 0, 50, 82, 'red'],
    [70, 80, 50, 355, 'blue'],
  ]);
  // All entries date from second 50. At 50.4 the limit for effects is 49.95 and they stay; at 50.5
  // it is 50.05 and they go. Pings last until 53.6 and kills until 59.
  for (const [sec, counts] of [
    [50.4, [6, 10, 2]],
    [50.5, [6, 10, 0]],
    [54, [6, 0, 0]],
    [59.5, [0, 0, 0]],
  ] as const) {
    now.sec = sec;
    feed.prune();
    expect([feed.killFeed.length, feed.pings.length, feed.effects.length]).toEqual(counts);
  }
});
