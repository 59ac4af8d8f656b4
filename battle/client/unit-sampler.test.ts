/*
 * Checks how buffered frames turn into the units, zones and walls that are shown. The
 * interpolation cases write two frames by hand and sample between them, so their expected numbers
 * can be worked out on paper. The real match is played first and then sampled once; its cases
 * compare that sample with the live world, which must not advance in the meantime. The last two
 * cases look at which records are reused.
 */
import { beforeAll, describe, expect, it } from 'vitest';
import { BattleClient } from '#battle/client/battle-client';
import { FeedTransport } from '#battle/client/testing/feed-transport';
import { MatchFeed } from '#battle/client/testing/match-feed';
import { StagedClient } from '#battle/client/testing/staged-client';
import { dist } from '#core/kernel/geometry';
import { TICK_DT } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import { PlayedMatch } from '#shared/testing/played-match';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { channelCastSkillId } from '#shared/wire/packed-status';
import { EntityKind, WireCcFlags } from '#shared/wire/wire-enums';

describe('between two frames', () => {
  /** Shows a unit between two states that are one tick apart. */
  function blend(from: object, to: object, share = 0.5): InterpolatedUnit {
    const staged = new StagedClient();
    const { client } = staged;
    staged.frame({ tick: 1, units: [{ id: 1, ...from }] });
    staged.frame({ tick: 2, units: [{ id: 1, ...to }] });
    // Frame 1 lies at one tick and frame 2 at two, so a share of 0.75 samples at 1.75 ticks,
    // independent of the client's clock.
    return client.sampler.sample(client.buffer, (1 + share) * TICK_DT * 1000, client)[0]!;
  }

  it.each([
    [6.2, 0.2],
    [0.2, 6.2],
  ])('a unit moves evenly and turns the shorter way, from %d to %d', (from, to) => {
    const unit = blend({ x: 300, y: 600, z: 0, facing: from }, { x: 312, y: 588, z: 40, facing: to }, 0.75);
    // Three quarters of the way: 300 + 12 × 0.75 = 309, and likewise 591 and 30. The speed does
    // not depend on the share: 12 units in one tick are 360 a second at 30 ticks a second.
    expect(unit).toMatchObject({ x: 309, y: 591, z: 30 });
    expect([unit.vx, unit.vy]).toEqual([360, -360]);
    // From 6.2 to 0.2 the shorter way is about 0.28, which leaves 0.07 to go and a cosine above
    // 0.99. The longer way would leave 1.5. A cosine also ignores whole turns.
    expect(Math.cos(unit.facing - to)).toBeGreaterThan(0.99);
  });

  it.each([
    ['a teleport', { x: 300 }, { x: 1300 }],
    ['a revival', { x: 300, alive: false }, { x: 400, alive: true }],
  ])('%s has no values in between', (_, from, to) => {
    // The teleport covers 1000, more than the sampler's limit of 600. The revival covers only 100,
    // so there the change of `alive` prevents the blending. The earlier position holds until the
    // moment reaches the later frame.
    expect(blend(from, to, 0.9)).toMatchObject({ x: 300, vx: 0 });
    expect(blend(from, to, 1)).toMatchObject({ x: to.x });
  });

  it('the remaining time of a channel decreases evenly', () => {
    const castSkillId = channelCastSkillId('recall', 8);
    // Both frames say 6.0 seconds, so the missing 0.02 can only come from the moment of the
    // sample: 0.6 of a tick at 30 ticks a second.
    const unit = blend({ castSkillId, castRemainDeci: 60 }, { castSkillId, castRemainDeci: 60 }, 0.6);
    expect(unit).toMatchObject({ channelKind: 'recall', castMaxSec: 8 });
    expect(unit.castRemainSec).toBeCloseTo(5.98);
  });
});

