import { TICK_MS } from '#battle/client/render-clock';
import { distSq, pointSegmentDistSq } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import { type PathWalker, type WalkingGround, walkStep } from '#core/navigation/path-follower';

/** What a hero is doing until its next order. */
export interface Course {
  /** The path starting at `from`, the hero's position at that time. */
  route: readonly Vec2[];
  from: Readonly<Vec2>;
  /** Joystick direction, which takes precedence over the path. */
  stick: Vec2 | null;
  /** Set if the hero stops for enemies: a certain one, or any in range. */
  hunt: Hunt | null;
}

export interface Hunt {
  /** Absent on an attack-move. */
  targetId?: number;
  championsOnly?: boolean;
  /** Where the target stood when the route was planned. */
  anchor?: Vec2;
  /** Whether the target is out of sight, and the hero on its way to the anchor. */
  isLost?: boolean;
}

const NO_TIME_MS = 0.01;
/** A hero farther than this from its path is on another one. */
const LOST = 30;

/** Whether the hero stands because of an enemy; it then looks at the point. */
export type HaltForEnemy = (hunt: Hunt, x: number, y: number) => Readonly<Vec2> | null;

export const STANDING: Course = { route: [], from: { x: 0, y: 0 }, stick: null, hunt: null };

/**
 * A hero walking in client time. It can be reset to an earlier state from the match and simulated again,
 * using the same steps as the match.
 */
export class HeroWalk implements PathWalker {
  x = 0;
  y = 0;
  facing = 0;
  waypoints: Vec2[] = [];
  analogDir: Vec2 | null = null;

  speed = 345;
  /** Up to when the hero has walked. */
  timeMs = 0;
  course: Course = STANDING;
  /** The hero stands until then and continues afterwards. */
  heldUntilMs = 0;
  /** Whether any movement order ends the waiting. */
  isHeldLoosely = false;

  private readonly ground: WalkingGround;
  private readonly haltForEnemy: HaltForEnemy;

  constructor(ground: WalkingGround, haltForEnemy: HaltForEnemy) {
    this.ground = ground;
    this.haltForEnemy = haltForEnemy;
  }

  get isGoing(): boolean {
    return this.analogDir !== null || this.waypoints.length > 0;
  }

  placeAt(x: number, y: number, facing: number, timeMs: number): void {
    this.x = x;
    this.y = y;
    this.facing = facing;
    this.timeMs = timeMs;
  }

  /** If the hero has a path, it continues along it from there. */
  shiftTo(x: number, y: number): void {
    this.x = x;
    this.y = y;
    if (this.waypoints.length > 0)
      this.waypoints = this.course.route.slice(nearestStretch(this.course, x, y).index);
  }

  /** Sets out on the course, or goes on with it from wherever the hero is along its way. */
  follow(course: Course): void {
    this.course = course;
    this.analogDir = course.stick;
    this.waypoints = course.route.slice(nearestStretch(course, this.x, this.y).index);
  }

  /** Whether the hero walks to the same destination on another path. */
  hasLostWay(course: Course): boolean {
    return course.route.length > 0 && nearestStretch(course, this.x, this.y).distanceSq > LOST * LOST;
  }

  hold(untilMs: number, isLoose = false): void {
    this.heldUntilMs = untilMs;
    this.isHeldLoosely = isLoose;
  }

  walkUntil(timeMs: number): void {
    this.timeMs = Math.min(timeMs, Math.max(this.timeMs, this.heldUntilMs));
    while (timeMs - this.timeMs > NO_TIME_MS) {
      const { hunt } = this.course;
      const enemy = hunt && this.haltForEnemy(hunt, this.x, this.y);
      if (enemy) this.face(enemy);
      if (enemy || !this.isGoing) break;
      const stepMs = Math.min(TICK_MS, timeMs - this.timeMs);
      walkStep(this, (this.speed * stepMs) / 1000, this.ground);
      this.timeMs += stepMs;
    }
    this.timeMs = timeMs;
  }

  private face({ x, y }: Readonly<Vec2>): void {
    if (distSq(x, y, this.x, this.y) > 1) this.facing = Math.atan2(y - this.y, x - this.x);
  }
}

interface Stretch {
  /** Place of the point at its end. */
  index: number;
  distanceSq: number;
}

/** The section of the path nearest to the hero. The result is reused by the next call. */
function nearestStretch({ route, from }: Course, x: number, y: number): Readonly<Stretch> {
  STRETCH.index = 0;
  STRETCH.distanceSq = Number.POSITIVE_INFINITY;
  let start = from;
  for (let index = 0; index < route.length; index++) {
    const end = route[index]!;
    const distanceSq = pointSegmentDistSq(x, y, start.x, start.y, end.x, end.y);
    if (distanceSq < STRETCH.distanceSq) {
      STRETCH.distanceSq = distanceSq;
      STRETCH.index = index;
    }
    start = end;
  }
  return STRETCH;
}

const STRETCH: Stretch = { index: 0, distanceSq: 0 };
