import type { HueName } from './hues.ts';

/** A glyph, what it is made of, and the ground behind it, which is of the same hue unless it is named. */
export type IconRow = readonly [glyph: string, material: HueName, ground?: HueName];

/** By the name of the file. */
export type IconTable = Readonly<Record<string, IconRow>>;
