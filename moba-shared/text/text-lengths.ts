import { translate } from '#shared/text/translate';

/*
 * Labels are sized, and names shortened, by the width of Chinese characters. Latin letters are about half
 * as wide.
 */

const LETTERS_TO_A_CHARACTER = 2;

export function lengthInCharacters(text: string): number {
  return isChinese(text) ? text.length : text.length / LETTERS_TO_A_CHARACTER;
}

/** The start of a name, as wide as this number of Chinese characters. */
export function beginningOf(name: string, characters: number): string {
  const shown = translate(name);
  return shown.slice(0, isChinese(shown) ? characters : LETTERS_TO_A_CHARACTER * characters);
}

/**
 * Replaces a missing portrait: the initials of a Latin name with several words, otherwise the start of the
 * name.
 */
export function monogramOf(name: string, characters: number): string {
  const shown = translate(name);
  if (isChinese(shown) || !shown.includes(' ')) return beginningOf(name, characters);
  const initials = shown.split(' ').map((word) => word.slice(0, 1));
  return initials.join('').slice(0, LETTERS_TO_A_CHARACTER * characters);
}

function isChinese(text: string): boolean {
  return /\p{Script=Han}/u.test(text);
}
