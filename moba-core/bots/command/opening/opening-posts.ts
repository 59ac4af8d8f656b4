/*
 * Places each member during the opening, from the first seconds until the lanes are occupied. An
 * active invasion takes over completely. Otherwise the start camp is settled first, then
 * prepareGuard gathers the camps and deadlines of this moment, and each member is placed by role
 * and lane. Positions are recomputed on every call; what carries over lies in the opening plan and
 * on the team's blackboard. Side laners pass through a chain of options, from helping the jungler
 * to waiting in a bush, and the first that applies wins.
 */
import { hasOwnWardNear } from '#core/bots/awareness/team/team-wards';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { existingLane, laneOfRole } from '#core/bots/command/assignments/member-lanes';
import { requestFirst } from '#core/bots/command/joint-plays/ward-requests';
import { getLaneAnchor } from '#core/bots/command/lane-anchors';
import { placeInvaders } from '#core/bots/command/opening/opening-invasion';
import { buffAt, findBuffCamp } from '#core/bots/command/opening/opening-plan';
import {
  type BushSearch,
  type OpeningQuestion,
  type OpeningScene,
  pickOpeningBushPost,
  setOpeningScene,
  walkable,
} from '#core/bots/command/opening/opening-scene';
import { countWithin } from '#core/bots/command/team-distances';
import type { MemberAssignment } from '#core/bots/command/team-plan';
import { normalize, pointBetween, pointTowards } from '#core/kernel/geometry';
import { enemyTeam, type LaneId, type PlayTeam, type Vec2 } from '#core/model/basics';
import type { MapCampSite } from '#core/model/map-layout';
import type { SeatRole } from '#core/model/systems';
import type { World } from '#core/model/world-api';

/**
 * The start camp can still change for a few seconds after the jungler has moved to it at 75.
 */
const CAMP_SWAP_UNTIL_SEC = 82;
const CAMP_FROM_SEC = 75;
/**
 * The time window for helping with the first camp, and the health ratio at or below which the
 * helpers leave.
 */
const LEASH = { fromSec: 84, toSec: 93, health: 0.46 };
const RAPTOR_WARD = { fromSec: 34, toSec: 58 };
const RAPTOR_WATCH = { fromSec: 18, toSec: 56 };
const LATE_GUARD_SKILL = 0.24;

/** Everything that determines the members' positions at one moment of the opening. */
interface Guard extends OpeningScene {
  /**
   * Falls back to the buff on the other side; undefined if the team has neither.
   */
  startCamp: Vec2 | undefined;
  topBuff: Vec2 | undefined;
  botBuff: Vec2 | undefined;
  enemyBirds: Vec2 | undefined;
  /** Weak teams wait behind their lanes until the waves meet. */
  isLateGuard: boolean;
  /**
   * Match seconds from which the mid laner and the side laners take their lane positions.
   */
  midLaneInSec: number;
  sideLaneInSec: number;
  /**
   * From this second the jungler stands at its first camp instead of hiding.
   */
  jungleCampSec: number;
  isLeashing: boolean;
}

interface Guardian {
  role: SeatRole;
  lane: LaneId;
  /**
   * Either 0 or 1; passed to the bush search so that members can differ in their choice.
   */
  slot: number;
}

/**
 * The members' positions during the opening. Updates the plan when an invasion is cancelled or the first
 * camp changes.
 */
export function buildLv1OpeningAssignments(
  world: World,
  team: PlayTeam,
  question: OpeningQuestion,
): Map<number, MemberAssignment> {
  const scene = setOpeningScene(world, team, question);
  const invaders = placeInvaders(scene);
  if (invaders) return invaders;
  // Has to run before prepareGuard, which reads the start camp from the plan that may change here.
  swapThreatenedStartCamp(scene);
  const guard = prepareGuard(scene);
  if (scene.openingPlan.variant === 'raptor_track') watchRaptors(guard);

  const places = new Map<number, MemberAssignment>();
  for (let i = 0; i < scene.roster.length; i++) {
    const { id } = scene.roster[i]!;
    const role = scene.roleByUnitId.get(id) ?? 'mid';
    const member = {
      role,
      lane: existingLane(world, laneOfRole(role)),
      slot: (scene.openingPlan.variantSalt + i) % 2,
    };
    const place = placeMember(guard, member);
    // A jungler without any buff camp gets no place and is missing from the map.
    if (place) places.set(id, place);
  }
  return places;
}

function startCampOf({ world, team, openingPlan }: OpeningScene): MapCampSite | undefined {
  const { jgStartSide } = openingPlan;
  return findBuffCamp(world, team, jgStartSide) ?? findBuffCamp(world, team, otherSide(jgStartSide));
}

