/*
 * Checks how snapshots of heroes are merged with records from a server or host into result rows,
 * and how awards, kill counts and the order of a team follow. Most cases go through rowsOf, which
 * completes partial heroes and uses their index as the unit id. With the default localHeroId of 0,
 * the first hero is therefore the player.
 */
import { expect, test } from 'vitest';
import {
  arrangeTeams,
  buildMatchResultRows,
  killScore,
  type MatchFacts,
} from '#app/battle/results/match-rows';
import { blankUnit } from '#battle/client/entity-view';
import { getItemByNumericId } from '#core/catalogs/item-catalog';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

function rowsOf(
  heroes: Partial<InterpolatedUnit>[],
  facts: Partial<MatchFacts> = {},
  modeId = 'classic_5v5',
  localHeroId = 0,
) {
  // The given hero is spread last, so its fields replace both the blank unit and the defaults.
  const rosterHeroes = heroes.map(
    (hero, id): InterpolatedUnit => ({ ...blankUnit(id), heroId: 'lyra', team: 'blue', ...hero }),
  );
  // The facts also come last, so a test can replace the winner.
  return buildMatchResultRows({
    winner: 'blue',
    hud: { modeId, localHeroId, rosterHeroes, units: [] },
    ...facts,
  });
}

test('without awards from a server, the best rated players get them; a training match has none', () => {
  const heroes: Partial<InterpolatedUnit>[] = [
    {},
    { kills: 9 },
    { team: 'red' },
    { team: 'red', kills: 20, name: '演武木桩' },
  ];
  const rows = rowsOf(heroes);
  expect(rows.map(({ isMvp, isSvp }) => (isMvp ? 'mvp' : isSvp ? 'svp' : ''))).toEqual([
    '',
    'mvp',
    'svp',
    '',
  ]);
  // Nine kills reach the limit of eight for the second title. The title for the role would be
  // third and is cut off.
  expect(rows[1]!.accolades).toEqual(['全场最佳', '超神输出']);
  // Named as a training dummy, this hero gets no estimate, which would be at least 3500. It also
  // loses the award to unit 2 despite its 20 kills.
  expect(rows[3]!.heroDamage).toBe(0);
  expect(rowsOf(heroes, {}, 'training')[1]).toMatchObject({ isMvp: false, accolades: [], heroDamage: 0 });
});

test('with several equal heroes, each row from the server is used once, and the player is never mistaken for a bot', () => {
  const twin = { team: 'blue', heroId: 'lyra' } as const;
  const settlement = [
    { ...twin, isBot: true, playerId: 'bot_1', mvp: 'mvp' as const },
    { ...twin, playerId: 'r_7', goldEarned: 150 },
  ];
  // The player skips the bot's row although it comes first, and the other hero gets what is left.
  // The award from the server outweighs the nine kills.
  expect(rowsOf([{ kills: 9 }, {}], { settlement })).toMatchObject([
    { roleId: '7', isBot: false, isMvp: false, goldEarned: 150 },
    { likeTargetId: 'bot_1', isBot: true, isMvp: true },
  ]);
  const detail = [
    { ...twin, heroDamage: 1 },
    { ...twin, isMe: true, heroDamage: 2 },
  ];
  expect(rowsOf([{}, {}], { detail }).map(({ heroDamage }) => heroDamage)).toEqual([2, 1]);
});

test('among clones, everyone gets the figures and rewards of the own seat, in whatever order the seats come', () => {
  const twin = { team: 'blue', heroId: 'lyra' } as const;
  const seats = [
    { ...twin, playerName: 'Mei', playerId: 'r_7', isMe: true, heroDamage: 7, goldEarned: 150 },
    { ...twin, playerName: 'Lan', playerId: 'r_8', isMe: false, heroDamage: 8, goldEarned: 90 },
  ];
  const heroes = [{ name: 'Lan' }, { name: 'Mei' }];
  // Without isMe, only the names can match the seats to the heroes, who are listed in the opposite
  // order.
  const settlement = seats.map(({ isMe, heroDamage, ...seat }) => seat);
  for (const facts of [{ detail: seats }, { settlement }, { detail: seats, settlement }]) {
    const rows = rowsOf(heroes, facts, 'clone', 1);
    expect(rows.map(({ roleId, goldEarned }) => [roleId, goldEarned])).toEqual([
      ['8', 90],
      ['7', 150],
    ]);
  }
});

test("a team's kills are the server's count once it is known", () => {
  const hud = { blueKills: 0, redKills: 1 };
  const counted = [{ team: 'red', kills: 2 } as const, { team: 'red', kills: 1 } as const];
  // Once there is a count, blue has 0 because no row of it is listed, and red has 2 + 1 = 3
  // instead of 1.
  expect([killScore(hud, undefined), killScore(hud, counted)]).toEqual([hud, { blueKills: 0, redKills: 3 }]);
});

test('numbers counted by the host of a match have priority over all estimates', () => {
  const score = { level: 1, kills: 10, deaths: 0, assists: 0, cs: 0, gold: 500, items: [] };
  // The zero for damageTaken must survive as a counted value. The gold of 500 replaces an estimate
  // of 2800 + 320 * 10 = 6000.
  const scores = [{ ...score, unitId: 0, heroDamage: 12, damageTaken: 0, buildingDamage: 0 }];
  // The hero has not been visible since before its kills.
  expect(rowsOf([{ kills: 0 }], { scores, winner: 'red' })).toMatchObject([
    { kills: 10, rating: 9, gold: 500, heroDamage: 12, damageTaken: 0, isDamageEstimated: false },
  ]);
});

test('the result of a watched match shows the gold that its viewer has seen', () => {
  const heroes = [{ gold: 900 }, { gold: 400, team: 'red' as const }];
  // No hero has the id -1, so the match counts as watched. An estimate would be at least 2800 for
  // both.
  expect(rowsOf(heroes, {}, 'classic_5v5', -1).map(({ gold }) => gold)).toEqual([900, 400]);
});

test('a hero known only from snapshots shows its items without gaps, then the ward', () => {
  const items = [2, 0, 0, 0, 0, 0, 104];
  expect(rowsOf([{ items }])[0]!.itemIds).toEqual([2, 104].map((id) => getItemByNumericId(id)!.id));
});

test('the player stands in the middle of five, however large the team', () => {
  // Unit 0 is the player. Units 1 to 4 remain after the cut to four teammates, and the player is
  // inserted after the second.
  const { showcaseOrder } = arrangeTeams(rowsOf(Array(10).fill({})), 'blue');
  expect(showcaseOrder.map(({ unitId }) => unitId)).toEqual([1, 2, 0, 3, 4]);
});
