/** A thumb that leaves the joystick this soon after a tap has only come too late. */
export const LATE_THUMB_MS = 500;

/** A recall that was tapped while the joystick was pushed, which takes it back. */
export class LostRecall {
  private tappedAtMs = -Infinity;

  /** Called for every order that doesn't come from the joystick. */
  note(isRecall: boolean, isSteered: boolean, nowMs: number): void {
    this.tappedAtMs = isRecall && isSteered ? nowMs : -Infinity;
  }

  /** Whether the player who lets the joystick go now wants to recall. */
  isMeant(nowMs: number): boolean {
    return nowMs - this.tappedAtMs < LATE_THUMB_MS;
  }

  forget(): void {
    this.tappedAtMs = -Infinity;
  }
}
