/**
 * Offers TypeScript callers only Biome, with its output shown or ignored.
 */
export function runTool(name: 'biome', args: readonly string[], options?: { stdio: 'ignore' }): void;
