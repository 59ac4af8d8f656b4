/*
 * Turns a decision to spend a skill on a target into a cast command for the world. Slots are tried
 * in order, each checked for rank, readiness and mana, then for reach, and the first command the
 * world accepts ends the search. Aiming depends on the skill's target type, and the result tells
 * the caller whether a cast was really accepted.
 */
import { isReady } from '#core/bots/spells/loadout-slots';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { atan2 } from '#core/kernel/deterministic-math';
import { clamp, dist } from '#core/kernel/geometry';
import type { SkillKey } from '#core/model/basics';
import type { SkillSlotState, Unit } from '#core/model/unit';
import { SkillSlotIndex, type UnitCommand } from '#core/model/unit-command';
import type { World } from '#core/model/world-api';

const MAGE_SLOTS: readonly SkillKey[] = ['Q', 'E', 'W'];
const OTHER_SLOTS: readonly SkillKey[] = ['Q'];

/** Uses a cheap damaging skill on a minion, monster or hero if there is enough mana. */
export function castWaveClearSkill(
  world: World,
  hero: Unit,
  target: Unit,
  relaxedManaFloor = false,
): boolean {
  const { skills, autoAttack, heroId = '' } = hero;
  if (!skills || autoAttack.phase === 'windup') return false;
  const slots = getBotHeroProfile(heroId).archetype === 'mage' ? MAGE_SLOTS : OTHER_SLOTS;
  for (const slot of slots) {
    const skill = skills[slot];
    if (isAffordable(hero, slot, skill, relaxedManaFloor) && castAt(world, hero, slot, target)) return true;
  }
  return false;
}

/** Aims the skill directly at a target in range. */
export function castAt(world: World, hero: Unit, slot: SkillKey, target: Unit): boolean {
  const order = hero.skills && castOrder(hero, slot, hero.skills[slot], target);
  return order ? world.applyUnitCommand(hero, order).ok : false;
}

/** Share of mana reserved for fights. */
const RESERVE = 0.34;
const RELAXED_RESERVE = 0.22;

export function isAffordable(hero: Unit, slot: SkillKey, skill: SkillSlotState, isRelaxed: boolean): boolean {
  const { cost, targetType } = skill.def;
  if (skill.rank < 1 || !isReady(skill)) return false;
  // Self and ally skills pass only in the Q slot. An ally-targeted Q still yields no command
  // later, because aiming has no case for it.
  if (slot !== 'Q' && (targetType === 'self' || targetType === 'allyUnit')) return false;
  if (hero.resourceType !== 'mana') return true;
  // The reserve is a floor for mana before the cast, not after it. With 1000 maximum mana the
  // floor is 340, or 220 when relaxed, while a skill costing 400 needs 400.
  const reserve = hero.stats.maxMp * (isRelaxed ? RELAXED_RESERVE : RESERVE);
  return hero.mp >= Math.max(cost[rankIndex(skill)] ?? 0, reserve);
}

/**
 * Ranks beyond the cost list use its last entry: rank 3 with a single cost gives index 0.
 */
function rankIndex({ def, rank }: SkillSlotState): number {
  return Math.min(rank - 1, def.cost.length - 1);
}

const SHORTEST_REACH = 550;
const LONGEST_REACH = 820;
const DEFAULT_REACH = 650;
const SELF_REACH = 320;

function castOrder(hero: Unit, slot: SkillKey, skill: SkillSlotState, target: Unit): UnitCommand | undefined {
  const { castRange, targetType } = skill.def;
  const distance = dist(hero.x, hero.y, target.x, target.y);
  const range = typeof castRange === 'number' ? castRange : (castRange?.[rankIndex(skill)] ?? castRange?.[0]);
  // A missing or zero range counts as 650. Other values are kept between 550 and 820, so a skill
  // with range 1200 is used only up to 820.
  const isInReach = distance <= clamp(range || DEFAULT_REACH, SHORTEST_REACH, LONGEST_REACH);
  const cast = { type: 'Cast', slot: SkillSlotIndex[slot] } as const;
  const { x, y, id } = target;
  switch (targetType) {
    case 'direction':
      return isInReach
        ? { ...cast, targetKind: 'direction', x, y, angle: atan2(y - hero.y, x - hero.x) }
        : undefined;
    case 'ground':
      return isInReach ? { ...cast, targetKind: 'point', x, y } : undefined;
    case 'enemyUnit':
      return isInReach ? { ...cast, targetKind: 'unit', targetId: id } : undefined;
    case 'self':
      return slot === 'Q' && distance <= SELF_REACH ? { ...cast, targetKind: 'none' } : undefined;
    default:
      return undefined;
  }
}
