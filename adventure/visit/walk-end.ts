import { groundDistance, placeAt } from '#adventure/common/ground-geometry';
import type { DashMotion } from '#core/model/skills';
import type { ScenePoint } from '#core/sessions/arena-scene';
import type { CombatSandbox } from '#core/sessions/combat-sandbox';

const ARRIVED_M = 0.35;
/** Nobody walks or flies this far in one step. */
const BLINK_M = 2;

/** Notices when a walk is over. */
export class WalkEnd {
  private goal: ScenePoint | null = null;
  private readonly before: ScenePoint = { x: 0, z: 0 };
  /** A dash that began before the player ordered this walk. */
  private earlierDash: DashMotion | null = null;

  /**
   * Called in every step of a walk. Whoever flashes or dashes past his goal, or away from it, does not walk back, as in
   * a match.
   */
  isReached(goal: ScenePoint, walker: ScenePoint, combat: CombatSandbox | undefined): boolean {
    const { before } = this;
    const dash = combat?.hero.activeDash ?? null;
    if (goal !== this.goal) {
      this.goal = goal;
      this.earlierDash = dash;
      placeAt(before, walker);
    }
    const [dx, dz] = [walker.x - before.x, walker.z - before.z];
    placeAt(before, walker);
    if (groundDistance(walker, goal) < ARRIVED_M) return true;
    const hasLeapt = (dash !== null && dash !== this.earlierDash) || Math.hypot(dx, dz) > BLINK_M;
    return hasLeapt && dx * (goal.x - walker.x) + dz * (goal.z - walker.z) < 0;
  }
}
