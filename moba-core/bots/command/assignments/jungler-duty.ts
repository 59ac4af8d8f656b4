import { LANING_UNTIL_SEC } from '#core/bots/awareness/laning-phase';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { type Member, roleOf } from '#core/bots/command/assignments/member-lanes';
import type { CommanderTurn } from '#core/bots/command/commander-turn';
import type { TeamSituation } from '#core/bots/command/situation/team-situation';
import type { MemberAssignment } from '#core/bots/command/team-plan';
import { wayToNextCamp } from '#core/bots/jungle/camp-timers';
import type { MacroOrder } from '#core/bots/policy/macro-orders';
import { isWithin } from '#core/kernel/geometry';

/*
 * A team changes its mind about dragon and pioneer faster than a jungler crosses the map. So the jungler takes an early
 * monster when its route leads past the pit, and then sees it through.
 */

/** What the team knows of the pit that an order is about; nothing for other orders. */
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
/** With so many at the pit, the jungler included, it is the team's fight. */
const COMPANY = 3;

/** Whether the jungler farms on although its team is after an early monster. */
export function isTiedToCamps(
  turn: CommanderTurn,
  order: MacroOrder,
  member: Pick<Member, 'hero' | 'role' | 'isHuman'>,
): boolean {
  const { world, now, situation, commander } = turn;
  const { hero, role, isHuman } = member;
  const pit = role === 'jungle' && !isHuman && now < LANING_UNTIL_SEC ? pitOf(situation, order) : undefined;
  if (!pit || pit.isAskedFor || commander.getAssignment(hero.id)?.order === order) return false;
  const isNear = isWithin(hero, pit.at, NEAR_PIT);
  if (isNear && pit.isUp && pit.allies >= COMPANY) return false;
  if (healthRatio(hero) < FIT) return true;
  return !isNear && wayToNextCamp(world, hero) < Number.POSITIVE_INFINITY;
}

/** Whether the team has a jungler, and must do without it at the early monster. */
export function isJunglerAway(turn: CommanderTurn, order: MacroOrder): boolean {
  const hero = turn.situation.rosterAllies.find((ally) => roleOf(turn, ally) === 'jungle');
  if (!hero) return false;
  const isHuman = turn.humanAllyIds.has(hero.id);
  return !hero.alive || isTiedToCamps(turn, order, { hero, role: 'jungle', isHuman });
}

/** The order of a jungler that has nearly reached a monster which no enemy disputes: it keeps it. */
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
