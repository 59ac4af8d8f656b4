import { NAMED_PLACES } from '#app/caster/script/en/names';
import { ENGLISH_HEROES } from '#catalog/english/heroes';

const OPENER_WORDS = 2;
const STEM_WORDS = 4;

/** Longer names come first, so that a shorter name does not match a part of them. */
const NAMES = [
  ...['elsewhere', 'meanwhile', 'across the map'],
  ...NAMED_PLACES,
  ...[...ENGLISH_HEROES.values()].flatMap(({ name, title, passive, Q, W, E, R }) => [
    ...[name, title],
    ...[passive, Q, W, E, R].map(([skill]) => skill),
  ]),
]
  .sort((a, b) => b.length - a.length)
  .map((name) => name.replaceAll('.', '\\.'));

/** Places, names, numbers and small words. Lines that differ only in these count as the same line. */
const CONTEXT = new RegExp(
  `\\b(${NAMES.join('|')})(?:'s?)?(?![a-z])|\\d[\\d.,%kv-]*|\\b(?:the|an?|in|at|on|and|to|of)\\b`,
  'gi',
);

export function normalizeLineText(text: string): string {
  return wordsOf(text).join(' ');
}

export function lineOpener(text: string): string {
  return wordsOf(text).slice(0, OPENER_WORDS).join(' ');
}

export function lineStem(text: string): string {
  return wordsOf(text.replace(CONTEXT, ' ')).slice(0, STEM_WORDS).join(' ');
}

function wordsOf(text: string): string[] {
  return text.toLowerCase().match(/[\p{L}\d']+/gu) ?? [];
}
