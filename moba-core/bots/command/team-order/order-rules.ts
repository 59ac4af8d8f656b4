/*
 * Collects the candidate orders of a turn by passing each rule the same OrderScoring, which keeps
 * the best and the runner-up. Laning and group fighting are computed here as a base value plus
 * bonuses and penalties; the other rules are imported. The two pull against each other: many
 * conditions that lower one raise the other. On every map and at any time at least one of the two
 * is proposed, which OrderScoring.finish relies on.
 */
import { contestBaron, contestDragon, contestHerald } from '#core/bots/command/team-order/contest-rules';
import type { OrderScoring } from '#core/bots/command/team-order/order-scoring';
import { trackPitContest } from '#core/bots/command/team-order/pit-contest';
import { prepareBaronPit, prepareDragon } from '#core/bots/command/team-order/preparation-rules';
import { tradeObjectives } from '#core/bots/command/team-order/trade-rules';

/** Proposes every order that makes sense now, with its value. Their sequence decides ties. */
export function proposeOrders(scoring: OrderScoring): void {
  proposeLaning(scoring);
  proposeGroupFight(scoring);
  // Must precede the contest rules, so that a stalemate recorded in this turn is already on the
  // commander when they run. It judges the order of the current plan, not the one being chosen.
  trackPitContest(scoring.turn);
  contestDragon(scoring);
  contestBaron(scoring);
  contestHerald(scoring);
  prepareBaronPit(scoring);
  prepareDragon(scoring);
  tradeObjectives(scoring);
}

function proposeLaning(scoring: OrderScoring): void {
  const { situation: s, now } = scoring.turn;
  if (s.singleLaneMap) return;
  const { winConAwareness: aware, aramTunnelBias } = s.cognition;
  const hasPioneer = s.pioneerCarrier !== undefined || s.ownSiegePioneer !== undefined;
  // Falls from 56 at ramp 0 to 26 at ramp 1, while the base of the group fight rises from 30 to
  // 58.
  let utility = 56 - 30 * s.midGameRamp;
  if (s.ownBuffed || hasPioneer) utility -= 32;
  if (s.enemyTurretCount <= 8) utility -= 12;
  // Adds to the line above: with five enemy turrets left, laning loses 12 + 14 = 26 in total.
  if (s.enemyTurretCount <= 5) utility -= 14;
  if (now < 480) utility += 10;
  // A team that is currently weaker waits for a better moment.
  if (s.enemyElder && !s.aceWindow && s.threatScore === 0) utility += 28 * aware;
  if (
    now >= 660 &&
    s.legendaryLead <= -2 &&
    !s.ownBuffed &&
    !s.enemyRouted &&
    !s.soulPoint &&
    !s.elderAlive
  ) {
    utility += 10 * aware;
  }
  if (now < 840 && s.teamScore < -0.1 && s.enemyTurretCount > 5 && !s.ownBuffed && !s.pioneerCarrier) {
    utility += 12 * aware;
  }
  if (now < 960 && s.compStyle === 'scaling' && !s.ownBuffed) utility += 9 * aware;
  if (now >= 480 && s.ultReadiness < 0.45 && !s.ownBuffed && !s.enemyRouted) utility += 10 * aware;
  // The group fight gains the same amount, so a bias of 1 shifts the balance between the two by
  // 28.
  if (now >= 600) utility -= 14 * aramTunnelBias;
  scoring.considerOrder('LANING', utility, s.groupAnchor, 1);
}

function proposeGroupFight(scoring: OrderScoring): void {
  const { situation: s, now } = scoring.turn;
  // In the first two minutes of a map with several lanes, laning is the only one of the two
  // proposed.
  if (!s.singleLaneMap && now < 120) return;
  // A late push with two more living heroes skips the skill-based noise, and a negative network
  // score counts only a quarter. Exploration noise still applies.
  const isLatePush = now >= 1200 && s.aliveLead >= 2 && !s.baronUp && s.baronEta > s.setupLead;
  const utility =
    (s.singleLaneMap ? 95 : 30 + 28 * s.midGameRamp) +
    advantageOfGroup(scoring) +
    siegeOfGroup(scoring) +
    readinessOfGroup(scoring) +
    latePushOfGroup(scoring);
  scoring.considerOrder('GROUP_FIGHT', utility, s.groupAnchor, 2, { immuneToNoise: isLatePush });
}

