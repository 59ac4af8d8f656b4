import type { CommanderTurn } from '#core/bots/command/commander-turn';
import type { Member } from '#core/bots/command/member-lanes';
import { countWithin } from '#core/bots/command/team-distances';
import { isWithin } from '#core/kernel/geometry';

/*
 * Five heroes before one wave earn what one would, while two lanes go to waste. So until the baron comes, a team
 * that means to group does so only when there is something to win, and with those who would be there in time.
 */

/** Teams below this skill in tempo walk together whether it pays or not. */
const FARMING_SKILL = 0.3;
/** A purpose that fails for a moment does not send everybody away. */
const PURPOSE_SEC = 6;
/** Who is on the way comes from farther. */
const CALL_RANGE = { first: 3600, kept: 4600 };
const ROUT_CALL_RANGE = { first: 6500, kept: 7500 };

/** Notes until when the group has something to do. Once for each decision, before its members get their orders. */
export function watchGroupPurpose(turn: CommanderTurn): void {
  if (hasPurpose(turn)) turn.commander.groupPurposeUntil = turn.now + PURPOSE_SEC;
}

const CROWD_RANGE = 2000;
const CROWD = 3;

/** A siege that may succeed, a lead in numbers, or enemies who have gathered. */
function hasPurpose({ situation: s }: CommanderTurn): boolean {
  if (s.aliveLead >= 2 || s.pioneerCarrier || s.ownSiegePioneer) return true;
  if (s.siegeWindow && (s.aliveLead >= 1 || s.targetCrumbling)) return true;
  return countWithin(s.visibleEnemies, s.groupAnchor, CROWD_RANGE) >= CROWD;
}

/** Whether the member is worth more in the group than at its farm. */
export function isNeededInGroup(turn: CommanderTurn, { hero }: Member): boolean {
  const { world, commander, now, situation: s } = turn;
  if (now >= world.mode.baronFirstSpawnSec || s.singleLaneMap || world.royaleZone) return true;
  if (s.tempoSkill < FARMING_SKILL || s.ownBuffed || s.enemyNexusExposed) return true;
  if (now >= commander.groupPurposeUntil) return false;
  const { first, kept } = s.aliveLead >= 2 ? ROUT_CALL_RANGE : CALL_RANGE;
  return isWithin(hero, s.groupAnchor, commander.getTask(hero.id)?.order === 'GROUP_FIGHT' ? kept : first);
}
