import { FigureSculptor, type SculptedShape } from '#client/assets/fallback/figure-sculptor';
import type { Surface } from '#client/assets/fallback/figure-shape';

/** Shapes by the names under which the game requests them. */
export type Shapes = Readonly<Record<string, SculptedShape>>;

/** With a height, parts of the shape that get little light are darkened. */
export function sculpt(height: number, work: (sculptor: FigureSculptor) => void): SculptedShape {
  const sculptor = new FigureSculptor();
  work(sculptor);
  return sculptor.shape(height);
}

/**
 * Surfaces whose properties the game sets for each figure. A designer may set some of them here
 * (`{ ...dyes.glow, color: 0xffd25a }`); NaN and infinity stand for the others.
 */
export function dyes<Lit extends string, Glowing extends string = never>(
  lit: readonly Lit[],
  glowing: readonly Glowing[] = [],
): Record<Lit | Glowing, Surface> {
  const open = { color: Number.NaN, roughness: Number.NaN, metalness: Number.NaN };
  const all = [
    ...lit.map((dye) => [dye, { dye, ...open }]),
    ...glowing.map((dye) => [dye, { dye, ...open, glow: Number.POSITIVE_INFINITY }]),
  ];
  return Object.fromEntries(all);
}
