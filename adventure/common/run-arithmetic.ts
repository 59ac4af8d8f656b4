/* Client and server must round and count down identically, to the last bit. */

/** What thirtieths of a second may lack of their sum. */
export const TIME_SLACK = 1e-8;

export function fixed2(value: number): number {
  return Number(value.toFixed(2));
}

export function countDown(timer: number, dt: number): number {
  return Math.max(0, timer - dt);
}
