import type { CSSProperties } from 'react';
import type { ClientSettings } from '#app/settings/client-settings';
import { clamp } from '#core/kernel/geometry';
import {
  createHudLayoutProfile,
  type HudLayoutProfile,
  type HudWidgetId,
  type HudWidgetLayout,
} from '#shared/hud/hud-layout-profile';
import { type PcHudControl, type PcHudControlId, resolvePcHudControls } from '#shared/hud/pc-hud-controls';

export interface HudRoom {
  width: number;
  height: number;
  widgets: HudLayoutProfile['widgets'];
  minimapSize: ClientSettings['minimapSize'];
  /** For spectators in a small window or on a touch screen. */
  isCompactSpectate?: boolean;
}

/** In percent of the screen. */
interface PanelSize {
  wPct: number;
  hPct: number;
}

export interface HudFit {
  isMinimapDockedLeft: boolean;
  /** The bag is hidden or has been moved away from the skills. */
  isBagApart: boolean;
  /** Size of a bag beside the skills, compared with them. */
  bagScale: number;
  minimapPx: number;
  /** Factor for the width of the action bar. */
  barScale: number;
  /** How far the action bar gives way to the minimap in a narrow window; to the left if it is negative. */
  barShiftPx: number;
  scoreScale: number;
}

const USUAL = createHudLayoutProfile('pc').widgets;
const MOVED_PCT = 1.5;
const MINIMAP_PIXELS = { small: 180, medium: 230, large: 300 };
const MINIMAP_FRAME_PX = 10;
const BAR_WIDTH = { withBag: 972, alone: 710 };
const BAG_WIDTH = BAR_WIDTH.withBag - BAR_WIDTH.alone;
export const BAR_HEIGHT = 164;
/** The HUD has a fixed size in pixels up to this size of the rem unit. On larger screens it grows with it. */
export const FULL_HD_REM_PX = 20;

/** Calculates the size of the HUD's parts for a window, so that they do not overlap. */
export function fitHud({ width, height, widgets, minimapSize, isCompactSpectate }: HudRoom): HudFit {
  const { round, min, max } = Math;
  const { minimap, itembar, skillbar, scoreboard } = widgets;
  const isMinimapDockedLeft = isDockedLeft(minimap);
  const widthCap = width < 1150 ? 168 : width < 1360 ? 204 : width < 1600 ? 244 : 340;
  const minimapPx = isCompactSpectate
    ? clamp(round(0.19 * height), 66, 78)
    : min(round(MINIMAP_PIXELS[minimapSize] * minimap.scale), widthCap, max(150, round(0.28 * height)));

  const isBagApart = !itembar.visible || isWidgetMoved(itembar);
  const holdsCorner = minimap.visible && (isMinimapDockedLeft || !isWidgetMoved(minimap));
  const reserve = max(holdsCorner ? minimapPx + 36 : 0, width < 1150 ? 16 : 246);
  const halfWidth = max(240, width / 2 - reserve);
  const fit = max(0.58, halfWidth / ((isBagApart ? BAR_WIDTH.alone : BAR_WIDTH.withBag) / 2));
  const barScale = isWidgetMoved(skillbar) ? skillbar.scale : min(skillbar.scale, fit);
  const bagScale = min(itembar.scale, fit);
  const margin = (width - barScale * BAR_WIDTH.alone - (isBagApart ? 0 : bagScale * BAG_WIDTH)) / 2;
  const givesWay = holdsCorner && !isWidgetMoved(skillbar);
  const shift = givesWay ? clamp(minimapPx + 24 - margin, 0, max(0, margin)) : 0;
  return {
    isMinimapDockedLeft,
    isBagApart,
    barScale,
    barShiftPx: isMinimapDockedLeft ? shift : -shift,
    bagScale: bagScale / barScale,
    minimapPx,
    scoreScale: scoreboard.scale * (width < 1200 ? 0.78 : width < 1500 ? 0.86 : 0.94),
  };
}

/** Whether the minimap is in the lower left corner. The chat then changes to the right. */
function isDockedLeft(minimap: HudWidgetLayout): boolean {
  return minimap.xPct <= 25 && Math.abs(minimap.yPct - USUAL.minimap.yPct) <= MOVED_PCT;
}

