/*
 * Plays orders of a support commander against a whole simulated match and checks the result, the
 * texts, and what each order costs. Before each test, a fresh match gets a blue hero who holds a
 * support item and stands at his fountain, so that his team's election appoints him and his orders
 * pass the base check. The tests then send commands through the `order` helper, which reads the
 * shared `match` and `hero` at the time of the call. Accepted orders are compared with their
 * notices; refused ones must leave essence, gold, revision and cooldowns as they were.
 */
import { beforeEach, describe, expect, test } from 'vitest';
import type { DoctrineCommand, DoctrineTeamState } from '#core/model/doctrine';
import type { Unit } from '#core/model/unit';
import { type Scenario, scenario } from '#core/testing/scenario';

let match: Scenario;
let hero: Unit;
let team: DoctrineTeamState;

beforeEach(() => {
  match = scenario({ map: 'real' });
  // At the fountain, the distance to the base is zero, well within the zone's radius of 2400. The
  // 1000 gold pays for an infusion of 150 and is the amount that refused orders must leave
  // untouched.
  hero = match.hero('blue', { ...match.world.map.fountain.blue, heroId: 'lyra', gold: 1000 });
  hero.name = '琴师';
  // The item alone makes him a candidate for commander, whatever role or profile the hero has.
  hero.inventory[0] = { itemId: 'i_sup1' } as never;
  team = match.world.minionDoctrine.teams.blue;
  // Confirms that the election has taken place; without it, every order below would be refused for
  // the wrong reason.
  expect(match.world.getMinionDoctrineSnapshot('blue')).toMatchObject({ supportName: '琴师' });
});

/**
 * Takes `unknown`, so that tests can send malformed commands that the compiler would reject.
 */
const order = (command: unknown) =>
  match.world.applyMinionDoctrineCommand(hero.playerId!, command as DoctrineCommand);
/**
 * The same counts as the default lane scheme; together with a cannon, they change nothing.
 */
const balanced = { melee: 2, ranged: 2, mage: 2 };
/**
 * A valid order: the counts add up to six, each is between one and four, and it differs from the
 * default. The refusals below each spoil one part of it.
 */
const scheme = {
  kind: 'save_lane',
  lane: 'top',
  composition: { melee: 1, ranged: 4, mage: 1 },
  specialUnit: 'warlord',
};

describe('orders that are followed', () => {
  test('cost essence or gold, and are told in the words of the system', () => {
    // Ten below the maximum of 600, so the infusion, worth 60, can add only 10.
    team.spiritEssence = 590;
    // The order matters: each command works on the essence and ranks that the previous one left.
    // The reset finds the two ranks of defense bought just before.
    const told = [
      order({ kind: 'infuse_gold' }),
      order({ kind: 'upgrade_unit', unitType: 'melee' }),
      order({ kind: 'invest_unit_stat', unitType: 'melee', stat: 'defense' }),
      order({ kind: 'invest_unit_stat', unitType: 'melee', stat: 'defense' }),
      order({ kind: 'reset_unit_stats', unitType: 'melee' }),
      order(scheme),
    ];
    expect(told).toEqual([
      { ok: true, lane: 'all', action: 'infuse_gold', summary: '辅助 琴师 消耗 150 金币注灵，补充 +10 灵力' },
      {
        ok: true,
        lane: 'all',
        action: 'upgrade_unit',
        summary: '辅助 琴师 消耗 80 灵力，将【玄铁盾仙】升阶至 Lv.2「灵兵」（下波生效）',
      },
      {
        ok: true,
        lane: 'all',
        action: 'invest_stat',
        summary: '辅助 琴师 消耗 35 灵力，为【玄铁盾仙】注入 防御 +1（当前 1 级）',
      },
      {
        ok: true,
        lane: 'all',
        action: 'invest_stat',
        summary: '辅助 琴师 消耗 35 灵力，为【玄铁盾仙】注入 防御 +1（当前 2 级）',
      },
      {
        ok: true,
        lane: 'all',
        action: 'reset_stats',
        summary: '辅助 琴师 重置了【玄铁盾仙】的灵性加点（返还 56 灵力）',
      },
      {
        ok: true,
        lane: 'top',
        action: 'save_lane',
        summary: '辅助 琴师 变更了上路出兵方案（盾×1 剑×4 法×1 + 破天战神），下一波出兵时生效！',
      },
    ]);
    // One infusion costs 150 of 1000 gold. The essence goes from 590 to 600, pays 80 for the tier
    // and 2 × 35 for the ranks, and gets back 80% of those 70, which is 56.
    expect([hero.gold, team.spiritEssence]).toEqual([850, 600 - 80 - 70 + 56]);
    match.ticks(1);
    const notices = match.eventsOf('MinionDoctrineUpdated');
    // Every accepted order sends one notice, in the same sequence and with the same text that the
    // commander got as his answer.
    expect(notices.map(({ summary }) => summary)).toEqual(told.map((result) => result.ok && result.summary));
    expect(notices[0]).toMatchObject({ team: 'blue', actorId: hero.id, lane: 'all', nextWaveSec: 65 });
  });
});

