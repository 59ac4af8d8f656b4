import { fnv1a32 } from '#core/kernel/hashing';
import { SKILL_KEYS } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/**
 * The hero's essential state as eight hexadecimal digits. Other programs compute the same value, so the
 * order of the fields must not change.
 */
export function hashHeroState(rulesVersion: string, tick: number, hero: Unit): string {
  const { skills, inventory, spells } = hero;
  const fields = [
    rulesVersion,
    tick,
    hero.heroId ?? '',
    hero.level,
    whole(hero.xp),
    whole(hero.hp * 10),
    whole(hero.mp * 10),
    whole(hero.x),
    whole(hero.y),
    whole(hero.gold),
    skills ? SKILL_KEYS.map((key) => skills[key].rank).join(',') : '',
    inventory.map((held) => held?.itemId ?? '_').join(','),
    (spells ?? [])
      .map(({ spellId, cooldownRemaining }) => `${spellId}:${whole(cooldownRemaining * 10)}`)
      .join(','),
  ];
  return fnv1a32(fields.join('|')).toString(16).padStart(8, '0');
}

/** Rounds halves up and converts negative zero to zero. */
function whole(value: number): number {
  return Math.floor(value + 0.5) + 0;
}
