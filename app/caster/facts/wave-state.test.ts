/*
 * Checks that the position of a wave is judged alike on maps of different shapes. With two minions
 * a side and no turrets, neither a surplus nor a siege can decide, which leaves the distance from
 * the middle.
 */
import { expect, test } from 'vitest';
import { countWaveState } from '#app/caster/facts/wave-state';
import type { Moment } from '#app/caster/moment';
import { buildMapLayout } from '#core/map/map-layouts';

/** Positions on the lane: 0 is the blue corner of the map, 1 the red one. */
test.each([
  [0.35, 'red'],
  [0.5, null],
  [0.65, 'blue'],
])('two even waves that meet at %f of the way, on every map', (share, pusher) => {
  for (const variant of ['classic_5v5', 'classic_3v3', 'aram']) {
    const map = buildMapLayout(variant);
    const place = { x: map.width * share, y: variant === 'aram' ? map.height / 2 : map.height * share };
    const units = ['blue', 'blue', 'red', 'red'].map((team) => ({
      kind: 'minion',
      alive: true,
      team,
      ...place,
    }));
    // The cast works because only the map's width and height and these unit fields are read.
    const { nearEnemyTurretTeam } = countWaveState({ map, hud: { units } } as unknown as Moment, place);
    // The variant is compared too, so that a failure shows which map it happened on.
    expect([variant, nearEnemyTurretTeam]).toEqual([variant, pusher]);
  }
});
