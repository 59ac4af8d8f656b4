/*
 * Looks for compensation when an epic monster is judged lost. A loss at the baron's pit sends the
 * team to the dragon or the bottom lane, a lost dragon to the herald or the top lane. The baron's
 * side is checked first, and at most one trade is proposed per turn. Teams with low awareness or
 * fewer than two living heroes propose none.
 */
import { pickLaneStructure } from '#core/bots/command/lane-anchors';
import { approachPoint } from '#core/bots/command/situation/siege-targets';
import type { TeamSituation } from '#core/bots/command/situation/team-situation';
import { travelSec } from '#core/bots/command/team-distances';
import type { OrderScoring } from '#core/bots/command/team-order/order-scoring';

/* What a team attacks on the other side of the map when it cannot stop the enemy at an epic monster. */

const SLOT = 8;
const TOO_LATE_SEC = 11.5;

export function tradeObjectives(scoring: OrderScoring): void {
  const { situation: s } = scoring.turn;
  const { winConAwareness: aware } = s.cognition;
  if (s.singleLaneMap || s.allyAlive < 2 || aware < 0.45) return;
  if (isBaronLost(s) || isHeraldLost(s)) {
    // A living monster on the other side is preferred to pushing the lane.
    if (s.dragonUp) scoring.considerOrder('CONTEST_DRAGON', 62 + 36 * aware, s.dragonAnchor, SLOT);
    else pushAcross(scoring, 'bot', 62 + 38 * aware, 8);
  } else if (isDragonLost(s)) {
    if (s.heraldUp) scoring.considerOrder('CONTEST_HERALD', 62 + 36 * aware, s.baronAnchor, SLOT);
    else pushAcross(scoring, 'top', 70 + 38 * aware, 10);
  }
}

function pushAcross(scoring: OrderScoring, lane: 'top' | 'bot', utility: number, extra: number): void {
  const { situation: s, world, team } = scoring.turn;
  const laneStructure = pickLaneStructure(s.enemySiegeables, lane);
  // Without a structure in that lane the general siege target is used, then the group's own
  // anchor. The trade lane stays the requested one in each case.
  const structure = laneStructure ?? s.siegeTarget;
  const anchor = structure ? approachPoint(world, team, structure) : s.groupAnchor;
  // At awareness 0.5 the bottom lane is worth 62 + 19 + 8 = 89 with a structure and 81 without.
  const value = utility + (structure ? extra : 0);
  scoring.considerOrder('CROSS_MAP_TRADE', value, anchor, SLOT, { tradeLane: lane, immuneToNoise: true });
}

function isBaronLost(s: TeamSituation): boolean {
  if (!s.baronUp || s.enemiesAtBaron < 2 || s.baronHp >= 0.85) return false;
  const isWeaker = s.aliveLead <= -1 && s.teamScore < 0.05;
  // A team that is not weaker gives up only if the baron is under 55 percent and the walk takes
  // over 11.5 seconds.
  return isWeaker || (s.baronHp < 0.55 && travelSec(s.aliveAllies, s.baronAnchor) > TOO_LATE_SEC);
}

function isHeraldLost(s: TeamSituation): boolean {
  // The herald is measured with the baron's health and enemy count, as both use the same pit.
  return s.heraldUp && s.enemiesAtBaron >= 3 && s.aliveLead <= -1 && s.baronHp < 0.85;
}

function isDragonLost(s: TeamSituation): boolean {
  if (!s.dragonUp || s.soulPoint || s.elderAlive) return false;
  if (s.aliveLead <= -2) return true;
  // At 30 percent health or less this check no longer gives the dragon up, though the distance
  // check below still can.
  if (s.enemiesAtDragon >= s.allyAlive && s.aliveLead <= -1 && s.teamScore < 0.12 && s.dragonHp > 0.3)
    return true;
  const isTooFar = s.enemiesAtDragon >= 2 && s.dragonHp < 0.55;
  return isTooFar && travelSec(s.aliveAllies, s.dragonAnchor) > TOO_LATE_SEC;
}
