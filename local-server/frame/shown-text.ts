import * as v from 'valibot';
import { text } from './shapes';

/* Checks texts that are typed by one player and shown to others. */

/** Letters at the same position in these two rows look identical. */
const STRANGE = 'АВЕЅІЈКМНОРСТԜХУаеѕіјһорсԁԛԝхуѵΑΒΕΖΗΙΚΜΝΟΡΤΥΧνορυロニエカトタハーヘ';
const FAMILIAR = 'ABESIJKMHOPCTWXYaesijhopcdqwxyvABEZHIKMNOPTYXvopu口二工力卜夕八一へ';
const FAMILIAR_BY_STRANGE = new Map([...STRANGE].map((letter, index) => [letter, [...FAMILIAR][index]!]));

/**
 * For chat messages, signatures and similar texts. At least `minLength` characters must remain after
 * misleading ones have been removed.
 */
export function shownText(maxLength: number, minLength = 0) {
  return v.pipe(text(maxLength), v.transform(withoutTricks), v.minLength(minLength));
}

/** Removes characters that reverse the text direction, extend into other lines, or are invisible. */
export function withoutTricks(typed: string): string {
  const plain = typed
    .replace(/(?!\n)[\p{Cc}\p{Bidi_Control}]/gu, '')
    .replace(/(\p{M}{3})\p{M}+/gu, '$1')
    .trim();
  return /[^\s\p{C}\p{Default_Ignorable_Code_Point}\u2800]/u.test(plain) ? plain : '';
}

/** Whether each letter of a name can be seen. */
export function isLegible(name: string): boolean {
  return !/[\p{C}\u2800]|(?!\p{Variation_Selector})\p{Default_Ignorable_Code_Point}|(?! )\s|\p{M}{4}/u.test(
    name,
  );
}

/** Two names with the same result cannot be distinguished on the screen. Upper case counts as different. */
export function lookOf(name: string): string {
  return Array.from(name.normalize('NFKC'), (letter) => FAMILIAR_BY_STRANGE.get(letter) ?? letter)
    .join('')
    .replace(/\p{Default_Ignorable_Code_Point}/gu, '')
    .replace(/\s+/g, ' ')
    .replace(/[I1|]/g, 'l')
    .replace(/0/g, 'O');
}
