import { botMemory } from '#core/bots/awareness/bot-memory';
import { hasVisibleEnemyMinionNear } from '#core/bots/awareness/lanes/lane-queries';
import { isLaningPhase } from '#core/bots/awareness/lanes/laning-phase';
import { type GankCall, liveNote } from '#core/bots/awareness/team/team-notes';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { LEAST_FIGHT_SKILL } from '#core/bots/fight/fight-stance';
import { findSafeCarrySideCamp } from '#core/bots/jungle/camp-queries';
import { isPitWorthComing, weighJunglersCamps } from '#core/bots/jungle/jungler-weights';
import type { BotIntent } from '#core/bots/policy/bot-intents';
import type { MacroOrder } from '#core/bots/policy/macro-orders';
import { isAmbushPromising, isReadyToLurk } from '#core/bots/roam/ambush';
import { hasGankTarget, isGankWindowOpen } from '#core/bots/roam/gank';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import type { BrainTurn } from '#core/bots/turn/brain-turn';
import { daresToSiege } from '#core/bots/turrets/siege-steps';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { clamp, distSq, isWithin } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';

/** The intents that can be chosen here; retreats and recalls have their own steps. */
export type ChosenIntent = Exclude<BotIntent, 'RETREAT' | 'RECALL'>;

/** Scores an intent; about 50 means normal work. Undefined if the intent is impossible. */
export interface IntentRule {
  readonly intent: ChosenIntent;
  readonly isFight?: boolean;
  /** Base score by order; `otherwise` applies to all others. */
  readonly base: Readonly<Partial<Record<MacroOrder, number>>> & { readonly otherwise: number };
  readonly weigh: (turn: BrainTurn) => number | undefined;
}

/** In a tie, the first one wins. */
export const INTENT_RULES: readonly IntentRule[] = [
  {
    intent: 'FIGHT_ENGAGE',
    isFight: true,
    base: {
      LANING: 34,
      CATCH_WAVE: 34,
      SPLIT_PUSH: 38,
      DEFEND_BASE: 62,
      JOIN_SKIRMISH: 62,
      GROUP_FIGHT: 54,
      CONTEST_BARON: 48,
      CONTEST_DRAGON: 48,
      CONTEST_HERALD: 48,
      BACKDOOR: 20,
      otherwise: 46,
    },
    weigh: weighFight,
  },
  { intent: 'KITE_POKE', isFight: true, base: { BACKDOOR: 10, otherwise: 34 }, weigh: weighPoke },
  { intent: 'PEEL_ALLY', isFight: true, base: { otherwise: 66 }, weigh: weighPeel },
  {
    intent: 'OBJECTIVE_CONTEST',
    base: { CONTEST_BARON: 76, CONTEST_DRAGON: 74, CONTEST_HERALD: 72, otherwise: 0 },
    weigh: weighObjective,
  },
  {
    intent: 'HOLD_VISION',
    base: { LANING: 56, PREPARE_BARON: 64, PREPARE_DRAGON: 64, otherwise: 44 },
    weigh: ({ visionSpot }) => (visionSpot ? 0 : undefined),
  },
  { intent: 'INVADE_BUFF', base: { INVADE_BUFF: 74, otherwise: 0 }, weigh: onlyByOrder('INVADE_BUFF') },
  {
    intent: 'SIEGE_TOWER',
    base: {
      DEFEND_BASE: 10,
      GROUP_FIGHT: 68,
      SPLIT_PUSH: 68,
      CROSS_MAP_TRADE: 70,
      BACKDOOR: 82,
      otherwise: 56,
    },
    weigh: weighSiege,
  },
  {
    intent: 'GANK_ROAM',
    base: { LANING: 57, CATCH_WAVE: 57, SPLIT_PUSH: 50, otherwise: 36 },
    weigh: weighGank,
  },
  { intent: 'BUSH_AMBUSH', base: { DEFEND_BASE: 10, otherwise: 49 }, weigh: weighAmbush },
  {
    intent: 'JUNGLE_CLEAR',
    base: { LANING: 54, SPLIT_PUSH: 50, DEFEND_BASE: 10, otherwise: 40 },
    weigh: weighCamps,
  },
  {
    intent: 'WAVE_CONTROL',
    base: {
      LANING: 52,
      SPLIT_PUSH: 58,
      DEFEND_BASE: 56,
      CATCH_WAVE: 50,
      CROSS_MAP_TRADE: 46,
      BACKDOOR: 30,
      otherwise: 38,
    },
    weigh: weighWave,
  },
  { intent: 'CATCH_WAVE', base: { CATCH_WAVE: 66, otherwise: 0 }, weigh: onlyByOrder('CATCH_WAVE') },
  {
    intent: 'ADVANCE_MACRO',
    base: {
      LANING: 30,
      JOIN_SKIRMISH: 66,
      GROUP_FIGHT: 50,
      PREPARE_BARON: 60,
      PREPARE_DRAGON: 60,
      BACKDOOR: 60,
      otherwise: 45,
    },
    weigh: weighAdvance,
  },
];

