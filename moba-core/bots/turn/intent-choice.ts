import { botMemory } from '#core/bots/awareness/bot-memory';
import type { BotIntent } from '#core/bots/policy/bot-intents';
import type { BrainTurn } from '#core/bots/turn/brain-turn';
import { type ChosenIntent, INTENT_RULES } from '#core/bots/turn/intent-scores';
import { isWithin } from '#core/kernel/geometry';
import { enemyTeam } from '#core/model/basics';

/** Intents that are kept for longer; others may change after a second. */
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
 * Bonus for the current intent, so that the bot does not switch between two that are equally good. It is
 * higher in a fight, which always looks worse after the first skills have been used.
 */
const HABIT = 4;
const FIGHT_HABIT = 12;

/**
 * Chooses the intent with the highest score. While the current one is locked and still possible, only a
 * fight can replace it.
 */
export function selectBestIntent(turn: BrainTurn): ChosenIntent {
  const { currentIntent, intentLockedUntil } = turn.seat;
  const isLocked = turn.now < intentLockedUntil;
  const order = isHeldUpAtNexus(turn) ? 'GROUP_FIGHT' : turn.order;
  let best: ChosenIntent = 'ADVANCE_MACRO';
  let bestScore = Number.NEGATIVE_INFINITY;
  let bestFight: ChosenIntent | undefined;
  let bestFightScore = Number.NEGATIVE_INFINITY;
  let currentScore: number | undefined;
  for (let i = 0; i < INTENT_RULES.length; i++) {
    const { intent, isFight, base, weigh } = INTENT_RULES[i]!;
    const weight = weigh(turn);
    if (weight === undefined) continue;
    const isCurrent = intent === currentIntent;
    const habit = isCurrent ? (isFight ? FIGHT_HABIT : HABIT) : 0;
    const score = (base[order] ?? base.otherwise) + weight + habit;
    if (isCurrent) currentScore = score;
    if (score > bestScore) {
      best = intent;
      bestScore = score;
    }
    if (isFight && score > bestFightScore) {
      bestFight = intent;
      bestFightScore = score;
    }
  }
  if (!isLocked || currentScore === undefined) return best;
  return bestFight && bestFightScore > currentScore ? bestFight : (currentIntent as ChosenIntent);
}

const NEXUS_RADIUS = 3000;

/**
 * Whether the hero has come to end the match but can hit nothing yet, because defenders kill the wave. Running on
 * would not help, so it fights them as a group does.
 */
function isHeldUpAtNexus({ context: { world, hero, team }, order, isSiegeSafe }: BrainTurn): boolean {
  return (
    order === 'BACKDOOR' && !isSiegeSafe && isWithin(hero, world.map.nexus[enemyTeam(team)], NEXUS_RADIUS)
  );
}
