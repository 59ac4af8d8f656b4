import type { Vec2 } from '#core/model/basics';

/** A finger going down. */
export interface Press extends Vec2 {
  pointerId: number;
  nowMs: number;
}

/** What one finger does from its press to its end. Whatever a gesture begins, its `end` puts away. */
export interface Gesture {
  /** For the gestures that only one finger makes at a time. */
  role?: 'cameraPan' | 'worldTap';
  move?(x: number, y: number): void;
  /** With the place and time at which the finger was lifted; without them when the touch was cancelled. */
  end?(release?: Omit<Press, 'pointerId'>): void;
}

/** A press that did all its work at once. The finger still counts until it is lifted. */
export const TAP: Gesture = {};