function onlyByOrder(order: MacroOrder): (turn: BrainTurn) => number | undefined {
  return (turn) => (turn.order === order ? 0 : undefined);
}

// ---------------------------------------------------------------- fights

const JUST_HIT_SEC = 1.6;
/** Penalty for fights in the laning phase, because minions deal more damage than the enemy hero. */
const LANE_PEACE = 40;
/** Bonus for a fight in a duel, once both have learned their skills. */
const DUEL_ZEAL = 30;
/** Bonus for good odds. It outweighs a bad matchup against one enemy, but not the laning penalty. */
const PRESSING = 22;

/** In their lanes, bots trade while farming; a longer fight must be promising. */
function weighFight(turn: BrainTurn) {
  const { context, now, order, focusTarget, trade, dive, nearAllyCount, nearEnemyCount } = turn;
  if (!focusTarget || !trade) return undefined;
  let weight = clamp(20 * trade.tradeAdvantage, -16, 16);
  const isHelped = nearAllyCount > nearEnemyCount || (nearAllyCount > 1 && nearAllyCount === nearEnemyCount);
  const isKill = trade.canSoloKill || (trade.shouldAllIn && isHelped);
  const zeal = duelZeal(context);
  if (order === 'LANING' && !isKill) weight -= (1 - zeal) * lanePeace(turn, focusTarget);
  weight += DUEL_ZEAL * zeal;
  if (trade.shouldAllIn) weight += 32;
  if (turn.stance === 'press') weight += PRESSING;
  else weight += trade.safeToEngage ? 6 : -26;
  if (trade.safeToEngage && now - context.hero.lastHeroDamageTakenAt < JUST_HIT_SEC) weight += 10;
  if (trade.safeToEngage && nearAllyCount > nearEnemyCount) weight += 8;
  switch (dive?.decision) {
    case 'dive_commit':
      return weight + 24;
    case 'abort':
    case 'step_out_reset_aggro':
      return weight - 40;
    case 'poke_outside_tower':
      return weight - 14;
    default:
      return isProvoked(turn) ? Math.max(weight, ANSWER) : weight;
  }
}

/** Outweighs farming. */
const ANSWER = 26;
/** A bot puts up with an attack for this time multiplied by its mistake rate. */
const PATIENCE_SEC = 10;

/**
 * Whether the hero should hit back: on a lane only where no minions would defend the attacker, elsewhere
 * unless the fight looks lost.
 */
function isProvoked({ context, now, order, stance, visibleIds }: BrainTurn): boolean {
  const { world, hero, team, tier } = context;
  if (now - botMemory(hero)._leftAloneAt <= PATIENCE_SEC * tier.mistakeRate) return false;
  if (order !== 'LANING') {
    return tier.teamfightSkill >= LEAST_FIGHT_SKILL && (stance === 'press' || stance === 'even');
  }
  return !hasVisibleEnemyMinionNear(world, team, hero.x, hero.y, WAVE_RADIUS, visibleIds);
}

const ZEAL_FROM_LEVEL = 2;
const FULL_ZEAL_LEVEL = 5;

/**
 * A kill decides a duel, so after the first levels, duellists look for the fight instead of farming. From 0
 * to 1.
 */
function duelZeal({ world, hero }: BotActionContext): number {
  if (!world.mode.duelWinConditions) return 0;
  return clamp((hero.level - ZEAL_FROM_LEVEL) / (FULL_ZEAL_LEVEL - ZEAL_FROM_LEVEL), 0, 1);
}

const PREY = { health: 0.55, lead: 0.15 };
/** Share of the penalty that applies to a laner who would win. */
const BOLD_SHARE = 0.3;

/**
 * A laner fights an injured opponent, one that its lane partner is attacking, or any other when it has the
 * advantage.
 */
function lanePeace(turn: BrainTurn, target: Unit): number {
  const { context, health, stance } = turn;
  const { hero, role } = context;
  if (role === 'jungle' || stance === 'wary' || stance === 'flee') return LANE_PEACE;
  const left = healthRatio(target);
  if (left < PREY.health && health > left + PREY.lead) return 0;
  if (isPartnerAt(turn, target)) return 0;
  const hasEdge = health > left + PREY.lead || hero.level > target.level;
  if (stance !== 'press' || !hasEdge || role === 'support') return LANE_PEACE;
  return LANE_PEACE * BOLD_SHARE;
}

const JOINT = { advantage: 0.05, range: 900, sec: 1.2 };

