/* The small words round a fact, which depend on it in English. */

type Fact = string | number;

const SMALL = 'no one two three four five six seven eight nine ten'.split(' ');
const ORDINALS = 'zeroth first second third fourth fifth sixth seventh eighth ninth tenth'.split(' ');

/** A further clause, if there is one. */
export function and(clause: Fact | undefined): string {
  return clause ? `, ${clause}` : '';
}

/** One stands at a pit or a camp, on a bridge, and in anything larger. */
export function at(zone: Fact): string {
  if (!zone) return '';
  if (/bridge$/.test(String(zone))) return `on ${zone}`;
  return `${/(pit|buff|wolves|toad|raptors|golems)$/.test(String(zone)) ? 'at' : 'in'} ${zone}`;
}

/** Whose it is: "Lyra's", "the Demons'". */
export function own(name: Fact): string {
  return /s$/.test(String(name)) ? `${name}'` : `${name}'s`;
}

/** Small numbers are words: "three wards". */
export function few(count: Fact): string {
  return SMALL[Number(count)] ?? String(count);
}

export function counted(count: Fact, one: string, many = `${one}s`): string {
  return `${few(count)} ${Number(count) === 1 ? one : many}`;
}

/** Nobody reads out every digit: 2467 is "2.5k". */
export function rounded(amount: Fact): string {
  const hundreds = Math.round(Number(amount) / 100);
  if (hundreds < 10) return String(amount);
  return `${hundreds < 100 ? hundreds / 10 : Math.round(hundreds / 10)}k`;
}

/** A long time is told in minutes: "two and a half minutes". */
export function lasting(seconds: Fact): string {
  const halves = Math.round(Number(seconds) / 30);
  if (halves < 4) return `${seconds} seconds`;
  return `${few(Math.floor(halves / 2))}${halves % 2 === 1 ? ' and a half' : ''} minutes`;
}

/** Without its article, as a team is spoken to: "Careful, Demons". */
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

/** A name may open a sentence with a small letter, or close it with a dot of its own. */
export function sentence(text: string): string {
  return text
    .replace(
      /(^|(?<![A-Z])[.!?]"?\s+)(\p{Ll})/gu,
      (_, before: string, first: string) => before + first.toUpperCase(),
    )
    .replace(/\.\.(?!\.)/g, '.');
}
