/*
 * Checks how the registry chooses between registered definitions and those built from the data
 * table, and what the placeholder hero contains. The table is replaced by two tiny heroes, so the
 * expected ids and their order do not depend on real hero data.
 */
import { describe, expect, it, vi } from 'vitest';
import { createPlaceholderHeroDef, HeroRegistry } from '#core/heroes/hero-registry';

// Vitest moves this call above the imports, so the registry already sees the two-hero table when
// it loads.
vi.mock('#core/heroes/data/hero-data-table', () => {
  const skill = (slot: string) => ({ slot, name: slot, cooldown: 1, manaCost: 0, damage: 0 });
  const skills = { Q: skill('Q'), W: skill('W'), E: skill('E'), R: skill('R') };
  const hero = (id: string) => [id, { id, name: id, role: '战士', skills, attackCooldown: 1 }];
  return { HERO_DATA_TABLE: new Map([hero('first'), hero('second')] as [string, unknown][]) };
});

describe('hero registry', () => {
  it('prefers a registered kit and falls back to the data table', () => {
    const registry = new HeroRegistry();
    const kit = createPlaceholderHeroDef('second', { name: 'kit' });
    const plain = registry.get('second');
    expect(registry.get('second')).toBe(plain);
    registry.registerMany([createPlaceholderHeroDef('other'), kit]);
    expect(registry.get('second')).toBe(kit);
    // 'other' was registered before 'second'; 'first' comes last because only the table has it.
    expect(registry.list().map((def) => def.id)).toEqual(['other', 'second', 'first']);
    registry.clear();
    // Clearing does not touch the cache of built definitions, so the same object comes back.
    expect(registry.get('second')).toBe(plain);
    expect(registry.has('first')).toBe(true);
    expect(registry.has('other')).toBe(false);
  });

  // On a plain object, most of these names would find inherited members.
  it.each(['toString', 'constructor', '__proto__', ''])('knows no hero "%s"', (id) => {
    const registry = new HeroRegistry();
    expect(registry.has(id)).toBe(false);
    expect(registry.get(id)).toBeUndefined();
  });

  it('has a plain fighter for unknown ids', () => {
    const def = createPlaceholderHeroDef('who', { baseStats: { hp: 700 } });
    expect(def.baseStats).toMatchObject({ hp: 700, ad: 62, as: 0.658, rangeType: 'melee' });
    expect(def.skills.R).toMatchObject({ id: 'who_r', name: 'who_R', cooldown: [90, 75, 60] });
    expect(def.defaultSpells).toEqual(['s_ignite', 's_flash']);
  });
});
