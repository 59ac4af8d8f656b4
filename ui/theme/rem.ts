/** A length given in pixels of a 1280 × 720 screen, so that it grows with everything else on a larger one. */
export function rem(pixels: number): string {
  return `${pixels / 16}rem`;
}

export function square(pixels: number): { width: string; height: string } {
  return { width: rem(pixels), height: rem(pixels) };
}