export function isWidgetMoved({ id, xPct, yPct }: HudWidgetLayout): boolean {
  return Math.abs(xPct - USUAL[id].xPct) > MOVED_PCT || Math.abs(yPct - USUAL[id].yPct) > MOVED_PCT;
}

/** The size of a lower panel that the player has moved, in percent of the screen. */
export function movedPanelSize(id: HudWidgetId, room: HudRoom, remPx: number): PanelSize | undefined {
  const { itembar } = room.widgets;
  const growth = Math.max(1, remPx / FULL_HD_REM_PX);
  const [width, height] = [room.width / growth, room.height / growth];
  const fit = fitHud({ ...room, width, height });
  if (!isWidgetMoved(room.widgets[id]) || (id === 'minimap' && fit.isMinimapDockedLeft)) return undefined;

  const inPercent = (wPx: number, hPx: number) => ({ wPct: (100 * wPx) / width, hPct: (100 * hPx) / height });
  const remScale = Math.min(1, remPx / FULL_HD_REM_PX);
  const bagScale = fit.isBagApart ? itembar.scale * remScale : fit.barScale * fit.bagScale;
  const minimapSide = fit.minimapPx + remScale * MINIMAP_FRAME_PX;
  switch (id) {
    case 'skillbar': {
      // Until it is moved itself, the bag goes with the skills.
      const besides = fit.isBagApart ? 0 : bagScale;
      const barWidth = fit.barScale * BAR_WIDTH.alone + besides * BAG_WIDTH;
      return inPercent(barWidth, Math.max(fit.barScale, besides) * BAR_HEIGHT);
    }
    case 'itembar':
      return inPercent(bagScale * BAG_WIDTH, bagScale * BAR_HEIGHT);
    case 'minimap':
      return inPercent(minimapSide, minimapSide);
    default:
      return undefined;
  }
}

/**
 * Widgets that the player has moved are positioned by the middle of their top edge, or as low as the screen has room
 * for them. The others stay at their default place.
 */
export function widgetStyle(
  widget: HudWidgetLayout,
  scale: number,
  isDocked = !isWidgetMoved(widget),
): CSSProperties {
  const { xPct, yPct, opacity, visible } = widget;
  const look = { scale, opacity, display: visible ? undefined : 'none' };
  if (isDocked) return look;
  const translate = `-50% min(0px, ${100 - yPct}cqh - ${100 * scale}%)`;
  return { ...look, inset: `${yPct}% auto auto ${xPct}%`, translate, transformOrigin: 'top' };
}

/** For the two halves of the action bar: one may be hidden or faded without the other, and neither moves then. */
export function halfStyle({ opacity, visible }: HudWidgetLayout): CSSProperties {
  return { opacity, visibility: visible ? undefined : 'hidden' };
}

/**
 * The four individual controls as the editor shows them. Until it is moved, the chat stands in the lower corner
 * that the minimap leaves free.
 */
export function placePcControls(profile: HudLayoutProfile): Record<PcHudControlId, PcHudControl> {
  const placed = resolvePcHudControls(profile);
  const chat = placed.pc_chat;
  if (profile.controls?.pc_chat) return placed;
  const xPct = isDockedLeft(profile.widgets.minimap) ? 100 - chat.xPct : chat.xPct;
  return { ...placed, pc_chat: { ...chat, xPct, yPct: 99 - chat.hPct / 2 } };
}

/**
 * Controls that the player has moved are positioned by their centre. One that was only resized or faded stays at its
 * edge of the screen, like a widget.
 */
export function controlStyle(profile: HudLayoutProfile, id: PcHudControlId): CSSProperties | undefined {
  const placement = profile.controls?.[id];
  if (!placement) return undefined;
  const { xPct, yPct, scale, opacity, visible } = placement;
  const look = { scale, opacity, display: visible ? undefined : 'none' };
  const usual = placePcControls({ ...profile, controls: {} })[id];
  if (Math.abs(xPct - usual.xPct) <= MOVED_PCT && Math.abs(yPct - usual.yPct) <= MOVED_PCT) return look;
  return { ...look, inset: `${yPct}% auto auto ${xPct}%`, translate: '-50% -50%', transformOrigin: 'center' };
}
