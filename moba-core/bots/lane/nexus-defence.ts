/*
 * Lets a bot protect its own nexus once that is open. Near home, it looks for visible enemies
 * around the nexus and chooses between the focused hero, the wave and any other hero; from farther
 * away, a bot with the order DEFEND_BASE walks back and clears minions on its way. The result
 * tells whether the turn has been used up.
 */
import { findOpenNexus, hasVisibleEnemyMinionNear } from '#core/bots/awareness/lanes/lane-queries';
import { fightHero } from '#core/bots/fight/fight-steps';
import { runLaneWaveRoutine } from '#core/bots/lane/lane-routine';
import { castWaveClearSkill } from '#core/bots/lane/wave-clear';
import { withHardPush } from '#core/bots/turn/action-context';
import type { BrainTurn } from '#core/bots/turn/brain-turn';
import { distSq, isWithin } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';

const AT_HOME = 2500;
const WAVE = 3;

/**
 * Whoever defends an open nexus kills what has come to it, without waiting for last hits, making way for minions or
 * following somebody into a lane.
 */
export function defendNexus(turn: BrainTurn): boolean {
  const { seat, context, order, canMove, focusTarget, stance, dive } = turn;
  const { world, hero, team, moveTo, attackUnit } = context;
  const nexus = findOpenNexus(world, team);
  if (!nexus) return false;
  if (!isWithin(hero, nexus, AT_HOME)) return order === 'DEFEND_BASE' && goHome(turn);

  const { minions, nearest, enemy } = findIntruders(turn, nexus);
  if (!nearest && !enemy) return false;
  // From three minions on, the wave comes before the focused hero, unless the stance is 'press'.
  if (focusTarget && isWithin(focusTarget, nexus, AT_HOME) && (minions < WAVE || stance === 'press')) {
    seat.currentIntent = 'FIGHT_ENGAGE';
    fightHero(turn, focusTarget, dive);
  } else if (nearest) {
    seat.currentIntent = 'WAVE_CONTROL';
    // A single minion is simply attacked; from two on, a skill is tried first and the attack is
    // the fallback.
    if (minions < 2 || !castWaveClearSkill(world, hero, nearest, true)) attackUnit(nearest.id);
  } else if (enemy && canMove) {
    seat.currentIntent = 'ADVANCE_MACRO';
    moveTo(enemy.x, enemy.y, true);
  }
  return true;
}

const AT_NEXUS = 1450;

/** Enemies whom the team sees at its nexus: the minion nearest to the hero, and any hero. */
function findIntruders({ context: { world, hero, team }, visibleIds }: BrainTurn, nexus: Unit) {
  let minions = 0;
  let nearest: Unit | undefined;
  let leastSq = Number.POSITIVE_INFINITY;
  let enemy: Unit | undefined;
  for (const unit of world.units) {
    const isFoe = unit.alive && unit.team !== team && unit.team !== 'neutral';
    if (!isFoe || !isWithin(unit, nexus, AT_NEXUS) || !visibleIds.has(unit.id)) continue;
    // With several heroes, the last one in unit order is kept, not the nearest.
    if (unit.kind === 'hero') enemy = unit;
    if (unit.kind !== 'minion') continue;
    minions++;
    const distanceSq = distSq(hero.x, hero.y, unit.x, unit.y);
    if (distanceSq >= leastSq) continue;
    nearest = unit;
    leastSq = distanceSq;
  }
  return { minions, nearest, enemy };
}

const WAVE_RADIUS = 760;

/** Clears a wave that it meets, but lets enemy heroes go. */
function goHome({ seat, context, assignment, canMove, visibleIds }: BrainTurn): boolean {
  const { world, hero, team, moveTo } = context;
  // Comes before the walk, so a wave within 760 stops the hero even if it cannot move or has no
  // assignment.
  if (hasVisibleEnemyMinionNear(world, team, hero.x, hero.y, WAVE_RADIUS, visibleIds)) {
    seat.currentIntent = 'WAVE_CONTROL';
    return runLaneWaveRoutine(withHardPush(context, true));
  }
  if (!assignment || !canMove) return false;
  seat.currentIntent = 'ADVANCE_MACRO';
  moveTo(assignment.anchor.x, assignment.anchor.y, true);
  return true;
}
