import type { Vec2 } from '#core/model/basics';

/** A finger that touches the screen. */
export interface Press extends Vec2 {
  pointerId: number;
  nowMs: number;
}

/** A finger on the view. Those in the joystick's corner mostly wait for the joystick. */
export interface ViewFinger extends Vec2 {
  readonly start: Readonly<Vec2>;
  readonly startedInCorner: boolean;
}

/** Handles one finger from press to release. `end` must clean up whatever the gesture has started. */
export interface Gesture {
  /** For gestures that only one finger can make at a time. */
  role?: 'cameraPan' | 'worldTap';
  /** Where the finger is, if it touches the view. */
  at?: ViewFinger;
  move?(x: number, y: number): void;
  /** Gets the position and time of the release, or nothing if the touch was cancelled. */
  end?(release?: Omit<Press, 'pointerId'>): void;
}

/** For a press that did all its work at once. The finger is still tracked until it is lifted. */
export const TAP: Gesture = {};
