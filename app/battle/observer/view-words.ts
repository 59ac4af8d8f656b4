/*
 * Holds the Chinese and English names of the director's styles and the fog views, and turns such
 * tables into options.
 */
import type { TextPair } from '#shared/text/text-pair';
import { say } from '#ui/language/i18n';

export const DIRECTOR_STYLE_WORDS = {
  auto: ['智能', 'Auto'],
  cinematic: ['电影', 'Cinematic'],
  tactical: ['战术', 'Tactical'],
  pov: ['第一视角', 'POV'],
} as const;

export const FOG_VIEW_WORDS = {
  all: ['全知视野', 'All vision'],
  blue: ['蓝方视野', 'Blue vision'],
  red: ['红方视野', 'Red vision'],
} as const;

/** Converts one of these tables to options of a control. */
export function viewOptions<Value extends string>(words: Record<Value, TextPair>, prefix = '') {
  // Options keep the table's order, and their labels are fixed in the language of the moment of
  // the call.
  return (Object.keys(words) as Value[]).map((value) => ({
    value,
    label: prefix + say(words[value][0], words[value][1]),
  }));
}
