import { decisiveLead, partySize } from '#core/bots/awareness/team/party-size';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import type { Member } from '#core/bots/command/assignments/member-lanes';
import type { CommanderTurn } from '#core/bots/command/commander-turn';
import { getLaneAnchor } from '#core/bots/command/lane-anchors';
import { countWithin } from '#core/bots/command/team-distances';
import type { MemberAssignment } from '#core/bots/command/team-plan';
import { dist, distSq, isWithin, pointTowards } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/*
 * Decides when an order to group is followed. Five heroes on one lane earn only as much as one, while the
 * other lanes are lost; and heroes who arrive one by one die one by one. So a team keeps farming until
 * there is something to win, and gathers before it attacks.
 */

/** With this difference, a team stays at its turrets. */
const HOPELESS = -2;

/** Where there is only one place to go, teams do not wait for a better moment. */
export function choosesWhenToGroup({ world, situation: s }: CommanderTurn): boolean {
  return !s.singleLaneMap && !world.royaleZone;
}

// ---------------------------------------------------------------- whether to group

/**
 * How long a reason to group remains valid after it disappears; longer in the late game, when members come
 * from farther away.
 */
const PURPOSE_SEC = { early: 6, late: 25 };

/**
 * Updates until when there is a reason to group. Runs once per decision, before members get their orders.
 */
export function watchGroupPurpose(turn: CommanderTurn): void {
  if (!hasPurpose(turn)) return;
  turn.commander.groupPurposeUntil = turn.now + (isLate(turn) ? PURPOSE_SEC.late : PURPOSE_SEC.early);
}

export function isLate({ world, now }: CommanderTurn): boolean {
  return now >= world.mode.baronFirstSpawnSec;
}

const LAST_FARM_SEC = 480;

/** This long after the first baron spawn, farming is no longer worthwhile. */
export function isFarmOver({ world, now }: CommanderTurn): boolean {
  return now >= world.mode.baronFirstSpawnSec + LAST_FARM_SEC;
}

const CROWD = { range: 2000, count: 3 };
const AHEAD = 0.1;

/**
 * Reasons to group: more heroes than the enemy, a promising siege, or a grouped enemy; in the late game any
 * advantage.
 */
function hasPurpose(turn: CommanderTurn): boolean {
  const { situation: s } = turn;
  if (s.aliveLead >= decisiveLead(s.rosterSize) || s.pioneerCarrier || s.ownSiegePioneer) return true;
  if (s.siegeWindow && (s.aliveLead > 0 || s.targetCrumbling)) return true;
  if (countWithin(s.visibleEnemies, s.groupAnchor, CROWD.range) >= CROWD.count) return true;
  if (!isLate(turn)) return false;
  return s.teamScore >= AHEAD || s.enemyBuffed || isFarmOver(turn);
}

/**
 * In the early game, only members within this distance join; those already on their way may be farther
 * away.
 */
const CALL_RANGE = { first: 3600, kept: 4600 };
const ROUT_CALL_RANGE = { first: 6500, kept: 7500 };

/** Whether the member is more useful with the group than farming. */
export function isNeededInGroup(turn: CommanderTurn, member: Member): boolean {
  const { commander, now, situation: s } = turn;
  const { hero } = member;
  if (!choosesWhenToGroup(turn) || s.ownBuffed || s.enemyNexusExposed) return true;
  if (now >= commander.groupPurposeUntil) return false;
  if (isLate(turn)) return true;
  const { first, kept } = s.aliveLead >= decisiveLead(s.rosterSize) ? ROUT_CALL_RANGE : CALL_RANGE;
  return isWithin(hero, s.groupAnchor, commander.getTask(hero.id)?.order === 'GROUP_FIGHT' ? kept : first);
}

// ---------------------------------------------------------------- where to gather

/** Enemies who respawn within this time are counted as present. */
const BACK_SOON_SEC = 8;
/** The team waits in front of an enemy turret only if a wave arrives within this time. */
const WAVE_SOON_SEC = 8;
/** From this close, the waiting members help the wave anyway. */
const AT_FRONT = 900;
/** Nobody needs company to finish a structure with less health than this. */
const NEARLY_DOWN = 0.2;

/**
 * Where the member waits for the others: at an own turret if the team is outnumbered, otherwise behind its
 * wave.
 */