/** Two allies in the same lane attack together; alone, each of them would be attacked by both opponents. */
function isPartnerAt({ context, now, trade }: BrainTurn, target: Unit): boolean {
  if (!trade?.safeToEngage || trade.tradeAdvantage < JOINT.advantage) return false;
  if (now - target.lastHeroDamageTakenAt > JOINT.sec) return false;
  const { hero, allies } = context;
  return allies.some(
    (ally) =>
      ally !== hero && now - ally.lastHeroDamageDealtAt <= JOINT.sec && isWithin(ally, hero, JOINT.range),
  );
}

const POKE_SKILL = 0.3;

/** A ranged hero attacks from a distance where it would not stay for a fight. */
function weighPoke({ context, focusTarget, trade, dive, order }: BrainTurn) {
  const { hero, tier } = context;
  if (!focusTarget || !trade || hero.stats.rangeType !== 'ranged') return undefined;
  // During laning, this is part of taking last hits.
  if (order === 'LANING') return undefined;
  if (dive?.decision === 'poke_outside_tower') return 26;
  if (dive?.decision === 'abort' || tier.kitingSkill < POKE_SKILL) return undefined;
  return clamp(20 * trade.tradeAdvantage, -20, 14) + 12 * tier.kitingSkill;
}

const CARRY_THREAT_SQ = 480 * 480;
const HARMED_SEC = 2.5;

/** Heroes who can protect allies do so when an enemy attacks a damage dealer. */
function weighPeel({ context, heroProfile, focusTarget, now, dive }: BrainTurn) {
  const { hero, role, allies } = context;
  if (!focusTarget || dive?.decision === 'abort') return undefined;
  if (!heroProfile.isPeeler && role !== 'support') return undefined;
  for (const ally of allies) {
    if (ally === hero || now - ally.lastHeroDamageTakenAt > HARMED_SEC) continue;
    if (distSq(ally.x, ally.y, focusTarget.x, focusTarget.y) > CARRY_THREAT_SQ) continue;
    const { archetype } = getBotHeroProfile(ally.heroId ?? '');
    if (archetype === 'marksman' || archetype === 'mage') return healthRatio(ally) < 0.5 ? 10 : 0;
  }
  return undefined;
}

// ---------------------------------------------------------------- objectives and structures

function weighObjective(turn: BrainTurn) {
  const { context, assignment, order } = turn;
  const isContest = order === 'CONTEST_BARON' || order === 'CONTEST_DRAGON' || order === 'CONTEST_HERALD';
  if (!assignment || !isContest) return undefined;
  return context.role === 'jungle' && !isPitWorthComing(turn, assignment.anchor) ? -40 : 0;
}

function weighSiege(turn: BrainTurn) {
  const { context, siegeStructure, isSiegeSafe, focusTarget, trade } = turn;
  if (!siegeStructure || !isSiegeSafe || isCalledOff(turn, siegeStructure)) return undefined;
  if (!daresToSiege(context, siegeStructure)) return undefined;
  let weight = 0;
  if (siegeStructure.kind === 'nexus') weight += 40;
  else if (siegeStructure.kind === 'inhibitor') weight += 14;
  if (healthRatio(siegeStructure) < 0.35) weight += 10;
  if (focusTarget && !trade?.safeToEngage) weight -= 14;
  return weight;
}

const WAVE_RADIUS = 800;
const NEARLY_DOWN = 0.15;

/**
 * An early laner stops attacking the turret when its opponent or the next wave arrives, because it would
 * lose last hits and health.
 */
function isCalledOff({ context, order, focusTarget, visibleIds }: BrainTurn, structure: Unit): boolean {
  if (order !== 'LANING' || !isLaningPhase(context.world) || healthRatio(structure) < NEARLY_DOWN)
    return false;
  const { world, hero, team } = context;
  return (
    focusTarget !== undefined ||
    hasVisibleEnemyMinionNear(world, team, hero.x, hero.y, WAVE_RADIUS, visibleIds)
  );
}

const CONTACT_SQ = 850 * 850;

/** During a skirmish there is no reason to walk on, so other intents are preferred. */
function weighAdvance({ context: { hero }, order, focusTarget }: BrainTurn) {
  if (order !== 'JOIN_SKIRMISH' || !focusTarget) return 0;
  return distSq(hero.x, hero.y, focusTarget.x, focusTarget.y) <= CONTACT_SQ ? -40 : 0;
}

// ---------------------------------------------------------------- roaming

/** Bonus for an active gank, which takes priority even over a wave the hero was sent to. */
const CALLED = 20;
/**
 * Bonus for a hero close to its target, so that it does not turn around because the team gathers elsewhere.
 */
const ABOUT_TO_STRIKE = 34;
const JOIN_RADIUS_SQ = 1750 * 1750;

