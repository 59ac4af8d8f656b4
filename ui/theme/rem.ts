/**
 * Converts pixels of a 1280 × 720 screen into a length that grows with the rest of the page on larger
 * screens.
 */
export function rem(pixels: number): string {
  return `${pixels / 16}rem`;
}

export function square(pixels: number): { width: string; height: string } {
  return { width: rem(pixels), height: rem(pixels) };
}
