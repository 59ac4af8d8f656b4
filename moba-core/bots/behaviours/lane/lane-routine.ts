import type { BotActionContext } from '#core/bots/behaviours/bot-contexts';
import { heroAttackDamageOn } from '#core/bots/behaviours/toolkit/attack-damage';
import { distSq } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';

const WORK_RADIUS_SQ = 800 * 800;

/**
 * Plays the wave of the context's lane: last hits, trades, and a place to stand. True when the hero got an order or is
 * to wait.
 */
export function runLaneWaveRoutine(context: BotActionContext): boolean {
  const minion = pickMinion(context);
  if (!minion) return false;
  context.attackUnit(minion.id);
  return true;
}

/** One that falls to the next hit before all others, else the nearest. */
function pickMinion(context: BotActionContext): Unit | undefined {
  const { world, hero, team } = context;
  let best: Unit | undefined;
  let bestScore = Number.POSITIVE_INFINITY;
  for (const unit of world.units) {
    if (unit.kind !== 'minion' || !unit.alive || unit.team === team) continue;
    const distanceSq = distSq(hero.x, hero.y, unit.x, unit.y);
    if (distanceSq > WORK_RADIUS_SQ || !world.isUnitVisibleToTeam(team, unit)) continue;
    const isDying = unit.hp <= heroAttackDamageOn(hero, unit);
    const score = isDying ? distanceSq - WORK_RADIUS_SQ : distanceSq;
    if (score >= bestScore || context.isUnsafeUnderEnemyTurret(unit.x, unit.y)) continue;
    best = unit;
    bestScore = score;
  }
  return best;
}
