import { clamp } from '#core/kernel/geometry';

export interface SpringStep {
  value: number;
  velocity: number;
}

const STEP: SpringStep = { value: 0, velocity: 0 };

/** One implicit integration step, which is stable for any `dt`. The next call overwrites the result. */
export function stepCriticallyDamped(
  x: number,
  target: number,
  velocity: number,
  rate: number,
  dt: number,
): SpringStep {
  const a = 1 + 2 * rate * dt;
  const b = rate * rate * dt;
  const c = b * dt;
  STEP.value = (a * x + dt * velocity + c * target) / (a + c);
  STEP.velocity = (velocity + b * (target - x)) / (a + c);
  return STEP;
}

/** Moves one value of the camera toward its goal, within limits and with a maximum speed. */
export class BoundedSpring {
  velocity = 0;

  constructor(
    private readonly least = -Infinity,
    private readonly most = Infinity,
  ) {}

  bound(value: number): number {
    return clamp(value, this.least, this.most);
  }

  step(value: number, goal: number, rate: number, dt: number, limit = Infinity): number {
    const next = stepCriticallyDamped(value, this.bound(goal), this.velocity, rate, dt);
    const way = next.value - value;
    const isTooFast = Math.abs(way) > limit * dt;
    this.velocity = isTooFast ? Math.sign(way) * limit : next.velocity;
    return this.bound(isTooFast ? value + this.velocity * dt : next.value);
  }
}
