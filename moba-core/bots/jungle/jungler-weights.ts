import { countWithin } from '#core/bots/awareness/enemies/heroes-around';
import { hasUpperHand } from '#core/bots/awareness/team/party-size';
import { findFoughtMonster } from '#core/bots/jungle/camp-queries';
import { wayToNextCamp } from '#core/bots/jungle/jungle-camps';
import { canTakeEpicMonster, SAFE_EPIC_ODDS } from '#core/bots/jungle/monster-odds';
import { isEpicObjectiveRespawningSoon } from '#core/bots/objectives/objective-timers';
import type { BrainTurn } from '#core/bots/turn/brain-turn';
import { dist } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/** How a jungler compares its camps with the team's order: it keeps farming until it is needed. */

const CAMPS = { begun: 36, meanwhile: 26, besideContest: 16, otherwise: 6 };

export function weighJunglersCamps(turn: BrainTurn): number {
  const { context, order, focusTarget } = turn;
  if (focusTarget || order === 'DEFEND_BASE' || order === 'JOIN_SKIRMISH') return CAMPS.otherwise;
  if (findFoughtMonster(context.world, context.hero)) return CAMPS.begun;
  // Higher than waiting at a monster that is not worth it, lower than fighting for one that is.
  if (order === 'CONTEST_DRAGON' || order === 'CONTEST_HERALD') return CAMPS.besideContest;
  return hasTimeForCamp(turn) ? CAMPS.meanwhile : CAMPS.otherwise;
}

const NEAR_PIT_CAMP = 2600;
const AT_PIT_SEC = 12;

function hasTimeForCamp(turn: BrainTurn): boolean {
  const { world, hero } = turn.context;
  switch (turn.order) {
    case 'PREPARE_DRAGON':
    case 'PREPARE_BARON':
      if (listParty(turn).length <= PARTY) return wayToNextCamp(world, hero) <= FARMING_RANGE.gathering;
      return !isEpicObjectiveRespawningSoon(world, AT_PIT_SEC) && wayToNextCamp(world, hero) <= NEAR_PIT_CAMP;
    case 'GROUP_FIGHT':
    case 'CROSS_MAP_TRADE':
      return wayToNextCamp(world, hero) <= farmingRange(turn);
    default:
      return false;
  }
}

/**
 * Camps within these distances take priority over a team that is gathering, or already waiting at its
 * destination.
 */
const FARMING_RANGE = { gathering: 6000, gathered: 2200, late: 1200 };
const AT_GOAL = 2500;
const SMALL_TEAM = 3;
const PARTY = 2;

function farmingRange({ context, now, plan }: BrainTurn): number {
  const { world, hero, allies } = context;
  if (world.jungle.hasBaronBuff(hero, now) || plan.pioneerCarrierId === hero.id) return 0;
  if (hasUpperHand(world, context.team)) return 0;
  // After the first baron spawn, a lost fight without the jungler could decide the match.
  if (now >= world.mode.baronFirstSpawnSec) return world.mode.teamSize > SMALL_TEAM ? FARMING_RANGE.late : 0;
  const isGathered = countWithin(allies, plan.primaryAnchor, AT_GOAL) >= PARTY;
  return isGathered ? FARMING_RANGE.gathered : FARMING_RANGE.gathering;
}

// ---------------------------------------------------------------- epic monsters

const PIT_RADIUS = 1500;
/** Allies count if they are at most this much farther from the pit than the jungler. */
const IN_TIME = { atFirst: 1000, underWay: 2500 };
/**
 * Required odds. Starting needs a higher value, because the monster's first attacks already reduce the
 * odds.
 */
const LEAST_ODDS = { atFirst: 1.4, underWay: SAFE_EPIC_ODDS, begun: 0.9 };

/**
 * The jungler does not go to a monster that the arriving members could not kill or could not defend against
 * the enemies there.
 */
export function isPitWorthComing(turn: BrainTurn, pit: Vec2): boolean {
  const { hero, tactical, visibleEnemies } = turn.context;
  const wayOf = ({ x, y }: Vec2): number => dist(x, y, pit.x, pit.y);
  const monster = tactical.epicMonsters.find((epic) => wayOf(epic) <= PIT_RADIUS);
  if (!monster) return true;
  const stage = turn.seat.currentIntent === 'OBJECTIVE_CONTEST' ? 'underWay' : 'atFirst';
  const farthest = Math.max(PIT_RADIUS, wayOf(hero)) + IN_TIME[stage];
  const party = listParty(turn).filter((ally) => wayOf(ally) <= farthest);
  if (party.length < countWithin(visibleEnemies, pit, PIT_RADIUS)) return false;
  const isBegun = monster.monsterData?.aggroTargetId === hero.id;
  return canTakeEpicMonster(monster, party, LEAST_ODDS[isBegun ? 'begun' : stage]);
}

/** Members with the same order as the jungler, including itself. */
function listParty({ context: { world, team, allies }, order }: BrainTurn): Unit[] {
  return allies.filter(({ id }) => world.ai.commanders[team].getAssignment(id)?.order === order);
}
