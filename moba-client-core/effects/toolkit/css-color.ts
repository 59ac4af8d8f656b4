/** Converts "#rrggbb" to a number. Alpha digits after it are ignored. */
export function parseCssHexColor(css: string | null | undefined, fallback: number): number {
  if (!css || css.length < 7 || css[0] !== '#') return fallback;
  const hex = Number.parseInt(css.slice(1, 7), 16);
  return hex >= 0 ? hex : fallback;
}
