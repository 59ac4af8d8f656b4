import { translate } from '#shared/text/translate';

/* Plates are sized, and names cut, by Chinese characters. Latin letters are about half as wide. */

const LETTERS_TO_A_CHARACTER = 2;

export function lengthInCharacters(text: string): number {
  return isChinese(text) ? text.length : text.length / LETTERS_TO_A_CHARACTER;
}

/** The beginning of a name, in the player's language: so much as those characters take up. */
export function beginningOf(name: string, characters: number): string {
  const shown = translate(name);
  return shown.slice(0, isChinese(shown) ? characters : LETTERS_TO_A_CHARACTER * characters);
}

/** What stands for a missing face: the initials of a Latin name of several words, else its beginning. */
export function monogramOf(name: string, characters: number): string {
  const shown = translate(name);
  if (isChinese(shown) || !shown.includes(' ')) return beginningOf(name, characters);
  const initials = shown.split(' ').map((word) => word.slice(0, 1));
  return initials.join('').slice(0, LETTERS_TO_A_CHARACTER * characters);
}

function isChinese(text: string): boolean {
  return /\p{Script=Han}/u.test(text);
}
