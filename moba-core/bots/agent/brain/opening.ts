/*
 * Builds the record that the steps of one turn read and write. Skill points and shopping come
 * first, then the context is refreshed and the team's plan, the hero's own task, its target and
 * the numbers around it are read from it. Fields that later steps fill in start as undefined,
 * false or null. A dead hero gets no record, which ends its turn.
 */
import { refreshActionContext } from '#core/bots/agent/action-context';
import type { BrainTurn } from '#core/bots/agent/brain/brain-turn';
import { autoLevelSkills } from '#core/bots/agent/seats/skill-levelling';
import type { BotSeat } from '#core/bots/behaviours/bot-seat';
import { runShopping } from '#core/bots/behaviours/economy/shopping';
import { selectCombatTarget } from '#core/bots/behaviours/fight/focus-target';
import { healthRatio } from '#core/bots/behaviours/toolkit/unit-ratios';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { isUnitInShopZone } from '#core/content/items/shop-zone';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { distSq } from '#core/kernel/geometry';
import { canMove } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/**
 * Smaller than the near radius below, so an enemy 1000 away counts among the near enemies but lies
 * beyond the range given to the target choice.
 */
const FOCUS_RANGE = 900;
/**
 * Squared, so that it compares directly with distSq and needs no square root.
 */
const NEAR_RADIUS_SQ = 1050 * 1050;

/**
 * Takes stock for a turn, and does what every turn begins with: skill points, shopping, dodging. Nothing when that was
 * the whole turn.
 */
export function openTurn(
  world: World,
  seat: BotSeat,
  hero: Unit,
  tier: BotDifficultyProfile,
): BrainTurn | undefined {
  const heroProfile = getBotHeroProfile(hero.heroId ?? '');
  autoLevelSkills(world, hero, heroProfile.skillOrder);
  shop(world, seat, hero, tier);
  // Checked only after levelling and shopping, so both are also attempted for a dead hero.
  if (!hero.alive) return undefined;

  const context = refreshActionContext(world, seat, hero, tier);
  const { team, role, allies, visibleEnemies, tactical } = context;
  const { commanders } = world.ai;
  const plan = commanders[team].getPlan();
  const assignment = commanders[team].getAssignment(hero.id);
  return {
    seat,
    context,
    now: world.timeSec,
    heroProfile,
    plan,
    assignment,
    order: assignment?.order ?? plan.primaryOrder,
    visibleIds: world.vision.getTeamVisibleSet(team),
    health: healthRatio(hero),
    canMove: canMove(hero),
    focusTarget: selectCombatTarget(hero, visibleEnemies, FOCUS_RANGE, tier, tactical, allies),
    nearEnemyCount: countNear(hero, visibleEnemies),
    nearAllyCount: countNear(hero, allies),
    earlyDive: undefined,
    positioning: { world, hero, role, tier, heroProfile },
    isEscaping: false,
    threatPoint: undefined,
    isFrontlineFallback: false,
    isKiteBlocked: false,
    mustStay: false,
    warding: { newLastWardAt: seat.lastWardAt, actionTaken: false },
    siegeStructure: undefined,
    isSiegeSafe: false,
    trade: undefined,
    dive: undefined,
    visionSpot: undefined,
    supportTask: null,
  };
}

/** Whoever plays for an absent person is careful with that person's gold. */
function shop(world: World, seat: BotSeat, hero: Unit, tier: BotDifficultyProfile): void {
  if (!isUnitInShopZone(hero, world.buildShopCtx())) return;
  const isRestricted = seat.controller === 'AI_TAKEOVER';
  const { telemetry } = world.ai;
  const pass = runShopping(world, hero, seat.role, tier, isRestricted, seat.lastShopAt, telemetry);
  // Kept on the seat because the next shopping pass receives it as the time of the last one.
  seat.lastShopAt = pass.newLastShopAt;
}

function countNear(hero: Unit, units: readonly Unit[]): number {
  // The border counts as near: offsets of 630 and 840 give 396900 + 705600 = 1102500, exactly the
  // limit. The hero itself is not left out if the list contains it.
  let count = 0;
  for (const unit of units) if (distSq(hero.x, hero.y, unit.x, unit.y) <= NEAR_RADIUS_SQ) count++;
  return count;
}