function otherSide(side: 'top' | 'bot'): 'top' | 'bot' {
  return side === 'top' ? 'bot' : 'top';
}

/** The jungler starts at its other buff if enemies are waiting at the first one. */
function swapThreatenedStartCamp(scene: OpeningScene): void {
  const { world, team, openingPlan: plan, now, visibleEnemies, tacticalMap } = scene;
  const camp = startCampOf(scene);
  // Three visible enemies within 1850 of the camp are needed; one or two do not change the start.
  if (now >= CAMP_SWAP_UNTIL_SEC || !camp || countWithin(visibleEnemies, camp.pos, 1850) < 3) return;
  const side = otherSide(plan.jgStartSide);
  const other = findBuffCamp(world, team, side);
  if (!other) return;
  // The plan is changed in place, so later calls keep the new side. The blackboard holds its own
  // copy of the buff colour, which has to change with it.
  plan.jgStartSide = side;
  plan.jgStartBuff = buffAt(other);
  if (tacticalMap) tacticalMap.blackboard.jgStartBuff = plan.jgStartBuff;
}

function prepareGuard(scene: OpeningScene): Guard {
  const { world, team, openingPlan, tempoSkill, now } = scene;
  const { firstWaveSec } = world.mode;
  const isLateGuard = openingPlan.kind === 'lv1_guard' && tempoSkill < LATE_GUARD_SKILL;
  const isLanePrio = openingPlan.kind === 'lv1_lane_prio';
  const startCamp = startCampOf(scene);
  // A human jungler always gets help, while bots give it to each other only in a middle band of
  // tempo skill, from 0.48 up to but not including 0.6.
  const needsLeash = hasHumanJungler(scene) || (tempoSkill >= 0.48 && tempoSkill < 0.6);
  return {
    ...scene,
    startCamp: startCamp?.pos,
    topBuff: findBuffCamp(world, team, 'top')?.pos,
    botBuff: findBuffCamp(world, team, 'bot')?.pos,
    enemyBirds: findBirds(world, enemyTeam(team)),
    isLateGuard,
    midLaneInSec: isLateGuard ? firstWaveSec + 8 : Math.max(38, firstWaveSec - 14),
    sideLaneInSec: isLateGuard ? firstWaveSec + 14 : isLanePrio ? 26 : Math.max(42, firstWaveSec - 12),
    jungleCampSec: isLateGuard ? 0 : CAMP_FROM_SEC,
    isLeashing:
      !isLanePrio &&
      needsLeash &&
      startCamp !== undefined &&
      now >= LEASH.fromSec &&
      now < LEASH.toSec &&
      !isCampLow(world, startCamp.id),
  };
}

function findBirds({ map }: World, team: PlayTeam): Vec2 | undefined {
  for (const camp of map.camps) if (camp.team === team && camp.campType === 'bird') return camp.pos;
  return undefined;
}

/**
 * A dead human jungler does not count, since only living allies are searched.
 */
function hasHumanJungler({ aliveAllies, roleByUnitId, humanAllyIds }: OpeningScene): boolean {
  for (const { id } of aliveAllies)
    if (roleByUnitId.get(id) === 'jungle' && humanAllyIds.has(id)) return true;
  return false;
}

/**
 * The first living monster of the camp decides. If none is alive, the camp does not count as low.
 */
function isCampLow({ units }: World, campId: string): boolean {
  for (const unit of units) {
    if (unit.alive && unit.monsterData?.campId === campId) return healthRatio(unit) <= LEASH.health;
  }
  return false;
}

/**
 * Asks for a ward on the near side of the enemy bird camp, on the line to the map centre. It runs
 * before the members are placed but does not affect their positions; the request is left to
 * whoever carries a ward.
 */
function watchRaptors({ world, team, now, enemyBirds, centre, tacticalMap }: Guard): void {
  if (!enemyBirds || !tacticalMap || now < RAPTOR_WARD.fromSec || now >= RAPTOR_WARD.toSec) return;
  const spot = pointTowards(enemyBirds, centre, 280);
  const { x, y } = world.navGrid.clampToWalkable(spot.x, spot.y, team);
  if (hasOwnWardNear(world.units, team, x, y, 0, 720)) return;
  const reason = 'lv1_raptor_track';
  requestFirst(tacticalMap.blackboard, { x, y, bushId: 0, priority: 5, reason, roleHint: 'mid', score: 98 });
}

// ---------------------------------------------------------------- places

