/*
 * Checks that broken saved characters are repaired to exact values, and that items are refused at
 * the right stage. Stored data goes through the repair functions first; the sandbox then tests the
 * surviving items against the combat rules. The last test runs for each hero in the data table and
 * confirms that freshly created characters already satisfy both stages.
 */
import { expect, test } from 'vitest';
import { migrateStoredCharacter, sanitizeWorldCharacter } from '#adventure/world/characters/character-repair';
import {
  computeCharacterStats,
  createWorldCombatSandbox,
} from '#adventure/world/characters/character-sandbox';
import { spentSkillPoints } from '#adventure/world/characters/skill-points';
import { createWorldCharacter } from '#adventure/world/characters/world-character';
import { getWorldHeroProfile } from '#adventure/world/heroes/world-hero-profile';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';

test.each([
  [
    { level: 25, exp: 3 },
    { level: 18, exp: 18360 },
  ],
  [
    { level: '5', exp: 99999 },
    { level: 5, exp: 2399 },
  ],
  [
    { gold: null, bountyGold: 100 },
    { gold: 0, bountyGold: 150 },
  ],
  [
    { gold: 1e9, region: 'constructor', x: Number.NaN },
    { gold: 500000, region: 'taoyuan', x: 0 },
  ],
  [{ level: 5, skillRanks: { Q: 5, R: 1 } }, { skillRanks: { Q: 3, W: 0, E: 0, R: 0 } }],
  [{ spells: ['s_ignite', 's_ignite'] }, { spells: ['s_ignite', 's_flash'] }],
  [{ spells: [] }, { spells: ['s_exhaust', 's_flash'] }],
  [{ presets: [{ items: ['i_ie', 'gone', 7] }] }, { presets: [{ name: '自定义方案', items: ['i_ie'] }] }],
  [
    { equipment: 4, savedCooldowns: { smiteCharges: 9, respawnTimer: -1 } },
    { savedCooldowns: { smiteCharges: 2, respawnTimer: 0 } },
  ],
])('%j is repaired', (stored, expected) => {
  // Compares only the listed fields, so each row shows one repair and ignores the remaining
  // defaults. In the second row, level 5 limits the experience to 2399, one less than level 6
  // needs.
  expect(sanitizeWorldCharacter(stored, 'lyra')).toMatchObject(expected);
});

test('if there are more skill ranks than points, they are learned again', () => {
  // Each rank may be allowed by itself, but 2 + 2 + 2 = 6 exceeds the three points of level 3.
  const { skillRanks } = sanitizeWorldCharacter({ level: 3, skillRanks: { Q: 2, W: 2, E: 2 } }, 'lyra');
  expect(spentSkillPoints(skillRanks)).toBe(3);
});

test('items that are unknown or against the rules go into quarantine, but not by a preview', () => {
  const { character } = migrateStoredCharacter(
    { items: ['i_boot_tabi', 'i_boot_sorc', 'gone', 'i_ga'] },
    'lyra',
  );
  // Calculating stats tries the items on a copy. The second pair of boots is therefore still in
  // its slot afterwards, and only 'gone' is in quarantine.
  expect(computeCharacterStats(character).hasGuardianAngel).toBe(true);
  expect(character.quarantinedItems).toEqual([
    { slot: 2, itemId: 'gone', reason: 'unmapped_legacy_item_id' },
  ]);
  // This call works on the character itself. Slot 0 is tried before slot 1, so the first boots
  // stay and the second are removed.
  createWorldCombatSandbox(character, 'taoyuan', character);
  expect(character.items).toEqual(['i_boot_tabi', null, null, 'i_ga', null, null]);
  expect(character.quarantinedItems?.[1]).toEqual({
    slot: 1,
    itemId: 'i_boot_sorc',
    reason: 'invalid_combat_inventory',
  });
});

test.each([...HERO_DATA_TABLE.keys()])('%s has a profile, and presets that can be worn', (heroId) => {
  const character = createWorldCharacter(heroId);
  for (const { items } of character.presets) {
    const wearer = { ...character, items: [...items] };
    createWorldCombatSandbox(wearer, 'taoyuan', wearer);
    // The field stays undefined only if not a single item was refused; an empty list would fail
    // here too.
    expect(wearer.quarantinedItems).toBeUndefined();
  }
  // Repairing a valid character must not change it. toEqual disregards properties that are
  // undefined, such as the optional fields that the repair writes out.
  expect(sanitizeWorldCharacter(character, heroId)).toEqual(character);
  expect(getWorldHeroProfile(heroId).signatureCombos.length).toBeGreaterThan(0);
});
