/*
 * Keeps one lasting mark behind each visible, living monster whose eye is open. `syncWeakSpots`
 * stamps the marks of qualifying units with the stage's time and then ends those without the
 * current stamp. Without an own team, no unit is excluded.
 */
import { type AreaShape, type AreaState, STRIKE_MARK } from '#client/effects/system/area-shapes';
import type { Lifetime } from '#client/effects/system/effect-pool';
import { type EffectStage, groundPoint } from '#client/effects/system/effect-stage';
import { BEHIND } from '#core/jungle/epic/rear-eye';
import type { Team } from '#core/model/basics';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

const REACH = 420;
/**
 * `acos(-BEHIND)` is half the cone, measured from the back. A `BEHIND` of -0.5, for instance,
 * would give 60 degrees to each side and 120 in all.
 */
const BACK = { coneAngleRad: 2 * Math.acos(-BEHIND), innerRadius: 120 };
const LIFT_M = 0.09;
const FADE_SEC = 0.25;

type Mark = AreaShape & Lifetime & { seenAtSec: number };

/** Marks where heroes must stand to hit the open eye on a pioneer's back. */
export class WeakSpots {
  private readonly marks = new Map<number, Mark>();
  /**
   * One object serves all marks, so `mark` sets the opacity anew before each `show`.
   */
  private readonly state: AreaState = {
    sizeM: REACH / 100,
    colorHex: 0x10c98f,
    isHostile: false,
    progress: 1,
    opacity: 0,
    timeSec: 0,
    strike: BACK,
  };

  constructor(private readonly stage: EffectStage) {}

  /** Called every frame. Nobody can hit the pioneer of the own team. */
  syncWeakSpots(units: readonly InterpolatedUnit[], ownTeam?: Team): void {
    const { elapsedSec } = this.stage;
    for (const unit of units)
      if (unit.monsterEyeOpen && unit.alive && unit.visible && unit.team !== ownTeam)
        this.mark(unit, elapsedSec);
    for (const [id, mark] of this.marks) {
      if (mark.seenAtSec === elapsedSec) continue;
      // Marks are taken with an infinite life, so they end only when it is set to 0.
      mark.life = 0;
      this.marks.delete(id);
    }
  }

  clear(): void {
    this.marks.clear();
  }

  private mark({ id, x, y, facing }: InterpolatedUnit, nowSec: number): void {
    const { marks, stage, state } = this;
    const mark = marks.get(id) ?? Object.assign(stage.take(STRIKE_MARK, Infinity), { seenAtSec: nowSec });
    marks.set(id, mark);
    mark.seenAtSec = nowSec;
    // Fades in over `FADE_SEC`, then pulses between 0.7 and 1 about once a second.
    state.opacity = Math.min(1, mark.age / FADE_SEC) * (0.85 + 0.15 * Math.sin(6 * nowSec));
    groundPoint(x, y, LIFT_M, mark.root.position);
    mark.root.rotation.y = facing + Math.PI;
    mark.show(state);
  }
}
