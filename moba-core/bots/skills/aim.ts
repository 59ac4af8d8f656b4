import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { HardCcTypes } from '#core/bots/skills/crowd-control';
import { clamp, dist, normalize, rotated } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Aiming skill required for each of these predictions. */
const LEAD_FOR = { intercept: 0.55, windup: 0.65, dash: 0.7, walls: 0.72, habits: 0.78 };
/** Closer targets are hit without predicting a dodge. */
const LEAST_GUESSING_DISTANCE = 180;
const DEGREE = Math.PI / 180;
const STEADY_HAND_DEG = 0.05;
const LEAST_JITTER_REACH = 40;

/**
 * Where to aim in order to hit a moving target; a missile speed of 0 means instant. Uses two random numbers
 * for inaccuracy, unless the target is immobilised, dashing or attacking.
 */
export function predictAimPoint(
  world: World,
  shooter: Unit,
  target: Unit,
  missileSpeed: number,
  castTimeSec: number,
  profile: BotDifficultyProfile,
  tactical?: TacticalMap,
): Vec2 {
  const { aimLeadAccuracy: accuracy, aimAngleJitterDeg } = profile;
  const { x, y } = target;
  if (isHeldFor(target, world.timeSec, Math.min(0.25, castTimeSec + 0.08))) return { x, y };
  const dashEnd =
    accuracy >= LEAD_FOR.dash ? reachableDashEnd(shooter, target, missileSpeed, castTimeSec) : null;
  if (dashEnd) return dashEnd;

  const vx = Number.isFinite(target.vx) ? target.vx : 0;
  const vy = Number.isFinite(target.vy) ? target.vy : 0;
  const isHero = target.kind === 'hero';
  if (isHero && accuracy >= LEAD_FOR.windup && target.autoAttack.phase === 'windup') {
    const still = Math.min(0.05, castTimeSec * 0.25);
    return { x: x + vx * still, y: y + vy * still };
  }

  const distance = dist(shooter.x, shooter.y, x, y);
  let time = castTimeSec + (missileSpeed > 0 ? distance / missileSpeed : 0);
  if (missileSpeed > 0 && accuracy >= LEAD_FOR.intercept && vx * vx + vy * vy > 25) {
    const flight = interceptTime(
      x + vx * castTimeSec - shooter.x,
      y + vy * castTimeSec - shooter.y,
      vx,
      vy,
      missileSpeed,
    );
    if (flight > 0 && Number.isFinite(flight)) time = castTimeSec + Math.min(LONGEST_FLIGHT_SEC, flight);
  }
  const lead = time * (Number.isNaN(accuracy) ? 0.5 : clamp(accuracy, 0, 1));
  const aim = { x: x + vx * lead, y: y + vy * lead };

  if (isHero && distance >= LEAST_GUESSING_DISTANCE) {
    if (accuracy >= LEAD_FOR.walls) leanToOpenSide(world, shooter, target, accuracy, aim);
    if (tactical && accuracy >= LEAD_FOR.habits) {
      leanToHabit(tactical, world.timeSec, shooter, target, accuracy, aim);
    }
  }
  if (aimAngleJitterDeg > STEADY_HAND_DEG) {
    const turn = world.rng.ai.next() + world.rng.ai.next() - 1;
    turnAround(shooter, turn * aimAngleJitterDeg * DEGREE, aim);
  }
  return Number.isFinite(aim.x) && Number.isFinite(aim.y) ? aim : { x, y };
}

/** Stasis always counts; other crowd control must last longer than the cast. */
function isHeldFor({ ccs }: Unit, now: number, leastSec: number): boolean {
  for (let i = 0; i < ccs.length; i++) {
    const { type, expiresAt } = ccs[i]!;
    const left = expiresAt - now;
    if (type === 'stasis' ? left > 0 : left >= leastSec && HardCcTypes.has(type)) return true;
  }
  return false;
}

/** A skill that arrives at the end of a dash hits the target there. */
function reachableDashEnd(
  shooter: Unit,
  { activeDash, x, y }: Unit,
  missileSpeed: number,
  castTimeSec: number,
): Vec2 | null {
  if (!activeDash) return null;
  const { targetX, targetY, speed } = activeDash;
  const dashSec = dist(x, y, targetX, targetY) / Math.max(1, speed);
  const flightSec = missileSpeed > 0 ? dist(shooter.x, shooter.y, targetX, targetY) / missileSpeed : 0;
  return castTimeSec + flightSec >= 0.65 * dashSec ? { x: targetX, y: targetY } : null;
}

const LONGEST_FLIGHT_SEC = 1.45;

/**
 * The time at which a missile of this speed meets a target at (x, y) with constant velocity; not positive
 * if it never does.
 */
function interceptTime(x: number, y: number, vx: number, vy: number, speed: number): number {
  const a = vx * vx + vy * vy - speed * speed;
  const b = 2 * (x * vx + y * vy);
  const c = x * x + y * y;
  if (Math.abs(a) < 0.001) return Math.abs(b) > 0.001 ? -c / b : 0;
  const discriminant = b * b - 4 * a * c;
  if (discriminant < 0) return 0;
  const root = Math.sqrt(discriminant);
  const first = (-b - root) / (2 * a);
  const second = (-b + root) / (2 * a);
  const sooner = Math.min(first, second);
  return sooner > 0 ? sooner : Math.max(first, second);
}

const SIDE_STEP = 155;

/** A target next to a wall can only dodge to one side. */
function leanToOpenSide(
  { navGrid }: World,
  shooter: Unit,
  { team }: Unit,
  accuracy: number,
  aim: Vec2,
): void {
  const { x, y } = normalize(aim.x - shooter.x, aim.y - shooter.y);
  const isLeftOpen = navGrid.isWalkable(aim.x - y * SIDE_STEP, aim.y + x * SIDE_STEP, team);
  const isRightOpen = navGrid.isWalkable(aim.x + y * SIDE_STEP, aim.y - x * SIDE_STEP, team);
  if (isLeftOpen === isRightOpen) return;
  const lean = (accuracy >= 0.9 ? 22 : 16) * (isLeftOpen ? 1 : -1);
  aim.x -= y * lean;
  aim.y += x * lean;
}

const LEAST_SAMPLES = 2;
const LEAST_BIAS = 0.28;
const MOST_LEAN = 26;

/** Most players prefer to dodge to the same side. */
function leanToHabit(
  tactical: TacticalMap,
  now: number,
  shooter: Unit,
  target: Unit,
  accuracy: number,
  aim: Vec2,
): void {
  const habit = tactical.getEnemyJukeBias(target.id, now);
  if (!habit || habit.samples < LEAST_SAMPLES || Math.abs(habit.sideBias) < LEAST_BIAS) return;
  const { x, y } = normalize(aim.x - shooter.x, aim.y - shooter.y);
  const lean = clamp(habit.sideBias * MOST_LEAN * (accuracy >= 0.92 ? 1 : 0.6), -MOST_LEAN, MOST_LEAN);
  aim.x -= y * lean;
  aim.y += x * lean;
}

function turnAround(shooter: Unit, angle: number, aim: Vec2): void {
  const { x, y } = rotated(normalize(aim.x - shooter.x, aim.y - shooter.y), angle);
  const reach = Math.max(LEAST_JITTER_REACH, dist(shooter.x, shooter.y, aim.x, aim.y));
  aim.x = shooter.x + reach * x;
  aim.y = shooter.y + reach * y;
}
