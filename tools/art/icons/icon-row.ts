import type { HueName } from './hues.ts';

/** A glyph, its material, and the ground behind it, which has the material's hue when absent. */
export type IconRow = readonly [glyph: string, material: HueName, ground?: HueName];

/** Icons by file name. */
export type IconTable = Readonly<Record<string, IconRow>>;
