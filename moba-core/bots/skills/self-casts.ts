import { manaRatio } from '#core/bots/awareness/unit-ratios';
import { isSkillReady, SkillSlotIndex } from '#core/bots/skills/skills';
import type { BotCombatContext } from '#core/bots/turn/bot-contexts';
import { isTemplateHeroId } from '#core/heroes/guest-heroes/guest-heroes';
import type { SkillKey } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Casts without a target. Each answers whether the world accepted it. */
export function castSelfSkill(world: World, hero: Unit, slot: SkillKey): boolean {
  return world.applyUnitCommand(hero, { type: 'Cast', slot: SkillSlotIndex[slot], targetKind: 'none' }).ok;
}

const LEAST_MANA = 0.42;

/** The empowering W of a hero of the template kit. */
export function castTemplateSelfW(world: World, hero: Unit): boolean {
  if (!isTemplateHeroId(hero.heroId) || !hero.alive || manaRatio(hero) < LEAST_MANA) return false;
  if (hero.autoAttack.phase === 'windup' || !isSkillReady(world, hero, 'W')) return false;
  return castSelfSkill(world, hero, 'W');
}

export function countBasicCombo({ telemetry, hero }: BotCombatContext): void {
  telemetry?.incHero(hero.id, 'combosBasic');
}

export function countAdvancedCombo({ telemetry, hero }: BotCombatContext): void {
  telemetry?.incHero(hero.id, 'combosAdvanced');
}
