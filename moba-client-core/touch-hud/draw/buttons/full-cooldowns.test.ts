/*
 * Checks FullCooldowns in two ways: one instance fed with successive snapshots, to see what it
 * remembers, and a new instance for each mode and id, to see the nominal durations.
 */
import { expect, test } from 'vitest';
import { FullCooldowns } from '#client/touch-hud/draw/buttons/full-cooldowns';
import { getItemNumericId } from '#core/catalogs/item-catalog';
import { getModeRules } from '#core/map/mode-rules';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';

/**
 * Slots other than the given one stay holes in the list and count as ready.
 */
const heroWith = (level: number, slot: number, remainSec: number) =>
  ({
    level,
    items: [getItemNumericId('i_rand')],
    cooldownsSec: Object.assign([], { [slot]: remainSec }),
  }) as unknown as SelfHeroHudDetail;

test('the full length of a cooldown is kept until it is over', () => {
  const full = new FullCooldowns();
  const source = { localSpells: [], mode: getModeRules('classic_5v5') };
  // At level 18 the ward trinket nominally takes 90 s. The reported 100 exceeds that and is kept
  // at 50 s left; 0 clears it, so the next 50 yields 90.
  const seconds = [100, 50, 0, 50].map((remainSec) =>
    full.resolveSlotMaxCooldown(heroWith(18, 12, remainSec), 12, source),
  );
  expect(seconds).toEqual([100, 100, 0, 90]);
});

test.each([
  ['classic_5v5', 's_flash', 300],
  ['urf', 's_flash', 60],
  ['urf', 's_smite', 9],
  ['clone', 's_smite', 45],
  ['aram', 's_clarity', 144],
  ['aram', 'i_rand', 90],
  ['urf', 'i_rand', 18],
])('in %s, %s has a full cooldown of %i s', (modeId, id, fullSec) => {
  // Slot 6 holds the first bag item and slot 4 the first spell. With just 1 s left, the nominal
  // duration decides the result.
  const slot = id === 'i_rand' ? 6 : 4;
  const source = { localSpells: [id], mode: getModeRules(modeId) };
  expect(new FullCooldowns().resolveSlotMaxCooldown(heroWith(1, slot, 1), slot, source)).toBeCloseTo(fullSec);
});
