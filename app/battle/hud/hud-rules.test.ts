/*
 * Checks the rules behind the numbers and states of the HUD without rendering it. Most cases pass
 * small hand-made snapshots to pure functions, with casts where only a few fields matter. The
 * turret case instead runs a simulated world and compares the estimate with the stats that the
 * simulation worked out itself. Layout cases use the default desktop profile, so a change of its
 * defaults can shift their expected numbers.
 */
import { expect, test } from 'vitest';
import { skillSlotState } from '#app/battle/hud/action-bar/slot-states';
import {
  estimateScoreboardStats,
  estimateTotalExperience,
  turretStats,
} from '#app/battle/hud/hero-estimates';
import {
  formatCompactGold,
  formatCooldownText,
  formatMatchClock,
  hasHumanTeammate,
} from '#app/battle/hud/hud-texts';
import { fitHud } from '#app/battle/hud/layout-fit';
import { MapSquare } from '#app/battle/hud/minimap/map-square';
import { boardOf, effectiveSummonerSpells, identityOf } from '#app/battle/hud/scoreboard/scoreboard-rows';
import { blankUnit } from '#battle/client/entity-view';
import { ALLY_BOT_NAMES, ONLINE_BOT_NAMES } from '#battle/host/bot-names';
import { getItemNumericId } from '#core/catalogs/item-catalog';
import { TICKS_PER_SECOND } from '#core/model/basics';
import { scenario } from '#core/testing/scenario';
import { createHudLayoutProfile } from '#shared/hud/hud-layout-profile';
import type { HudSnapshot } from '#shared/view/hud-snapshot';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { decodeStructureStatus, encodeStructureStatus, STRUCTURE_MAX_MP } from '#shared/wire/packed-status';

test('times and sums are rounded as a player expects', () => {
  // Remaining time is rounded up, so 59.2 seconds already read as a full minute, and negative time
  // shows as zero.
  expect([59.2, -4, 6000].map(formatMatchClock)).toEqual(['01:00', '00:00', '100:00']);
  // The threshold is tested before rounding: 9999.6 is still below 10,000 and therefore becomes
  // 10000 without the k.
  expect([9999.6, 10_000, 15_360].map(formatCompactGold)).toEqual(['10000', '10.0k', '15.4k']);
  // Decimals appear only below 5 seconds, which is why exactly 5 has none even when they are asked
  // for.
  expect([
    formatCooldownText(3.46, true),
    formatCooldownText(3.46, false),
    formatCooldownText(5, true),
  ]).toEqual(['3.5', '4', '5']);
});

test('the scoreboard tells a team only of its own ultimates', () => {
  const hero = { ...blankUnit(1), kind: 'hero', level: 6, alive: true } as const;
  const rosterHeroes = [{ team: 'blue' }, { team: 'blue', lacksUltimate: true }, { team: 'red' }].map(
    (one) => ({ ...hero, ...one }) as InterpolatedUnit,
  );
  const board = boardOf({ rosterHeroes, units: [], viewerTeam: 'blue' } as unknown as HudSnapshot);
  // The enemy's entry must be undefined and not false, because false would claim that the ultimate
  // is not ready.
  expect(rosterHeroes.map((unit) => identityOf(unit, board).ultimate)).toEqual([true, false, undefined]);
});

test('bots are no company: there is nobody to talk to, and no vote about a surrender', () => {
  const mate = (id: number, name: string) => ({ ...blankUnit(id), kind: 'hero', heroId: 'kazar', name });
  // The own hero has a human name too, so it would count as company if it were not left out by its
  // id. That both bots share id 2 doesn't matter here.
  const team = [
    mate(1, 'Me'),
    ...[ALLY_BOT_NAMES[0]!, ONLINE_BOT_NAMES.blue[1]!].map((name) => mate(2, name)),
  ];
  const { team: viewerTeam } = team[0]!;
  const hud = (units: object[]) => ({ units, viewerTeam, localHeroId: 1 }) as HudSnapshot;
  expect(hasHumanTeammate(hud(team))).toBe(false);
  expect(hasHumanTeammate(hud([...team, mate(3, 'Mei')]))).toBe(true);
});

// The minimap takes the smallest of its chosen size, a cap by window width and 28% of the height,
// which counts as at least 150. So 413 px of height give 150, 720 give 202, and at 1920 × 1080 the
// medium size of 230 is the limit.
test.each([
  [800, 600, 168],
  [853, 413, 150],
  [1024, 600, 168],
  [1280, 720, 202],
  [1920, 1080, 230],
])('at %i × %i the action bar ends before the minimap', (width, height, minimapPx) => {
  const { widgets } = createHudLayoutProfile('pc');
  const fit = fitHud({ width, height, widgets, minimapSize: 'medium' });
  expect(fit.minimapPx).toBe(minimapPx);
  // 972 is the unscaled width of skills and bag together. The left side is the right edge of the
  // centred bar after its shift, which must leave more than 16 px before the minimap.
  expect((width + 972 * fit.barScale) / 2 + fit.barShiftPx).toBeLessThan(width - minimapPx - 16);
});

