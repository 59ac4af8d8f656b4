/*
 * Decides whether a bot may spend R on its current target. Hard requirements come first, then
 * reasons to hold back, then the health limits that allow a cast on a lone hero, so the order of
 * the checks decides which rule wins. For combos, canUltExecute reuses the general check with the
 * combo flag set and adds a damage estimate for one hero.
 */
import { countWithin } from '#core/bots/awareness/enemies/heroes-around';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { isPrizedTarget } from '#core/bots/fight/hero-kinds';
import { upcomingEpicObjectivePos } from '#core/bots/objectives/objective-timers';
import { isHurtable } from '#core/bots/skills/crowd-control';
import { isSkillReady } from '#core/bots/skills/skills';
import type { BotCombatContext } from '#core/bots/turn/bot-contexts';
import { valueAtRank } from '#core/combat/casts';
import { getShieldTotal } from '#core/combat/heals-and-shields';
import { hasSmite } from '#core/content/items/shop';
import { PK_JIANXIAN } from '#core/heroes/data/heroes/pk-jianxian';
import { dist, distSq } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

const CROWD_RADIUS = 340;
const COMPANY_RADIUS = 1050;
const OBJECTIVE_SEC = 45;
const OBJECTIVE_RADIUS_SQ = 2200 * 2200;

/** Whether skills can affect the unit now. */
export function isOpenToSkills(world: World, hero: Unit, target: Unit): boolean {
  return target.team !== hero.team && isHurtable(target) && world.isUnitVisibleToViewer(hero, target);
}

/**
 * Whether to use the ultimate: always on a group, or on a single hero if it would only die with it. Runs
 * for every evaluated fight, so it must not allocate.
 */
export function shouldCastUltimate(context: BotCombatContext, inCombo = false, meleeCaster = false): boolean {
  const { world, hero, target, tier, visibleEnemies, tactical } = context;
  if (!isSkillReady(world, hero, 'R') || target.kind !== 'hero') return false;
  if (!isOpenToSkills(world, hero, target)) return false;
  const { ad, range } = hero.stats;
  const { maxHp } = target.stats;
  const health = healthRatio(hero);
  const targetHealth = healthRatio(target);
  const crowd = countWithin(visibleEnemies, target, CROWD_RADIUS);

  if (crowd <= 1) {
    const isInReach = dist(hero.x, hero.y, target.x, target.y) <= range + 45;
    // A lone target that basic attacks can finish does not need the ultimate: with 100 ad, that is
    // 145 hp or less within range + 45, as long as the hero itself has 35% health.
    if (target.hp <= 1.45 * ad && isInReach && health >= 0.35) return false;
    const isLost =
      tier.teamfightSkill >= 0.5 && visibleEnemies.length >= 3 && targetHealth > 0.34 && health < 0.42;
    if (isLost && countWithin(context.allies, hero, COMPANY_RADIUS) <= 1) return false;
  }
  // Runs before the group rule, so in a combo a caster not flagged as melee can be held back by
  // shields even against a crowd. At 1000 maxHp, 150 shields and 400 hp give 550, above 480, and
  // the cast waits.
  if (inCombo && (!meleeCaster || crowd <= 1) && tier.tradeAwareness >= 0.55 && targetHealth > 0.16) {
    const shields = getShieldTotal(target);
    if (shields >= 0.15 * maxHp && target.hp + shields > 0.48 * maxHp) return false;
  }
  if (crowd >= 2) return true;
  if (
    tier.objectiveSetupSkill >= 0.5 &&
    health >= 0.35 &&
    isKeptForObjective(world, hero, target, targetHealth)
  ) {
    return false;
  }
  // Without tactical data the target counts as able to Flash. At 70% health it then qualifies only
  // through the melee rule, while below 65% no further condition is needed.
  const cannotFlash = tactical?.isEnemyFlashOnCd(target.id, world.timeSec) ?? false;
  return (
    (cannotFlash && targetHealth <= 0.72 && health >= 0.34) ||
    (inCombo && targetHealth < 0.44) ||
    (meleeCaster && targetHealth < 0.78 && health >= 0.35) ||
    targetHealth < 0.65
  );
}

/**
 * Whether the ultimate is saved for an epic monster that spawns soon and far away. Exception: enemies who
 * would also be important there.
 */
function isKeptForObjective(world: World, hero: Unit, target: Unit, targetHealth: number): boolean {
  const pit = upcomingEpicObjectivePos(world, OBJECTIVE_SEC);
  if (!pit || distSq(hero.x, hero.y, pit.x, pit.y) <= OBJECTIVE_RADIUS_SQ || hasSmite(target)) return false;
  return targetHealth > 0.42 || !isPrizedTarget(target);
}

const KILL_HEALTH = 0.34;
const SURE_KILL = 1.08;

/** The same check within a combo, with additional conditions for certain heroes. */
export function canUltExecute(context: BotCombatContext): boolean {
  const { hero, target } = context;
  if (hero.heroId !== PK_JIANXIAN.id) {
    return shouldCastUltimate(context, true, hero.stats.rangeType === 'melee');
  }
  // The melee flag stays false for this hero, so the looser 78% limit does not apply.
  if (!shouldCastUltimate(context, true)) return false;
  const { damages, numbers } = PK_JIANXIAN.skills.R;
  const { rank } = hero.skills!.R;
  // The damage grows with the target's missing health. With 200 base damage and a ratio of 0.25, a
  // target at 370 of 1000 hp gives 200 + 0.25 * 630 = 357.5; times 1.08 that is 386, so it counts
  // as a kill although 37% is above KILL_HEALTH.
  const damage =
    valueAtRank(damages, rank) +
    valueAtRank(numbers.missingHpRatios, rank) * (target.stats.maxHp - target.hp);
  return healthRatio(target) < KILL_HEALTH || target.hp <= SURE_KILL * damage;
}
