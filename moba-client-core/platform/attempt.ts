/**
 * For functions that a platform may lack or forbid. Errors are ignored, so that missing sound or storage never
 * interrupts the game.
 */
export function attempt<Result>(use: () => Result): Result | undefined {
  try {
    return use();
  } catch {
    return undefined;
  }
}
