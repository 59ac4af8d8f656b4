/*
 * Draws the shop button with the hero's gold, and the offers of recommended items. An offer is
 * laid out by the shape of its rectangle: a wide one has room for name and hint, a compact one
 * shows just icon and price. The gold passed in fills the ring of an offer, whereas the
 * highlighting follows the item's own `affordable` flag, so the two are not derived from each
 * other. Icons that have no picture yet are replaced by plain discs.
 */
import type { HudFrame } from '#client/touch-hud/draw/hud-frame';
import type { HudPen, Stops } from '#client/touch-hud/draw/hud-pen';
import { hudIconUrl } from '#client/touch-hud/draw/hud-pictures';
import { drawCircularIconImage } from '#client/touch-hud/draw/round-pictures';
import type { HudControlRect } from '#client/touch-hud/layout/layout-records';
import { clamp01 } from '#core/kernel/geometry';
import type { RecommendedPurchase } from '#shared/view/hud-snapshot';

const POUCH = hudIconUrl('ui', 'shop_pouch');
const PLATE: Stops = [
  [0, 'rgba(18, 44, 52, 0.8)'],
  [1, 'rgba(6, 16, 24, 0.86)'],
];
const LIT_PLATE: Stops = [
  [0, 'rgba(84, 66, 26, 0.88)'],
  [1, 'rgba(18, 26, 28, 0.9)'],
];
const OFFER: Stops = [
  [0, 'rgba(8, 20, 30, 0.86)'],
  [0.7, 'rgba(8, 20, 30, 0.6)'],
  [1, 'rgba(8, 20, 30, 0)'],
];
const LIT_OFFER: Stops = [
  [0, 'rgba(70, 52, 18, 0.92)'],
  [0.7, 'rgba(30, 30, 24, 0.68)'],
  [1, 'rgba(30, 30, 24, 0)'],
];
const FAINT_RIM = 'rgba(255, 255, 255, 0.22)';
const TRACK = 'rgba(10, 18, 30, 0.9)';
/**
 * Radius of the icon and its ring in a wide offer. It does not follow the height of the rectangle.
 */
const WIDE_ICON_DP = 15.5;

/** Highlighted while the hero is in the shop and can afford something. */
export function drawShopButton(frame: HudFrame, gold: number): void {
  const { pen, hud, snapshot } = frame;
  const rect = hud.layout.rects.find(({ id }) => id === 'shopBtn');
  if (!rect) return;
  const w = pen.inDp(rect.w);
  const h = pen.inDp(rect.h);
  const isLit = snapshot.self?.inShopZone && snapshot.recommendedItems.some(({ affordable }) => affordable);
  // The origin is the middle of the top edge, so x = 0 centres the pouch and the gold.
  pen.at(rect.x + rect.w / 2, rect.y, rect.opacity).traceChamferRect(-w / 2, 0, w, h, 6);
  pen.fill(pen.linear(0, 0, 0, h, isLit ? LIT_PLATE : PLATE));
  if (isLit) {
    pen.stroke('rgba(252, 224, 134, 0.86)', 1.3);
    // A second, fainter outline 1.5 dp further in. Its corners are cut by 4.5 instead of 6 to keep
    // them in line with the outer ones.
    pen.traceChamferRect(1.5 - w / 2, 1.5, w - 3, h - 3, 4.5).stroke('rgba(252, 224, 134, 0.3)', 0.7);
  } else pen.stroke(FAINT_RIM, 0.85);

  // The condition itself draws the picture and tells whether there was one. Otherwise a coin takes
  // its place.
  if (drawCircularIconImage(frame, POUCH, { y: 14.5, r: 10 }))
    pen.circle(0, 14.5, 10.5).stroke('#DFB658', 0.8);
  else pen.circle(0, 14.5, 8.5).fill('#DFB658').stroke('#FFF0B8', 1).font(8, 9).text('¥', 0, 15, '#2B1B06');
  // Rounded before both uses, so that size and text agree: 999.6 becomes 1000 and gets the smaller
  // font.
  const shown = Math.round(gold);
  pen.font(9, shown >= 1000 ? 10 : 10.8).outlinedText(goldText(shown), 0, h - 8.5, '#F7E094');
}

/**
 * Shortens large amounts to fit the button: 9999 stays as it is, 12345 becomes 12.3k and 123456
 * becomes 123k.
 */
function goldText(gold: number): string {
  return gold < 10_000 ? String(gold) : `${(gold / 1000).toFixed(gold < 100_000 ? 1 : 0)}k`;
}

/** A recommended item. The ring fills as the hero's gold approaches its price. */
export function drawShopOffer(frame: HudFrame, rect: HudControlRect, gold: number): void {
  // The rectangle must carry an item. This is not checked here or in the two layouts.
  const item = rect.item!;
  // 450 gold toward a price of 600 gives 0.75. The lower limit avoids dividing by zero for a free
  // item.
  const saved = clamp01(gold / Math.max(1, item.cost));
  // A rectangle of 120 by 40 is wide, one of 50 by 40 is compact.
  if (rect.w > 1.4 * rect.h) drawWideOffer(frame, rect, saved);
  else drawCompactOffer(frame, rect, saved);
}

