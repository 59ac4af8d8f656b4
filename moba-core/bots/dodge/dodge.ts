import { botMemory } from '#core/bots/awareness/bot-memory';
import { staysInRing } from '#core/bots/awareness/places/ring-sense';
import { tryBodyBlockSkillshot } from '#core/bots/dodge/body-block';
import { dodgeAreas } from '#core/bots/dodge/dodge-areas';
import { dodgeCasts } from '#core/bots/dodge/dodge-casts';
import { dodgeMissiles } from '#core/bots/dodge/dodge-missiles';
import { aheadOfMissile, leftOfMissile } from '#core/bots/dodge/missile-line';
import { kiteCancelFraction } from '#core/bots/dodge/threat-kinds';
import { isInsideThreatZone } from '#core/bots/movement/safe-points';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import type { BrainTurn } from '#core/bots/turn/brain-turn';
import { distSq } from '#core/kernel/geometry';
import type { Missile } from '#core/model/skills';
import type { Unit } from '#core/model/unit';

/**
 * Continues a sidestep, or starts one for the first missile, area or cast worth avoiding. Each threat is
 * decided once. Returns true if the bot dodges, protects itself or blocks a shot for an ally. Runs for
 * every bot many times a second, so nothing is allocated until a threat is found.
 */
export function runDodgeRoutine(context: BotActionContext): boolean {
  if (continueSidestep(context)) return true;
  const { world, tier, lastDodgeAt } = context;
  if (world.timeSec - lastDodgeAt < kiteCancelFraction(tier) || tier.dodgeProb <= 0) return false;
  return (
    dodgeMissiles(context) || dodgeAreas(context) || dodgeCasts(context) || tryBodyBlockSkillshot(context)
  );
}

const ARRIVED_SQ = 40 * 40;

function continueSidestep({ world, hero, moveTo }: BotActionContext): boolean {
  const memory = botMemory(hero);
  if (world.timeSec >= memory._dodgeMoveUntil) return false;
  const { _dodgeDestX: x, _dodgeDestY: y, _dodgeThreatKind: kind, _dodgeThreatId: id } = memory;
  const { missiles, areas } = world.primitives;
  const isOver =
    distSq(hero.x, hero.y, x, y) <= ARRIVED_SQ ||
    (kind === 'missile' && !missiles.some((missile) => missile.id === id && isStillComing(missile, hero))) ||
    (kind === 'area' &&
      !areas.some((area) => area.id === id && area.alive && isInsideThreatZone(hero, area)));
  if (isOver) {
    memory._dodgeMoveUntil = 0;
    return false;
  }
  if (hero.moveWaypoints.length === 0) moveTo(x, y, true);
  return true;
}

const JUST_PASSED = -12;
const CLEARANCE = 18;

function isStillComing(missile: Missile, hero: Unit): boolean {
  if (!missile.alive || aheadOfMissile(missile, hero) < JUST_PASSED) return false;
  return Math.abs(leftOfMissile(missile, hero)) <= missile.radius + hero.radius + CLEARANCE;
}

// ---------------------------------------------------------------- during a regular turn

export function dodgeThreats({ context, canMove }: BrainTurn): boolean {
  return canMove && runDodgeRoutine(context);
}

/** Moves inwards before the shrinking ring reaches the hero, because it deals damage outside. */
export function walkIntoRing({ context, canMove }: BrainTurn): boolean {
  const { world, hero, moveTo } = context;
  if (!world.royaleZone || !canMove || staysInRing(world, hero.x, hero.y)) return false;
  moveTo(world.royaleZone.centerX, world.royaleZone.centerY, true);
  return true;
}
