/*
 * Derives from the seats and units of the match what the human players of a team are doing, so
 * that its bots can join in. The sync rebuilds two notes on the blackboard from scratch on each
 * call, so they are as fresh as the last call.
 */
import type { BotAgent } from '#core/bots/agent/bot-agent';
import type { BotWorld } from '#core/bots/agent/bot-world';
import type { HumanObjectiveAssist } from '#core/bots/awareness/team/team-notes';
import { distSq } from '#core/kernel/geometry';
import type { PlayTeam } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** How bots cooperate with the human players of their team. */

/** Writes to the team's blackboard what its human players are attacking. */
export function syncHumanTeamSynergy(world: BotWorld, team: PlayTeam): void {
  const { seatList, tacticalMaps } = world.ai;
  const { blackboard } = tacticalMaps[team];
  // Cleared first, or a target would remain after its player has stopped attacking it.
  blackboard.humanFocusTargetId = null;
  blackboard.humanObjectiveAssist = null;
  for (const seat of seatList) {
    if (seat.team !== team || seat.controller !== 'HUMAN') continue;
    const hero = world.getUnit(seat.unitId);
    if (!hero?.alive) continue;
    const targetId = hero.autoAttack.targetId;
    const target = targetId === null ? undefined : world.getUnit(targetId);
    if (target?.alive && target.team !== team) {
      if (target.kind === 'hero') {
        // An attack order on a hero now out of sight must not reveal it to the bots.
        if (world.isUnitVisibleToTeam(team, target)) blackboard.humanFocusTargetId = target.id;
      } else {
        blackboard.humanObjectiveAssist = objectiveOf(target) ?? blackboard.humanObjectiveAssist;
      }
    }
    // Fills in a fought monster near by only if no player has yet supplied an objective. A later
    // player's direct target can still replace it.
    blackboard.humanObjectiveAssist ??= findFoughtEpic(world, team, hero);
  }
}

function objectiveOf(unit: Unit): HumanObjectiveAssist | undefined {
  const kind = objectiveKind(unit);
  return kind && { kind, unitId: unit.id, x: unit.x, y: unit.y };
}

function objectiveKind({ kind, monsterData }: Unit): HumanObjectiveAssist['kind'] | undefined {
  if (kind === 'turret' || kind === 'inhibitor' || kind === 'nexus') return 'turret';
  if (!monsterData?.isEpic) return undefined;
  const { monsterType } = monsterData;
  // Epic monsters other than these two count as dragons, whatever their type.
  return monsterType === 'baron' || monsterType === 'pioneer' ? monsterType : 'dragon';
}

const FOUGHT_RADIUS_SQ = 950 * 950;
const FOUGHT_HEALTH = 0.96;

/** An epic monster near the hero that somebody has started to fight. */
function findFoughtEpic(world: World, team: PlayTeam, { x, y }: Unit): HumanObjectiveAssist | null {
  for (const unit of world.units) {
    // Slight damage is not enough: with a maximum of 1000, the health must be below 960.
    if (!unit.alive || !unit.monsterData?.isEpic || unit.hp >= FOUGHT_HEALTH * unit.stats.maxHp) continue;
    if (distSq(unit.x, unit.y, x, y) > FOUGHT_RADIUS_SQ || !world.isUnitVisibleToTeam(team, unit)) continue;
    return objectiveOf(unit) ?? null;
  }
  return null;
}

/** Does not include seats taken over by bots. */
export function getHumanAllyUnitIds(
  { humanAllyIds, seatList }: BotAgent,
  team: PlayTeam,
): ReadonlySet<number> {
  // The team's set is reused, so a caller that keeps the result will see it change with the next
  // call.
  const ids = humanAllyIds[team];
  ids.clear();
  for (let i = 0; i < seatList.length; i++) {
    const seat = seatList[i]!;
    if (seat.team === team && seat.controller === 'HUMAN') ids.add(seat.unitId);
  }
  return ids;
}

export function isDiveSuppressedByHumanRetreat(
  { retreatDiveSuppressUntil }: BotAgent,
  team: PlayTeam,
  nowSec: number,
): boolean {
  // The end itself no longer counts: with 6 stored, 5.9 is suppressed and 6 is not.
  return nowSec < retreatDiveSuppressUntil[team];
}
