/*
 * Sends cast commands that need no target and counts combo casts per hero, if telemetry is
 * present.
 */
import type { BotCombatContext } from '#core/bots/turn/bot-contexts';
import type { SkillKey } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import { SkillSlotIndex } from '#core/model/unit-command';
import type { World } from '#core/model/world-api';

/** Skills without a target. Each returns whether the cast was accepted. */
export function castSelfSkill(world: World, hero: Unit, slot: SkillKey): boolean {
  // There is no landing point here, so no turret check precedes the command.
  return world.applyUnitCommand(hero, { type: 'Cast', slot: SkillSlotIndex[slot], targetKind: 'none' }).ok;
}

/**
 * Combos call this after an accepted cast, so refused attempts are not counted.
 */
export function countBasicCombo({ telemetry, hero }: BotCombatContext): void {
  telemetry?.incHero(hero.id, 'combosBasic');
}

export function countAdvancedCombo({ telemetry, hero }: BotCombatContext): void {
  telemetry?.incHero(hero.id, 'combosAdvanced');
}
