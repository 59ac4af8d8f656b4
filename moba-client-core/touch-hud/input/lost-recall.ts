import { WireCommandType } from '#shared/wire/wire-enums';

/** A thumb that leaves the joystick this soon after the tap on recall has only come too late. */
const LATE_THUMB_MS = 500;

/** A recall that was tapped while the joystick was pushed, which takes it back. */
export class LostRecall {
  private tappedAtMs = -Infinity;

  /** Called for every order that doesn't come from the joystick. */
  note(type: WireCommandType, isSteered: boolean, nowMs: number): void {
    this.tappedAtMs = type === WireCommandType.Recall && isSteered ? nowMs : -Infinity;
  }

  /** Whether the player who lets the joystick go now wants to recall. */
  isMeant(nowMs: number): boolean {
    return nowMs - this.tappedAtMs < LATE_THUMB_MS;
  }
}
