import type { SummonerSpellSlot, Unit } from '#core/model/unit';

export function findSpell({ spells }: Unit, spellId: string): SummonerSpellSlot | undefined {
  if (!spells) return undefined;
  for (const slot of spells) if (slot.spellId === spellId) return slot;
  return undefined;
}

/** Whether the hero has the spell, ready within the given seconds. */
export function hasSpellWithin(hero: Unit, spellId: string, seconds: number): boolean {
  const slot = findSpell(hero, spellId);
  return slot !== undefined && slot.cooldownRemaining <= seconds;
}
