import { botMemory, type FightStance } from '#core/bots/awareness/bot-memory';
import { findNearest } from '#core/bots/awareness/enemies/heroes-around';
import { weighFightOdds } from '#core/bots/fight/fight-odds';
import { hasNothingToLose } from '#core/bots/retreat/last-stand';
import type { BrainTurn } from '#core/bots/turn/brain-turn';
import { isWithin } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';

const CONTACT = 1300;
const JUST_HIT_SEC = 2;
/** Maximum response time when the hero takes damage. */
const PAINED_RESPONSE_SEC = 1.7;

/**
 * Judges the fight as a whole. The bot notices a change only after its response time, so weak bots join
 * late and stay too long, and no bot changes its mind with every hit.
 */
export function takeStance(turn: BrainTurn): boolean {
  const { context, now } = turn;
  const { hero, tier, visibleEnemies } = context;
  const memory = botMemory(hero);
  const isHit = now - hero.lastHeroDamageTakenAt < JUST_HIT_SEC;
  if (!isHit) memory._leftAloneAt = now;
  const enemy = findNearest(visibleEnemies, hero);
  if (!enemy || !isWithin(hero, enemy, CONTACT)) {
    memory._stance = 'even';
    memory._stanceFittedAt = now;
  } else {
    const fitting = judgeStance(turn, enemy);
    const responseSec = isHit ? Math.min(tier.roamResponseSec, PAINED_RESPONSE_SEC) : tier.roamResponseSec;
    if (now - memory._stanceFittedAt >= responseSec) memory._stance = fitting;
    if (memory._stance === fitting) memory._stanceFittedAt = now;
  }
  turn.hasNothingToLose = hasNothingToLose(turn);
  turn.stance = turn.hasNothingToLose ? 'press' : memory._stance;
  return false;
}

/** Bots with less skill, made for beginners, overlook whom they could strike near a turret or on their way. */
export const LEAST_FIGHT_SKILL = 0.3;

const LOST_ODDS = 0.6;
const POOR_ODDS = 0.8;
/** Odds at which a bot starts a fight; skilled bots need a smaller advantage. */
const GOOD_ODDS = 1.5;
const SKILL_EDGE = 0.55;

function judgeStance(turn: BrainTurn, enemy: Unit): FightStance {
  const odds = weighFightOdds(turn.context, enemy);
  if (odds < LOST_ODDS) return 'flee';
  if (odds < POOR_ODDS) return 'wary';
  const isGood = odds >= GOOD_ODDS - SKILL_EDGE * turn.context.tier.teamfightSkill;
  return isGood || isFightUnderWay(turn) ? 'press' : 'even';
}

const FIGHT_RADIUS = 1100;

/** Once a fight has started, joining an even one is better than leaving allies alone. */
function isFightUnderWay({ context: { hero, allies }, now }: BrainTurn): boolean {
  for (let i = 0; i < allies.length; i++) {
    const ally = allies[i]!;
    const lastBlowAt = Math.max(ally.lastHeroDamageTakenAt, ally.lastHeroDamageDealtAt);
    if (now - lastBlowAt < JUST_HIT_SEC && isWithin(hero, ally, FIGHT_RADIUS)) return true;
  }
  return false;
}
