/*
 * Decides whether a fighting bot uses a skill this turn and carries out the first one that is
 * accepted. `tryCombo` applies the waiting rules and then hands over to the routine for the hero:
 * a fixed sequence for one hero, a template for guest heroes, or a planned list for the rest. Each
 * routine stops at its first accepted cast, counts it in telemetry and reports it back. The time
 * of that cast is kept in the bot's memory, where it delays the next opening against a hero.
 */
import { clearCombo } from '#core/bots/agent/bot-seat';
import { botMemory } from '#core/bots/awareness/bot-memory';
import { countWithin } from '#core/bots/awareness/enemies/heroes-around';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { runTemplateHeroCombo } from '#core/bots/guest-heroes/template-combo';
import { predictAimPoint } from '#core/bots/skills/aim';
import { type PlannedSkillCast, planSkillCasts } from '#core/bots/skills/cast-planning';
import { stasisRemaining } from '#core/bots/skills/crowd-control';
import {
  castDirectionalSkill,
  castPointSkill,
  castUnitSkill,
  isCastPointDiveSafe,
} from '#core/bots/skills/guarded-casts';
import { castSelfSkill, countAdvancedCombo, countBasicCombo } from '#core/bots/skills/self-casts';
import { isSkillReady, skillRangeOr } from '#core/bots/skills/skills';
import { canUltExecute } from '#core/bots/skills/ultimate';
import type { BotCombatContext } from '#core/bots/turn/bot-contexts';
import { isTemplateHeroId } from '#core/heroes/guest-heroes/guest-heroes';
import { dist } from '#core/kernel/geometry';
import type { SkillKey, Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/** Bots with a higher combo skill need no pause between two skills. */
const FLUENT_RATE = 0.72;
/**
 * Multiplied by how far the combo rate falls short of `FLUENT_RATE`: a rate of 0.48 gives 0.24 *
 * 1.45 = 0.348 seconds.
 */
const LONGEST_PAUSE_SEC = 1.45;
const STASIS_SEC = 0.34;
const STASIS_AWARENESS = 0.55;

/**
 * Uses at most one skill on the target, at the speed of the bot's difficulty; returns whether one was used.
 */
export function tryCombo(context: BotCombatContext): boolean {
  const { world, hero, target, tier, combo } = context;
  const now = world.timeSec;
  const isHero = target.kind === 'hero';
  if (
    isHero &&
    tier.aimLeadAccuracy >= STASIS_AWARENESS &&
    (stasisRemaining(target, now) ?? 0) > STASIS_SEC
  ) {
    // Skills would be spent on a target still in stasis. Less skilled bots do not notice this, and
    // a remainder of up to 0.34 seconds is ignored.
    return false;
  }
  // If either unit is at or below its limit, the bot no longer waits for the attack and may use a
  // skill during the windup.
  const letsAttackLand = healthRatio(hero) > 0.28 && healthRatio(target) > 0.18;
  if (hero.autoAttack.phase === 'windup' && letsAttackLand) return false;
  const memory = botMemory(hero);
  // Pacing applies to opening on a hero. A combo already under way continues without pause or
  // roll, and so do casts on minions and monsters.
  if (isHero && combo.activeKey === null && tier.comboBasicRate < FLUENT_RATE) {
    const pause = (FLUENT_RATE - tier.comboBasicRate) * LONGEST_PAUSE_SEC;
    if (now - memory._lastComboCastAt < pause) return false;
    // Rolled after the pause has passed, so no chance is drawn while the bot is still waiting.
    if (!context.rollChance(Math.min(0.96, tier.comboBasicRate + 0.04))) return false;
  }
  // Done before the skills are chosen, so that the choice does not build on an outdated combo.
  if (combo.activeKey !== null && combo.expiresAt < now) clearCombo(combo);
  const hasCast = runHeroCombo(context);
  // A refused attempt leaves the time alone, so the bot may try again on its next turn without a
  // new pause.
  if (hasCast) memory._lastComboCastAt = now;
  return hasCast;
}

function runHeroCombo(context: BotCombatContext): boolean {
  const { hero, target } = context;
  const distance = dist(hero.x, hero.y, target.x, target.y);
  if (hero.heroId === 'pk_jianxian') return runPkJianxianCombo(context, distance);
  if (isTemplateHeroId(hero.heroId)) return runTemplateHeroCombo(context, distance);
  return runGenericCombo(context);
}

// ---------------------------------------------------------------- pk_jianxian

const SWORD_SKILLS: readonly SkillKey[] = ['W', 'Q', 'E'];
const CROWD_RADIUS = 440;

/** Approaches with an empowered attack, uses it, then spins; the ultimate is saved for a kill. */
export function runPkJianxianCombo(context: BotCombatContext, distance: number): boolean {
  const { world, hero, target } = context;
  // Measured to the target's edge plus a small margin. With a range of 450 and a target radius of
  // 50, the ultimate is considered up to 450 + 50 + 35 = 535.
  const reach = Math.max(420, skillRangeOr(hero, 'R', 450)) + target.radius + 35;
  if (distance <= reach && canUltExecute(context)) {
    if (castPointSkill(world, hero, 'R', target.x, target.y, target)) {
      countAdvancedCombo(context);
      return true;
    }
  }
  for (const slot of SWORD_SKILLS) {
    // A skill that is not due or is refused gives way to the next slot, so the order of
    // `SWORD_SKILLS` is the order of preference.
    if (!isSwordSkillDue(context, slot, distance) || !castSelfSkill(world, hero, slot)) continue;
    countBasicCombo(context);
    return true;
  }
  return false;
}

function isSwordSkillDue(context: BotCombatContext, slot: SkillKey, distance: number): boolean {
  const { world, hero } = context;
  if (!isSkillReady(world, hero, slot)) return false;
  if (slot === 'W') return distance <= 420 && isPressed(context);
  // Neither Q nor E is used while the spin lasts. W is decided above this line and stays
  // available.
  if ((hero.customState._pkJxESpinRemain ?? 0) > 0) return false;
  const isEmpowered = hero.buffs.some(({ key }) => key === 'pk_jianxian_q_empower');
  if (slot === 'Q') return !isEmpowered && distance <= 680;
  // While empowered, the spin waits if the target is within 235, where the attack should come
  // first. At 200 it is held back, at 300 it is used.
  return distance <= 340 && (!isEmpowered || distance > 235);
}

function isPressed({ hero, visibleEnemies }: BotCombatContext): boolean {
  return healthRatio(hero) < 0.78 || countWithin(visibleEnemies, hero, CROWD_RADIUS) >= 2;
}

// ---------------------------------------------------------------- all other heroes

/** Uses the skills chosen by `planSkillCasts` in order. */
export function runGenericCombo(context: BotCombatContext): boolean {
  const casts = planSkillCasts(context);
  for (let i = 0; i < casts.length; i++) {
    const cast = casts[i]!;
    // Mobility skills are skipped for a bot that has to keep its place. A refused cast also moves
    // on to the next planned one.
    if ((context.keepsPlace && cast.mobility) || !carryOut(context, cast)) continue;
    if (cast.slot === 'R') countAdvancedCombo(context);
    else countBasicCombo(context);
    return true;
  }
  return false;
}

function carryOut(context: BotCombatContext, cast: PlannedSkillCast): boolean {
  const { world, hero } = context;
  const { slot, aim, recipient } = cast;
  if (aim === 'self') return castSelfSkill(world, hero, slot);
  if (aim === 'unit') return castUnitSkill(world, hero, slot, recipient.id);
  // A destination fixed by the plan takes precedence over predicting where the target will be.
  const { x, y } = cast.destination ?? aimAt(context, cast, recipient);
  // The check is forced because the plan can mark a cast as mobility even if the skill's
  // definition does not. The cast functions below check again, but rely on the definition.
  if (cast.mobility && !isCastPointDiveSafe(world, hero, slot, x, y, recipient, true)) return false;
  const shoot = aim === 'direction' ? castDirectionalSkill : castPointSkill;
  return shoot(world, hero, slot, x, y, recipient);
}

function aimAt(
  { world, hero, tier, tactical }: BotCombatContext,
  cast: PlannedSkillCast,
  target: Unit,
): Vec2 {
  // The cast time enters the prediction together with the missile speed, since the target can move
  // during both.
  const { castTime } = hero.skills![cast.slot].def;
  return predictAimPoint(world, hero, target, cast.speed, castTime, tier, tactical);
}
