/** The words of the plain battle HUD; players whose browser speaks Chinese read Chinese. */
export const isZh = navigator.language.toLowerCase().startsWith('zh');

export function say(zh: string, en: string): string {
  return isZh ? zh : en;
}

export function clock(seconds: number): string {
  const whole = Math.max(0, Math.floor(seconds));
  return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`;
}
