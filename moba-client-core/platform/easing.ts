/** Moves a value toward a goal by the share that `rate` covers in `dt` seconds, whatever the frame rate. */
export function easeToward(value: number, goal: number, rate: number, dt: number): number {
  return value + (goal - value) * (1 - Math.exp(-rate * dt));
}
