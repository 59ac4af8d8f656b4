/** Moves a value toward a goal at an exponential `rate`, independent of the frame rate. */
export function easeToward(value: number, goal: number, rate: number, dt: number): number {
  return value + (goal - value) * (1 - Math.exp(-rate * dt));
}
