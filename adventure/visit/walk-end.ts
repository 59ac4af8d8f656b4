import { groundDistance, placeAt } from '#adventure/common/ground-geometry';
import type { Unit } from '#core/model/unit';
import type { ScenePoint } from '#core/sessions/arena-scene';
import type { CombatSandbox } from '#core/sessions/combat-sandbox';

const ARRIVED_M = 0.35;
/** Nobody walks or flies this far in one step, but whoever rolls or flashes gets farther. */
const LEAP_M = 0.9;
/** Whoever has walked `pathM` within `radiusM` of his goal runs round a beast that stands on it. */
const CIRCLING = { radiusM: 3.5, pathM: 7 };

/** A trial or the open world. */
interface Walk {
  player: ScenePoint;
  combat?: CombatSandbox | undefined;
  /** The rest of a roll. */
  dashTimer?: number;
}

/** Notices when a walk is over. */
export class WalkEnd {
  private goal: ScenePoint | null = null;
  private readonly before: ScenePoint = { x: 0, z: 0 };
  /** False as long as the hero does what the player ordered before this walk, such as a dash. */
  private hasSetOut = false;
  private pathNearGoalM = 0;
  /** What the hero was walking up to cast when the player ordered this walk; undefined until the next step. */
  private earlierCast: Unit['pendingCast'] | undefined;

  /** Called in every step of a walk. */
  isReached(goal: ScenePoint, { player: walker, combat, dashTimer = 0 }: Walk): boolean {
    const { before } = this;
    const distance = groundDistance(walker, goal);
    const hero = combat?.hero;
    const waitingCast = hero?.pendingCast ?? null;
    if (goal !== this.goal) {
      this.goal = goal;
      this.hasSetOut = false;
      this.earlierCast = undefined;
      this.pathNearGoalM = 0;
      placeAt(before, walker);
      return distance < ARRIVED_M;
    }
    if (this.earlierCast === undefined) this.earlierCast = waitingCast;
    // Whoever must walk up to somebody to cast doesn't go on to his goal, as in a match.
    if (waitingCast && waitingCast !== this.earlierCast) return true;
    const stepM = groundDistance(before, walker);
    const isLeavingGoal =
      (walker.x - before.x) * (goal.x - walker.x) + (walker.z - before.z) * (goal.z - walker.z) < 0;
    placeAt(before, walker);
    const isPushed = Boolean(hero?.activeDisplace);
    // Whoever rolls through a beast is slowed down meanwhile.
    const isLeaping = !isPushed && (Boolean(hero?.activeDash) || dashTimer > 0 || stepM > LEAP_M);
    const isCasting = Boolean(hero?.castState || hero?.bufferedCmds.some(({ cmd }) => cmd.type === 'Cast'));
    this.hasSetOut ||= !isLeaping && !isCasting;
    if (isPushed || isLeaping) this.pathNearGoalM = 0;
    else if (distance < CIRCLING.radiusM) this.pathNearGoalM += stepM;
    // Whoever flashes, dashes or rolls past his goal, or away from it, does not walk back, as in a match.
    const hasLeaptAway = isLeaping && isLeavingGoal && this.hasSetOut;
    return distance < ARRIVED_M || hasLeaptAway || this.pathNearGoalM > CIRCLING.pathM;
  }
}
