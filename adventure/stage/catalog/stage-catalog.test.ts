/*
 * Checks the catalog through its public functions, mostly with exact numbers, so a change to a
 * base value, growth rate or rounding shows up here. Stages are compared as short texts made by
 * brief; the other tests cover blessings, start templates, arena geometry and combo checks.
 */
import { expect, test } from 'vitest';
import { clampToStageArena, telegraphDepth } from '#adventure/common/arena-geometry';
import {
  pickBlessingChoices,
  pickTowerAffixes,
  stageBlessings,
} from '#adventure/stage/catalog/affixes-and-blessings';
import {
  type ComboSlot,
  checkComboSegment,
  getHeroComboLesson,
} from '#adventure/stage/catalog/combo-lessons';
import { findStageById } from '#adventure/stage/catalog/find-stage';
import type { StageDefinition } from '#adventure/stage/catalog/stage-records';
import { resolveStageStartTemplate } from '#adventure/stage/catalog/start-templates';
import { buildTowerFloorStage } from '#adventure/stage/catalog/tower-floors';

/**
 * Gives each enemy group as count, health and attack, such as "4x165/16", followed by stones,
 * experience and recommended power.
 */
function brief({ waves, rewardSpiritStones, rewardExp, recommendedPower }: StageDefinition): string {
  const groups = waves.flatMap(({ enemies }) => enemies.map(({ count, hp, ad }) => `${count}x${hp}/${ad}`));
  return `${groups.join(' ')}: ${rewardSpiritStones} ${rewardExp} ${recommendedPower}`;
}

test('stages grow along the campaign', () => {
  expect(brief(findStageById('c1_s1')!)).toBe('4x165/16 1x130/20 2x290/22 1x480/30: 60 150 1000');
  // The scale is 1.32 here, so the leader in the third wave has 940 × 1.32 = 1240.8, rounded to
  // 1241 health.
  expect(brief(findStageById('c1_s3')!)).toBe('4x218/21 2x172/26 2x383/29 1x634/40 1x1241/48: 110 198 1320');
  // The drake replaces the leader's model but not its name.
  expect(findStageById('c6_s5')?.waves[2]?.enemies[0]).toMatchObject({
    name: '耀日神女影',
    modelId: 'drake_elder',
  });
  expect(findStageById('c6_s6')).toMatchObject({ titleZh: '6-6 首领 · 混沌裂隙之主', staminaCost: 10 });
});

test('floors grow along the tower, and with their affixes', () => {
  // Looks for a seed that draws this affix, so that the test doesn't rely on a particular one. If
  // none of the 50 does, swift is undefined despite the assertion.
  const swift = Array.from({ length: 50 }, (_, seed) => seed).find(
    (seed) => pickTowerAffixes(5, seed)[0]?.id === 'gale_step',
  )!;
  const { stage } = buildTowerFloorStage(5, swift);
  expect(brief(buildTowerFloorStage(1, 7).stage)).toBe('3x160/16 1x125/20 2x270/22 1x420/29: 90 160 1200');
  // At scale 1.22 the boss has 1450 × 1.22 = 1769 health, and the stones are doubled: (70 + 20 ×
  // 5) × 2 = 340. This affix changes only the speed, as the next check shows.
  expect(brief(stage)).toBe('5x195/20 2x153/24 1x1769/55: 340 195 1464');
  expect(stage.waves[1]?.enemies[0]).toMatchObject({ modelId: 'drake_water', speed: 5.3 * 1.18 });
  expect([2, 3, 15].map((floor) => new Set(pickTowerAffixes(floor, 9)).size)).toEqual([0, 1, 2]);
  const power = (floor: number, enhanced = false) =>
    buildTowerFloorStage(floor, 1, enhanced).stage.recommendedPower;
  // Floor 600 equals floor 500 because the standard scale is capped. The enhanced floor 10 has
  // 1200 × 1.13^9, about 3605.
  expect([power(16), power(500), power(600), power(10, true)]).toEqual([2125, 2724, 2724, 3605]);
});

test('offered blessings differ from the owned ones as long as possible', () => {
  const ids = stageBlessings.map(({ id }) => id);
  expect(new Set(pickBlessingChoices(4, ids.slice(0, 3)))).toEqual(new Set(stageBlessings.slice(3)));
  expect(pickBlessingChoices(4, ids.slice(0, 5))).toHaveLength(3);
});

// c1_s2 has a lesson without a start template and lies outside the chapter table, so it starts
// like a low floor. The same goes for tower_f12x, because the pattern for floors must match the
// whole id.
test.each([
  ['c1_s1', 1, 'Q'],
  ['c1_s2', 6, 'QWER'],
  ['c4_s1', 11, 'QWER'],
  ['tower_f12', 16, 'QWER'],
  ['tower_f12x', 6, 'QWER'],
  ['daily_2026-01-01', 11, 'QWER'],
])('%s is begun at level %i with %s', (stageId, level, plan) => {
  expect(resolveStageStartTemplate(stageId)).toMatchObject({ level, skillPlan: [...plan] });
});

test('units stay outside pillars and inside the arena; warned areas are widened only at their sides', () => {
  expect(clampToStageArena(14, 14, 28.5, 1)).toEqual({ x: 16.75, z: 14, hitPillar: true });
  expect(clampToStageArena(40, 0, 28.5, 1)).toEqual({ x: 27.5, z: 0, hitPillar: false });
  // With radius 2, the circle still counts at 2.65 and the line at 2.6 to its side, but the line
  // ends at 0 and 8. The cone's last point lies about 47.7° off its axis, just beyond the half
  // angle of 45°.
  const area = { x: 0, z: 0, dirX: 1, dirZ: 0, radius: 2, length: 8, angleRad: Math.PI / 2 };
  for (const [shape, x, z, isInside] of [
    ['circle', -2.65, 0, true],
    ['line', 4, 2.6, true],
    ['line', -0.1, 0, false],
    ['line', 8.1, 0, false],
    ['cone', 2.6, 0, true],
    ['cone', 1, 1.1, false],
  ] as const) {
    expect(telegraphDepth({ ...area, shape }, x, z) >= 0, `${shape} at ${x}, ${z}`).toBe(isInside);
  }
});

test.each([
  ['AQWE', null, '本段考核通过'],
  ['aAQE', 0, '起手普攻未命中目标'],
  ['QE', 0, '缺少第 1 步操作（A）'],
  ['AEQ', 2, '缺少第 3 步操作（E）'],
])(
  'the casts %s, of which a small letter missed, fail at step %s',
  (letters, firstErrorStepIdx, feedbackZh) => {
    // Capital letters sort before small ones, so the comparison with "a" is true for hits only.
    const casts = [...letters].map((letter) => ({
      slot: letter.toUpperCase() as ComboSlot,
      hitTarget: letter < 'a',
    }));
    // This segment expects A, Q and E, so the W in the first row is skipped.
    const segment = getHeroComboLesson('pk_jianxian')!.segments[0]!;
    expect(checkComboSegment(segment, casts)).toEqual({
      passed: firstErrorStepIdx === null,
      firstErrorStepIdx,
      feedbackZh,
    });
  },
);
