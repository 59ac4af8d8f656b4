/** 95.7 reads "1:35". */
export function minutesAndSeconds(seconds: number): string {
  const whole = Math.max(0, Math.floor(seconds));
  return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`;
}

/** A time that has passed: 95.7 reads "01:35". */
export function clockOf(seconds: number): string {
  return minutesAndSeconds(seconds).padStart(5, '0');
}
