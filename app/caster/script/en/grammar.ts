/* The small words round a fact, which depend on it in English. */

type Fact = string | number;

/** A further clause, if there is one. */
export function and(clause: Fact | undefined): string {
  return clause ? `, ${clause}` : '';
}

/** One stands at a pit or a camp, and in anything larger. */
export function at(zone: Fact): string {
  if (!zone) return '';
  return `${/(pit|buff|wolves|toad|raptors|golems)$/.test(String(zone)) ? 'at' : 'in'} ${zone}`;
}

/** Whose it is: "Lyra's", "the Demons'". */
export function own(name: Fact): string {
  return /s$/.test(String(name)) ? `${name}'` : `${name}'s`;
}

export function counted(count: Fact, one: string, many = `${one}s`): string {
  return `${count} ${Number(count) === 1 ? one : many}`;
}

/** "3rd time" */
export function ordinal(count: Fact): string {
  const number = Number(count);
  const ending =
    number % 100 > 10 && number % 100 < 14 ? 'th' : (['th', 'st', 'nd', 'rd'][number % 10] ?? 'th');
  return `${number}${ending}`;
}

/** A name may open a sentence with a small letter, or close it with a dot of its own. */
export function sentence(text: string): string {
  return text
    .replace(
      /(^|(?<![A-Z])[.!?]\s+)(\p{Ll})/gu,
      (_, before: string, first: string) => before + first.toUpperCase(),
    )
    .replace(/\.\.(?!\.)/g, '.');
}
