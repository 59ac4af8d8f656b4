/*
 * Gives a jungler something useful to do in a lane and carries it out. Picking goes through three
 * kinds of work in a fixed order and returns a task with a lane and a point on the map, or null.
 * Executing takes that task, works the wave when close enough and walks there otherwise. The work
 * after a gank depends on a lane and a deadline kept in the bot's memory; the other kinds are
 * judged from the current waves.
 */
import { botMemory } from '#core/bots/awareness/bot-memory';
import { LANES } from '#core/bots/awareness/lanes/lane-waves';
import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { hasVisibleCampNear } from '#core/bots/jungle/jungle-camps';
import { runLaneWaveRoutine } from '#core/bots/lane/lane-routine';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import { dist } from '#core/kernel/geometry';
import type { LaneId, PlayTeam, Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** A lane that a jungler should help. */
export interface LaneSupportTask extends Vec2 {
  lane: LaneId;
  kind: 'post_gank_shove' | 'cover_lane' | 'help_push';
}

const FIT = 0.38;

export function pickLaneSupportTask(
  world: World,
  hero: Unit,
  team: PlayTeam,
  profile: BotDifficultyProfile,
  tactical: TacticalMap,
  allies: readonly Unit[],
): LaneSupportTask | null {
  if (healthRatio(hero) < FIT) return null;
  // The order is the priority: a later kind is considered only when the earlier ones find nothing,
  // so a wave left from a gank comes before a threatened turret.
  return (
    finishGankedWave(world, hero, tactical) ??
    coverLane(world, hero, team, profile, tactical) ??
    helpPush(world, hero, team, tactical, allies)
  );
}

const SHOVE_RADIUS = 1950;

/** After a gank, pushes the wave into the enemy's turret, so that the enemy laner loses it. */
function finishGankedWave(
  { timeSec }: World,
  hero: Unit,
  tactical: TacticalMap,
): LaneSupportTask | undefined {
  const memory = botMemory(hero);
  const lane = memory._postGankShoveLane;
  if (timeSec >= memory._postGankShoveUntil || !lane) return undefined;
  const { enemyMinions, frontlineX: x, frontlineY: y } = tactical.getWave(lane);
  if (enemyMinions < 1) {
    // Moving the deadline into the past ends the job for good, so that the next enemy wave does
    // not revive it.
    memory._postGankShoveUntil = -99;
    return undefined;
  }
  // Being too far away leaves the deadline alone, so the job can resume if the hero comes back in
  // time.
  return dist(hero.x, hero.y, x, y) <= SHOVE_RADIUS ? { lane, x, y, kind: 'post_gank_shove' } : undefined;
}

const COVER_SKILL = 0.28;
const COVER_FROM_SEC = 145;
const CAMP_NEAR = 2600;
const COVER_RADIUS = 4400;
const BUSY_COVER_RADIUS = 3400;
const COVER_DANGER = 1.85;

/** Goes to the lane whose turret most needs a defender. */
function coverLane(
  world: World,
  hero: Unit,
  team: PlayTeam,
  { macroTempoSkill }: BotDifficultyProfile,
  tactical: TacticalMap,
): LaneSupportTask | undefined {
  if (macroTempoSkill < COVER_SKILL || world.timeSec < COVER_FROM_SEC) return undefined;
  let radius: number | undefined;
  let best: LaneSupportTask | undefined;
  let bestScore = Number.NEGATIVE_INFINITY;
  for (const lane of LANES) {
    const wave = tactical.getWave(lane);
    const { unattendedTowerThreat, threatenedTowerPos: tower, frontlineX, frontlineY } = wave;
    if (!wave.needsJunglerCover && !unattendedTowerThreat) continue;
    // With a threatened turret the hero aims halfway between it and the front: for x values of
    // 6000 and 5000 that is 5500.
    const x = tower ? (frontlineX + tower.x) / 2 : frontlineX;
    const y = tower ? (frontlineY + tower.y) / 2 : frontlineY;
    // The answer is the same for every lane, so the camps are searched at most once, and only when
    // some lane needs cover.
    radius ??= hasVisibleCampNear(world, team, hero.x, hero.y, CAMP_NEAR) ? BUSY_COVER_RADIUS : COVER_RADIUS;
    const distance = dist(hero.x, hero.y, x, y);
    if (distance > radius || tactical.sampleDanger(x, y) > COVER_DANGER) continue;
    const urgency = unattendedTowerThreat ? 60 : 30;
    // Each 90 units of distance cost one point. An unattended turret with 5 minions and 1 cannon
    // at 1800 scores 60 + 40 + 18 - 20 = 98.
    const score = urgency + 8 * wave.enemyMinions + 18 * wave.enemyCannons - distance / 90;
    // On equal scores the lane that comes first in LANES is kept.
    if (score <= bestScore) continue;
    best = { lane, x, y, kind: 'cover_lane' };
    bestScore = score;
  }
  return best;
}

const PUSH_FROM_SEC = 210;
const PUSH_RADIUS = 3600;
const FREE_OF_CAMPS = 2800;
const PUSH_DANGER = 1.25;
const COMPANY_RADIUS = 1400;

/** Without a camp to clear, a jungler helps to push the nearest lane. */
function helpPush(
  world: World,
  hero: Unit,
  team: PlayTeam,
  tactical: TacticalMap,
  allies: readonly Unit[],
): LaneSupportTask | null {
  if (world.timeSec < PUSH_FROM_SEC) return null;
  if (hasVisibleCampNear(world, team, hero.x, hero.y, FREE_OF_CAMPS)) return null;
  let best: LaneSupportTask | null = null;
  // This starts as the outer limit and shrinks to the best distance so far, so one comparison
  // handles both. A front at exactly 3600 is already too far.
  let nearest = PUSH_RADIUS;
  for (const lane of LANES) {
    const { enemyMinions, frontlineX: x, frontlineY: y, ...wave } = tactical.getWave(lane);
    if (enemyMinions < 2) continue;
    const distance = dist(hero.x, hero.y, x, y);
    if (distance >= nearest || tactical.sampleDanger(x, y) >= PUSH_DANGER) continue;
    // A lane whose laner is present is still worth a visit while turret plates remain or another
    // ally is within 1400 of the front.
    const isUseful =
      !wave.hasAllyLanerNear || wave.enemyT1PlatesLeft > 0 || hasOtherAllyAt(allies, hero, x, y);
    if (!isUseful) continue;
    best = { lane, x, y, kind: 'help_push' };
    nearest = distance;
  }
  return best;
}

function hasOtherAllyAt(allies: readonly Unit[], hero: Unit, x: number, y: number): boolean {
  // The hero is left out, as its own presence is no company.
  return allies.some((ally) => ally !== hero && dist(ally.x, ally.y, x, y) <= COMPANY_RADIUS);
}

const WORK_RADIUS = 820;
const ARRIVED = 220;

/** Attacks the wave near the given point, or walks there. */
export function executeLaneSupportTask(context: BotActionContext, task: LaneSupportTask): boolean {
  const { hero, moveTo } = context;
  const { lane, x, y, kind } = task;
  const distance = dist(hero.x, hero.y, x, y);
  // Covering a lane does not force a hard push by itself, but a request already in the context is
  // kept.
  const forceHardPush = kind !== 'cover_lane' || context.forceHardPush === true;
  // The copied context names the task's lane, so the routine works there and not in the hero's own
  // lane. If it finds nothing to do, the hero walks closer.
  if (distance <= WORK_RADIUS && runLaneWaveRoutine({ ...context, lane, forceHardPush })) return true;
  // At the point with no work left, false lets the caller choose something else.
  if (distance <= ARRIVED) return false;
  moveTo(x, y, kind === 'cover_lane');
  return true;
}
