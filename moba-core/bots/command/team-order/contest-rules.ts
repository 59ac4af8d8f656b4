/*
 * Proposes fights for the dragon, the baron and the herald to the order scoring. Each contest
 * first passes a gate; if that fails, it returns without proposing anything. Otherwise it adds up
 * a utility from the situation, lets decideBossTactic choose between staying, turning on the enemy
 * and retreating, and hands both to considerOrder. Baron and herald share one pit, so the herald
 * is judged by the same baron fields for health, position and heroes nearby. Nothing is stored
 * here; the last plan and the stalemate times are only read from the commander.
 */
import type { TeamSituation } from '#core/bots/command/situation/team-situation';
import { travelSec } from '#core/bots/command/team-distances';
import { decideBossTactic } from '#core/bots/command/team-order/boss-tactic';
import type { OrderScoring } from '#core/bots/command/team-order/order-scoring';

/* When a team fights for a living epic monster, and how much that is worth. */

const SNEAK_SUSPICION = 0.65;
/** Maximum time to arrive; after that, the monster would be dead. */
const TOO_LATE_SEC = 11.5;

export function contestDragon(scoring: OrderScoring): void {
  const { situation: s, now } = scoring.turn;
  if (!mayContestDragon(s, now)) return;
  const { winConAwareness: aware } = s.cognition;
  const isPlain = !s.soulPoint && !s.elderAlive;
  // A team counts as set up if its last plan was to prepare, or if two allies are already there,
  // whatever the plan was.
  const isSetUp = scoring.turn.commander.plan.primaryOrder === 'PREPARE_DRAGON' || s.alliesAtDragon >= 2;
  const isFresh = s.enemiesAtDragon === 0 && s.dragonHp >= 0.95;

  let utility = baseOfDragon(s, now, isSetUp);
  utility += 10 * s.aliveLead + 18 * s.teamScore + 12 * s.objectiveSkill;
  // On an untouched dragon, skill counts twice: at 0.5 it adds 6 points above and costs 12 here,
  // at 1 it adds 12 and costs nothing.
  if (isFresh && !s.elderAlive) utility -= 24 * (1 - s.objectiveSkill);
  if (isSetUp) utility += 12;
  if (s.enemyJunglerDead || (s.visionSkill >= 0.45 && s.junglerSeenTop && s.enemiesAtDragon <= 1))
    utility += 15;
  if (s.dragonHp < 0.85) utility += 12;
  utility += 20 * sneakFear(scoring, 'pDragonSneak');
  if (s.ultReadiness >= 0.65) utility += 5 * aware;
  if (!isSetUp && isRushedDragon(scoring)) utility -= 24;
  if (isPlain) utility += priceOfPlainDragon(scoring);
  if (s.avgHealth < 0.44 && s.dragonHp > 0.75) utility -= 24;

  // An ambush is considered just for a soul or elder dragon, which the enemy can hardly give up.
  const bait = !isPlain && canBait(s);
  const tactic = decideBossTactic(s, {
    alliesNear: s.alliesAtDragon,
    enemiesNear: s.enemiesAtDragon,
    enemiesInPit: s.enemiesInDragonPit,
    bossHp: s.dragonHp,
    smiteReady: s.smiteAtDragon,
    bait,
  });
  const options = { ...tactic, bait, immuneToNoise: s.elderAlive };
  scoring.considerOrder('CONTEST_DRAGON', utility, s.dragonAnchor, 3, options);
}

function mayContestDragon(s: TeamSituation, now: number): boolean {
  if (!s.dragonUp || s.baseMinionPressure || s.allyAlive < s.dragonQuorum) return false;
  if (isTooEarlyForDragon(s, now)) return false;
  // A dragon below 75% health can be finished by a more wounded team, so the required average
  // health falls from 0.44 to 0.3.
  if (s.avgHealth < (s.dragonHp < 0.75 ? 0.3 : 0.44)) return false;
  const canSteal = s.dragonHp < 0.22 && s.smiteAtDragon && s.alliesAtDragon >= 1;
  // Two heroes short, the team stays away unless the dragon is decisive or an ally with Smite is
  // there while it has less than 22% health.
  return s.soulPoint || s.elderAlive || s.aliveLead > -2 || canSteal;
}

/**
 * Both limits must be missed: level 4.9 is too early at 359 seconds, but not at 360. The time is a
 * parameter, so a caller can also ask about a later moment.
 */
export function isTooEarlyForDragon({ avgLevel }: TeamSituation, atSec: number): boolean {
  return avgLevel < 5 && atSec < 360;
}

function baseOfDragon(s: TeamSituation, now: number, isSetUp: boolean): number {
  if (s.elderAlive) return 104;
  if (s.soulPoint) return 88;
  const hasOpening =
    isSetUp || s.aliveLead > 0 || s.enemyJunglerDead || s.junglerSeenTop || s.enemiesAtDragon > 0;
  // The low base of 54 needs an early, nearly untouched dragon and no opening at all; a single
  // advantage restores 66.
  return now < 760 && s.dragonHp >= 0.94 && !hasOpening ? 54 : 66;
}

