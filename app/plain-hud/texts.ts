/** The words of the plain battle HUD; players whose browser speaks Chinese read Chinese. */
export const isZh = navigator.language.toLowerCase().startsWith('zh');

export function say(zh: string, en: string): string {
  return isZh ? zh : en;
}

/** Spells carry Chinese signs; elsewhere their ids begin like their names. */
export function spellSign(id: string, shortName: string): string {
  return say(shortName, id.slice(2, 3).toUpperCase() + id.slice(3, 4));
}

export function clock(seconds: number): string {
  const whole = Math.max(0, Math.floor(seconds));
  return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`;
}
