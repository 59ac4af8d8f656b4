/*
 * Scores the enemy's structures and returns the best one to attack, and answers two questions
 * about a chosen structure: whether an attack can start now and where to gather for it. An
 * attackable nexus wins without scoring. Otherwise a score adds up the structure's rank, damage,
 * nearby minions, lane, attack window and loyalty to the current target, with corrections once
 * inhibitors are down. The functions keep no state; the caller passes the previous target in and
 * stores the new one. The weights are tuned against each other, so changing one shifts which
 * structures overtake others.
 */
import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { laneOfStructure } from '#core/bots/command/lane-anchors';
import { countWithin } from '#core/bots/command/team-distances';
import { isWithin, pointTowards } from '#core/kernel/geometry';
import { turretReachWithMargin } from '#core/lanes/structures/turret-reach';
import type { LaneId, PlayTeam, Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

export interface SiegeQuestion {
  now: number;
  /** The structure that the team is already attacking. */
  currentTargetId?: number | undefined;
  /** Living structures of the enemy that can be attacked. */
  candidates: readonly Unit[];
  /**
   * Taken at once if alive and selectable, whatever the other candidates would score.
   */
  enemyNexus: Unit | undefined;
  ownMinions: readonly Unit[];
  /**
   * Without it the bonuses for the state of the wave are left out.
   */
  tacticalMap: TacticalMap | undefined;
  hasPioneerCarrier: boolean;
  downInhibitorLanes: ReadonlySet<LaneId>;
  enemyNexusTurrets: number;
  aliveLead: number;
  aliveAllies: readonly Unit[];
  visibleEnemies: readonly Unit[];
  /**
   * Switches on both the bonus for an open attack window and the penalty for a turret without a
   * wave.
   */
  siegeAllowed: boolean;
}

/** Bonus for the current target, so that the team does not walk back and forth between turrets. */
const LOYALTY = 3000;
const WAVE_RANGE = 1800;
/**
 * Minions beyond the sixth add nothing, which caps the wave's share of the score at 6 * 280 =
 * 1680.
 */
const FULL_WAVE = 6;

/** The structure that the team should destroy next; the first one in a tie. */
export function pickBestSiegeTarget(question: SiegeQuestion): Unit | undefined {
  const { candidates, enemyNexus } = question;
  if (enemyNexus?.alive && enemyNexus.selectable) return enemyNexus;
  // Depends on the whole candidate list, not on one structure, so it is worked out once before the
  // loop.
  const hasSpread = hasSpreadPressure(question);
  let best: Unit | undefined;
  let bestScore = Number.NEGATIVE_INFINITY;
  for (const structure of candidates) {
    if (!structure.alive || !structure.selectable) continue;
    const score = scoreTarget(structure, question, hasSpread);
    // A tie does not replace the earlier structure, so the order of candidates matters.
    if (score <= bestScore) continue;
    best = structure;
    bestScore = score;
  }
  return best;
}

/**
 * With one or two inhibitors destroyed, attacking the remaining lanes splits the defenders more than
 * attacking the base.
 */
function hasSpreadPressure({ candidates, downInhibitorLanes }: SiegeQuestion): boolean {
  if (downInhibitorLanes.size < 1 || downInhibitorLanes.size > 2) return false;
  for (const structure of candidates) {
    const lane = laneOfStructure(structure);
    // Base structures without a lane of their own do not count as a remaining lane.
    if (!structure.alive || !structure.selectable || !lane || lane === 'nexus') continue;
    if (!downInhibitorLanes.has(lane)) return true;
  }
  return false;
}

/**
 * Example: a T2 turret in mid with full health and three minions gets 3000 + 840 + 950 = 4790, and
 * 7240 if its attack window is open. Loyalty, spread and wave state come on top.
 */
function scoreTarget(structure: Unit, question: SiegeQuestion, hasSpread: boolean): number {
  const { tacticalMap, ownMinions, siegeAllowed } = question;
  const lane = laneOfStructure(structure);
  const isNexusTurret = structure.turretData?.tier === 'nexus';
  const wave = Math.min(FULL_WAVE, countWithin(ownMinions, structure, WAVE_RANGE));

  let score =
    baseValue(structure) + plateValue(structure, question) + (1 - healthRatio(structure)) * 1100 + 280 * wave;
  if (lane === 'mid') score += 950;
  else if (lane === 'bot') score += 120;
  if (siegeAllowed) {
    // hasSiegeWindow needs two minions in a smaller radius, so the test of wave does not change
    // the answer; it only saves the hero checks.
    if (wave >= 2 && hasSiegeWindow(structure, question.aliveAllies, question.visibleEnemies, ownMinions)) {
      score += 2450;
    }
    // Inhibitors and nexus turrets are exempt from this penalty.
    if (wave === 0 && structure.kind === 'turret' && !isNexusTurret) score -= 1600;
  }
  if (structure.id === question.currentTargetId) score += LOYALTY;
  if (hasSpread) score += spreadValue(structure, question, wave);
  if (tacticalMap && lane && lane !== 'nexus') {
    const { waveState } = tacticalMap.getWave(lane);
    if (waveState === 'crashing_enemy_tower') score += 650;
    else if (waveState === 'pushing_to_enemy') score += 260;
  }
  return score;
}

/**
 * The steps between ranks work together with LOYALTY: a T1 turret already under attack reaches
 * 1500 + 3000 = 4500, level with a fresh T3 turret, before other terms.
 */
function baseValue({ kind, turretData }: Unit): number {
  if (kind === 'nexus') return 10000;
  if (kind === 'inhibitor') return 6000;
  switch (turretData?.tier) {
    case 'nexus':
      return 8000;
    case 'T3':
      return 4500;
    case 'T2':
      return 3000;
    default:
      return 1500;
  }
}

/** Siege pioneers are most valuable while turrets still have plates. */
function plateValue({ turretData }: Unit, { hasPioneerCarrier, now }: SiegeQuestion): number {
  if (!hasPioneerCarrier || now >= PLATES_FALL_SEC || turretData?.tier !== 'T1') return 0;
  // Five plates give 1250 and two give 890, but a single one gives nothing.
  return turretData.platesRemaining >= 2 ? 650 + 120 * turretData.platesRemaining : 0;
}

/**
 * Declared below its use, which works because plateValue reads it when called, after the module
 * has loaded.
 */
const PLATES_FALL_SEC = 840;

function spreadValue(structure: Unit, question: SiegeQuestion, wave: number): number {
  const { downInhibitorLanes, enemyNexusTurrets, aliveLead } = question;
  const lane = laneOfStructure(structure);
  // A lane whose inhibitor still stands gets the bonus, the larger one for its inhibitor or T3
  // turret.
  if (lane && lane !== 'nexus' && !downInhibitorLanes.has(lane)) {
    return structure.kind === 'inhibitor' || structure.turretData?.tier === 'T3' ? 750 : 450;
  }
  const isTooEarly =
    structure.turretData?.tier === 'nexus' &&
    downInhibitorLanes.size === 1 &&
    enemyNexusTurrets >= 2 &&
    healthRatio(structure) > 0.8 &&
    wave < 2 &&
    aliveLead < 2;
  // The penalty takes a nexus turret from 8000 to 1200, below even a T1 turret's 1500. It no
  // longer applies once any one condition fails, for instance with two minions near or a lead of
  // two living heroes.
  return isTooEarly ? -6800 : 0;
}

const SIEGE_MINIONS = { range: 1300, count: 2 };
const SIEGE_HEROES = { allyRange: 2100, enemyRange: 1900, health: 0.48 };

/** Whether a turret can be attacked now: a wave is there, and more healthy allies than enemies. */
export function hasSiegeWindow(
  structure: Unit,
  aliveAllies: readonly Unit[],
  visibleEnemies: readonly Unit[],
  ownMinions: readonly Unit[],
): boolean {
  // Units without turret data and nexus turrets have no window, so siegeWindow stays false for
  // them even when they are the chosen target.
  if (!structure.turretData || structure.turretData.tier === 'nexus') return false;
  if (countWithin(ownMinions, structure, SIEGE_MINIONS.range) < SIEGE_MINIONS.count) return false;
  let healthy = 0;
  for (const ally of aliveAllies) {
    if (healthRatio(ally) >= SIEGE_HEROES.health && isWithin(ally, structure, SIEGE_HEROES.allyRange))
      healthy++;
  }
  // Strictly more: three healthy allies against two enemies pass, two against two do not. One
  // healthy ally is enough if no enemy is visible near the turret; hidden enemies are not counted.
  return healthy > countWithin(visibleEnemies, structure, SIEGE_HEROES.enemyRange);
}

const TURRET_APPROACH = { radius: 75, margin: 115 };
const OTHER_APPROACH = 380;

/** Where the team gathers in front of a structure, outside its range. */
export function approachPoint(world: World, team: PlayTeam, structure: Unit): Vec2 {
  const distance =
    structure.kind === 'turret'
      ? turretReachWithMargin(structure, TURRET_APPROACH.radius, TURRET_APPROACH.margin)
      : OTHER_APPROACH;
  // Measured from the structure towards the own fountain, so the team gathers on its own side. The
  // straight line may end on blocked ground, hence the clamp that follows.
  const point = pointTowards(structure, world.map.fountain[team], distance);
  return world.navGrid.clampToWalkable(point.x, point.y, team);
}
