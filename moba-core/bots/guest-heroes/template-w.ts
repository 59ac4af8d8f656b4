/*
 * Casts the W of template heroes, either for the hero itself or for a wounded ally close by. Both
 * functions check the kit, mana and readiness first and return true only if the cast went through.
 */
import { healthRatio, manaRatio } from '#core/bots/awareness/unit-ratios';
import { castSelfSkill } from '#core/bots/skills/self-casts';
import { isSkillReady } from '#core/bots/skills/skills';
import { isTemplateHeroId } from '#core/heroes/guest-heroes/guest-heroes';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { distSq } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

// The W of the template kit strengthens and shields the hero, and a supporter's friend beside it.

const LEAST_MANA = { forItself: 0.42, forAllies: 0.35 };
/**
 * Measured between the centres of the two heroes, without their radii.
 */
const CLOSE_SQ = 410 * 410;
const WOUNDED = 0.62;

export function castTemplateSelfW(world: World, hero: Unit): boolean {
  if (!isTemplateHeroId(hero.heroId) || !hero.alive || manaRatio(hero) < LEAST_MANA.forItself) return false;
  // Holding back during the windup keeps the cast from coming between the hero and its attack.
  if (hero.autoAttack.phase === 'windup' || !isSkillReady(world, hero, 'W')) return false;
  return castSelfSkill(world, hero, 'W');
}

export function castTemplateAllyW(world: World, hero: Unit, allies: readonly Unit[]): boolean {
  const { heroId, skills } = hero;
  if (skills?.W.def.targetType !== 'self' || !isTemplateHeroId(heroId)) return false;
  // Other archetypes never cast for an ally, however badly it is wounded.
  if (getBotHeroProfile(heroId).archetype !== 'support' || !isSkillReady(world, hero, 'W')) return false;
  if (manaRatio(hero) < LEAST_MANA.forAllies) return false;
  // One wounded ally in range is enough. The skill is cast on the hero itself, so no particular
  // ally is chosen.
  const isNeeded = allies.some(
    (ally) =>
      ally !== hero &&
      ally.alive &&
      healthRatio(ally) < WOUNDED &&
      distSq(hero.x, hero.y, ally.x, ally.y) <= CLOSE_SQ,
  );
  return isNeeded && castSelfSkill(world, hero, 'W');
}
