import { interruptAutoAttack } from '#core/combat/auto-attacks';
import { canSwitchForm } from '#core/model/crowd-control';
import type { SkillDefinition } from '#core/model/hero-definition';
import type { SkillSlotState, Unit } from '#core/model/unit';
import type { MatchWorld } from '#core/world/match-world';

const FORM_SKILL_KEYS = ['Q', 'W', 'E'] as const;

/**
 * Switches the hero's form; returns whether it is in that form afterwards. The skills of each form keep
 * their own cooldowns.
 */
export function switchHeroForm(world: MatchWorld, hero: Unit, form: string): boolean {
  const definition = hero.heroDef;
  if (!canSwitchForm(hero) || !definition?.forms || !Object.hasOwn(definition.forms, form)) return false;
  if (hero.form === form) return true;
  interruptAutoAttack(hero);
  hero.form = form;
  const formSkills = definition.formSkills?.[form];
  if (hero.skills && formSkills) {
    for (const key of FORM_SKILL_KEYS) {
      putSkillInSlot(hero.skills[key], formSkills[key] ?? definition.skills[key]);
    }
  }
  hero.dirtyStats = true;
  world.recalcUnitStats(hero);
  return true;
}

/** Replaces the slot's skill and stores the old one's cooldown in `altCooldowns` until it returns. */
export function putSkillInSlot(slot: SkillSlotState, next: SkillDefinition): void {
  slot.altCooldowns ??= new Map();
  slot.altCooldowns.set(slot.def.id, slot.cooldownRemaining);
  slot.def = next;
  slot.cooldownRemaining = slot.altCooldowns.get(next.id) ?? 0;
}
