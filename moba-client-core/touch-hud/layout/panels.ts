/*
 * Works out boxes and touch areas for the minimap, its side buttons, the scoreboard and the shop
 * button from the screen and the profile's percentages. The minimap's box comes first, because the
 * side buttons and a docked shop button take their place from it. Minimap, scoreboard and shop
 * button each have a home, recognised by its percentages, where they hang on an edge or a
 * neighbour; elsewhere they follow the percentages and are clamped to the safe area. Nothing is
 * stored, so other layout code can ask for a box again and get the same place.
 */
import { type HudScreen, isAt } from '#client/touch-hud/layout/hud-screen';
import {
  type Box,
  centerOf,
  type HudControlRect,
  squareAround,
  type TouchLayout,
  type TouchLayoutInput,
} from '#client/touch-hud/layout/layout-records';
import { type HudLayoutProfile, isOnRightSide } from '#shared/hud/hud-layout-profile';

type Panels = Pick<TouchLayout, 'rects' | 'minimapRect' | 'scoreboardRect'>;

/** The minimap with the small buttons beside it, the scoreboard and the shop's button. */
export function layOutPanels(screen: HudScreen, input: TouchLayoutInput): Panels {
  const { minimap, scoreboard, itembar } = input.layoutProfile.widgets;
  const { showMinimap, showScoreboard, showShopButton } = input.sceneCapabilities;
  const rects: HudControlRect[] = [];
  const minimapRect = minimapBox(screen, input);
  const scoreboardRect = scoreboardBox(screen, input);
  if (minimap.visible && showMinimap) {
    rects.push({ id: 'minimap', kind: 'minimap', ...minimapRect, opacity: minimap.opacity });
    rects.push(...voiceRail(screen, input, minimapRect));
  }
  if (scoreboard.visible && showScoreboard) {
    const { x, y, w, h } = scoreboardRect;
    // Starts up to 4 dp higher than the bar and otherwise grows downward. With y 7.8 and a scale
    // of 1 it runs from 3.8 to 47.8, since 26 + 18 dp is just the 44 dp minimum.
    const hit = {
      x,
      y: Math.max(0, y - screen.dp(4)),
      w: screen.hitSide(w),
      h: screen.hitSide(h + screen.dp(18)),
    };
    rects.push({
      id: 'scoreboardBtn',
      kind: 'scoreboardBtn',
      ...scoreboardRect,
      hit,
      opacity: scoreboard.opacity,
    });
  }
  if (itembar.visible && showShopButton && !input.minimapExpanded) {
    const box = shopBox(screen, input, minimapRect);
    // Keeps the top left corner and grows right and down: at scale 0.8 a button of 40 by 36 dp
    // gets a touch area of 44 by 44 dp.
    const hit = { ...box, w: screen.hitSide(box.w), h: screen.hitSide(box.h) };
    rects.push({ id: 'shopBtn', kind: 'shopBtn', ...box, hit, opacity: itembar.opacity });
  }
  return { rects, minimapRect, scoreboardRect };
}

function minimapBox(screen: HudScreen, { layoutProfile, minimapExpanded }: TouchLayoutInput): Box {
  const { xPct, yPct, scale } = layoutProfile.widgets.minimap;
  const side = screen.dp((minimapExpanded ? 186 : 124) * scale);
  // At home this is the bare edge of the safe area, and the clamp below adds the margin of 10 dp.
  const x = isAt(xPct, 10) ? screen.left : screen.xAt(xPct) - side / 2;
  return { x: screen.fitX(x, side, 10, 8), y: screen.fitY(screen.yAt(yPct), side, 8), w: side, h: side };
}