/** Right after its first spawn, there is no hurry to attack an untouched dragon. */
function isRushedDragon({ turn }: OrderScoring): boolean {
  const { situation: s, now, world } = turn;
  return (
    now < world.mode.dragonFirstSpawnSec + (s.tempoSkill >= 0.6 ? 18 : 38) &&
    s.dragonHp >= 0.92 &&
    s.enemiesAtDragon === 0 &&
    s.aliveLead <= 0 &&
    !s.enemyJunglerDead &&
    !s.junglerSeenTop &&
    !s.soulPoint
  );
}

/** Reduces the value of a dragon that does not yet decide the game. */
function priceOfPlainDragon({ turn }: OrderScoring): number {
  const { situation: s, now, commander } = turn;
  const { winConAwareness: aware } = s.cognition;
  let sum = 0;
  // After a stalemate the dragon is all but ruled out, until the time is over or its health falls
  // below 58%.
  if (now < commander.dragonStalemateUntil && s.dragonHp >= 0.58) sum -= 85;
  if (s.laneThreatAny && s.dragonHp >= 0.88) {
    sum -= s.towerThreatWhileAhead && s.enemiesAtDragon === 0 && !s.humanAsksDragon ? 50 : 26;
  }
  if (s.dragonHp >= 0.88 && s.enemiesAtDragon >= s.alliesAtDragon + 2) sum -= 22;
  if (s.ownBuffed && s.enemyTurretCount <= 5) sum -= 38;
  if (s.enemyElder) sum -= 28 * aware;
  if (now >= 660 && s.legendaryLead >= 2) sum += 8 * aware;
  else if (now >= 660 && s.legendaryLead <= -2) sum -= 12 * aware;
  // At 385 units per second, 11.5 seconds are about 4430 units. A team farther away on average
  // would arrive after two enemies have finished a half-dead dragon.
  if (
    s.enemiesAtDragon >= 2 &&
    s.dragonHp < 0.55 &&
    travelSec(s.aliveAllies, s.dragonAnchor) > TOO_LATE_SEC
  ) {
    sum -= 32 * aware;
  }
  const isOverrun = s.aliveLead <= -1 && s.enemiesAtDragon >= s.allyAlive && s.teamScore < 0.12;
  // The two cases share one deduction and never add up. Below about a third of its health, the
  // dragon is worth the risk even for the weaker team.
  if ((s.aliveLead <= -2 && s.dragonHp > 0.35) || (isOverrun && s.dragonHp > 0.32)) sum -= 50 * aware;
  return sum;
}

export function contestBaron(scoring: OrderScoring): void {
  const { situation: s, now, commander } = scoring.turn;
  if (!mayContestBaron(s)) return;
  const { winConAwareness: aware } = s.cognition;
  const isSetUp = commander.plan.primaryOrder === 'PREPARE_BARON' || s.alliesAtBaron >= 2;
  const isFresh = s.enemiesAtBaron === 0 && s.baronHp >= 0.95;

  let utility = 76 + 12 * s.aliveLead + 20 * s.teamScore + 10 * s.objectiveSkill;
  if (isFresh) utility -= 20 * (1 - s.objectiveSkill);
  if (isSetUp) utility += 10;
  if (s.enemyJunglerDead || (s.visionSkill >= 0.5 && s.junglerSeenBot)) utility += 16;
  if (s.baronHp < 0.82) utility += 12;
  // With suspicion at 0.65 and full fogInference, this adds 15.6 points, so a team goes to look
  // before it has seen anything.
  utility += 24 * sneakFear(scoring, 'pBaronSneak');
  if (s.ultReadiness >= 0.65) utility += 6 * aware;
  else if (s.ultReadiness < 0.4 && s.baronHp > 0.85) utility -= 10 * aware;
  if (s.avgHealth < 0.44 && s.baronHp > 0.75) utility -= 26;
  if (s.enemiesAtBaron >= 2 && s.baronHp < 0.55 && travelSec(s.aliveAllies, s.baronAnchor) > TOO_LATE_SEC) {
    utility -= 36 * aware;
  }
  const isOverrun = s.enemiesAtBaron >= 2 && s.aliveLead <= -1 && s.teamScore < 0.05;
  // The two cases look at health in opposite ways: a team two short is deterred while much of the
  // baron is left, an overrun one as soon as the enemy has made progress on it.
  if ((s.aliveLead <= -2 && s.baronHp > 0.3) || (isOverrun && s.baronHp < 0.85)) utility -= 46 * aware;
  // The way to the enemy's nexus is open, so no detour is made.
  if (s.enemyRouted && s.deepTarget && s.groupDistance <= 2600) utility -= 24 * aware;
  if (s.enemyElder && !s.enemyRouted && !s.enemyJunglerDead) utility -= 28 * aware;
  if (now >= 660 && s.legendaryLead >= 2 && !s.enemyElder) utility += 8 * aware;
  if (s.isolatedEnemy) utility += 14 * aware;

  const bait = canBait(s);
  scoring.considerOrder('CONTEST_BARON', utility, s.baronAnchor, 4, { ...baronTactic(s, bait), bait });
}

