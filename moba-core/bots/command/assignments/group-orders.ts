/*
 * Gives one member its assignment while the team is grouped: a lone split push if allowed, else a
 * wave on a side lane, else a place in the formation. The tally in the lane calls is shared
 * between members: whoever leaves raises it, and that binds those asked later to the group. So the
 * same calls object has to be passed for the whole team, and the order of asking decides who may
 * leave.
 */
import { LANES } from '#core/bots/awareness/lanes/lane-waves';
import { computeGroupFormationAnchor } from '#core/bots/command/assignments/formation-posts';
import { aimAt, type Member } from '#core/bots/command/assignments/member-lanes';
import { frontOf, hold } from '#core/bots/command/assignments/wave-orders';
import type { CommanderTurn, CommittedOrder, LaneCalls } from '#core/bots/command/commander-turn';
import { findSpell } from '#core/bots/command/hero-spells';
import { getLaneAnchor, pickLaneStructure } from '#core/bots/command/lane-anchors';
import { approachPoint } from '#core/bots/command/situation/siege-targets';
import { countWithin } from '#core/bots/command/team-distances';
import type { MemberAssignment } from '#core/bots/command/team-plan';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { isWithin } from '#core/kernel/geometry';
import type { LaneId } from '#core/model/basics';

/*
 * While the team is grouped, at most one member plays a side lane, either to push it alone or to stop a
 * wave.
 */

const TELEPORT_SOON_SEC = 10;
const CROWD = { range: 1950, count: 3 };

export function orderToGroup(
  turn: CommanderTurn,
  committed: CommittedOrder,
  calls: LaneCalls,
  member: Member,
): MemberAssignment {
  const { world, enemyTeam, situation: s } = turn;
  const teleport = findSpell(member.hero, 's_tp');
  // A teleport that is nearly back counts as well: 8 seconds left will do, 12 will not.
  const canTeleport = teleport !== undefined && teleport.cooldownRemaining <= TELEPORT_SOON_SEC;
  const isCrowded =
    !canTeleport && countWithin(s.visibleEnemies, committed.anchor, CROWD.range) >= CROWD.count;
  // A bound member skips both side jobs. Enough visible enemies around the group's anchor bind it
  // too, unless it can teleport back.
  const isBound = s.singleLaneMap || member.isInSiege || calls.sent > 0 || isCrowded;
  if (!isBound && maySplitPush(turn, member, canTeleport)) {
    calls.sent++;
    return splitPush(turn);
  }
  const lane = isBound ? undefined : findSideWave(turn, calls, member);
  if (lane) {
    calls.sent++;
    // Keeps the lane from being judged worth catching for another member.
    calls.coveredLanes.add(lane);
    hold(turn, member, lane, SIDE_WAVE_HOLD_SEC);
    const anchor = getLaneAnchor(world, turn.team, lane, turn.tactical);
    return { order: 'CATCH_WAVE', lane, anchor, urgency: 0.76 };
  }
  const anchor = computeGroupFormationAnchor(world, {
    role: member.role,
    hero: member.hero,
    groupAnchor: committed.anchor,
    enemyTeam,
    siegeTarget: s.siegeTarget,
    singleLaneMap: s.singleLaneMap,
  });
  return aimAt(
    { order: 'GROUP_FIGHT', lane: s.pushLane, anchor, urgency: 0.8, fetchesWave: true },
    s.siegeTarget,
  );
}

// ---------------------------------------------------------------- split push

const SPLIT = { fromSec: 720, toSec: 1560 };

/**
 * Every line can only refuse, up to the last one. The time window includes 720 and excludes 1560.
 */