// In the last case, half the width less a reserve of 246 leaves 394 px for half of the 972 px bar,
// a factor of about 0.81. It limits the skills, while the bag at 0.7 already fits.
test.each([
  [1920, [1.2, 0.8], [1.2, 0.8]],
  [1920, [0.8, 1.2], [0.8, 1.2]],
  [1280, [1.5, 0.7], [0.81, 0.7]],
])('at a width of %i, skills and bag of the sizes %j get %j', (width, [skills, bag], shown) => {
  const { widgets } = createHudLayoutProfile('pc');
  widgets.skillbar.scale = skills!;
  widgets.itembar.scale = bag!;
  const { barScale, bagScale } = fitHud({ width, height: 1080, widgets, minimapSize: 'medium' });
  // The bag's scale is relative to that of the skills, so the product gives its real size.
  expect([barScale, barScale * bagScale]).toEqual(shown.map((scale) => expect.closeTo(scale)));
});

test('a skill lights up only while it can be cast', () => {
  const self = { heroId: 'lyra', level: 6, mp: 100, skillLevels: [1], skillCosts: [60], cooldownsSec: [0] };
  const isLit = (changes: object) =>
    skillSlotState({ skillMaxCooldownsSec: [], skillPoints: 0, ...self, ...changes } as never, 0).isAvailable;
  const cooling = { cooldownsSec: [3] };
  // In order: ready, not learned, one mana short, cooling down, and cooling down with a recast
  // still open, which lights the skill again.
  const states = [{}, { skillLevels: [0] }, { mp: 59 }, cooling, { ...cooling, recastRemainSec: [2] }];
  expect(states.map(isLit)).toEqual([true, false, false, false, true]);
});

test('a single lane fills the middle half of the minimap', () => {
  const lane = new MapSquare({ variant: 'aram', width: 12_000, height: 3000 });
  // The lane fills v from 0.25 to 0.75. Points above and below are clamped to the map's edge, and
  // y grows upwards while v grows downwards.
  expect([0.1, 0.5, 0.9].map((v) => lane.pointAt(0.5, v).y)).toEqual([3000, 1500, 0]);
  expect(lane.v(3000)).toBe(0.25);
  // A map without a size falls back to the usual side length.
  expect(new MapSquare({ variant: 'classic_5v5', width: 0, height: 0 }).pointAt(1, 0)).toEqual({
    x: 14_870,
    y: 14_870,
  });
});

test('unknown values of a hero are estimated', () => {
  expect(estimateScoreboardStats({ level: 1, items: [] })).toMatchObject({
    ad: 60,
    armor: 35,
    mr: 32,
    as: 0.66,
    ms: 340,
  });
  const experience = (level: number, cs: number) =>
    estimateTotalExperience({ level, cs, kills: 0, assists: 0 }, 0);
  // Levels are clamped first: 0 counts as 1, and 25 as 18, which gives 17 × 1080 = 18,360 plus the
  // highest remainder of 1700.
  expect([experience(0, 0), experience(2, 0), experience(25, 999)]).toEqual([0, 280, 18_360 + 1700]);
  const jungler = { heroId: 'lyra', spells: ['s_flash'], items: [getItemNumericId('i_jg')] };
  // The jungle item stands for a smite that the spell list lacks; without a hero id the result is
  // empty.
  expect(effectiveSummonerSpells(jungler, undefined)).toEqual(['s_smite', 's_flash']);
  expect(effectiveSummonerSpells({ ...jungler, heroId: undefined }, undefined)).toEqual([]);
});

test.each([10, 550, 1500])('a selected turret shows the stats that it has after %i seconds', (sec) => {
  const { world } = scenario({ map: 'real', structures: true });
  const turrets = world.allStructures.filter(({ kind }) => kind === 'turret');
  // Time and health are set before the step, so that the simulation works out the turrets' stats
  // from them.
  world.tick = sec * TICKS_PER_SECOND;
  for (const turret of turrets) turret.hp *= 0.7;
  world.stepTick();
  const now = { modeId: world.mode.id, matchTimeSec: world.timeSec };
  for (const turret of turrets) {
    // A round trip through the wire format gives the estimate the tier and plates that a client
    // would decode, not the simulation's own values.
    const { tier, plates } = decodeStructureStatus(encodeStructureStatus(turret), STRUCTURE_MAX_MP)!;
    const { ad, armor, mr } = turret.stats;
    const real = { ad: Math.round(ad), armor: Math.round(armor), mr: Math.round(mr) };
    expect(turretStats({ turretTier: tier, turretPlates: plates }, now)).toMatchObject(real);
  }
});
