/*
 * Checks for each hero in the table that the tags of slots 0 to 2 are not all the same word.
 */
import { expect, it } from 'vitest';
import { skillTag } from '#client/touch-hud/draw/buttons/skill-tags';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';

it.each([...HERO_DATA_TABLE.keys()])('tells the skills of %s apart', (heroId) => {
  const tags = [0, 1, 2].map((slot) => skillTag(heroId, slot));
  expect(new Set(tags).size).toBeGreaterThan(1);
});