function maySplitPush(turn: CommanderTurn, { hero, role }: Member, canTeleport: boolean): boolean {
  const { situation: s, now } = turn;
  if (s.tempoSkill < 0.5 || s.allyAlive < 4 || now < SPLIT.fromSec || now >= SPLIT.toSec) return false;
  if (s.enemyTurretCount <= 4 || s.teamScore <= -0.25) return false;

  const { archetype, canSplitPush } = getBotHeroProfile(hero.heroId ?? '');
  const hasTeleport = findSpell(hero, 's_tp') !== undefined;
  // A mid laner only needs to own a teleport here, even one on cooldown, but its hero must be a
  // split pusher.
  if (role !== 'top' && !(role === 'mid' && hasTeleport && canSplitPush)) return false;
  const isDuellist = archetype === 'fighter' || archetype === 'assassin' || canSplitPush;
  // Heroes that are no duellists may go only from top and with the teleport at hand.
  if (!isDuellist && !(role === 'top' && canTeleport)) return false;
  const isGoodWhileBuffed =
    !s.enemyNexusExposed && s.tempoSkill >= 0.65 && role === 'top' && canTeleport && canSplitPush;
  // A buffed team normally stays together; the exception asks for more skill than the 0.5 above
  // and for a top laner who can both teleport and split.
  if (s.ownBuffed && !isGoodWhileBuffed) return false;
  // With more allies than enemies alive, leaving without a teleport needs a visible enemy whose
  // own is on cooldown.
  return s.aliveLead <= 0 || canTeleport || isEnemyTeleportDown(turn);
}

/**
 * One such enemy is enough. Without a tactical map the answer is false.
 */
function isEnemyTeleportDown({ tactical, situation, now }: CommanderTurn): boolean {
  for (const enemy of situation.visibleEnemies) if (tactical?.isEnemyTpOnCd(enemy.id, now)) return true;
  return false;
}

function splitPush({ world, team, tactical, situation: s }: CommanderTurn): MemberAssignment {
  const lane = splitLane(s);
  const target = pickLaneStructure(s.enemySiegeables, lane);
  // With no structure to attack on the lane, the member goes to the lane's usual anchor.
  const anchor = target ? approachPoint(world, team, target) : getLaneAnchor(world, team, lane, tactical);
  return aimAt({ order: 'SPLIT_PUSH', lane, anchor, urgency: 0.72 }, target);
}

/** A lane far from the next epic monster, so that the enemy cannot defend both. */
function splitLane(s: CommanderTurn['situation']): LaneId {
  // With baronEta 60, dragonEta 120, nothing up and a push on mid, the result is bot. If both
  // sides are up, this test comes first. Whichever branch answers, it is never the lane the team
  // pushes.
  const isBaronNext = s.baronUp || s.heraldUp || s.baronEta < s.dragonEta || s.heraldEta < s.dragonEta;
  if (isBaronNext && s.pushLane !== 'bot') return 'bot';
  const isDragonNext = s.dragonUp || s.dragonEta < Math.min(s.baronEta, s.heraldEta);
  if (isDragonNext && s.pushLane !== 'top') return 'top';
  return s.pushLane === 'top' ? 'bot' : 'top';
}

// ---------------------------------------------------------------- waves on the other lanes

const SIDE_WAVE_HOLD_SEC = 5;
const SIDE_WAVE_RANGE = 5300;

/** Prefers the member's own lane, unless the team is there. */
function findSideWave(turn: CommanderTurn, calls: LaneCalls, member: Member): LaneId | undefined {
  const { situation: s, now, tactical } = turn;
  const { role, lane: ownLane, isHuman } = member;
  // The check for the tactical map is also what `isWorthCatching` relies on when it reads the
  // wave.
  if (!tactical || isHuman || role === 'jungle' || role === 'support' || now < 630) return undefined;
  if (s.ownBuffed || s.enemyNexusExposed || s.enemyTurretCount <= 3 || s.tempoSkill < 0.3) return undefined;
  if (ownLane !== s.pushLane && isWorthCatching(turn, calls, member, ownLane)) return ownLane;
  // Takes the first lane that qualifies in the order of LANES, not the nearest one.
  for (const lane of LANES) {
    if (lane === s.pushLane || lane === ownLane) continue;
    if (isWorthCatching(turn, calls, member, lane)) return lane;
  }
  return undefined;
}

function isWorthCatching(
  { tactical }: CommanderTurn,
  calls: LaneCalls,
  { hero }: Member,
  lane: LaneId,
): boolean {
  // The wave needs at least three enemy minions, a front within 5300 of the hero and no ally laner
  // nearby. A push depth of 0.22 still passes, 0.23 does not.
  const wave = tactical!.getWave(lane);
  return (
    !calls.coveredLanes.has(lane) &&
    !wave.unattendedTowerThreat &&
    isWithin(hero, frontOf(wave), SIDE_WAVE_RANGE) &&
    wave.enemyMinions >= 3 &&
    wave.pushDepth <= 0.22 &&
    !wave.hasAllyLanerNear
  );
}
