import { between, isAt } from '#client/touch-hud/layout/hud-screen';
import { type Box, centerOf } from '#client/touch-hud/layout/layout-records';
import { topToolsBox } from '#client/touch-hud/layout/panels';
import type { TouchHud } from '#client/touch-hud/touch-hud';
import { alliesOf, type TouchHudSnapshot } from '#client/touch-hud/touch-hud-snapshot';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** The panel that describes the selected unit or, without one, the locked one. */
export interface TargetBannerLayout extends Box {
  unit: InterpolatedUnit;
  isLocked: boolean;
  closeCx: number;
  closeCy: number;
  closeR: number;
  opacity: number;
}

/** Fits into the top row of a phone with a cutout, too. */
const LEAST_WIDTH_DP = 110;
const UNDER_TOP_ROW_DP = 36;
/** Clear of the buttons beside the minimap. */
const BESIDE_MINIMAP_DP = 38;

export function layOutTargetBanner(hud: TouchHud, snapshot: TouchHudSnapshot): TargetBannerLayout | null {
  const placement = hud.layoutProfile.controls?.target_banner;
  if (!hud.displayConfig.showTargetInfo || placement?.visible === false) return null;
  const targetId = snapshot.selectedTargetId ?? snapshot.lockedTargetId;
  const unit = snapshot.units.find(({ id }) => id === targetId);
  if (!unit?.alive || !unit.visible) return null;

  const { screen } = hud.layout;
  const { dp } = screen;
  const { scale = 1, opacity = 1 } = placement ?? {};
  const isHero = unit.kind === 'hero';
  const widest = dp((isHero ? 164 : 144) * scale);
  const h = dp((isHero ? (unit.maxMp > 0 ? 40 : 34) : 28) * scale);
  let box: Box;
  // If it was only faded or resized, it is still where the editor shows it at first.
  const isMoved = placement && !(isAt(placement.xPct, 50) && isAt(placement.yPct, 6.5, 2));
  if (isMoved) {
    const w = Math.min(widest, Math.max(dp(LEAST_WIDTH_DP), screen.right - screen.left - dp(16)));
    const x = screen.fitX(screen.xAt(placement.xPct) - w / 2, w, 6);
    box = { x, y: screen.fitY(screen.yAt(placement.yPct) - h / 2, h, 4, 6), w, h };
  } else {
    const allyCount = alliesOf(snapshot).length;
    const { left, right } = freeBand(hud, allyCount);
    const room = right - left - dp(4);
    const isRoomy = room >= Math.min(widest, dp(LEAST_WIDTH_DP));
    const w = Math.min(widest, isRoomy ? room : dp(132));
    const centered = (screen.width - w) / 2;
    // If there is no space between the panels, it goes below them, where nothing covers its close button.
    const lowX = Math.min(centered, besideMinimap(hud, allyCount));
    box = isRoomy
      ? { x: between(centered, left + dp(2), right - w - dp(2)), y: screen.top + dp(5), w, h }
      : { x: screen.fitX(lowX, w, 8), y: screen.top + dp(UNDER_TOP_ROW_DP), w, h };
  }
  const close = { closeCx: box.x + box.w - dp(8.5), closeCy: box.y + dp(8.5), closeR: dp(6 * scale) };
  return { unit, isLocked: targetId === snapshot.lockedTargetId, ...box, ...close, opacity };
}

/** There the panel hides the fewest enemies, unless a second row of portraits needs the place. */
function besideMinimap({ layout, displayConfig }: TouchHud, allyCount: number): number {
  const hasSecondRow = !displayConfig.showAvatarLock || allyCount > 5;
  const { x, w } = layout.minimapRect;
  return hasSecondRow ? Infinity : x + w + layout.screen.dp(BESIDE_MINIMAP_DP);
}

/**
 * The part of the screen's top that the minimap, the allies' portraits, the scoreboard and the toolbar leave
 * free.
 */
function freeBand(hud: TouchHud, allyCount: number) {
  const { layout, layoutProfile, minimapExpanded } = hud;
  const { screen, minimapRect, scoreboardRect } = layout;
  const { dp } = screen;
  const band = { left: screen.left + dp(8), right: screen.right - dp(8) };
  const keepClear = ({ x, w }: Box, isRight: boolean, gap: number) => {
    if (isRight) band.right = Math.min(band.right, x - gap);
    else band.left = Math.max(band.left, x + w + gap);
  };
  const portraits = minimapExpanded ? 0 : Math.min(5, allyCount) * dp(allyCount > 4 ? 22 : 28);
  const { minimap, scoreboard } = layoutProfile.widgets;
  if (minimap.visible) keepClear(minimapRect, minimapRect.x > screen.width / 2, dp(6) + portraits);
  const isScoreboardRight = centerOf(scoreboardRect).x >= screen.width / 2;
  if (scoreboard.visible) keepClear(scoreboardRect, isScoreboardRight, dp(6));
  // Tools that were only faded or resized are still in the top row.
  const tools = layoutProfile.controls?.top_tools;
  if (hud.sceneCapabilities.showScoreboard && (!tools || (tools.visible && tools.yPct < 10)))
    keepClear(topToolsBox(screen, scoreboardRect), isScoreboardRight, dp(2));
  return band;
}
