/*
 * Decides whether the team may siege, picks a structure and derives the lane and gathering point
 * from it. The chosen target's id is kept on the commander, so that the next decision can favour
 * the same structure. If the target is neither valuable nor open to attack, faceEnemyCluster may
 * replace the gathering point and lane with a position opposite a visible enemy group. Distances
 * to the gathering point are therefore measured last. The gold, turret and alive leads must
 * already have been computed.
 */
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { existingLane } from '#core/bots/command/assignments/member-lanes';
import { laneOfStructure } from '#core/bots/command/lane-anchors';
import {
  approachPoint,
  hasSiegeWindow,
  pickBestSiegeTarget,
} from '#core/bots/command/situation/siege-targets';
import type { SituationSource, TeamSituation } from '#core/bots/command/situation/team-situation';
import { countWithin, travelDistance } from '#core/bots/command/team-distances';
import { clamp, distSq, isWithin, pointTowards } from '#core/kernel/geometry';
import type { LaneId } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

const EARLIEST_SIEGE_SEC = 480;
const CLEAR_GOLD_LEAD = 1500;
const CRUMBLING = 0.5;
const CRUMBLING_RANGE = 2400;
const GROUP_RANGE = 3200;

/** Whether the team can attack a structure, which one, and where it gathers. */
export function surveySiege(source: SituationSource, s: TeamSituation): void {
  const { world, team, now, tactical, commander } = source;
  // Stays at 2 or 3: five living enemies give 3, three give 2, and one or none still gives 2.
  s.clusterMin = Math.min(3, Math.max(2, s.enemyAlive - 1));
  // Rises evenly from 0 at 660 seconds to 1 at 990; at 825 seconds it is 0.5.
  s.midGameRamp = clamp((now - 660) / 330, 0, 1);
  s.enemyNexusExposed =
    s.enemyNexus !== undefined &&
    s.enemyNexusTurrets <= 1 &&
    (s.enemyNexus.selectable || s.enemyNexusTurrets === 0);
  // The time, skill and elder conditions must all hold, but a single advantage is enough: gold,
  // one more living hero, or a buff.
  s.siegeAllowed =
    !s.singleLaneMap &&
    now >= EARLIEST_SIEGE_SEC &&
    s.tempoSkill >= 0.45 &&
    !s.enemyElder &&
    (s.goldLead >= CLEAR_GOLD_LEAD || s.aliveLead >= 1 || s.ownBuffed);
  s.towerThreatWhileAhead =
    s.siegeAllowed &&
    s.goldLead >= CLEAR_GOLD_LEAD &&
    s.turretLead <= 0 &&
    !s.ownBuffed &&
    s.aliveLead <= 1 &&
    s.laneThreatAny;

  // Against fewer than three enemy heroes the lead in living heroes is passed as 0, so it cannot
  // lift the penalty on nexus turrets in spreadValue.
  const target = pickBestSiegeTarget({
    now,
    currentTargetId: commander.siegeTargetId,
    candidates: s.enemySiegeables,
    enemyNexus: s.enemyNexus,
    ownMinions: s.ownMinions,
    tacticalMap: tactical,
    hasPioneerCarrier: s.pioneerCarrier !== undefined,
    downInhibitorLanes: s.enemyInhibDownLanes,
    enemyNexusTurrets: s.enemyNexusTurrets,
    aliveLead: s.enemyHeroCount >= 3 ? s.aliveLead : 0,
    aliveAllies: s.aliveAllies,
    visibleEnemies: s.visibleEnemies,
    siegeAllowed: s.siegeAllowed,
  });
  s.siegeTarget = target;
  // Also cleared when there is no target, so a former structure gets no loyalty bonus in a later
  // decision.
  commander.siegeTargetId = target?.id;
  if (target) {
    const tier = target.turretData?.tier;
    const isInhibitor = target.kind === 'inhibitor';
    s.deepTarget = isInhibitor || tier === 'T3' || tier === 'nexus';
    // Being deep, being the nexus or having less than 60 % health is enough. This flag also keeps
    // faceEnemyCluster from moving the team away.
    s.highValueTarget = s.deepTarget || target.kind === 'nexus' || healthRatio(target) < 0.6;
    // The health limit lies below the 0.6 above, so a crumbling target is also a high-value one.
    s.targetCrumbling =
      healthRatio(target) < CRUMBLING && countWithin(s.aliveAllies, target, CRUMBLING_RANGE) > 0;
    s.siegeWindow = s.siegeAllowed && hasSiegeWindow(target, s.aliveAllies, s.visibleEnemies, s.ownMinions);
    s.pushLane = pushLaneOf(source, target);
    s.groupAnchor = approachPoint(world, team, target);
  } else {
    s.groupAnchor = world.map.nexus[source.enemyTeam];
  }

  // May overwrite groupAnchor and pushLane, so it has to run after the target is handled and
  // before the two measurements below.
  faceEnemyCluster(source, s);
  s.groupDistance = travelDistance(s.aliveAllies, s.groupAnchor);
  s.alliesNearGroup = countWithin(s.aliveAllies, s.groupAnchor, GROUP_RANGE);
}

