/*
 * Builds the touch rectangles that depend on the current snapshot: portraits of allies and
 * enemies, the target banner with its close button, and the recommended items beside the shop.
 * Each group returns an empty list when it has nothing to offer, and layOutDynamicRects joins
 * them. Positions come from the layout already stored on the hud, so the minimap and the shop
 * button must be laid out first.
 */
import { centerOf, type HudControlRect, squareAround } from '#client/touch-hud/layout/layout-records';
import { layOutTargetBanner } from '#client/touch-hud/layout/target-banner';
import type { TouchHud } from '#client/touch-hud/touch-hud';
import {
  alliesOf,
  enemiesInSightOf,
  isLocalHeroDead,
  type TouchHudSnapshot,
} from '#client/touch-hud/touch-hud-snapshot';
import { isTranslated } from '#shared/text/translate';

const MAX_ALLIES = 9;
const MAX_ENEMIES = 5;
const PORTRAITS = { sideDp: 21.5, gapDp: 3.5, perRow: 4 };
const CROWDED_PORTRAITS = { sideDp: 17.5, gapDp: 2.5, perRow: 5 };

/** Controls that appear and disappear during a match. */
export function layOutDynamicRects(hud: TouchHud, snapshot: TouchHudSnapshot): HudControlRect[] {
  const { preset, controls } = hud.layoutProfile;
  // Controls that are not drawn must not react to touches.
  if (hud.sceneCapabilities.combatControlsOnly) return [];
  // A placement for team_frames decides by its own flag; without one, the portraits show in every
  // preset but 'streamer'. Enemy portraits also need showAvatarLock to be off, as the lock orbs
  // beside the skills offer enemies otherwise.
  const hasPortraits = !hud.minimapExpanded && (controls?.team_frames?.visible ?? preset !== 'streamer');
  return [
    ...(hasPortraits ? allyPortraits(hud, snapshot) : []),
    ...(hasPortraits && !hud.displayConfig.showAvatarLock ? enemyPortraits(hud, snapshot) : []),
    ...targetBanner(hud, snapshot),
    ...shopOffers(hud, snapshot),
  ];
}

function allyPortraits(hud: TouchHud, snapshot: TouchHudSnapshot): HudControlRect[] {
  const { screen, minimapRect } = hud.layout;
  const { dp } = screen;
  const placement = hud.layoutProfile.controls?.team_frames;
  const { scale = 1, opacity = 0.96 } = placement ?? {};
  const allies = alliesOf(snapshot).slice(0, MAX_ALLIES);
  // Up to four allies fit in one row of larger portraits. From five on, the smaller size applies,
  // and nine take two rows of five and four.
  const { sideDp, gapDp, perRow } = allies.length > PORTRAITS.perRow ? CROWDED_PORTRAITS : PORTRAITS;
  const side = dp(sideDp * scale);
  const step = { x: side + dp(gapDp * scale), y: side + dp(7 * scale) };
  let row = rowBesideMinimap(hud, dp(6), step.x);
  let top = minimapRect.y + dp(2);
  // The percentages give the centre of the whole block, so its size is needed first. Nine allies
  // at scale 1 measure 4 * 20 + 17.5 = 97.5 dp across and 24.5 + 17.5 = 42 dp down.
  if (placement) {
    const w = (Math.min(perRow, allies.length) - 1) * step.x + side;
    const h = (Math.ceil(allies.length / perRow) - 1) * step.y + side;
    row = { firstX: screen.fitX(screen.xAt(placement.xPct) - w / 2, w, 6), stepX: step.x };
    top = screen.fitY(screen.yAt(placement.yPct) - h / 2, h, 4, 8);
  }
  return allies.map(({ id }, index) => ({
    id: `ally_${id}`,
    kind: 'allyPortrait',
    entityId: id,
    x: row.firstX + (index % perRow) * row.stepX,
    y: top + Math.floor(index / perRow) * step.y,
    w: side,
    h: side,
    opacity,
  }));
}

