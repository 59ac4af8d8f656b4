/** "#rrggbb" as a number; an alpha pair after it is ignored. */
export function parseCssHexColor(css: string | null | undefined, fallback: number): number {
  if (!css || css.length < 7 || css[0] !== '#') return fallback;
  const digits = /^#([\da-f]{1,6})/i.exec(css)?.[1];
  return digits ? Number.parseInt(digits, 16) : fallback;
}
