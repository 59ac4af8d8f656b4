/*
 * Directs an early invasion of an enemy buff camp. On each call placeInvaders checks whether the
 * invasion still applies, picks a gathering bush by the river and a goal bush near the camp, and
 * compares the forces at the goal. The members are then arranged around one of the two bushes. An
 * undefined result hands the opening back to the caller's defensive setup; a cancellation is also
 * recorded on the plan, so the invasion does not resume.
 */
import { findNearestAmbushBush } from '#core/bots/awareness/places/bushes';
import { hasOwnWardNear } from '#core/bots/awareness/team/team-wards';
import { existingLane, laneOfRole } from '#core/bots/command/assignments/member-lanes';
import { requestFirst } from '#core/bots/command/joint-plays/ward-requests';
import { findBuffCamp } from '#core/bots/command/opening/opening-plan';
import {
  type OpeningBushPost,
  type OpeningScene,
  pickOpeningBushPost,
  walkable,
} from '#core/bots/command/opening/opening-scene';
import { countWithin } from '#core/bots/command/team-distances';
import type { MemberAssignment } from '#core/bots/command/team-plan';
import { isWithin, normalize, pointBetween } from '#core/kernel/geometry';
import { enemyTeam, type Vec2 } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';

const END_SEC = 62;
const LATE_START_SEC = 32;
const LAST_GATHERING_SEC = 28;
const WARD_FROM_SEC = 34;

/** The members' positions during an invasion; undefined if there is none or it is cancelled now. */
export function placeInvaders(scene: OpeningScene): Map<number, MemberAssignment> | undefined {
  const { world, team, openingPlan: plan, now, avgHealth, aliveAllies } = scene;
  if (plan.kind !== 'lv1_invade' || plan.invadeAborted || now >= END_SEC) return undefined;
  // Unlike a cancellation, this only postpones: the late variant returns undefined until 32
  // seconds and starts afterwards.
  if (plan.variant !== 'early_pincer' && now < LATE_START_SEC) return undefined;
  const camp = findBuffCamp(world, enemyTeam(team), plan.focusSide)?.pos;
  if (!camp) return undefined;

  const pit = plan.focusSide === 'bot' ? scene.dragon : scene.baron;
  const river = pickOpeningBushPost(scene, pointBetween(scene.centre, pit, 0.52), {
    radius: 1750,
    skipEdgeBushes: true,
    slot: plan.variantSalt % 2,
  });
  const goal = pickOpeningBushPost(scene, pointBetween(pit, camp, 0.65), {
    radius: 1650,
    skipEdgeBushes: true,
    slot: 0,
  });
  const enemiesNear = countWithin(scene.visibleEnemies, goal, 1350);
  const alliesNear = countWithin(aliveAllies, goal, 1550);
  // Very low average health cancels at once; below 0.72 it takes at least two enemies and more
  // enemies than allies. With health 0.7 and two allies at the goal, three enemies cancel (3 >= 3)
  // but two do not.
  if (avgHealth < 0.56 || (avgHealth < 0.72 && enemiesNear >= Math.max(2, alliesNear + 1))) {
    plan.invadeAborted = true;
    return undefined;
  }

  // The early variant waits at the river until three members, or all living ones if fewer, are
  // close. From 28 seconds it advances regardless, so one late member cannot hold up the team.
  const isOn =
    plan.variant === 'late_invade' ||
    now >= LAST_GATHERING_SEC ||
    countGathered(scene, river, goal) >= Math.min(3, aliveAllies.length);
  if (isOn && now >= WARD_FROM_SEC) askForWard(scene, camp);
  return placeMembers(scene, isOn ? goal : river, camp, isOn, enemiesNear);
}

/**
 * Members already at the goal count too, so the team does not fall back to the river once it has
 * advanced.
 */
function countGathered({ aliveAllies }: OpeningScene, river: Vec2, goal: Vec2): number {
  let count = 0;
  for (const ally of aliveAllies) if (isWithin(ally, river, 1250) || isWithin(ally, goal, 1550)) count++;
  return count;
}

function askForWard({ world, team, tacticalMap }: OpeningScene, camp: Vec2): void {
  if (!tacticalMap) return;
  const bush = findNearestAmbushBush(world, team, camp.x, camp.y, 1300);
  // Without a bush near the camp the ward goes on walkable ground at the camp itself, with bushId
  // 0.
  const { x, y } = bush ?? world.navGrid.clampToWalkable(camp.x, camp.y, team);
  const bushId = bush?.bushId ?? 0;
  if (hasOwnWardNear(world.units, team, x, y, bushId)) return;
  const reason = 'lv1_invade_ward';
  requestFirst(tacticalMap.blackboard, { x, y, bushId, priority: 5, reason, roleHint: 'support', score: 99 });
}

/** Offsets relative to the direction from the own fountain to the camp: forward and left. */
const PLACES: Readonly<Record<Exclude<SeatRole, 'support'>, { ahead: number; left: number }>> = {
  jungle: { ahead: 160, left: 240 },
  top: { ahead: -140, left: -290 },
  mid: { ahead: -260, left: 270 },
  bot: { ahead: -360, left: -160 },
};

/**
 * Arranges the whole roster around the post. The support stands on the post itself and holds
 * vision there while the advance meets no enemies; the others get offsets from PLACES. Enemies
 * near the goal turn everyone's order into JOIN_SKIRMISH, but not while the team is still
 * gathering.
 */
function placeMembers(
  scene: OpeningScene,
  post: OpeningBushPost,
  camp: Vec2,
  isOn: boolean,
  enemiesNear: number,
): Map<number, MemberAssignment> {
  const { world, roster, roleByUnitId, home } = scene;
  const way = normalize(camp.x - home.x, camp.y - home.y);
  const order = isOn && enemiesNear >= 1 ? 'JOIN_SKIRMISH' : 'LANING';
  const places = new Map<number, MemberAssignment>();
  for (const { id } of roster) {
    const role = roleByUnitId.get(id) ?? 'mid';
    const lane = existingLane(world, laneOfRole(role));
    if (role === 'support') {
      const anchor = { x: post.x, y: post.y };
      const isVisionHolder = isOn && enemiesNear === 0;
      places.set(id, { order, lane, anchor, urgency: 0.9, isVisionHolder, holdVisionBushId: post.bushId });
      continue;
    }
    const { ahead, left } = PLACES[role];
    // Rotates the offset into the direction of the camp. With way (1, 0) the jungler stands at
    // +160 in x and +240 in y from the post; with way (0, 1) at -240 and +160.
    const x = post.x + way.x * ahead - way.y * left;
    const y = post.y + way.y * ahead + way.x * left;
    places.set(id, { order, lane, anchor: walkable(scene, x, y), urgency: 0.9 });
  }
  return places;
}