describe('a real match', () => {
  const match = new PlayedMatch({ seed: 11 });
  const { world } = match;
  const [hero] = world.heroes;
  let client: BattleClient;
  const shown = new Map<Unit, InterpolatedUnit>();

  beforeAll(async () => {
    for (let tick = 0; tick < 3600; tick++) {
      match.step();
      // Discards the events of the match so far, so that the feed's first frame does not have to
      // convert them.
      world.drainEvents();
    }
    for (let count = 1; count <= 9; count++) {
      const ward = world.placeWard(hero!, 'farsight', hero!.x, hero!.y, 60);
      // Only the first of the nine is disabled, so that both values of `wardDisabled` can be
      // compared below.
      ward!.wardData!.disabled = count === 1;
    }
    const feed = new MatchFeed(world, hero!);
    const transport = new FeedTransport(feed, 'offline_core');
    client = new BattleClient(transport, { now: () => 0 });
    await client.connect();
    const units = client.sampleInterpolatedUnits();
    for (const unit of units) shown.set(world.getUnit(unit.id)!, unit);
  });

  it('shows every unit that the team sees, where and as it is', () => {
    const seen = world.units.filter((unit) => unit.alive && unit.team === 'blue');
    expect(seen.length).toBeGreaterThan(20);
    for (const unit of seen) expect(shown.has(unit), unit.name).toBe(true);
    for (const [unit, view] of shown) {
      expect(dist(unit.x, unit.y, view.x, view.y)).toBeLessThan(1);
      expect(view).toMatchObject({ kind: unit.kind, team: unit.team, alive: unit.alive, visible: true });
      expect(view.hp).toBe(Math.round(unit.hp));
      expect(view.name).not.toBe('');
    }
  });

  it('includes values that only one kind of unit has', () => {
    const kinds = new Set<string>();
    for (const [unit, view] of shown) {
      kinds.add(unit.kind);
      if (unit.kind === 'hero') {
        const { heroId, level, cs } = unit;
        expect(view).toMatchObject({ heroId, level, cs, formId: unit.form, resourceType: unit.resourceType });
        expect(view.spells).toEqual(unit.spells?.map(({ spellId }) => spellId));
      } else expect(view).toMatchObject({ heroId: undefined, heroDetail: undefined });
      const { turretData, monsterData, wardData } = unit;
      if (wardData) {
        expect(view).toMatchObject({ wardKind: wardData.kind, wardDisabled: wardData.disabled, maxMp: 0 });
        expect(view.ccFlags & WireCcFlags.DISARM).toBe(0);
      }
      if (turretData) {
        expect(view).toMatchObject({
          turretTier: turretData.tier,
          turretPlates: turretData.platesRemaining ?? 0,
          turretTargetId: turretData.currentTargetId ?? 0,
          turretInvulnerable: !unit.selectable,
          maxMp: 0,
        });
      }
      if (monsterData) {
        expect(view).toMatchObject({
          isEpic: monsterData.isEpic === true,
          monsterLeashRadius: monsterData.leashRadius,
          monsterEngaged: monsterData.aggroTargetId != null,
          monsterResetting: monsterData.resetting,
          resourceType: 'none',
        });
      }
    }
    // Without this, the checks above would also pass if such a unit were never shown.
    for (const kind of ['hero', 'minion', 'turret', 'inhibitor', 'nexus', 'ward'])
      expect(kinds).toContain(kind);
  });

  it("includes more about the player's hero than about others", () => {
    const own = shown.get(hero!)!;
    expect(own.heroDetail).toMatchObject({ level: hero!.level, gold: Math.round(hero!.gold), wardCount: 7 });
    expect(own.attackRange).toBe(Math.round(hero!.stats.range));
    for (const [unit, { heroDetail }] of shown) if (unit !== hero) expect(heroDetail).toBeUndefined();
  });
});

it('keeps areas and walls apart from the units, and shows them for as long as they last', () => {
  const staged = new StagedClient();
  const zone = { id: 55001, kind: EntityKind.Zone, subType: 7, ownerId: 1, hp: 400, mp: 25, maxMp: 60 };
  const wall = { id: 60001, kind: EntityKind.Wall, ownerId: 1, hp: 300, maxHp: 80, mp: 30, maxMp: 35 };
  staged.frame({ tick: 1, units: [{ id: 1 }, zone, wall] });
  expect(staged.show().map(({ id }) => id)).toEqual([1]);
  // A zone carries its radius in `hp` and tenths of a second in `mp` and `maxMp`: 25 becomes 2.5
  // and 60 becomes 6. A ring has its inner radius in `hp` and its thickness in `maxHp`.
  const [first] = staged.client.getZones();
  expect(first).toMatchObject({ subType: 7, radius: 400, remainSec: 2.5, maxSec: 6 });
  expect(staged.client.getWalls()).toMatchObject([{ shape: 'ring', innerRadius: 300, thickness: 80 }]);

  staged.frame({ tick: 2, units: [{ id: 1 }, { ...zone, x: 30, mp: 24 }] });
  // Receiving a frame does not change the record yet; showing it does, and in the same object, as
  // the next checks require.
  expect(first).toMatchObject({ remainSec: 2.5 });
  staged.show(0.2);
  expect(staged.client.getZones()[0]).toBe(first);
  expect(first).toMatchObject({ x: 30, remainSec: 2.4 });
  expect(staged.client.getWalls()).toEqual([]);
});

it('leaves the records of the last samples untouched', () => {
  const staged = new StagedClient();
  staged.frame({ tick: 1, units: [{ id: 1, x: 30 }] });
  const [held] = staged.show();
  staged.frame({ tick: 2, forceFull: true, units: [{ id: 1, x: 60 }] });
  staged.frame({ tick: 40, forceFull: true, units: [{ id: 1, x: 90 }] });
  // Unlike the zone above, the unit comes in another record this time, so the held one keeps 30.
  // The frame with 60 is skipped, as both newer frames arrived before this sample.
  const [next] = staged.show();
  expect([held?.x, next?.x]).toEqual([30, 90]);
  expect(staged.client.getLastInterpolatedUnit(1)).toBe(next);
});