function mayContestBaron(s: TeamSituation): boolean {
  // A team that still has the buff gains little from another baron, and minions at the base come
  // first.
  if (!s.baronUp || s.ownBuffed || s.baseMinionPressure) return false;
  if (s.allyAlive < s.baronQuorum || s.avgLevel < 9) return false;
  if (s.avgHealth < (s.baronHp < 0.75 ? 0.3 : 0.42)) return false;
  return s.aliveLead > -2 || (s.baronHp < 0.2 && s.smiteAtBaron && s.alliesAtBaron >= 1);
}

export function contestHerald(scoring: OrderScoring): void {
  const { situation: s, now, commander, world } = scoring.turn;
  if (!mayContestHerald(s)) return;
  const { winConAwareness: aware } = s.cognition;
  const isSetUp = commander.plan.primaryOrder === 'PREPARE_BARON' || s.alliesAtBaron >= 2;
  const isAlone = s.enemiesAtBaron === 0;

  let utility = 60 + 10 * s.aliveLead + 16 * s.teamScore + 8 * s.objectiveSkill;
  if (isAlone && s.baronHp >= 0.95) utility -= 22 * (1 - s.objectiveSkill);
  if (isSetUp) utility += 8;
  if (s.enemyJunglerDead || (s.visionSkill >= 0.48 && s.junglerSeenBot && s.enemiesAtBaron <= 1))
    utility += 14;
  if (s.baronHp < 0.85) utility += 12;
  // An earlier fight without progress outweighs the base of 60, until the time is over or the
  // monster is below 65% health.
  if (now < commander.heraldStalemateUntil && s.baronHp >= 0.65) utility -= 75;
  if (s.laneThreatAny && s.baronHp >= 0.82) {
    utility -= s.towerThreatWhileAhead && isAlone && !s.humanAsksHerald ? 54 : 30;
  }
  if (now >= 720 && s.baronHp >= 0.85) utility -= 18;
  const isEarly = now < world.mode.pioneerFirstSpawnSec + (s.tempoSkill >= 0.6 ? 20 : 40);
  // Any single opening lifts the deduction for an early attack, even the presence of enemies at
  // the pit, because then waiting could lose the monster.
  const hasOpening = isSetUp || !isAlone || s.aliveLead > 0 || s.enemyJunglerDead || s.junglerSeenBot;
  if (isEarly && s.baronHp >= 0.92 && !hasOpening) utility -= 24;
  if (s.enemiesAtBaron >= 3 && s.aliveLead <= -1 && s.baronHp < 0.85) utility -= 34 * aware;
  scoring.considerOrder('CONTEST_HERALD', utility, s.baronAnchor, 5, baronTactic(s, false));
}

function mayContestHerald(s: TeamSituation): boolean {
  const isEasy = s.aliveLead >= 1 || s.enemyJunglerDead || s.junglerSeenBot;
  return (
    s.heraldUp &&
    !s.baseMinionPressure &&
    s.allyAlive >= Math.min(s.rosterSize, isEasy ? 2 : 3) &&
    (s.avgLevel >= 5.5 || s.baronHp < 0.85 || s.enemiesAtBaron >= 2) &&
    s.avgHealth >= (s.baronHp < 0.75 ? 0.34 : 0.5)
  );
}

function baronTactic(s: TeamSituation, bait: boolean) {
  return decideBossTactic(s, {
    alliesNear: s.alliesAtBaron,
    enemiesNear: s.enemiesAtBaron,
    enemiesInPit: s.enemiesInBaronPit,
    bossHp: s.baronHp,
    smiteReady: s.smiteAtBaron,
    bait,
  });
}

/** Only full and skilled teams wait at a monster to ambush the enemy. */
function canBait(s: TeamSituation): boolean {
  // Four living heroes on each side are required, so a team of three never baits. Teams built to
  // engage need an objectiveSkill of 0.62, others 0.78.
  return (
    s.objectiveSkill >= 0.62 &&
    !s.enemyJunglerDead &&
    s.allyAlive >= 4 &&
    s.enemyAlive >= 4 &&
    s.teamScore >= -0.08 &&
    (s.compStyle === 'engage' || s.objectiveSkill >= 0.78)
  );
}

/** Estimated probability that the enemy kills the monster unseen, from 0 to 1. */
function sneakFear({ turn }: OrderScoring, belief: 'pDragonSneak' | 'pBaronSneak'): number {
  const { situation: s, tactical } = turn;
  const believed = tactical?.blackboard.fogBelief[belief] ?? 0;
  // The stronger of the two signs counts, not their sum: a belief of 0.4 with suspicion at 0.65
  // and fogInference at 0.5 gives 0.325. Without a tactical map the belief is 0.
  return Math.max(s.sneakSuspected ? SNEAK_SUSPICION : 0, believed) * s.cognition.fogInference;
}
