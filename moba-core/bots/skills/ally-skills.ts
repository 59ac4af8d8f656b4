/*
 * Decides which allied hero a bot should heal or shield, and casts such skills as quick reactions.
 * Each ally gets a need score, or none if it is out of reach or fine, and the highest score that
 * passes the caller's filter wins. Planned casts and reactions share this choice, but reactions
 * pass no enemies, so being targeted adds nothing there. Nothing is remembered between calls.
 */
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { castTemplateAllyW } from '#core/bots/guest-heroes/template-w';
import { castUnitSkill, isCastPointDiveSafe, skillCanCastOn } from '#core/bots/skills/guarded-casts';
import { castSelfSkill } from '#core/bots/skills/self-casts';
import { CC_MASK_HELD } from '#core/bots/skills/skill-damage';
import { isSkillReady, skillCastRange } from '#core/bots/skills/skills';
import { getShieldTotal } from '#core/combat/heals-and-shields';
import { dist } from '#core/kernel/geometry';
import { SKILL_KEYS, type SkillKey } from '#core/model/basics';
import { isTargetable } from '#core/model/crowd-control';
import type { SkillSlotState, Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Skills that help allies: whom to heal or shield, and quick reactions outside of combos. */

export type AllyFilter = (ally: Unit) => boolean;

/** The ally in range that most needs a heal or shield. */
export function pickHealShieldTarget(
  world: World,
  hero: Unit,
  skill: SkillSlotState,
  allies: readonly Unit[],
  enemies: readonly Unit[],
  filter: AllyFilter,
): Unit | undefined {
  let best: Unit | undefined;
  // Shields can lift health above 1 and so make a need negative, which must still beat having no
  // candidate.
  let bestNeed = Number.NEGATIVE_INFINITY;
  for (let i = 0; i < allies.length; i++) {
    const ally = allies[i]!;
    const need = rateNeed(world, hero, skill, ally, enemies);
    // The filter comes last, so it runs only for allies that would win or tie.
    if (need === undefined || need < bestNeed || !filter(ally)) continue;
    // Ties go to the lower id, so the result does not depend on the order of the list.
    if (need === bestNeed && best && best.id < ally.id) continue;
    best = ally;
    bestNeed = need;
  }
  return best;
}

/** The same, limited to allies that the hero can safely approach. */
export function pickSkillHealTarget(
  world: World,
  hero: Unit,
  slot: SkillKey,
  allies: readonly Unit[],
  enemies: readonly Unit[],
): Unit | undefined {
  const skill = hero.skills?.[slot];
  if (!skill) return undefined;
  return pickHealShieldTarget(world, hero, skill, allies, enemies, (ally) =>
    isCastPointDiveSafe(world, hero, slot, ally.x, ally.y, ally),
  );
}

/**
 * Share of maximum health above which help needs another reason, such as recent damage. Exactly
 * 0.52 still counts as needy.
 */
const WELL = 0.52;
const JUST_HURT_SEC = 1.5;

/** Undefined for allies that cannot be helped or do not need it. */
function rateNeed(
  world: World,
  hero: Unit,
  skill: SkillSlotState,
  ally: Unit,
  enemies: readonly Unit[],
): number | undefined {
  const { team, kind, ccMask, hp, stats } = ally;
  // The hero itself is never a candidate here; callers that may fall back to self-casting decide
  // that separately.
  if (ally === hero || !isTargetable(ally) || team !== hero.team || kind !== 'hero') return undefined;
  const distance = dist(hero.x, hero.y, ally.x, ally.y);
  if (distance > skillCastRange(skill)) return undefined;
  // Shields count as health, so an ally who already has a big one ranks lower. The minimum of 1
  // prevents a division by zero.
  const health = (hp + getShieldTotal(ally)) / Math.max(1, stats.maxHp);
  const isAttacked = isAimedAt(ally, enemies);
  const isHurt = world.timeSec - ally.lastHeroDamageTakenAt <= JUST_HURT_SEC;
  const isHeld = (ccMask & CC_MASK_HELD) !== 0;
  if (health > WELL && !isAttacked && !isHurt && !isHeld) return undefined;
  if (!skillCanCastOn(world, hero, skill, ally)) return undefined;
  // An ally at 0.4 health who is targeted from 500 away scores 0.6 + 0.28 - 0.025 = 0.855.
  // Distance costs only 0.05 per 1000 units, so it mostly settles close calls.
  return 1 - health + (isAttacked ? 0.28 : 0) + (isHurt ? 0.16 : 0) + (isHeld ? 0.2 : 0) - distance / 20000;
}

function isAimedAt({ id }: Unit, enemies: readonly Unit[]): boolean {
  for (let i = 0; i < enemies.length; i++) {
    const { alive, autoAttack, castState } = enemies[i]!;
    // An attack target or the target of a cast in progress is enough. Dead enemies are ignored,
    // even if they still hold a target.
    if (alive && (autoAttack.targetId === id || castState?.targetId === id)) return true;
  }
  return false;
}

// ---------------------------------------------------------------- quick reactions

const NOBODY: readonly Unit[] = [];
/** Uses an ally-targeted skill on the ally that most needs it. */
export function tryAllyTargetedSkill(world: World, hero: Unit, allies: readonly Unit[]): boolean {
  const { skills, castState, channelState } = hero;
  if (!skills || castState || channelState) return false;
  for (const slot of SKILL_KEYS) {
    // An ultimate is only planned, for allies in danger.
    if (slot === 'R' || skills[slot].def.targetType !== 'allyUnit' || !isSkillReady(world, hero, slot))
      continue;
    const ally = pickSkillHealTarget(world, hero, slot, allies, NOBODY);
    // If the cast is refused, the next slot gets its chance.
    if (ally && castUnitSkill(world, hero, slot, ally.id)) return true;
  }
  return castTemplateAllyW(world, hero, allies);
}

/** Uses a protective skill on the hero itself when it is under attack. */
export function tryDefensiveSelfSkill(world: World, hero: Unit): boolean {
  const { skills, heroId, lastHeroDamageTakenAt, lastDamagedAt } = hero;
  if (!hero.alive || !skills) return false;
  // Damage from heroes counts for longer than damage in general: 1.8 s against 1.1 s.
  const isPressed = world.timeSec - lastHeroDamageTakenAt < 1.8 || world.timeSec - lastDamagedAt < 1.1;
  if (!isPressed && healthRatio(hero) > WELL) return false;
  if (heroId === 'pk_jianxian') {
    // A ready W settles the matter: Q is tried only while W is not ready, not when casting W
    // fails.
    if (isSkillReady(world, hero, 'W')) return castSelfSkill(world, hero, 'W');
    return isSkillReady(world, hero, 'Q') && castSelfSkill(world, hero, 'Q');
  }
  return (
    skills.W.def.targetType === 'self' && isSkillReady(world, hero, 'W') && castSelfSkill(world, hero, 'W')
  );
}
