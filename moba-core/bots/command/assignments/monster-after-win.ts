import {
  choosesWhenToGroup,
  isLate,
  leadAfter,
  secondsUntilWave,
} from '#core/bots/command/assignments/group-timing';
import type { Member } from '#core/bots/command/assignments/member-lanes';
import { orderToBaronPit, orderToDragon } from '#core/bots/command/assignments/pit-orders';
import type { CommanderTurn, CommittedOrder } from '#core/bots/command/commander-turn';
import type { MemberAssignment } from '#core/bots/command/team-plan';
import type { Unit } from '#core/model/unit';

/*
 * Turrets can only be attacked with minions. After winning a fight, a team whose minions would arrive too
 * late attacks an epic monster instead.
 */

export type MonsterAfterWin = 'baron' | 'dragon';

/** Time needed to destroy a turret once the wave is there. */
const SIEGE_SEC = 8;
const PARTY = 3;
const FIT = 0.5;
/** With a smaller lead, even a small team has no time for a monster. */
const LEAD = 2;

/**
 * Runs once per decision, before members get their orders. A chosen monster is kept as long as the
 * advantage lasts.
 */
export function chooseMonsterAfterWin(
  turn: CommanderTurn,
  { order }: CommittedOrder,
): MonsterAfterWin | undefined {
  const { commander, situation: s } = turn;
  if ((order !== 'GROUP_FIGHT' && order !== 'BACKDOOR') || !choosesWhenToGroup(turn) || !isLate(turn))
    return undefined;
  if (s.allyAlive < PARTY || s.aliveLead <= 0 || s.ownBuffed || isAtNexus(s.siegeTarget)) return undefined;
  if (commander.spoils)
    return (commander.spoils === 'baron' ? s.baronUp : s.dragonUp) ? commander.spoils : undefined;
  if (s.aliveLead < LEAD || s.avgHealth < FIT) return undefined;
  const waitSec = secondsUntilWave(turn);
  if (waitSec === 0 || leadAfter(turn, waitSec + SIEGE_SEC) >= LEAD) return undefined;
  if (s.baronUp) return 'baron';
  return s.dragonUp ? 'dragon' : undefined;
}

/** A team that can reach the nexus or its turrets ends the match instead. */
function isAtNexus(target: Unit | undefined): boolean {
  return target?.kind === 'nexus' || target?.turretData?.tier === 'nexus';
}

export function attackMonsterAfterWin(turn: CommanderTurn, member: Member): MemberAssignment | undefined {
  switch (turn.commander.spoils) {
    case 'baron':
      return orderToBaronPit(turn, 'CONTEST_BARON', member);
    case 'dragon':
      return orderToDragon(turn, 'CONTEST_DRAGON', member);
    default:
      return undefined;
  }
}
