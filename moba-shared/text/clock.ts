/** For example "1:35" for 95.7. */
export function minutesAndSeconds(seconds: number): string {
  const whole = Math.max(0, Math.floor(seconds));
  return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`;
}

/** A past time: "01:35" for 95.7. */
export function clockOf(seconds: number): string {
  return minutesAndSeconds(seconds).padStart(5, '0');
}