function placeMember(guard: Guard, member: Guardian): MemberAssignment | undefined {
  if (member.role === 'jungle') return placeJungler(guard, member);
  // Tests the lane instead of the role, so anyone whose lane resolves to mid is handled here.
  if (member.lane === 'mid') return placeMid(guard, member);
  // The order is a priority. The leash has to come before enterLane, which returns a position for
  // good once its start time has passed and would hide the leash.
  return (
    leash(guard, member) ??
    enterLane(guard, member) ??
    (guard.isLateGuard ? stand(member.lane, safeLanePost(guard, member), 0.65) : undefined) ??
    hide(guard, member.lane, 0.68, ...bushOfGuardian(guard, member))
  );
}

function stand(lane: LaneId, anchor: Vec2, urgency: number): MemberAssignment {
  return { order: 'LANING', lane, anchor, urgency };
}

/** Waits in a bush near the point. */
function hide(guard: Guard, lane: LaneId, urgency: number, near: Vec2, search: BushSearch): MemberAssignment {
  const { x, y, bushId } = pickOpeningBushPost(guard, near, search);
  return { ...stand(lane, { x, y }, urgency), isVisionHolder: true, holdVisionBushId: bushId };
}

function placeJungler(guard: Guard, { slot }: Guardian): MemberAssignment | undefined {
  const { startCamp, now, openingPlan, centre } = guard;
  if (!startCamp) return undefined;
  // Before this time the jungler hides between its camp and the pit on that side; afterwards it
  // waits 165 units from the camp, towards the map centre.
  if (now >= guard.jungleCampSec) {
    const { x, y } = pointTowards(startCamp, centre, 165);
    return stand('mid', walkable(guard, x, y), 0.72);
  }
  const pit = openingPlan.jgStartSide === 'top' ? guard.baron : guard.dragon;
  const { variant } = openingPlan;
  // The river wall uses the largest share and raptor tracking the next largest; the other variants
  // use 0.44.
  const share = variant === 'river_wall' ? 0.68 : variant === 'raptor_track' ? 0.58 : 0.44;
  return hide(guard, 'mid', 0.7, pointBetween(startCamp, pit, share), {
    radius: 1850,
    skipEdgeBushes: true,
    slot,
  });
}

function placeMid(guard: Guard, member: Guardian): MemberAssignment {
  const { openingPlan, now, enemyBirds, centre, home } = guard;
  const { variant, focusSide, jgStartSide } = openingPlan;
  const isWatching = now >= RAPTOR_WATCH.fromSec && now < RAPTOR_WATCH.toSec;
  // Watching the birds takes precedence over the lane, so in this variant the mid laner may arrive
  // later than midLaneInSec. It stands on the same line as the raptor ward but 180 units further
  // from the camp.
  if (variant === 'raptor_track' && enemyBirds && isWatching) {
    const { x, y } = pointTowards(enemyBirds, centre, 460);
    return stand('mid', walkable(guard, x, y), 0.74);
  }
  if (now >= guard.midLaneInSec) return stand('mid', laneAnchor(guard, 'mid'), 0.65);
  if (guard.isLateGuard) return stand('mid', safeLanePost(guard, member), 0.65);
  // Normally mid covers the side away from the jungler's start: a start at the bottom sends it
  // towards the top pit. With a strong-side tilt it goes to the focus side instead.
  const guardsTop = variant === 'strongside_tilt' ? focusSide === 'top' : jgStartSide === 'bot';
  const pit = guardsTop ? guard.baron : guard.dragon;
  const near = {
    x: centre.x * 0.6 + pit.x * 0.28 + home.x * 0.12,
    y: centre.y * 0.6 + pit.y * 0.28 + home.y * 0.12,
  };
  return hide(guard, 'mid', 0.68, near, { radius: 1900, skipEdgeBushes: true, slot: member.slot });
}

/** Laners of that side help with the first camp before they go to their lane. */
function leash(guard: Guard, { role, lane }: Guardian): MemberAssignment | undefined {
  const { startCamp, isLeashing, openingPlan } = guard;
  if (!isLeashing || !startCamp || lane !== openingPlan.jgStartSide) return undefined;
  const anchor = laneAnchor(guard, lane);
  const out = normalize(anchor.x - startCamp.x, anchor.y - startCamp.y);
  // Support and bot stand 120 units to either side of the line from the camp to their lane, 240
  // apart; a top laner stands on the line itself.
  const side = role === 'support' ? 120 : role === 'bot' ? -120 : 0;
  const x = startCamp.x + out.x * 240 - out.y * side;
  const y = startCamp.y + out.y * 240 + out.x * side;
  return stand(lane, walkable(guard, x, y), 0.74);
}