function drawWideOffer(frame: HudFrame, rect: HudControlRect, saved: number): void {
  const { pen, hud } = frame;
  const item = rect.item!;
  const { affordable, cost } = item;
  const r = WIDE_ICON_DP;
  // Measured from the centre of the icon, which is the origin here, to the right edge of the
  // rectangle.
  const right = pen.inDp(rect.w) - r - 1;
  const half = pen.inDp(rect.h) / 2;
  pen.at(rect.x + hud.layout.screen.dp(r + 1), rect.y + rect.h / 2, rect.opacity);
  pen.traceChamferRect(-2, 2 - half, right + 3, 2 * half - 4, 5.5);
  pen.fill(pen.linear(0, 0, right, 0, affordable ? LIT_OFFER : OFFER));
  // The halo is filled before the icon is drawn, so just its outer rim remains visible around the
  // ring.
  if (affordable)
    pen
      .stroke('rgba(247, 214, 114, 0.68)', 1)
      .circle(0, 0, r + 2.8)
      .fill('rgba(247, 214, 114, 0.3)');
  else pen.stroke(FAINT_RIM, 0.75);

  if (!drawItem(frame, item, { r: r - 1.2, dim: 0.3 })) pen.fillOrb(r - 1.2, '#4B3A18', '#1E293B', '#060C18');
  shadeBelow(pen, r - 1.2, r - 10.5);
  pen.font(6.8, 7.6).text(String(cost), 0, r - 5.2, affordable ? '#F6D884' : '#CBD5E1');
  pen.circle(0, 0, r).stroke(TRACK, 1.6);
  // A share of 1% or less is skipped, and the dark track stays empty.
  if (saved > 0.01) pen.dial(r, saved).stroke(affordable ? '#F5D06A' : '#6AD0B4', 1.9);

  const left = r + 5;
  // With a width of 100 the text starts at 20.5 and has 83.5 - 20.5 - 2 = 61 dp. On a narrow plate
  // it still gets 44, even if that is more than the plate offers.
  const room = Math.max(44, right - left - 2);
  const name = pen.font(6.8, 8.6).truncateTextCached(item.name, room, true).text;
  pen.outlinedText(name, left, 12 - half, affordable ? '#F6D884' : '#F4F7FC', 'left');
  pen.font(6.8, 7, 'regular');
  // An empty description, or one that is switched off, gives way to the hint or the price.
  const desc = hud.displayConfig.showRecommendDesc && item.descZh;
  const hint = desc || (affordable ? '点击快购' : `${cost} 金`);
  pen.outlinedText(pen.truncateTextCached(hint, room, true).text, left, half - 10.5, '#E2ECF5', 'left');
}

function drawCompactOffer(frame: HudFrame, rect: HudControlRect, saved: number): void {
  const { pen } = frame;
  const item = rect.item!;
  const r = pen.inDp(0.48 * Math.min(rect.w, rect.h));
  pen.at(rect.x + rect.w / 2, rect.y + rect.h / 2, rect.opacity);
  // The price is shaded only on a picture, as the plain orbs are dark toward the edge anyway. The
  // shade needs a radius of at least 4.5, that is a shorter side of about 12.3 dp.
  if (drawItem(frame, item, { r: r - 1.4, dim: 0.42 })) shadeBelow(pen, r - 1.4, 4.5);
  else if (item.affordable) pen.fillOrb(r - 1, '#8A6A24', '#4B3A18', '#1A1206');
  else pen.fillOrb(r - 1, '#475569', '#1E293B', '#060C18');
  pen.circle(0, 0, r).stroke(TRACK, 1.8);
  if (saved > 0.01) pen.dial(r, saved).stroke(item.affordable ? '#FDE047' : '#38BDF8', 2);
  pen.font(7.5, 8.2).outlinedText(String(item.cost), 0, 9.5, item.affordable ? '#FDE047' : '#CBD5E1');
}

/**
 * Returns false when there is no picture, and the caller then has to fill the disc. `dim` applies
 * just to items that are not affordable yet.
 */
function drawItem(
  frame: HudFrame,
  item: RecommendedPurchase,
  { r, dim }: { r: number; dim: number },
): boolean {
  return drawCircularIconImage(frame, hudIconUrl('items', item.itemId), {
    r,
    dim: item.affordable ? 0 : dim,
  });
}

/** The lower part of a disc, as the background of the price. */
function shadeBelow(pen: HudPen, r: number, y: number): void {
  // Canvas angles grow clockwise because y points down. For r = 10 and y = 5 the arc runs from 30
  // to 150 degrees through the bottom, and the filling closes it with a straight line at y. y must
  // not exceed r, or the angle is not a number.
  const angle = Math.asin(y / r);
  pen.arc(r, angle, Math.PI - angle).fill('rgba(4, 10, 20, 0.78)');
}
