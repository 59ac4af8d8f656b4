/*
 * Fixes which model id each unit ends up with. The table runs plain units through the resolver one
 * by one, while the last test asks staged units for hero and minion skins against a small catalog
 * of two models.
 */
import { expect, it } from 'vitest';
import { StagedUnits, stagedUnit } from '#client/testing/staged-units';
import { resolvePlainAssetId } from '#client/units/models/unit-asset-ids';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

const MONSTER = { kind: 'monster', team: 'neutral', heroId: undefined } as const;
const SUMMON = { kind: 'summon', heroId: undefined } as const;

/**
 * The first case has a template index, which beats its name. Cases named "?" match no word and are
 * decided by position: y 7435 still counts as the lower half and 7436 as the upper, y 5099 lies
 * 1099 from the camp centre at (7800, 4000) and so within its reach of 1100, and (5600, 3000) has
 * a difference of 2600, just over the limit of 2500.
 */
const CASES: readonly (readonly [asset: string, unit: Partial<InterpolatedUnit>])[] = [
  ['mob_crab', { ...MONSTER, templateIdx: 12, name: '大龙' }],
  ['drake_elder', { ...MONSTER, name: '远古水龙' }],
  ['boss_baron', { ...MONSTER, name: '九渊大龙' }],
  ['drake_earth', { ...MONSTER, name: 'Mountain Dragon' }],
  ['drake_fire', { ...MONSTER, name: 'Drake' }],
  ['mob_blue_buff', { ...MONSTER, name: '青冥石灵' }],
  ['mob_golem', { ...MONSTER, name: '小石人' }],
  ['drake_fire', { ...MONSTER, name: '?', isEpic: true, y: 7435 }],
  ['boss_baron', { ...MONSTER, name: '?', isEpic: true, y: 7436 }],
  ['mob_red_buff', { ...MONSTER, name: '?', isLarge: true, x: 7800, y: 5099 }],
  ['mob_golem', { ...MONSTER, name: '?', isLarge: true, x: 7435, y: 7435 }],
  ['mob_wolf', { ...MONSTER, name: '?', x: 5600, y: 3000 }],
  ['prop_spirit_fruit_orb', { ...SUMMON, name: 'spirit_fruit_orb' }],
  ['summon_Ghost', { ...SUMMON, name: 'Ghost' }],
  ['ward_stealth', { kind: 'ward' }],
  ['tower_celestial_blue', { kind: 'turret', team: 'neutral' }],
];

it.each(CASES)('draws %s', (assetId, changes) => {
  expect(resolvePlainAssetId(stagedUnit(changes))).toBe(assetId);
});

// Only the two ids passed in count as having a model, so "libai_sun" and the blue minion of
// subtype 6 fall back to their plain models.
it('gives a skin its own model where the catalog has one, else the plain model', async () => {
  const { visuals, assets } = new StagedUnits({ hero_libai_moon: {}, minion_melee_red_skin2: {} });
  await assets.loadManifest();
  const { assetId, usesDedicatedSkinAsset } = visuals.resolveHeroAssetSpec('libai', 'libai_moon');
  expect([assetId, usesDedicatedSkinAsset]).toEqual(['hero_libai_moon', true]);
  expect(visuals.resolveHeroAssetSpec('libai', 'libai_sun').assetId).toBe('hero_libai');
  expect(visuals.resolveHeroAssetSpec(undefined, null).assetId).toBe('hero_pk_jianxian');
  visuals.setLocalMinionSkinId('skin2');
  expect(visuals.resolveMinionAssetSpec({ subType: 0, team: 'red' }).assetId).toBe('minion_melee_red_skin2');
  expect(visuals.resolveMinionAssetSpec({ subType: 6, team: 'blue' }).assetId).toBe('minion_super_ranged');
});