function voiceRail(
  screen: HudScreen,
  { layoutProfile, sceneCapabilities }: TouchLayoutInput,
  map: Box,
): HudControlRect[] {
  const placement = layoutProfile.controls?.voice_rail;
  if (placement?.visible === false) return [];
  const { dp } = screen;
  const { scale = 1, opacity = 0.92 } = placement ?? {};
  const side = dp(23 * scale);
  let x = isOnRightSide(layoutProfile.widgets.minimap) ? map.x - side - dp(4) : map.x + map.w + dp(4);
  // These are centres, not top edges. A map at y 8 with side 124 gives 67.52, 97.28 and 120.5, so
  // the last button ends level with the map.
  let rows = [map.y + 0.48 * map.h, map.y + 0.72 * map.h, map.y + map.h - side / 2];
  if (placement) {
    const gap = dp(26 * scale);
    // Clamps the span of all three centres at once, so that the rail keeps its spacing when it is
    // pushed back from an edge.
    const first = screen.fitY(screen.yAt(placement.yPct) - gap, 2 * gap, 6);
    x = screen.xAt(placement.xPct) - side / 2;
    rows = [first, first + gap, first + 2 * gap];
  }
  const centerX = screen.fitX(x, side, 4) + side / 2;
  const buttons = (['voiceSpeaker', 'voiceMic', 'minimapExpand'] as const).map((kind, row) => {
    const center = { x: centerX, y: rows[row]! };
    return {
      id: kind,
      kind,
      ...squareAround(center, side),
      hit: squareAround(center, screen.hitSide(1.4 * side)),
      opacity,
    };
  });
  // The button that resizes the minimap is needed without voice too, so it must stay last in the
  // list.
  return sceneCapabilities.showVoice ? buttons : buttons.slice(-1);
}

/** In its default place it leaves space in the corner for the settings button or the practice menu. */
function scoreboardBox(screen: HudScreen, { layoutProfile, practiceMenuLeft }: TouchLayoutInput): Box {
  const { dp, left, right } = screen;
  const { xPct, yPct, scale } = layoutProfile.widgets.scoreboard;
  const w = dp(188 * scale);
  const h = dp(26 * scale);
  // A menu whose left edge is at 700 on a screen 844 wide reserves 844 - 700 + 5 = 149. Without a
  // menu at least 40 pixels stay free, even where 42 dp is less.
  const corner =
    practiceMenuLeft === undefined ? Math.max(dp(42), 40) : Math.max(0, right - practiceMenuLeft + dp(5));
  const x = isScoreboardHome(layoutProfile)
    ? Math.max(left + dp(8), right - w - corner)
    : screen.fitX(screen.xAt(xPct) - w / 2, w, 8);
  return { x, y: screen.fitY(screen.yAt(yPct), h, 4, 8), w, h };
}

/**
 * The scale is not compared, so a scoreboard that was only resized still counts as being at home.
 */
export function isScoreboardHome({ widgets: { scoreboard } }: HudLayoutProfile): boolean {
  return isAt(scoreboard.xPct, 76) && isAt(scoreboard.yPct, 2);
}

/**
 * The toolbar of the surrounding screen. Unless the player has moved it, it is placed beside the scoreboard,
 * toward the middle.
 */
export function topToolsBox(screen: HudScreen, scoreboard: Box): Box {
  const { dp } = screen;
  const w = dp(116);
  const isScoreboardLeft = centerOf(scoreboard).x < screen.width / 2;
  const x = isScoreboardLeft ? scoreboard.x + scoreboard.w + dp(6) : scoreboard.x - dp(6) - w;
  return { x: screen.fitX(x, w, 8), y: screen.top + dp(4), w, h: dp(26) };
}

/** Stays below the minimap unless the player has moved one of them. */
export function shopBox(screen: HudScreen, { layoutProfile }: TouchLayoutInput, map: Box): Box {
  const { dp } = screen;
  const { xPct, yPct, scale } = layoutProfile.widgets.itembar;
  const w = dp(50 * scale);
  const h = dp(45 * scale);
  if (isShopDocked(layoutProfile))
    return { x: map.x, y: Math.min(screen.bottom - h - dp(8), map.y + map.h + dp(11)), w, h };
  return {
    x: screen.fitX(screen.xAt(xPct) - w / 2, w, 10, 12),
    y: screen.fitY(screen.yAt(yPct), h, 12, 10),
    w,
    h,
  };
}

export function isShopDocked({ widgets: { minimap, itembar } }: HudLayoutProfile): boolean {
  const { xPct, yPct } = itembar;
  // The two ranges overlap and together accept 33.5 to 40.5 percent. A hidden minimap cannot be
  // docked to, so the button then uses its own percentages.
  return minimap.visible && isAt(xPct, minimap.xPct, 1.5) && (isAt(yPct, 36, 2.5) || isAt(yPct, 38, 2.5));
}
