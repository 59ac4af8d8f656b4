import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { type Member, roleOf } from '#core/bots/command/assignments/member-lanes';
import type { CommanderTurn } from '#core/bots/command/commander-turn';
import { dist } from '#core/kernel/geometry';
import type { LaneId } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/*
 * Where an inhibitor has fallen, every wave reaches the base. If its lane belongs to a person, who may be
 * anywhere, or to somebody dead, another laner takes it over. Otherwise the whole team would run home for
 * each wave and away again, and be late for the next.
 */

/** The open lane that this member keeps instead of its own. */
export function findOpenLaneFor(turn: CommanderTurn, { hero }: Member): LaneId | undefined {
  const { situation: s } = turn;
  if (s.singleLaneMap || !mayKeep(turn, hero)) return undefined;
  for (const lane of s.ownInhibDownLanes) {
    const isKept = s.aliveAllies.some(
      (ally) => roleOf(turn, ally) === lane && !turn.humanAllyIds.has(ally.id),
    );
    if (!isKept && findKeeper(turn, lane) === hero) return lane;
  }
  return undefined;
}

const FIT = 0.35;
/** Whoever keeps the lane already is not relieved by somebody slightly nearer. */
const KEPT_BONUS = 3000;

function mayKeep(turn: CommanderTurn, hero: Unit): boolean {
  const { situation: s, humanAllyIds } = turn;
  const role = roleOf(turn, hero);
  const isLaner = role !== 'jungle' && role !== 'support';
  return isLaner && hero.alive && !s.ownInhibDownLanes.has(role) && !humanAllyIds.has(hero.id);
}

function findKeeper(turn: CommanderTurn, lane: LaneId): Unit | undefined {
  const { world, team, commander, situation: s } = turn;
  const home = world.map.nexus[team];
  let keeper: Unit | undefined;
  let least = Number.POSITIVE_INFINITY;
  for (const ally of s.aliveAllies) {
    if (!mayKeep(turn, ally) || healthRatio(ally) < FIT) continue;
    const isAtIt = commander.getAssignment(ally.id)?.lane === lane;
    const way = dist(ally.x, ally.y, home.x, home.y) - (isAtIt ? KEPT_BONUS : 0);
    if (way >= least) continue;
    keeper = ally;
    least = way;
  }
  return keeper;
}
