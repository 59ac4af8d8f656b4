/*
 * Lets one hero after another from the default roster use his skills and a dash item in four kinds
 * of places, aimed at an ally and at an enemy, and checks two seconds later that no hero is still
 * in a dash or a displacement. One match serves all rounds of a hero, so positions, health and
 * cooldowns are set again before every order.
 */
import { expect, test } from 'vitest';
import { DEFAULT_HERO_ROSTER_IDS } from '#core/heroes/hero-roster';
import { SKILL_KEYS } from '#core/model/basics';
import { castOrderAt } from '#core/testing/cast-order';
import { scenario } from '#core/testing/scenario';

const PLACES = {
  'in the open': { x: 7435, y: 7435 },
  'by a wall': { x: 3480, y: 2620 },
  'by a turret': { x: 5700, y: 5500 },
  'at the edge of the map': { x: 160, y: 7435 },
};

test.each(DEFAULT_HERO_ROSTER_IDS)('%s and whoever he throws come down, whatever is in the way', (heroId) => {
  const match = scenario({ map: 'real', structures: true });
  const { world } = match;
  const flier = match.hero('blue', { heroId, level: 18 });
  flier.mp = 1e5;
  // These units stand where an item's dash towards them ends.
  const ally = match.hero('blue', { base: { hp: 1e6 } });
  const foe = match.hero('red', { base: { hp: 1e6 } });
  for (const [place, { x, y }] of Object.entries(PLACES)) {
    for (const key of [...SKILL_KEYS, 'item'] as const) {
      for (const target of [ally, foe]) {
        for (const [hero, dx] of [[flier, 0] as const, [ally, -300] as const, [foe, 300] as const]) {
          // At the edge of the map the ally would stand at x = 160 - 300 = -140, so the position
          // is clamped to ground that his team can walk on.
          const ground = world.navGrid.clampToWalkable(x + dx, y, hero.team);
          world.setUnitPosition(hero.id, ground.x, ground.y);
        }
        flier.hp = flier.stats.maxHp;
        if (key === 'item') {
          flier.inventory[0] = { itemId: 'i_protobelt', stacks: 1, cooldownRemaining: 0, purchasedAt: 0 };
          match.order(flier, { type: 'UseItem', slot: 0, x: target.x, y: target.y });
        } else {
          Object.assign(flier.skills![key], { rank: 1, cooldownRemaining: 0 });
          match.order(flier, castOrderAt(flier, key, target));
        }
        match.run(2);
        // Covers both motions: if there is no dash, the displacement has to be null as well.
        for (const { id, activeDash, activeDisplace } of world.heroes)
          expect(activeDash ?? activeDisplace, `${key} ${place}: hero ${id}`).toBeNull();
      }
    }
  }
});