export function gatherFirst(turn: CommanderTurn, { hero }: Member): MemberAssignment | undefined {
  const { world, team, tactical, situation: s } = turn;
  if (!choosesWhenToGroup(turn)) return undefined;
  if (s.aliveLead <= HOPELESS) return waitAt(turn, findShelter(turn));
  const isFalling = s.siegeTarget !== undefined && healthRatio(s.siegeTarget) < NEARLY_DOWN;
  const isStrong =
    isFalling || leadAfter(turn, BACK_SOON_SEC) >= decisiveLead(s.rosterSize) || hasCompany(turn, hero);
  const waySec = dist(hero.x, hero.y, s.groupAnchor.x, s.groupAnchor.y) / Math.max(1, hero.stats.ms);
  if (isStrong && secondsUntilWave(turn) <= Math.max(WAVE_SOON_SEC, waySec)) return undefined;
  const front = getLaneAnchor(world, team, s.pushLane, tactical);
  const home = world.map.fountain[team];
  const isBeyondWave =
    distSq(home.x, home.y, s.groupAnchor.x, s.groupAnchor.y) > distSq(home.x, home.y, front.x, front.y);
  return isBeyondWave && !isWithin(front, s.groupAnchor, AT_FRONT) ? waitAt(turn, front) : undefined;
}

/**
 * In the late game, an enemy team that has won a fight and is not at a pit will attack the base, so the
 * team stays there.
 */
export function stayHomeFromTrade(turn: CommanderTurn): MemberAssignment | undefined {
  const { situation: s } = turn;
  const isEnemyFree = s.enemiesAtBaron === 0 && s.enemiesAtDragon === 0;
  const staysHome = choosesWhenToGroup(turn) && isLate(turn) && s.aliveLead <= HOPELESS && isEnemyFree;
  return staysHome ? waitAt(turn, findShelter(turn)) : undefined;
}

function waitAt({ situation }: CommanderTurn, anchor: Vec2): MemberAssignment {
  return { order: 'GROUP_FIGHT', lane: situation.pushLane, anchor, urgency: 0.7 };
}

const AT_GOAL = 2000;
/** Distance within which members count as a group; larger for a group that is already on its way. */
const PARTY_RANGE = { first: 1800, kept: 3000 };

/** Whether the hero walks with a large enough group, or would complete it at the destination. */
function hasCompany({ commander, situation: s }: CommanderTurn, hero: Unit): boolean {
  const party = partySize(s.rosterSize);
  const hasSetOut = commander.getAssignment(hero.id)?.meanwhile === undefined;
  return (
    countWithin(s.aliveAllies, hero, hasSetOut ? PARTY_RANGE.kept : PARTY_RANGE.first) >= party ||
    countWithin(s.aliveAllies, s.groupAnchor, AT_GOAL) >= party - 1
  );
}

/** The team's advantage in living heroes after this time, assuming no further deaths. */
export function leadAfter({ world, enemyTeam, now, situation }: CommanderTurn, seconds: number): number {
  let lead = situation.aliveLead;
  for (const { team, alive, respawnAt } of world.heroes) {
    if (team === enemyTeam && !alive && respawnAt <= now + seconds) lead--;
  }
  return lead;
}

const WAVE = { speed: 325, reach: 1200 };

/** Time until the nearest allied minion reaches the targeted turret; 0 for targets that need no minions. */
export function secondsUntilWave({ situation: { siegeTarget, ownMinions } }: CommanderTurn): number {
  if (siegeTarget?.kind !== 'turret') return 0;
  let leastSq = Number.POSITIVE_INFINITY;
  for (const { x, y } of ownMinions) leastSq = Math.min(leastSq, distSq(x, y, siegeTarget.x, siegeTarget.y));
  return Math.max(0, Math.sqrt(leastSq) - WAVE.reach) / WAVE.speed;
}

const BEHIND_TURRET = 250;

/** A position behind the first own turret on the straight line to the nexus. */
function findShelter({ world: { map, allStructures }, team }: CommanderTurn): Vec2 {
  const home = map.fountain[team];
  let shelter: Vec2 = map.nexus[team];
  let leastSq = Number.POSITIVE_INFINITY;
  for (const turret of allStructures) {
    const lane = turret.turretData?.lane;
    if (!turret.alive || turret.team !== team || (lane !== 'mid' && lane !== 'nexus')) continue;
    const distanceSq = distSq(turret.x, turret.y, map.width / 2, map.height / 2);
    if (distanceSq >= leastSq) continue;
    shelter = turret;
    leastSq = distanceSq;
  }
  return pointTowards(shelter, home, BEHIND_TURRET);
}