describe('orders that are refused', () => {
  // Each row holds a command, the expected reason, and optionally the team state that provokes it.
  // Names such as `constructor`, `toString` and `__proto__` exist on ordinary objects by
  // inheritance, so a plain lookup would find something. Some compositions add up to six and still
  // fail: 3 + 3 + 0 lacks a type, and 2.5 + 2 + 1.5 isn't whole. In 5 + 1 + 0, the excess of the
  // first type is found before the missing last one.
  const refusals: [unknown, string, Partial<DoctrineTeamState>?][] = [
    [{ kind: 'training_refill' }, 'training_only'],
    [{ kind: 'infuse_gold' }, 'infuse_cooldown', { goldInfuseReadyAt: 1 }],
    [{ kind: 'infuse_gold' }, 'essence_full', { spiritEssence: 600 }],
    [{ kind: 'upgrade_unit', unitType: 'constructor' }, 'invalid_unit_type'],
    [{ kind: 'upgrade_unit', unitType: 'mage' }, 'insufficient_essence', { spiritEssence: 79 }],
    [{ kind: 'invest_unit_stat', unitType: 'mage', stat: 'toString' }, 'invalid_stats'],
    [
      { kind: 'invest_unit_stat', unitType: 'mage', stat: 'regen' },
      'insufficient_essence',
      { spiritEssence: 34 },
    ],
    [{ kind: 'reset_unit_stats', unitType: 'mage' }, 'no_stats_to_reset'],
    [{ ...scheme, lane: '__proto__' }, 'invalid_lane'],
    [{ ...scheme, composition: undefined }, 'invalid_composition'],
    [{ ...scheme, composition: { melee: 3, ranged: 3, mage: 0 } }, 'min_1_per_row1_type'],
    [{ ...scheme, composition: { melee: 2.5, ranged: 2, mage: 1.5 } }, 'min_1_per_row1_type'],
    [{ ...scheme, composition: { melee: 5, ranged: 1, mage: 0 } }, 'invalid_count'],
    [{ ...scheme, composition: { melee: 2, ranged: 2, mage: 1 } }, 'total_must_be_6'],
    [{ ...scheme, specialUnit: 'melee' }, 'invalid_special_unit'],
    [{ ...scheme, composition: balanced, specialUnit: 'cannon' }, 'no_changes'],
    [{ kind: 'conquer' }, 'unknown_action'],
    [null, 'unknown_action'],
  ];
  test.each(refusals)('%j: %s', (command, reason, state = {}) => {
    Object.assign(team, state);
    // Read after the row's state is applied, so that the comparison shows only what the order
    // itself changed.
    const { revision, spiritEssence } = team;
    expect(order(command)).toEqual({ ok: false, reason });
    // A refused scheme must not start the lane's cooldown either.
    expect(team).toMatchObject({ revision, spiritEssence, laneSaveReadyAt: { top: 0 } });
    expect(hero.gold).toBe(1000);
  });

  test('ranks end at five, at the tier’s cap, and a lane’s scheme rests for five minutes', () => {
    team.spiritEssence = 600;
    const invest = (stat: string) => order({ kind: 'invest_unit_stat', unitType: 'ranged', stat });
    // Tier 1 allows six points. Five go into attack, whose sixth rank is refused by the limit of
    // the stat; one goes into health, and the next is refused by the limit of the tier.
    const reasons = ['attack', 'attack', 'attack', 'attack', 'attack', 'attack', 'health', 'health'].map(
      (stat) => {
        const result = invest(stat);
        return result.ok ? '' : result.reason;
      },
    );
    expect(reasons).toEqual(['', '', '', '', '', 'stat_rank_maxed', '', 'stat_points_exceed_tier_cap']);
    expect(order(scheme).ok).toBe(true);
    expect(order(scheme)).toEqual({ ok: false, reason: 'lane_scheme_cooldown' });
    expect(order({ ...scheme, lane: 'mid' }).ok).toBe(true);
    // The cooldown is 300 seconds, at 30 ticks per second.
    match.world.tick = 300 * 30;
    match.ticks(1);
    // The cooldown is checked before the comparison of schemes, so this other reason proves that
    // it has ended.
    expect(order(scheme)).toEqual({ ok: false, reason: 'no_changes' });
  });

  test('from anybody except the commander, or given outside the base', () => {
    const other = match.hero('blue', { ...match.world.map.fountain.blue });
    expect(match.world.applyMinionDoctrineCommand(other.playerId!, { kind: 'infuse_gold' })).toEqual({
      ok: false,
      reason: 'support_only',
    });
    // Just beyond the radius of 2400 around the fountain.
    hero.x += 2500;
    expect(order({ kind: 'infuse_gold' })).toEqual({ ok: false, reason: 'must_be_in_base' });
    expect(order({ kind: 'config_session', open: true })).toEqual({ ok: false, reason: 'must_be_in_base' });
    // Closing the session is accepted from anywhere, unlike opening it.
    expect(order({ kind: 'config_session', open: false })).toEqual({ ok: true });
    // A dead hero counts as being in the base, wherever he fell.
    hero.alive = false;
    expect(order({ kind: 'infuse_gold' }).ok).toBe(true);
  });
});

test('training begins with 400 essence, and refills it for nothing', () => {
  match = scenario({ map: 'real', modeId: 'training' });
  // Needs no position at the fountain, since the base check passes everywhere in training.
  hero = match.hero('blue', { heroId: 'lyra', gold: 1000 });
  hero.inventory[0] = { itemId: 'i_sup2' } as never;
  team = match.world.minionDoctrine.teams.blue;
  match.ticks(2);
  expect(team.spiritEssence).toBe(400);
  // The second infusion follows at once, which the cooldown would forbid in a normal match.
  // Together they bring 400 to 520, still short of the maximum, so neither is refused as full.
  expect(order({ kind: 'infuse_gold' }).ok && order({ kind: 'infuse_gold' }).ok).toBe(true);
  expect(order({ kind: 'training_refill' })).toMatchObject({ summary: '训练营已补满 600 灵力' });
  expect(team.spiritEssence).toBe(600);
});