function enemyPortraits(hud: TouchHud, snapshot: TouchHudSnapshot): HudControlRect[] {
  const {
    screen: { dp },
    minimapRect,
  } = hud.layout;
  // The step of 25 dp is one portrait plus its gap, 21.5 + 3.5. The scale and position of
  // team_frames have no effect here.
  const { firstX, stepX } = rowBesideMinimap(hud, dp(33), dp(25));
  const side = dp(PORTRAITS.sideDp);
  return enemiesInSightOf(snapshot)
    .slice(0, MAX_ENEMIES)
    .map(({ id }, index) => ({
      id: `enemy_${id}`,
      kind: 'enemyPortrait',
      entityId: id,
      x: firstX + index * stepX,
      y: minimapRect.y + dp(35.5),
      w: side,
      h: side,
      opacity: 0.96,
    }));
}

/** Runs from the minimap toward the middle of the screen. */
function rowBesideMinimap({ layout }: TouchHud, gap: number, step: number) {
  // firstX is a left edge, so on the right side a whole step is taken off as well. With the
  // minimap at x = 600, a gap of 6 and a step of 25, portraits start at 569, 544 and so on.
  const { x, w } = layout.minimapRect;
  return x > layout.screen.width / 2
    ? { firstX: x - gap - step, stepX: -step }
    : { firstX: x + w + gap, stepX: step };
}

function targetBanner(hud: TouchHud, snapshot: TouchHudSnapshot): HudControlRect[] {
  const banner = layOutTargetBanner(hud, snapshot);
  if (!banner) return [];
  const { x, y, w, h, closeCx, closeCy, closeR } = banner;
  const close = { x: closeCx, y: closeCy };
  const hit = squareAround(close, hud.layout.screen.dp(30));
  // onRectDown has no case for the plate, so a touch on it does nothing but still counts as a tap
  // and does not reach the 3D view.
  const plate: HudControlRect = { id: 'target_banner', kind: 'targetBanner', x, y, w, h, opacity: 1 };
  return [
    plate,
    {
      id: 'target_banner_close',
      kind: 'targetBannerClose',
      ...squareAround(close, 2 * closeR),
      hit,
      opacity: 1,
    },
  ];
}

/** The next two recommended items, placed beside the shop's button while the hero can buy or is dead. */
function shopOffers({ layout, displayConfig }: TouchHud, snapshot: TouchHudSnapshot): HudControlRect[] {
  const shop = layout.rects.find(({ id }) => id === 'shopBtn');
  const [first, second] = snapshot.recommendedItems;
  if (!shop || !first || !(snapshot.self?.inShopZone || isLocalHeroDead(snapshot))) return [];
  const { screen } = layout;
  const { dp } = screen;
  const middle = centerOf(shop);
  // Despite its name, this points from the shop button toward the middle of the screen.
  const outward = middle.x > screen.width / 2 ? -1 : 1;
  const tagged = displayConfig.showRecommendDesc && first.descZh ? 114 : 92;
  // Only Chinese says what an item does in a few characters.
  const w = dp(isTranslated() ? 192 : tagged);
  // With the shop centred at 700 and 44 wide, an offer of 92 is centred at 626 and ends at 672, 6
  // short of the button.
  const wideX = middle.x + outward * (shop.w / 2 + dp(6) + w / 2);
  // Drawing and touch share the width and differ only in height, so the touch area does not spread
  // sideways over the shop button or the second offer.
  const band = (h: number) => ({ x: wideX - w / 2, y: middle.y - h / 2, w, h });
  const offers: HudControlRect[] = [
    {
      id: `rec_${first.itemId}`,
      kind: 'recItem',
      item: first,
      ...band(dp(36)),
      hit: band(screen.hitSide(dp(36))),
      opacity: 0.96,
    },
  ];
  if (!second) return offers;
  const side = dp(32);
  const center = { x: wideX + outward * (w / 2 + dp(6) + side / 2), y: middle.y };
  const hit = squareAround(center, screen.hitSide(side));
  return [
    ...offers,
    {
      id: `rec_${second.itemId}`,
      kind: 'recItem',
      item: second,
      ...squareAround(center, side),
      hit,
      opacity: 0.95,
    },
  ];
}
