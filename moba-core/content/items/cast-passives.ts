/*
 * Reacts to a hero's paid skill cast by opening a time window for an empowered attack and by
 * turning one charge into stacks of a mana item. The two effects read the same set of unique
 * passives but are independent, so a running spellblade cooldown doesn't hold up the stacking.
 */
import { MAX_TEAR_CHARGES, MAX_TEAR_STACKS } from '#core/content/items/tear-charges';
import { resolveActiveUniquePassives } from '#core/content/items/unique-passives';
import type { Unit } from '#core/model/unit';

const SPELLBLADE_WINDOW_SEC = 10;
const TEAR_STACKS_PER_CAST = 8;

/** Runs when a hero has paid for a skill: prepares the next empowered attack and stacks mana items. */
export function applyItemCastPassives(hero: Unit, now: number): void {
  if (hero.kind !== 'hero') return;
  const passives = resolveActiveUniquePassives(hero);
  if (hero.spellbladeCooldown <= 0 && hasSpellblade(passives)) {
    hero.spellbladeReadyUntil = now + SPELLBLADE_WINDOW_SEC;
  }
  if (!passives.has('p_mana_charge') || hero.tearManaStacks >= MAX_TEAR_STACKS) return;
  // A hero with no stored count starts from the maximum.
  const charges = hero.customState._tearCharges ?? MAX_TEAR_CHARGES;
  if (charges <= 0) return;
  hero.customState._tearCharges = charges - 1;
  // The cap clips the last gain: with 3 stacks of room left, a cast adds 3 instead of 8.
  hero.tearManaStacks = Math.min(MAX_TEAR_STACKS, hero.tearManaStacks + TEAR_STACKS_PER_CAST);
  hero.dirtyStats = true;
}

function hasSpellblade(passives: ReadonlySet<string>): boolean {
  return passives.has('p_spellblade_trinity') || passives.has('p_lich') || passives.has('p_spellblade_sheen');
}