function weighGank(turn: BrainTurn) {
  const { context, now, order, isJungleBusy, focusTarget } = turn;
  const { world, hero, role, lane, tactical, tier, allies } = context;
  const call = liveNote(tactical.blackboard.gankCall, now);
  if (call && isPartOf(call, hero.id)) {
    const isNeededElsewhere = order !== 'LANING' && order !== 'CATCH_WAVE' && order !== 'DEFEND_BASE';
    return isNeededElsewhere && isTargetNear(call, hero) ? ABOUT_TO_STRIKE : CALLED;
  }
  if (isJungleBusy) return undefined;
  if (call?.lane === lane && isTargetNear(call, hero) && hasCallerCome(call, allies)) return CALLED;
  if (role !== 'jungle' && focusTarget) return undefined;
  if (!isGankWindowOpen(world, hero, role, lane, tactical, tier, allies)) return undefined;
  return !call && isFreeToRoam(turn) && hasGankTarget(context) ? CALLED : 0;
}

/** After the laning phase, a solo laner may leave for a kill, unless a base is under attack. */
function isFreeToRoam({ context: { world, role }, now, order }: BrainTurn): boolean {
  if (role !== 'mid' && role !== 'top') return false;
  return (
    !isLaningPhase({ mode: world.mode, timeSec: now }) && order !== 'DEFEND_BASE' && order !== 'BACKDOOR'
  );
}

function isPartOf({ callerId, coRoamerId }: GankCall, heroId: number): boolean {
  return callerId === heroId || coRoamerId === heroId;
}

const CALLER_RADIUS = 1350;

/** Until the ganker arrives, the laner continues farming normally. */
function hasCallerCome({ callerId, lastKnownTargetPos }: GankCall, allies: readonly Unit[]): boolean {
  return allies.some((ally) => ally.id === callerId && isWithin(ally, lastKnownTargetPos, CALLER_RADIUS));
}

function isTargetNear({ lastKnownTargetPos: { x, y } }: GankCall, hero: { x: number; y: number }): boolean {
  return distSq(hero.x, hero.y, x, y) <= JOIN_RADIUS_SQ;
}

/** Score of an ambush: higher than for walking, a wave or a new camp, lower than for an epic monster. */
const LURKING = 22;
const PREY_FROM_SQ = 620 * 620;
const PREY_TO_SQ = 1850 * 1850;

/**
 * Only considered if an enemy may come by. Heroes who are still tied to a lane do not leave it for an
 * ambush.
 */
function weighAmbush({ context, now, heroProfile }: BrainTurn) {
  const { hero, tactical, visibleEnemies } = context;
  const plan = liveNote(tactical.blackboard.ambushPlan, now);
  if (plan?.participants.includes(hero.id)) return LURKING;
  if (heroProfile.archetype === 'marksman' || !isReadyToLurk(context)) return undefined;
  const hasPrey = visibleEnemies.some(({ x, y }) => {
    const distanceSq = distSq(hero.x, hero.y, x, y);
    return distanceSq >= PREY_FROM_SQ && distanceSq <= PREY_TO_SQ;
  });
  if (!hasPrey) return undefined;
  return !isLaningPhase(context.world) && !plan && isAmbushPromising(context) ? LURKING : 0;
}

// ---------------------------------------------------------------- farming

const CAMP_FROM_SEC = 300;
const CAMP_HEALTH = 0.6;
const LANE_RADIUS = 950;

/** Normal work for junglers; laners take a small camp while their lane is empty. */
function weighCamps(turn: BrainTurn) {
  const { context, now, health, focusTarget, visibleIds } = turn;
  const { world, hero, team, role, lane, allies, tactical } = context;
  if (role === 'jungle') return world.map.camps.length > 0 ? weighJunglersCamps(turn) : undefined;
  if (role === 'support' || focusTarget || now < CAMP_FROM_SEC || health < CAMP_HEALTH) return undefined;
  if (tactical.getWave(lane).enemyMinions > 0) return undefined;
  if (hasVisibleEnemyMinionNear(world, team, hero.x, hero.y, LANE_RADIUS, visibleIds)) return undefined;
  return findSafeCarrySideCamp(world, team, hero, allies) ? 0 : undefined;
}

const AT_DEFENCE = 3000;

function weighWave({ context, order, assignment, supportTask }: BrainTurn) {
  // When defending the base, waves that do not threaten it are ignored.
  if (order === 'DEFEND_BASE' && assignment && !isWithin(context.hero, assignment.anchor, AT_DEFENCE))
    return -20;
  if (context.role !== 'jungle') return 0;
  if (supportTask) return supportTask.kind === 'post_gank_shove' ? 14 : 4;
  // On maps without camps, the jungler plays a lane.
  return context.world.map.camps.length === 0 || order === 'DEFEND_BASE' ? 0 : -20;
}
