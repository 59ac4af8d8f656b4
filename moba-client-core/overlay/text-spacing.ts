import type { FloatingTextSlot } from '#client/overlay/floating-texts';

/** Position and size of a floating text in this frame, in pixels. */
export interface TextBox {
  slot: FloatingTextSlot;
  x: number;
  y: number;
  width: number;
  height: number;
}

/** A text that has been pushed up by this many lines is outdated and is removed. */
const MOST_LINES = 3;

/**
 * Keeps the first `count` texts from covering each other: the newer one stays in place and the older one
 * moves up permanently. Sorts the boxes, newest first, and allocates nothing.
 */
export function spaceTexts(boxes: TextBox[], count: number): void {
  for (let next = 1; next < count; next++) {
    const box = boxes[next]!;
    let at = next;
    for (; at > 0 && boxes[at - 1]!.slot.age > box.slot.age; at--) boxes[at] = boxes[at - 1]!;
    boxes[at] = box;
  }
  for (let older = 1; older < count; older++) {
    const box = boxes[older]!;
    for (let newer = 0; newer < older && box.slot.active; newer++) {
      const other = boxes[newer]!;
      const clearY = other.y - (box.height + other.height) / 2;
      const isApart = Math.abs(box.x - other.x) >= (box.width + other.width) / 2;
      if (isApart || !other.slot.active || box.y <= clearY || box.y - other.y >= other.y - clearY) continue;
      box.slot.pushedUp += box.y - clearY;
      box.y = clearY;
      box.slot.active = box.slot.pushedUp <= MOST_LINES * box.height;
      // Moved up, it may cover another text, so all are checked again.
      newer = -1;
    }
  }
}
