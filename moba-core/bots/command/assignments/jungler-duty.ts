import { isLaningPhase } from '#core/bots/awareness/lanes/laning-phase';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { type Member, roleOf } from '#core/bots/command/assignments/member-lanes';
import type { CommanderTurn } from '#core/bots/command/commander-turn';
import type { TeamSituation } from '#core/bots/command/situation/team-situation';
import { isPersonElsewhere } from '#core/bots/command/team-distances';
import type { MemberAssignment } from '#core/bots/command/team-plan';
import { wayToNextCamp } from '#core/bots/jungle/camp-timers';
import type { MacroOrder } from '#core/bots/policy/macro-orders';
import { isWithin } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';

/*
 * The team changes between dragon and pioneer faster than a jungler can cross the map. The jungler
 * therefore only joins an early monster if its route passes the pit, and then finishes it.
 */

/** The state of the pit that an order refers to; undefined for other orders. */
function pitOf(s: TeamSituation, order: MacroOrder) {
  switch (order) {
    case 'PREPARE_DRAGON':
    case 'CONTEST_DRAGON': {
      const { dragonAnchor: at, dragonUp: isUp, alliesAtDragon: allies, enemiesAtDragon: enemies } = s;
      return { at, isUp, allies, enemies, isAskedFor: s.humanAsksDragon };
    }
    case 'PREPARE_BARON':
    case 'CONTEST_HERALD': {
      const { baronAnchor: at, heraldUp: isUp, alliesAtBaron: allies, enemiesAtBaron: enemies } = s;
      const isAskedFor = s.humanAsksHerald || s.humanAsksBaron;
      return { at, isUp, allies, enemies, isAskedFor };
    }
    default:
      return undefined;
  }
}

const NEAR_PIT = 4500;
const FIT = 0.7;
/** Number of heroes at the pit, including the jungler, from which it counts as a team fight. */
const COMPANY = 3;

/** Whether the jungler keeps farming although the team attacks an early monster. */
export function isTiedToCamps(
  turn: CommanderTurn,
  order: MacroOrder,
  member: Pick<Member, 'hero' | 'role' | 'isHuman'>,
): boolean {
  const { world, situation, commander } = turn;
  const { hero, role, isHuman } = member;
  const pit = role === 'jungle' && !isHuman && isLaningPhase(world) ? pitOf(situation, order) : undefined;
  if (!pit || pit.isAskedFor || commander.getAssignment(hero.id)?.order === order) return false;
  const isNear = isWithin(hero, pit.at, NEAR_PIT);
  if (isNear && pit.isUp && pit.allies >= COMPANY) return false;
  if (healthRatio(hero) < FIT) return true;
  return !isNear && wayToNextCamp(world, hero) < Number.POSITIVE_INFINITY;
}

/** Whether no jungler of the team joins it at an early monster. */
export function isJunglerAway(turn: CommanderTurn, order: MacroOrder): boolean {
  const { situation, humanAllyIds } = turn;
  const pit = pitOf(situation, order);
  const isAway = (hero: Unit) =>
    !hero.alive ||
    (pit && isPersonElsewhere(turn, hero, pit.at)) ||
    isTiedToCamps(turn, order, { hero, role: 'jungle', isHuman: humanAllyIds.has(hero.id) });
  const junglers = situation.rosterAllies.filter((ally) => roleOf(turn, ally) === 'jungle');
  return junglers.length > 0 && junglers.every(isAway);
}

/** Keeps a jungler's order to attack an uncontested monster that it has nearly reached. */
export function keepToMonster(
  { situation, commander }: CommanderTurn,
  teamOrder: MacroOrder,
  { hero, role, isHuman }: Member,
): MemberAssignment | undefined {
  const last = role === 'jungle' && !isHuman && hero.alive ? commander.getAssignment(hero.id) : undefined;
  if (last?.order !== 'CONTEST_DRAGON' && last?.order !== 'CONTEST_HERALD') return undefined;
  if (teamOrder === last.order || teamOrder === 'CONTEST_BARON') return undefined;
  const { at, isUp, enemies } = pitOf(situation, last.order)!;
  return isUp && enemies === 0 && isWithin(hero, at, NEAR_PIT) ? last : undefined;
}
