import { clamp } from '#core/kernel/geometry';

/** The corner with the radar, and the row of buttons across from it. Pixels. */
export interface WorldHudHeaderLayout {
  /** Of the radar. */
  x: number;
  y: number;
  scale: number;
  /** The radar's side. */
  radar: number;
  /** A button's side. */
  hit: number;
  /** Where the header ends on the right. */
  end: number;
  /** Where its row of four buttons begins, which ends with the header. */
  actions: number;
  infoLeft: number;
  infoWidth: number;
  /** Of the row with shop and recall, under the radar. */
  shopY: number;
}

/** Small screens keep buttons that a finger hits, and large ones leave the world its room. */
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
