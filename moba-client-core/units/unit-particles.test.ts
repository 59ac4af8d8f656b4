/*
 * Counts the calls to the particle emitter over simulated time, to check which statuses give off
 * particles, at what rate, and that hidden units give none.
 */
import { expect, it, vi } from 'vitest';
import { StagedUnits, stagedUnit } from '#client/testing/staged-units';
import { BUFF_ICON_CATALOG } from '#core/catalogs/status-icons';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { WireCcFlags } from '#shared/wire/wire-enums';

/**
 * Entries come in the order of the catalogue, not of the arguments, and a key it doesn't know is
 * silently left out.
 */
const buffs = (...keys: string[]) =>
  BUFF_ICON_CATALOG.filter(({ key }) => keys.includes(key)).map((icon) => ({
    ...icon,
    remainingSec: 9,
    stacks: 1,
  }));

const MINION = { kind: 'minion', heroId: undefined } as const;

function watch(changes: Partial<InterpolatedUnit>) {
  const unit = stagedUnit(changes);
  const stage = new StagedUnits().show(unit);
  // The spy is set after the unit is first shown, so only calls from later frames count.
  return { unit, stage, emit: vi.spyOn(stage.visuals.buffParticles, 'emit') };
}

it.each<[string, Partial<InterpolatedUnit>, number]>([
  ['a hero without a status', {}, 0],
  ['a slowed hero', { ccFlags: WireCcFlags.SLOW }, 7],
  ['a slowed soldier', { ...MINION, ccFlags: WireCcFlags.SLOW }, 0],
  ['a burning soldier', { ...MINION, buffs: buffs('s_ignite_dot') }, 14],
  ['a soul of no element', { buffs: buffs('buff_dragon_soul') }, 22],
  [
    'the first three of five',
    { ccFlags: WireCcFlags.STUN | WireCcFlags.ROOT, buffs: buffs('s_ignite_dot', 'buff_red', 'buff_blue') },
    9 + 9 + 14,
  ],
  ['the dead', { alive: false, buffs: buffs('buff_red') }, 0],
])('emits particles for %s', (_, changes, perSecond) => {
  const { stage, emit } = watch(changes);
  stage.run(4);
  // Averaged over four seconds, so that a fraction of a particle at either end doesn't change the
  // rounded rate.
  expect(Math.round(emit.mock.calls.length / 4)).toBe(perSecond);
});

it('reveals nothing about a hero from the frame in which it disappears', () => {
  const { unit, stage, emit } = watch({ x: 100, buffs: buffs('buff_dragon_soul_fire', 'buff_red') });
  // Both change before the next frame. The anchor must stay at 1, the scene position for x = 100,
  // and not go to the new place.
  Object.assign(unit, { visible: false, x: 900 });
  stage.run(1);
  expect(emit).not.toHaveBeenCalled();
  expect(stage.visuals.buffParticles.getUnitAnchor(unit.id)?.x).toBe(1);
});