/**
 * Returns undefined while it is too early for the lane, so that placeMember goes on to a waiting
 * position.
 */
function enterLane(guard: Guard, { role, lane }: Guardian): MemberAssignment | undefined {
  const { openingPlan, now, world, home, enemyHome } = guard;
  const { variant } = openingPlan;
  const isCheese =
    (variant === 'bot_brush_cheese' && lane === 'bot') || (variant === 'top_brush_cheese' && lane === 'top');
  // The laners of a cheese variant leave at 22 seconds, ahead of the 26 that applies to the other
  // side lane of such a team.
  if (now < guard.sideLaneInSec && !(isCheese && now >= 22)) return undefined;
  const anchor = laneAnchor(guard, lane);
  // The ambush ends 12 seconds after the first wave; from then on these laners take normal lane
  // positions.
  if (isCheese && now < world.mode.firstWaveSec + 12) {
    const near = pointBetween(anchor, enemyHome, role === 'support' ? 0.14 : 0);
    return hide(guard, lane, 0.72, near, {
      radius: 1600,
      skipEdgeBushes: false,
      slot: role === 'bot' ? 1 : 0,
    });
  }
  if (role === 'top') return stand(lane, anchor, 0.65);
  // The two bottom players stand side by side, the support slightly in front.
  const back = normalize(home.x - anchor.x, home.y - anchor.y);
  // A negative first value means in front, since `back` points home. With back (-1, 0) the support
  // stands at +90 in x and -210 in y from the anchor, and the bot laner at -120 and +150.
  const [behind, left] = role === 'support' ? [-90, 210] : [120, -150];
  const x = anchor.x + back.x * behind - back.y * left;
  const y = anchor.y + back.y * behind + back.x * left;
  return stand(lane, walkable(guard, x, y), 0.65);
}

function laneAnchor({ world, team, tacticalMap }: Guard, lane: LaneId): Vec2 {
  return getLaneAnchor(world, team, lane, tacticalMap);
}

/** A position well behind the point where the waves meet. */
function safeLanePost(guard: Guard, { role, lane }: Guardian): Vec2 {
  const { home, openingPlan } = guard;
  const anchor = laneAnchor(guard, lane);
  const back = normalize(home.x - anchor.x, home.y - anchor.y);
  // Gives -140, 0 or 140 depending on the salt, so top and mid laners vary between matches but
  // stay put within one. Salt 5 leaves remainder 2 and gives 140.
  const spread = ((openingPlan.variantSalt % 3) - 1) * 140;
  const left = role === 'support' ? 190 : role === 'bot' ? -150 : spread;
  return walkable(guard, anchor.x + back.x * 1050 - back.y * left, anchor.y + back.y * 1050 + back.x * left);
}

/** Where a side laner waits before the first wave, watching the entrances to its own jungle. */
function bushOfGuardian(guard: Guard, { role, lane, slot }: Guardian): [near: Vec2, search: BushSearch] {
  const { topBuff, botBuff, centre, dragon, baron, openingPlan } = guard;
  const { variant, focusSide } = openingPlan;
  // River posts leave out edge bushes, while posts near a lane allow them.
  const river = { skipEdgeBushes: true, slot };
  const edge = { skipEdgeBushes: false, slot };
  if (role === 'top' && topBuff) {
    // The laner away from the focus side stays by its own lane instead of guarding the river. The
    // bot laner has the mirrored rule below.
    if (variant === 'strongside_tilt' && focusSide === 'bot')
      return [laneAnchor(guard, lane), { radius: 1750, ...edge }];
    if (variant === 'river_wall') return [pointBetween(topBuff, baron, 0.7), { radius: 1950, ...river }];
    return [pointBetween(topBuff, baron, 0.46), { radius: 1850, ...river }];
  }
  if (role === 'support' && botBuff) {
    if (variant === 'raptor_track') return [pointBetween(centre, dragon, 0.45), { radius: 1900, ...river }];
    if (variant === 'river_wall') return [pointBetween(dragon, centre, 0.26), { radius: 1900, ...river }];
    return [pointBetween(botBuff, dragon, 0.6), { radius: 1850, ...river }];
  }
  if (role === 'bot' && botBuff) {
    const anchor = laneAnchor(guard, lane);
    if (variant === 'strongside_tilt' && focusSide === 'top') return [anchor, { radius: 1750, ...edge }];
    return [pointBetween(botBuff, anchor, 0.48), { radius: 1850, ...edge }];
  }
  // Also reached by top, support and bot when the buff camp they would guard does not exist.
  return [laneAnchor(guard, lane), { radius: 1650, ...edge }];
}