/** An advantage disappears if it is not used. */
function advantageOfGroup({ turn }: OrderScoring): number {
  const { situation: s, now } = turn;
  const { winConAwareness: aware } = s.cognition;
  // The baron blocks the score bonuses below when it spawns within the setup time, or when two
  // enemies have already brought it under 85 percent health.
  const isBaronClear = s.baronEta > s.setupLead && !(s.baronUp && s.enemiesAtBaron >= 2 && s.baronHp < 0.85);
  const arePitsQuiet = !s.dragonUp && !s.baronUp && s.baronEta > s.setupLead && s.dragonEta > s.setupLead;
  let sum = 0;
  if (s.enemyTurretCount <= 8) sum += 15;
  if (s.enemyTurretCount <= 5) sum += 10;
  if (now >= 720 && s.allyAlive >= 4 && s.avgHealth >= 0.55 && arePitsQuiet) sum += 10;
  if (s.ownBuffed) sum += 34;
  if (s.pioneerCarrier || s.ownSiegePioneer) sum += 34;
  if (s.enemyRouted) sum += 36;
  // Capped at a lead of two, so at most 22 points.
  if (s.aliveLead >= 1) sum += 11 * Math.min(2, s.aliveLead);
  if (s.threatScore === 0 && isBaronClear) {
    // A score of 0.2 gives 16.4 points at full awareness; the cap of 28 is reached at about 0.34.
    if (now >= 540 && s.teamScore >= 0.08) sum += Math.min(28, 82 * s.teamScore) * aware;
    const isOpen = s.enemyTurretCount <= 8 || now >= 900;
    if (now >= 810 && isOpen && s.teamScore >= 0.18 && s.allyAlive >= 4) sum += 12 * aware;
  }
  return sum;
}

function siegeOfGroup({ turn }: OrderScoring): number {
  const { situation: s, now } = turn;
  const { winConAwareness: aware } = s.cognition;
  const hasPioneer = s.pioneerCarrier !== undefined || s.ownSiegePioneer !== undefined;
  let sum = 0;
  // The early penalty is skipped with the buff or routed enemies, and on a single lane, where
  // there is no farming elsewhere to prefer. Its awareness factor never drops below 0.45, so even
  // an unaware team loses at least 10.8 points, or 7.2 with a pioneer.
  if (!s.singleLaneMap && !s.ownBuffed && !s.enemyRouted) {
    // In the early game, farming lanes is worth more than attacking full-strength turrets.
    if (now < 750 && s.enemyTurretCount >= 6) sum -= (hasPioneer ? 16 : 24) * Math.max(0.45, aware);
    else if (now < 820 && s.enemyTurretCount >= 9 && !hasPioneer) sum -= 12 * aware;
  }
  const isBaronFought = s.baronUp && s.baronHp < 0.85;
  if (s.siegeWindow && s.threatScore === 0 && !s.elderAlive && !s.soulPoint && !isBaronFought)
    sum += 22 * aware;
  const hasSiege = s.siegeWindow || s.highValueTarget || s.targetCrumbling || hasPioneer;
  // Any real siege reason, such as a crumbling target or a pioneer, cancels this penalty.
  if (s.towerThreatWhileAhead && !hasSiege) sum -= 30 * aware;
  if (s.targetCrumbling) sum += s.deepTarget ? 28 : 16;
  if (s.deepTarget && s.groupDistance <= 2800 && s.aliveLead >= 1) sum += 16 * aware;
  return sum;
}

function readinessOfGroup({ turn }: OrderScoring): number {
  const { situation: s, now } = turn;
  const { winConAwareness: aware, aramTunnelBias } = s.cognition;
  let sum = 0;
  if (s.compStyle === 'engage' || s.compStyle === 'poke') sum += 7 * aware;
  // Between 0.4 and 0.7 readiness changes nothing, which leaves a neutral band between bonus and
  // penalty.
  if (now >= 480 && s.ultReadiness >= 0.7) sum += 6 * aware;
  else if (now >= 480 && s.ultReadiness < 0.4 && !s.ownBuffed && !s.enemyRouted) sum -= 11 * aware;
  if (s.teamScore < -0.22 && !s.enemyRouted && !s.ownBuffed) sum -= 12 * aware;
  // Laning gains up to 28 for the same elder buff when the base is not threatened, so a weaker
  // team clearly prefers to wait.
  if (s.enemyElder && !s.aceWindow && !s.enemyRouted) sum -= 34 * aware;
  if (now >= 660 && s.legendaryLead >= 2 && !s.enemyElder) sum += 8 * aware;
  if (s.isolatedEnemy) sum += 16 * aware;
  if (now >= 600) sum += 14 * aramTunnelBias;
  return sum;
}

const LATE_SEC = 1080;

/**
 * Adds growing pressure to end long games, but only while the team is healthy, its base is
 * unthreatened and no baron is near.
 */
function latePushOfGroup({ turn }: OrderScoring): number {
  const { situation: s, now } = turn;
  if (now < LATE_SEC || s.allyAlive < 3 || s.avgHealth < 0.42 || s.threatScore > 0) return 0;
  if (s.baronUp || s.baronEta <= s.setupLead) return 0;
  // At 1380 seconds the first part is 0.05 * 300 = 15, and it stops at 28 after 1640 seconds. A
  // lead of two adds 32, for 60 at most.
  return Math.min(28, 0.05 * (now - LATE_SEC)) + (s.aliveLead >= 2 ? 32 : 0);
}