/** A wave on the other lane must be farther ahead by this much for the team to change sides. */
const CHANGE_SIDES = 0.3;

/**
 * The lane on which the team approaches a structure. To the nexus it is the middle one, or on maps without
 * it the one with the deeper wave.
 */
function pushLaneOf({ world, tactical, commander }: SituationSource, structure: Unit): LaneId {
  const lane = laneOfStructure(structure);
  if (lane !== undefined && lane !== 'nexus') return lane;
  if (world.map.lanes.mid.length > 0 || !tactical) return existingLane(world, 'mid');
  const lead = tactical.getWave('top').pushDepth - tactical.getWave('bot').pushDepth;
  // The limit depends on the lane in the current plan. A lead of 0.1 for top keeps a team that is
  // already on top there, but does not bring one over from bot, which needs more than 0.3.
  return lead > (commander.plan.pushLane === 'top' ? -CHANGE_SIDES : CHANGE_SIDES) ? 'top' : 'bot';
}

const CLUSTER_RANGE = 1850;
/** The team does not gather this close to the enemy's fountain. */
const ENEMY_HOME_RANGE = 2600;
const BEFORE_CLUSTER = 380;

/** Without a structure worth attacking, the team positions itself opposite a group of enemies. */
function faceEnemyCluster(
  { world, team, enemyTeam, now, tactical }: SituationSource,
  s: TeamSituation,
): void {
  if (s.singleLaneMap || now < 660 || s.ownBuffed || s.highValueTarget || s.siegeWindow) return;
  // enemyTurretCount is already scaled to the classic map here and can be a fraction. On a map
  // with 10 turrets each one counts 2.2, so two remaining give 4.4 and end this, while three give
  // 6.6.
  if (s.aliveLead > 1 || s.enemyTurretCount <= 5 || s.allyAlive < 3 || s.teamScore < -0.25) return;
  if (s.visibleEnemies.length < s.clusterMin) return;

  // Starting one below the minimum makes the strict comparison in the loop accept groups from
  // clusterMin upwards. Among groups of equal size the first one found stays.
  let most = s.clusterMin - 1;
  let x = 0;
  let y = 0;
  // Tries each visible enemy as the middle of a group and takes the mean position of those around
  // it, the middle one included.
  for (const middle of s.visibleEnemies) {
    let count = 0;
    let sumX = 0;
    let sumY = 0;
    for (const enemy of s.visibleEnemies) {
      if (!isWithin(enemy, middle, CLUSTER_RANGE)) continue;
      count++;
      sumX += enemy.x;
      sumY += enemy.y;
    }
    if (count <= most) continue;
    most = count;
    x = sumX / count;
    y = sumY / count;
  }
  const enemyHome = world.map.fountain[enemyTeam];
  // If no group was large enough, x and y are still 0 and mean nothing, so that case must leave
  // before they are used.
  if (most < s.clusterMin || distSq(x, y, enemyHome.x, enemyHome.y) <= ENEMY_HOME_RANGE * ENEMY_HOME_RANGE)
    return;

  // The point lies 380 units from the group's centre in the direction of the own fountain, then
  // moves to walkable ground.
  const before = pointTowards({ x, y }, world.map.fountain[team], BEFORE_CLUSTER);
  s.groupAnchor = world.navGrid.clampToWalkable(before.x, before.y, team);
  if (tactical) s.pushLane = tactical.classifyLane(world, x, y);
}
