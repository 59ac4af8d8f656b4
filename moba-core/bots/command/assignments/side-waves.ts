import { LANES } from '#core/bots/awareness/lanes/lane-waves';
import { decisiveLead, partySize } from '#core/bots/awareness/team/party-size';
import { liveNote } from '#core/bots/awareness/team/team-notes';
import { choosesWhenToGroup, isFarmOver, isLate } from '#core/bots/command/assignments/group-timing';
import type { Member } from '#core/bots/command/assignments/member-lanes';
import { frontOf } from '#core/bots/command/assignments/wave-orders';
import type { CommanderTurn, LaneCalls } from '#core/bots/command/commander-turn';
import { getLaneAnchor } from '#core/bots/command/lane-anchors';
import { countWithin } from '#core/bots/command/team-distances';
import type { MemberAssignment } from '#core/bots/command/team-plan';
import { dist } from '#core/kernel/geometry';
import type { LaneId } from '#core/model/basics';

/*
 * In the late game a team stays together, and the gold of two lanes would be lost. While nothing important
 * is about to happen, its solo laners clear waves near the group and return before the next epic monster.
 */

const MONSTER_SOON_SEC = 40;
const CONTACT = 1500;

/** Returns an assignment to clear a wave before joining the group. */
export function clearSideWave(
  turn: CommanderTurn,
  calls: LaneCalls,
  member: Member,
): MemberAssignment | undefined {
  const { world, team, tactical, situation: s } = turn;
  const { hero, role, isHuman, isInSiege } = member;
  if ((role !== 'top' && role !== 'mid') || isHuman || isInSiege || !hero.alive) return undefined;
  if (
    calls.sent >= s.rosterSize - partySize(s.rosterSize) ||
    !isLull(turn) ||
    countWithin(s.visibleEnemies, hero, CONTACT) >= 2
  )
    return undefined;
  const lane = pickWave(turn, calls, member);
  if (!lane) return undefined;
  calls.sent++;
  calls.coveredLanes.add(lane);
  return { order: 'CATCH_WAVE', lane, anchor: getLaneAnchor(world, team, lane, tactical), urgency: 0.74 };
}

function isLull(turn: CommanderTurn): boolean {
  const { tactical, now, situation: s } = turn;
  if (
    !tactical ||
    !choosesWhenToGroup(turn) ||
    !isLate(turn) ||
    isFarmOver(turn) ||
    s.ownBuffed ||
    s.enemyNexusExposed
  )
    return false;
  if (s.aliveLead >= decisiveLead(s.rosterSize) || liveNote(tactical.blackboard.teamEngageWindow, now))
    return false;
  return (s.baronUp || s.baronEta > MONSTER_SOON_SEC) && (s.dragonUp || s.dragonEta > MONSTER_SOON_SEC);
}

/** Requirements for a wave to start walking to it, and to keep going. */
const WORTH = {
  first: { minions: 3, depth: 0.25, way: 9000 },
  kept: { minions: 1, depth: 0.45, way: 11000 },
};

function pickWave({ tactical, commander, situation }: CommanderTurn, calls: LaneCalls, { hero }: Member) {
  const task = commander.getTask(hero.id);
  let nearest: LaneId | undefined;
  let least = Number.POSITIVE_INFINITY;
  for (const lane of LANES) {
    if (lane === situation.pushLane || calls.coveredLanes.has(lane)) continue;
    const wave = tactical!.getWave(lane);
    const isKept = task?.order === 'CATCH_WAVE' && task.lane === lane;
    const { minions, depth, way } = isKept ? WORTH.kept : WORTH.first;
    const { x, y } = frontOf(wave);
    const distance = dist(hero.x, hero.y, x, y);
    if (wave.enemyMinions < minions || wave.pushDepth > depth || distance > way) continue;
    if (isKept) return lane;
    if (wave.hasAllyLanerNear || distance >= least) continue;
    nearest = lane;
    least = distance;
  }
  return nearest;
}
