/*
 * Checks which model, size, clip and phase `UnitVisuals` reports for a unit as time goes on. Each
 * test creates its own instance, because the answers depend on the clips and casts recorded by
 * earlier calls. So the order and the times of the calls matter within a test.
 */
import { expect, test } from 'vitest';
import { blankUnit } from '#battle/client/entity-view';
import { UnitVisuals } from '#native/unit-visuals';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { AnimState, WireCcFlags } from '#shared/wire/wire-enums';

const hero = { ...blankUnit(1), kind: 'hero' as const, team: 'blue' as const, heroId: 'lyra' };

// The id separates the records: the ruin and the minion have ids of their own and do not disturb
// the hero's running death.
test('a fallen hero keeps its model while it falls, a turret leaves a ruin', () => {
  const visuals = new UnitVisuals();
  const show = (fields: Partial<InterpolatedUnit>, sec: number) =>
    visuals.resolveHostUnitVisual({ ...hero, ...fields }, sec, 0);
  expect(show({ animState: AnimState.Run }, 10)).toEqual(['hero_lyra', 240, 1, 0]);
  // Half a second of running at 1.65 cycles per second gives 0.825.
  expect(show({ animState: AnimState.Run }, 10.5)[3]).toBeCloseTo(0.825);
  expect(show({ alive: false }, 11)).toEqual(['hero_lyra', 240, 7, 0]);
  expect(show({ alive: false }, 11.8)).toEqual(['hero_lyra', 240, 7, 0.75]);
  // 0.9 s after the fall began, the 0.85 s are over: the asset is empty, while clip and phase
  // stay.
  expect(show({ alive: false }, 11.9)).toEqual(['', 240, 7, 0.75]);
  const ruin = { id: 2, kind: 'turret', team: 'red', alive: false } as const;
  expect(show(ruin, 99).slice(0, 2)).toEqual(['tower_celestial_red_ruin', 116]);
  const minion = { id: 3, kind: 'minion', subType: 3, team: 'red' } as const;
  expect(show(minion, 99).slice(0, 2)).toEqual(['minion_super_red', 171]);
  expect(show({ heroId: 'stranger' }, 99)[0]).toBe('');
});

test('a recall has priority over a dash, a dash over a cast, and a new cast over walking', () => {
  const visuals = new UnitVisuals();
  visuals.noteCast(1, 2, 5);
  const clipOf = (fields: Partial<InterpolatedUnit>, sec: number, recallingId = 0) =>
    visuals.resolveHostUnitVisual({ ...hero, ...fields }, sec, recallingId)[2];
  const running = { animState: AnimState.Run };
  // The cast in slot 2 still shows after 0.37 s, but not after 0.39 s, since the limit is 0.38 s.
  expect([5, 5.37, 5.39].map((sec) => clipOf(running, sec))).toEqual([5, 5, 1]);
  expect(clipOf({ animState: AnimState.Dash }, 5)).toBe(9);
  expect(clipOf({ animState: AnimState.Dash, ccFlags: WireCcFlags.RECALLING }, 5)).toBe(8);
  expect(clipOf(running, 5, 1)).toBe(8);
  // The noted cast is 4 s old, so the unit's own skill number decides: 4 becomes the last of four
  // skill clips.
  expect(clipOf({ animState: AnimState.Cast2, castSkillId: 4 }, 9)).toBe(6);
});
