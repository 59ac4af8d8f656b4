import { groundDistance, placeAt } from '#adventure/common/ground-geometry';
import type { DashMotion } from '#core/model/skills';
import type { ScenePoint } from '#core/sessions/arena-scene';
import type { CombatSandbox } from '#core/sessions/combat-sandbox';

const ARRIVED_M = 0.35;
/** Nobody walks or flies this far in one step. */
const BLINK_M = 2;
const LEAST_STEP_M = 0.05;
const CIRCLING = { withinM: 3.5, steps: 15 };

/** Notices when a walk is over. */
export class WalkEnd {
  private goal: ScenePoint | null = null;
  private readonly before: ScenePoint = { x: 0, z: 0 };
  /** A dash that began before the player ordered this walk. */
  private earlierDash: DashMotion | null = null;
  private nearestM = Infinity;
  private vainSteps = 0;

  /** Called in every step of a walk. */
  isReached(goal: ScenePoint, walker: ScenePoint, combat: CombatSandbox | undefined): boolean {
    const dash = combat?.hero.activeDash ?? null;
    if (goal !== this.goal) this.begin(goal, walker, dash);
    const { before } = this;
    const [dx, dz] = [walker.x - before.x, walker.z - before.z];
    const stepM = Math.hypot(dx, dz);
    placeAt(before, walker);
    const distance = groundDistance(walker, goal);
    const isCarried = dash !== null || Boolean(combat?.hero.activeDisplace);
    if (distance < ARRIVED_M || this.isCircling(distance, stepM, isCarried)) return true;
    // Whoever flashes or dashes past his goal, or away from it, does not walk back, as in a match.
    const hasLeapt = (dash !== null && dash !== this.earlierDash) || stepM > BLINK_M;
    return hasLeapt && dx * (goal.x - walker.x) + dz * (goal.z - walker.z) < 0;
  }

  private begin(goal: ScenePoint, walker: ScenePoint, dash: DashMotion | null): void {
    this.goal = goal;
    this.earlierDash = dash;
    this.nearestM = Infinity;
    this.vainSteps = 0;
    placeAt(this.before, walker);
  }

  /** Whoever cannot reach his goal because a beast stands on it would run round it for ever. */
  private isCircling(distance: number, stepM: number, isCarried: boolean): boolean {
    if (isCarried || distance < this.nearestM - 0.01) {
      this.nearestM = distance;
      this.vainSteps = 0;
    } else if (stepM > LEAST_STEP_M) this.vainSteps++;
    return this.vainSteps > CIRCLING.steps && distance < CIRCLING.withinM;
  }
}
