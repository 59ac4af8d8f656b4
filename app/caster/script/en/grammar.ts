/* Helpers for words that depend on the fact they stand beside. */

type Fact = string | number;

const SMALL = 'no one two three four five six seven eight nine ten'.split(' ');
const ORDINALS = 'zeroth first second third fourth fifth sixth seventh eighth ninth tenth'.split(' ');

/** Adds a clause after a comma, if there is one. */
export function and(clause: Fact | undefined): string {
  return clause ? `, ${clause}` : '';
}

/** The preposition depends on the place: "at" a pit or a camp, "on" a bridge or the front line, otherwise "in". */
export function at(zone: Fact): string {
  if (!zone) return '';
  if (/(bridge|front line)$/.test(String(zone))) return `on ${zone}`;
  return `${/(pit|buff|wolves|toad|raptors|golems)$/.test(String(zone)) ? 'at' : 'in'} ${zone}`;
}

/** The possessive: "Lyra's", "the Demons'". */
export function own(name: Fact): string {
  return /s$/.test(String(name)) ? `${name}'` : `${name}'s`;
}

/** Small numbers are written as words: "three wards". */
export function few(count: Fact): string {
  return SMALL[Number(count)] ?? String(count);
}

/** A number that stands alone: "three to none". */
export function fewOrNone(count: Fact): string {
  return Number(count) === 0 ? 'none' : few(count);
}

export function counted(count: Fact, one: string, many = `${one}s`): string {
  return `${few(count)} ${Number(count) === 1 ? one : many}`;
}

/** Large amounts are rounded, as in speech: 2467 becomes "2.5k". */
export function rounded(amount: Fact): string {
  const hundreds = Math.round(Number(amount) / 100);
  if (hundreds < 10) return String(amount);
  return `${hundreds < 100 ? hundreds / 10 : Math.round(hundreds / 10)}k`;
}

/** "4 to 5 in kills", once there are any. */
export function tally(score: Fact, things: string): string {
  return score === '0 to 0' ? `no ${things} yet` : `${score} in ${things}`;
}

/** The same fact in words of its own each time: a changing number picks them. */
export function varied(amount: Fact, ...wordings: string[]): string {
  return wordings[Number(String(amount).replace(/\D/g, '')) % wordings.length]!;
}

/** Longer times are given in minutes: "two and a half minutes". */
export function lasting(seconds: Fact): string {
  const halves = Math.round(Number(seconds) / 30);
  if (halves < 4) return `${seconds} seconds`;
  return `${few(Math.floor(halves / 2))}${halves % 2 === 1 ? ' and a half' : ''} minutes`;
}

/** Adds the article that goes with the sound of the next word: "an 8k", "an 11k", "a 2.5k", "an Aeria". */
export function a(thing: Fact): string {
  return `${/^([aeio]|8|1[18](?!\d))/i.test(String(thing)) ? 'an' : 'a'} ${thing}`;
}

/** The verb for a team instead of a hero: "takes down" becomes "take down". */
export function verbOfTeam(verb: string): string {
  return verb.replace(/s\b/, '');
}

/** Removes the article, for addressing a team: "Careful, Demons". */
export function dear(name: Fact): string {
  return String(name).replace(/^the /, '');
}

/** "Third time", "21st time". */
export function ordinal(count: Fact): string {
  const number = Number(count);
  const ending =
    number % 100 > 10 && number % 100 < 14 ? 'th' : (['th', 'st', 'nd', 'rd'][number % 10] ?? 'th');
  return ORDINALS[number] ?? `${count}${ending}`;
}

/** "Twice", "three times". */
export function times(count: Fact): string {
  return Number(count) === 2 ? 'twice' : `${few(count)} times`;
}

/**
 * Names from the game may start a sentence with a small letter, add a second full stop at its end or repeat the
 * side: "the Demons' Red's Kazar".
 */
export function sentence(text: string): string {
  return text
    .replace(/(?<=s') (Blue|Red)'s/g, '')
    .replace(
      /(^|(?<![A-Z])[.!?]"?\s+)(\p{Ll})/gu,
      (_, before: string, first: string) => before + first.toUpperCase(),
    )
    .replace(/\.\.(?!\.)/g, '.');
}
