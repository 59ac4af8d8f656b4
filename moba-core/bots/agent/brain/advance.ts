import type { BrainTurn } from '#core/bots/agent/brain/brain-turn';
import { computeAdvanceGoal } from '#core/bots/agent/movement/advance-goal';
import { moveWithAntiFacecheck } from '#core/bots/agent/movement/guarded-move';

/** Works minions in reach, whatever the intent was. */
export function workNearbyWave(_turn: BrainTurn): boolean {
  return false;
}

/** All that follows is walking. */
export function waitWithoutMovement({ context, canMove }: BrainTurn): boolean {
  return !canMove || context.hero.autoAttack.phase === 'windup';
}

/** Waits out of reach of the enemies until enough allies have come. */
export function stageGroupFight(_turn: BrainTurn): boolean {
  return false;
}

/** Walks to where the commander wants the hero. */
export function advance({ seat, context, assignment, order }: BrainTurn): boolean {
  const { world, hero } = context;
  const centre = { x: world.map.width / 2, y: world.map.height / 2 };
  const anchor = assignment?.anchor ?? centre;
  const goal = computeAdvanceGoal(world, seat, hero, anchor, assignment?.targetStructureId);
  moveWithAntiFacecheck(context, goal.x, goal.y, order === 'JOIN_SKIRMISH');
  return true;
}
