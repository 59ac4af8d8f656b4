import { FigureSculptor, type SculptedShape } from '#client/assets/fallback/figure-sculptor';
import type { Surface } from '#client/assets/fallback/figure-shape';

/** By the names that the game asks for them with. */
export type Shapes = Readonly<Record<string, SculptedShape>>;

/** A shape of the given height is darkened where little light reaches it; without a height it is not. */
export function sculpt(height: number, work: (sculptor: FigureSculptor) => void): SculptedShape {
  const sculptor = new FigureSculptor();
  work(sculptor);
  return sculptor.shape(height);
}

/**
 * Surfaces that each figure brings itself. A sculptor may decide a part of one (`{ ...dyes.glow, color: 0xffd25a }`):
 * what is no finite number stays open.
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
