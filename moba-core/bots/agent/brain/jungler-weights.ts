import type { BrainTurn } from '#core/bots/agent/brain/brain-turn';
import { wayToNextCamp } from '#core/bots/behaviours/jungle/camp-timers';
import { canTakeEpicMonster } from '#core/bots/behaviours/jungle/epic-odds';
import { findFoughtMonster } from '#core/bots/behaviours/jungle/fought-monster';
import { countWithin } from '#core/bots/behaviours/toolkit/heroes-around';
import { isEpicObjectiveRespawningSoon } from '#core/bots/behaviours/toolkit/objective-timers';
import { dist } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';

/** What a jungler's camps are worth beside the order of its team: it farms until it is needed. */

const CAMPS = { begun: 36, meanwhile: 26, otherwise: 6 };

export function weighJunglersCamps(turn: BrainTurn): number {
  const { context, order, focusTarget } = turn;
  if (focusTarget || order === 'DEFEND_BASE' || order === 'JOIN_SKIRMISH') return CAMPS.otherwise;
  if (findFoughtMonster(context.world, context.hero)) return CAMPS.begun;
  return hasTimeForCamp(turn) ? CAMPS.meanwhile : CAMPS.otherwise;
}

const NEAR_PIT_CAMP = 2600;
const AT_PIT_SEC = 12;

function hasTimeForCamp(turn: BrainTurn): boolean {
  const { world, hero } = turn.context;
  switch (turn.order) {
    case 'PREPARE_DRAGON':
    case 'PREPARE_BARON':
      return !isEpicObjectiveRespawningSoon(world, AT_PIT_SEC) && wayToNextCamp(world, hero) <= NEAR_PIT_CAMP;
    case 'GROUP_FIGHT':
    case 'CROSS_MAP_TRADE':
      return wayToNextCamp(world, hero) <= farmingRange(turn);
    default:
      return false;
  }
}

/** Camps within these ways come before a team that gathers, and before one that stands at its goal. */
const FARMING_RANGE = { gathering: 6000, gathered: 2200 };
const AT_GOAL = 2500;
const PARTY = 2;

function farmingRange({ context, now, plan }: BrainTurn): number {
  const { world, hero, allies } = context;
  if (world.jungle.hasBaronBuff(hero, now) || plan.pioneerCarrierId === hero.id) return 0;
  const isGathered = countWithin(allies, plan.primaryAnchor, AT_GOAL) >= PARTY;
  return isGathered ? FARMING_RANGE.gathered : FARMING_RANGE.gathering;
}

// ---------------------------------------------------------------- epic monsters

const PIT_RADIUS = 1500;
/** Who is at most so much farther from the pit than the jungler will be there in time. */
const IN_TIME = 1500;

/** A jungler has better things to do than to wait at a monster that those who come in time could not kill. */
export function isPitWorthComing({ context, plan, order }: BrainTurn, pit: Vec2): boolean {
  const { hero, tactical, allies } = context;
  const monster = tactical.epicMonsters.find(({ x, y }) => dist(x, y, pit.x, pit.y) <= PIT_RADIUS);
  if (!monster) return true;
  const farthest = Math.max(PIT_RADIUS, dist(hero.x, hero.y, pit.x, pit.y)) + IN_TIME;
  const party = allies.filter(
    ({ id, x, y }) => plan.memberAssignments.get(id)?.order === order && dist(x, y, pit.x, pit.y) <= farthest,
  );
  return canTakeEpicMonster(monster, party);
}
