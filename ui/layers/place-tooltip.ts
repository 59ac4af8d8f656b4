interface Size {
  width: number;
  height: number;
}

export interface Box extends Size {
  left: number;
  top: number;
}

const GAP = 8;

/**
 * Places the tip above its anchor, where no finger covers it, or else below, or else beside it; always inside
 * the room.
 */
export function placeTooltip(anchor: Box, tip: Size, room: Size): { left: number; top: number } {
  const inside = (left: number, top: number) => ({
    left: Math.max(GAP, Math.min(left, room.width - tip.width - GAP)),
    top: Math.max(GAP, Math.min(top, room.height - tip.height - GAP)),
  });
  const centred = anchor.left + (anchor.width - tip.width) / 2;
  const above = anchor.top - tip.height - GAP;
  if (above >= GAP) return inside(centred, above);
  const below = anchor.top + anchor.height + GAP;
  if (below + tip.height + GAP <= room.height) return inside(centred, below);
  const before = anchor.left - tip.width - GAP;
  return inside(before >= GAP ? before : anchor.left + anchor.width + GAP, anchor.top);
}
