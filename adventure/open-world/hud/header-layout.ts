import { clamp } from '#core/kernel/geometry';

/** Positions and sizes of the radar and the buttons in the header, in pixels. */
export interface WorldHudHeaderLayout {
  /** Position of the radar. */
  x: number;
  y: number;
  scale: number;
  /** Width and height of the radar. */
  radar: number;
  /** Width and height of a button. */
  hit: number;
  /** Right end of the header. */
  end: number;
  /** Left end of the four buttons at the right end of the header. */
  actions: number;
  infoLeft: number;
  infoWidth: number;
  /** Position of the shop and recall buttons below the radar. */
  shopY: number;
}

/** Buttons stay large enough for fingers on small screens and do not grow without limit on large ones. */
export function computeWorldHudHeaderLayout(
  width: number,
  height: number,
  safeLeft: number,
  safeTop: number,
  safeRight: number,
  limit = width,
): WorldHudHeaderLayout {
  const usable = width - safeLeft - safeRight;
  const scale = clamp(Math.min(usable / 735, (height - safeTop) / 370), 0.8, 1.24);
  const x = safeLeft + 10 * scale;
  const y = safeTop + 8 * scale;
  const end = Math.min(width - safeRight - 5 * scale, limit - 6 * scale);
  const radar = Math.round(119 * scale);
  const hit = Math.max(35, 40 * scale);
  const actions = end - 4 * hit;
  const infoLeft = x + radar + 6 * scale;
  const infoWidth = Math.max(90, Math.min(219 * scale, actions - infoLeft - 6));
  return { x, y, scale, radar, hit, end, actions, infoLeft, infoWidth, shopY: y + radar + 9 * scale };
}
