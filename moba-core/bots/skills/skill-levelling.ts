/*
 * Spends a bot's skill points one rank at a time, following the hero's own order and falling back
 * to a general one when the planned skill cannot be raised.
 */
import { canRankUpSkill } from '#core/combat/skill-ranks';
import { SKILL_KEYS, type SkillKey } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import { SkillSlotIndex } from '#core/model/unit-command';
import type { World } from '#core/model/world-api';

/** Used if the skill in the hero's own order cannot be upgraded now. */
const FALLBACK_ORDER: readonly SkillKey[] = ['R', 'Q', 'W', 'E'];
/**
 * Bounds the loop; points beyond six wait for the next call.
 */
const MOST_RANKS_A_TURN = 6;

/** Spends skill points according to the hero's skill order. */
export function autoLevelSkills(world: World, hero: Unit, skillOrder: readonly SkillKey[]): void {
  for (let pass = 0; pass < MOST_RANKS_A_TURN && hero.skillPoints > 0; pass++) {
    if (!learnNextRank(world, hero, skillOrder)) return;
  }
}

function learnNextRank(world: World, hero: Unit, skillOrder: readonly SkillKey[]): boolean {
  const { skills } = hero;
  if (!skills) return false;
  let learned = 0;
  for (const key of SKILL_KEYS) learned += skills[key].rank;
  // The ranks learned so far are the position in the order: after three ranks, entry 3 is next.
  // Past the end the last entry repeats, and an empty order gives Q.
  const planned = skillOrder[Math.min(learned, skillOrder.length - 1)] ?? 'Q';
  // Stops at the first accepted upgrade, so one call spends at most one point.
  return raiseSkill(world, hero, planned) || FALLBACK_ORDER.some((key) => raiseSkill(world, hero, key));
}

function raiseSkill(world: World, hero: Unit, key: SkillKey): boolean {
  const slot = SkillSlotIndex[key];
  const { rank, def } = hero.skills![key];
  if (!canRankUpSkill(hero.level, slot, rank, def.maxRank)) return false;
  return world.applyUnitCommand(hero, { type: 'LevelUp', slot }).ok;
}
