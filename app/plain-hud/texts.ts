/*
 * Turns unit names, sides and seconds into words for the screen, in the player's language.
 */
import { englishUnitName } from '#catalog/english/unit-names';
import type { Team } from '#core/model/basics';
import { say } from '#ui/language/i18n';

/** The name that the match gave a unit, for this player. */
export function sayName(name: string): string {
  return say(name, englishUnitName(name));
}

export function sideName(team: Team): string {
  if (team === 'neutral') return say('峡谷', 'The rift');
  return team === 'blue' ? say('青霄方', 'Azure') : say('赤炎方', 'Cinnabar');
}

export function clock(seconds: number): string {
  // Part seconds are dropped and negatives become 0: 75.9 gives 1:15, and -3 gives 0:00.
  const whole = Math.max(0, Math.floor(seconds));
  return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`;
}
