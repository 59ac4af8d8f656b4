import type { BrainTurn } from '#core/bots/agent/brain/brain-turn';
import { findAttackableEnemyStructure } from '#core/bots/agent/movement/lane-queries';
import { isStructureSafeToHit } from '#core/bots/agent/movement/turret-cover';
import { computeHoldVisionSpot } from '#core/bots/agent/movement/vision-spot';
import { botMemory } from '#core/bots/awareness/bot-memory';
import { evaluateTowerDive } from '#core/bots/behaviours/fight/tower-dive';
import { evaluateTrade } from '#core/bots/behaviours/fight/trade';
import { pickLaneSupportTask } from '#core/bots/behaviours/lane/lane-support';
import type { BotIntent } from '#core/bots/policy/bot-intents';

const SIEGE_RADIUS = 1100;
/** Unseen enemies matter less to a bot that does not stay in its lane. */
const FOG_RISK_ABROAD = 0.45;

/** What the choice needs to know, and is too costly for turns that end before it. */
export function evaluateSituation(turn: BrainTurn): boolean {
  const { seat, context, focusTarget, order } = turn;
  const { world, hero, team, role, tier, lane, allies, visibleEnemies, tactical, telemetry } = context;
  const structure = findAttackableEnemyStructure(world, hero, SIEGE_RADIUS);
  turn.siegeStructure = structure;
  turn.isSiegeSafe = structure !== undefined && isStructureSafeToHit(world, hero, structure);
  if (focusTarget) {
    const laneRisk = tactical.blackboard.fogBelief.laneGankRisk[lane];
    turn.trade = evaluateTrade(world, hero, focusTarget, allies, visibleEnemies, tactical, tier, {
      matchupDangerBias: seat.matchupDangerBias.get(focusTarget.id) ?? 0,
      fogLaneRisk: order === 'LANING' ? laneRisk : laneRisk * FOG_RISK_ABROAD,
    });
    turn.dive =
      turn.earlyDive ?? evaluateTowerDive(world, hero, focusTarget, allies, tier, tactical, telemetry);
  }
  const { archetype } = turn.heroProfile;
  turn.visionSpot = computeHoldVisionSpot(
    world,
    seat,
    hero,
    archetype,
    tier,
    turn.assignment,
    allies,
    tactical,
    order,
  );
  if (role === 'jungle') turn.supportTask = pickLaneSupportTask(world, hero, team, tier, tactical, allies);
  return false;
}

/** Intents that take a while to pay off; the others may change after a second. */
const LONG_INTENTS: ReadonlySet<BotIntent> = new Set<BotIntent>([
  'WAVE_CONTROL',
  'JUNGLE_CLEAR',
  'CATCH_WAVE',
  'GANK_ROAM',
  'SIEGE_TOWER',
  'HOLD_VISION',
  'BUSH_AMBUSH',
]);
const LONG_LOCK_SEC = 3.2;
const SHORT_LOCK_SEC = 1;

export function chooseIntent(turn: BrainTurn): boolean {
  const { seat, context, now, order } = turn;
  const { hero, tactical, telemetry } = context;
  const intent = selectBestIntent(turn);
  if (intent !== seat.currentIntent) {
    seat.intentLockedUntil = now + (LONG_INTENTS.has(intent) ? LONG_LOCK_SEC : SHORT_LOCK_SEC);
  }
  seat.currentIntent = intent;
  telemetry.recordIntent(hero.id, intent);

  const skirmish = order === 'JOIN_SKIRMISH' ? tactical.blackboard.activeSkirmish : null;
  const memory = botMemory(hero);
  if (skirmish && memory._lastSkirmishRallyKey !== skirmish.startedAt) {
    memory._lastSkirmishRallyKey = skirmish.startedAt;
    telemetry.incHero(hero.id, 'skirmishRallies');
  }
  return false;
}

/**
 * What the bot should be about now: any intent but "RETREAT" and "RECALL", which have steps of their own. The seat still
 * holds the last intent and its lock.
 */
export function selectBestIntent({
  focusTarget,
  nearEnemyCount,
  nearAllyCount,
  isSiegeSafe,
}: BrainTurn): Exclude<BotIntent, 'RETREAT' | 'RECALL'> {
  if (focusTarget && nearEnemyCount <= nearAllyCount) return 'FIGHT_ENGAGE';
  return isSiegeSafe ? 'SIEGE_TOWER' : 'WAVE_CONTROL';
}
