import type { MouseEvent } from 'react';

/**
 * Whether a mouse asked for the menu. A finger or pen that rests on something asks for it, too, but its player
 * only wants to read: whatever a right click does, a long press must not.
 */
export function isRightClick({ nativeEvent }: MouseEvent): boolean {
  const { pointerType } = nativeEvent as Partial<PointerEvent>;
  return pointerType !== 'touch' && pointerType !== 'pen';
}
