/*
 * Checks how wide a body counts when units push each other, how close two bodies may come, and who
 * is bumped into at all. The first test takes one unit per row through the share, floor and cap of
 * its kind. The second covers pairs, where structures and minion pairs have rules of their own.
 * The last one collects units that differ from a plain living hero in one respect that lets others
 * through.
 */
import { describe, expect, it } from 'vitest';
import { getCollisionRadius, isCollidable, pairCollisionDistance } from '#core/collision/unit-bodies';
import { CC_FLAGS } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import { makeUnit } from '#core/testing/fixtures';

const body = (kind: Unit['kind'], radius: number, data: object = {}): Unit =>
  makeUnit({ kind, set: { radius, ...data } });
const minion = (radius: number, minionType = 'melee'): Unit =>
  body('minion', radius, { minionData: { minionType } });
const monster = (radius: number, data: object): Unit => body('monster', radius, { monsterData: data });

describe('unit bodies', () => {
  // Rows reach different branches of the same formula. For a hero of 65, 0.56 * 65 = 36.4 rounds
  // to 36. At 40 the share gives 22, so the floor of 24 applies, and at 20 that floor is cut back
  // to the body radius itself.
  it.each([
    ['hero', body('hero', 65), 36],
    ['slight hero', body('hero', 40), 24],
    ['tiny hero', body('hero', 20), 20],
    ['melee minion', minion(48), 26],
    ['cannon minion', minion(80, 'cannon'), 40],
    ['super minion', minion(100, 'super'), 50],
    ['epic monster', monster(120, { isEpic: true }), 98],
    ['slight epic monster', monster(80, { isEpic: true }), 70],
    ['large monster', monster(90, { isLarge: true }), 65],
    ['pioneer', body('summon', 100, { summonData: { templateId: 'siege_pioneer' } }), 72],
    ['turret', body('turret', 88), 88],
    ['ward', body('ward', 30), 30],
  ])('%s', (_, unit, radius) => {
    expect(getCollisionRadius(unit)).toBe(radius);
  });

  it('keep a distance that depends on both kinds', () => {
    // The two radii differ so that the results show which one counts: 155 is 90 + 65, built on the
    // terrain radius and not on 200.
    const turret = makeUnit({ kind: 'turret', base: { terrainRadius: 90 }, set: { radius: 200 } });
    expect(pairCollisionDistance(turret, body('hero', 80))).toBe(155);
    expect(pairCollisionDistance(minion(60), turret)).toBe(138);
    expect(pairCollisionDistance(turret, monster(90, { isLarge: true }))).toBe(180);
    // Each minion has a collision radius of 26, and 52 * 1.25 = 65. The factor needs two minions,
    // so with a hero below it is plainly 26 + 36 = 62.
    expect(pairCollisionDistance(minion(48), minion(48))).toBe(65);
    expect(pairCollisionDistance(minion(48), body('hero', 65))).toBe(62);
  });

  it('are bumped into only while they stand in the way', () => {
    expect(isCollidable(body('hero', 65))).toBe(true);
    const ghost = body('hero', 65);
    ghost.stats.ghosted = true;
    const ghosts = [
      ghost,
      body('hero', 65, { alive: false }),
      body('hero', 65, { ccMask: CC_FLAGS.untargetable }),
      body('hero', 65, { customState: { _unwedgeTicks: 3 } }),
      body('hero', 65, { activeDash: { ignoresUnitCollision: true } }),
      body('summon', 65, { summonData: { templateId: 'trap', isTrap: true } }),
      body('ward', 30),
    ];
    expect(ghosts.map(isCollidable)).toEqual(ghosts.map(() => false));
  });
});
