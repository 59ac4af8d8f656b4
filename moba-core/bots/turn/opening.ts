/*
 * Starts a bot's turn: openTurn brings memory, skills and items up to date and returns the
 * BrainTurn that the steps of the turn read and fill in. pickOrder settles the order to follow
 * before any step runs. What must outlast the turn is kept in the seat and in the bot's memory,
 * while the BrainTurn is made anew for each turn, with neutral values where later steps do the
 * work.
 */
import type { BotSeat } from '#core/bots/agent/bot-seat';
import type { BotWorld } from '#core/bots/agent/bot-world';
import { botMemory } from '#core/bots/awareness/bot-memory';
import { rememberOpponents } from '#core/bots/awareness/enemies/opponent-memory';
import { isLaningPhase } from '#core/bots/awareness/lanes/laning-phase';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import type { MemberAssignment, TeamPlan } from '#core/bots/command/team-plan';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { MacroOrder } from '#core/bots/policy/macro-orders';
import { runShopping } from '#core/bots/shopping/shopping';
import { autoLevelSkills } from '#core/bots/skills/skill-levelling';
import { LANE_OF_ROLE, refreshActionContext } from '#core/bots/turn/action-context';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import type { BrainTurn } from '#core/bots/turn/brain-turn';
import { isUnitInShopZone } from '#core/content/items/shop-zone';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { distSq } from '#core/kernel/geometry';
import { canMove } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';

/**
 * Updates the bot's view of the situation, learns skills and shops. Returns undefined for a dead hero,
 * whose turn ends there.
 */
export function openTurn(
  world: BotWorld,
  seat: BotSeat,
  hero: Unit,
  tier: BotDifficultyProfile,
): BrainTurn | undefined {
  const heroProfile = getBotHeroProfile(hero.heroId ?? '');
  rememberOpponents(world, seat, hero);
  autoLevelSkills(world, hero, heroProfile.skillOrder);
  // Shopping comes before the check for death, so a dead hero can still spend its gold if the shop
  // zone accepts it.
  shop(world, seat, hero, tier);
  if (!hero.alive) {
    // Cleared at death, so that the hero does not take up an old retreat or walk to a recall spot
    // when it is back.
    seat.retreating = false;
    seat.recallReposition = null;
    return undefined;
  }

  const context = refreshActionContext(world, seat, hero, tier);
  const memory = botMemory(hero);
  const now = world.timeSec;
  // Set once, in the first turn of a living hero; a value that is already there stays, even 0.
  memory._aiFirstStepAt ??= now;
  const commander = world.ai.commanders[seat.team];
  const plan = commander.getPlan();
  const assignment = commander.getAssignment(hero.id);
  // The target and the counts are only starting values, which sizeUpFight replaces. The escape
  // fields come from memory, so an escape lasts over several turns until its time is up.
  return {
    seat,
    context,
    now,
    heroProfile,
    plan,
    assignment,
    order: pickOrder(context, assignment, plan),
    visibleIds: world.vision.getTeamVisibleSet(seat.team),
    health: healthRatio(hero),
    canMove: canMove(hero),
    positioning: { world, hero, role: seat.role, tier, heroProfile },
    focusTarget: undefined,
    nearEnemyCount: 0,
    nearAllyCount: 1,
    stance: 'even',
    hasNothingToLose: false,
    isEscaping: now < memory._escapeFlashUntil,
    threatPoint: memory._escapeFlashThreatPos,
    isFrontlineFallback: false,
    isKiteBlocked: false,
    mustStay: false,
    isStorming: false,
    warding: { newLastWardAt: seat.lastWardAt, actionTaken: false },
    siegeStructure: undefined,
    isSiegeSafe: false,
    trade: undefined,
    dive: undefined,
    visionSpot: undefined,
    supportTask: null,
    isJungleBusy: false,
    placeBesideCarry: undefined,
  };
}

const OWN_LANE_SQ = 1500 * 1500;

/**
 * Three cases in which the order to fight is ignored: a skirmish near minions the hero can kill, because
 * laners trade all the time; a wave that reaches an early laner in its own lane; and duels, where there is
 * nobody to group with.
 */
function pickOrder(
  { world, hero, role, lane, tactical }: BotActionContext,
  assignment: MemberAssignment | undefined,
  { primaryOrder }: TeamPlan,
): MacroOrder {
  const order = assignment?.order ?? primaryOrder;
  // Stands before the other checks because it holds for every role and needs no assignment.
  if (order === 'GROUP_FIGHT' && world.mode.duelWinConditions) return 'LANING';
  const isEarly = isLaningPhase(world);
  // Only these orders can still become LANING. Any other order passes through unchanged, and so
  // does every order of a jungler or of a bot without an assignment.
  const isCall = order === 'JOIN_SKIRMISH' || (isEarly && order === 'CATCH_WAVE');
  if (!isCall || !assignment || role === 'jungle') return order;
  if (order === 'CATCH_WAVE' && lane === LANE_OF_ROLE[role]) return 'LANING';
  const { enemyMinions, frontlineX, frontlineY } = tactical.getWave(lane);
  const isAtHome = distSq(hero.x, hero.y, frontlineX, frontlineY) <= OWN_LANE_SQ;
  const isHere = distSq(hero.x, hero.y, assignment.anchor.x, assignment.anchor.y) <= OWN_LANE_SQ;
  // Both the front of the lane and the place of the call must be within 1500 units of the hero.
  // With the front 900 away, a call 1400 away means LANING, while one 1600 away is followed. After
  // the laning phase the wave must also hold enemy minions.
  return (isEarly || enemyMinions > 0) && isAtHome && isHere ? 'LANING' : order;
}

/** A bot that replaces a player spends their gold carefully. */
function shop(world: BotWorld, seat: BotSeat, hero: Unit, tier: BotDifficultyProfile): void {
  if (!isUnitInShopZone(hero, world.buildShopCtx())) return;
  const isRestricted = seat.controller === 'AI_TAKEOVER';
  const { telemetry } = world.ai;
  const pass = runShopping(world, hero, seat.role, tier, isRestricted, seat.lastShopAt, telemetry);
  // The next pass is given this time, so it has to be kept in the seat between turns.
  seat.lastShopAt = pass.newLastShopAt;
}
