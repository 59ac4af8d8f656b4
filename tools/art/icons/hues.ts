/*
 * Gives the icons their colours as sets of three tones, either by name from a fixed table or
 * worked out from a single colour.
 */
import { mix } from '../svg.ts';

/** Light tones are shifted towards yellow, dark ones towards blue or red. */
export type Hue = readonly [light: string, mid: string, dark: string];

/**
 * The satisfies check demands three tones per entry but keeps the literal keys, from which HueName
 * is made.
 */
export const HUES = {
  gold: ['#fffbe0', '#f6cb5c', '#9a5a14'],
  amber: ['#ffefb8', '#f5a02e', '#84380c'],
  bronze: ['#ffe6c2', '#cf9558', '#63361a'],
  earth: ['#e8cba0', '#97663a', '#3a2214'],
  fire: ['#fff6b0', '#ff7d26', '#a3160e'],
  blood: ['#ffc4b0', '#e5382f', '#5e0a1c'],
  rose: ['#fff0f0', '#ff8fb0', '#94245e'],
  violet: ['#f6e2ff', '#a86cf5', '#381a80'],
  night: ['#b4c4f5', '#485aa8', '#141838'],
  azure: ['#d4f4ff', '#2f96f0', '#12307c'],
  frost: ['#ffffff', '#9fe6ff', '#2c72bd'],
  teal: ['#d8fff6', '#25bcc4', '#0a4058'],
  jade: ['#e8ffec', '#3fd39c', '#0a5448'],
  leaf: ['#f6ffcf', '#8fd648', '#1f5a22'],
  steel: ['#ffffff', '#bccbdb', '#46566f'],
  pearl: ['#ffffff', '#f4efe2', '#8f93ad'],
} satisfies Record<string, Hue>;

export type HueName = keyof typeof HUES;

/**
 * The given colour stays unchanged as the middle tone; the others move 85% towards cream and 62%
 * towards navy.
 */
export function hueOf(colour: string): Hue {
  return [mix(colour, '#fffdf0', 0.85), colour, mix(colour, '#0a0c24', 0.62)];
}
