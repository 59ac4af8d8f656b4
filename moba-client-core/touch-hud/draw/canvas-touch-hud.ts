import { drawActiveSkillWheel, drawCancelZone } from '#client/touch-hud/draw/aiming';
import { drawCombatCircles } from '#client/touch-hud/draw/buttons/combat-circles';
import { CooldownDials } from '#client/touch-hud/draw/buttons/cooldown-dials';
import type { HudFrame } from '#client/touch-hud/draw/hud-frame';
import { HudPen } from '#client/touch-hud/draw/hud-pen';
import { type HudPictureSource, HudPictures } from '#client/touch-hud/draw/hud-pictures';
import { drawJoystick } from '#client/touch-hud/draw/joystick-face';
import { drawKillFeed, KillBanners } from '#client/touch-hud/draw/kill-banners';
import { drawAvatarLockOrbs } from '#client/touch-hud/draw/lock-orbs';
import { drawCombatToast, drawDeathAndBannerOverlays } from '#client/touch-hud/draw/match-overlays';
import { drawMinimap } from '#client/touch-hud/draw/minimap/minimap';
import { MinimapFogLayer } from '#client/touch-hud/draw/minimap/minimap-fog';
import { PanelSheet } from '#client/touch-hud/draw/panel-sheet';
import { drawScoreboard } from '#client/touch-hud/draw/scoreboard';
import { drawSelfBottomBar } from '#client/touch-hud/draw/self-bar';
import { drawShopButton, drawShopOffer } from '#client/touch-hud/draw/shop-buttons';
import { drawLockedTargetBanner } from '#client/touch-hud/draw/target-plate';
import { drawTeamPortrait } from '#client/touch-hud/draw/team-portraits';
import type { Box } from '#client/touch-hud/layout/layout-records';
import { TouchHud } from '#client/touch-hud/touch-hud';
import type { TouchHudOptions } from '#client/touch-hud/touch-hud-options';
import { isLocalHeroDead, type TouchHudSnapshot } from '#client/touch-hud/touch-hud-snapshot';
import { getModeRules } from '#core/map/mode-rules';
import type { HudLayoutProfile } from '#shared/hud/hud-layout-profile';

/** A smaller ratio means that the canvas has not got its size yet. */
const LEAST_PIXEL_RATIO = 0.25;
/** The gold counter moves by this share of the difference in every frame. */
const GOLD_EASING = 0.28;
/** Frames, bars and badges reach at most this far beyond the boxes of their panels. */
const PANEL_MARGIN_DP = 16;

/** The touch HUD on a page, drawn on a canvas over the view. This class holds only what drawing needs. */
export class CanvasTouchHud extends TouchHud {
  lastRenderDpr = 1;
  /** Negative until gold has been shown for the first time. */
  private displayedGold = -1;
  private pen: HudPen | undefined;
  private rules = getModeRules('classic_5v5');
  private readonly pictures: HudPictures;
  private readonly minimapFogLayer = new MinimapFogLayer();
  private readonly killBanners = new KillBanners();
  private readonly dials = new CooldownDials();
  private readonly panels = new PanelSheet();

  constructor(options: TouchHudOptions & HudPictureSource = {}) {
    super(options);
    this.pictures = new HudPictures(options);
    this.pictures.onArrival = () => this.panels.forget();
  }

  /** Draws one frame in layout pixels. The caller must have cleared the canvas. */
  render(
    context: CanvasRenderingContext2D,
    snapshot: TouchHudSnapshot,
    width?: number,
    height?: number,
  ): void {
    this.takeFrame(snapshot, width, height);
    const ratio = context.canvas.width / (width || this.width);
    this.lastRenderDpr = ratio > LEAST_PIXEL_RATIO ? ratio : 1;
    const { dpScale } = this.layout.screen;
    if (
      this.pen?.context !== context ||
      this.pen.pixelRatio !== this.lastRenderDpr ||
      this.pen.dpScale !== dpScale
    )
      this.pen = new HudPen(context, dpScale, this.lastRenderDpr);
    if (snapshot.modeId && snapshot.modeId !== this.rules.id) this.rules = getModeRules(snapshot.modeId);
    const { pen, pictures, rules } = this;
    const frame: HudFrame = { pen, pictures, hud: this, snapshot, rules, nowMs: this.now() };
    const isWhole = !this.sceneCapabilities.combatControlsOnly;

    pen.begin();
    if (isWhole) this.drawPanels(frame);
    if (this.layoutProfile.widgets.joystick.visible) drawJoystick(frame);
    if (isWhole && snapshot.self) drawSelfBottomBar(frame, snapshot.self);
    drawCombatCircles(frame, this.dials);
    if (this.activeWheel?.aiming) {
      drawActiveSkillWheel(frame, this.activeWheel);
      drawCancelZone(frame, this.activeWheel.inCancelZone);
    }
    if (isWhole) {
      drawAvatarLockOrbs(frame);
      drawLockedTargetBanner(frame);
      drawDeathAndBannerOverlays(frame);
      if (isLocalHeroDead(snapshot)) {
        // Under the plate of the target, a dead player wouldn't see who killed him.
        drawKillFeed(frame, this.killBanners);
        // Half under the panel of a dead player, a price would read as another one.
        this.drawOffers(frame);
      }
    }
    drawCombatToast(frame);
    pen.end();
  }

  /** Stamps were drawn for the control sizes of the old profile. */
  override setLayoutProfile(profile: HudLayoutProfile): void {
    if (profile !== this.layoutProfile) this.pen = undefined;
    super.setLayoutProfile(profile);
  }

  private drawPanels(frame: HudFrame): void {
    const gold = this.easeGold(frame.snapshot.self?.gold ?? 0);
    // Loads the portraits of all heroes early, before an enemy first comes out of the fog.
    for (const { heroId } of frame.snapshot.rosterHeroes ?? []) this.pictures.getPortraitImage(heroId);
    // The minimap and the portraits cover a kill banner, not the other way round.
    if (!isLocalHeroDead(frame.snapshot)) drawKillFeed(frame, this.killBanners);
    this.panels.show(frame.pen, frame.nowMs, (pen) => this.drawSheet({ ...frame, pen }, gold));
  }

  private drawSheet(frame: HudFrame, gold: number): readonly Box[] {
    drawScoreboard(frame);
    drawMinimap(frame, this.minimapFogLayer);
    const rects = this.buildDynamicRects();
    const portraits = rects.filter(({ entityId }) => entityId !== undefined);
    const offers = rects.filter(({ item }) => item);
    for (const rect of portraits) drawTeamPortrait(frame, rect);
    if (!isLocalHeroDead(frame.snapshot)) this.drawOffers(frame, offers);
    drawShopButton(frame, gold);
    return this.boundsOnEachSide([...this.layout.rects, ...portraits, ...offers]);
  }

  private drawOffers(frame: HudFrame, rects = this.buildDynamicRects()): void {
    for (const rect of rects) if (rect.item) drawShopOffer(frame, rect, this.displayedGold);
  }

  /** Panels lie along the sides of the screen, so two boxes cover them without the free middle. */
  private boundsOnEachSide(rects: readonly Box[]): Box[] {
    const { width, dp } = this.layout.screen;
    const margin = dp(PANEL_MARGIN_DP);
    const sides = [
      { from: 0, to: width / 2 },
      { from: width / 2, to: width },
    ];
    return sides.flatMap(({ from, to }) => {
      const there = rects.filter(({ x, w }) => x - margin < to && x + w + margin > from);
      if (there.length === 0) return [];
      const left = Math.max(from, Math.min(...there.map(({ x }) => x)) - margin);
      const right = Math.min(to, Math.max(...there.map(({ x, w }) => x + w)) + margin);
      const top = Math.min(...there.map(({ y }) => y)) - margin;
      const bottom = Math.max(...there.map(({ y, h }) => y + h)) + margin;
      return [{ x: left, y: top, w: right - left, h: bottom - top }];
    });
  }

  private easeGold(gold: number): number {
    const gap = gold - this.displayedGold;
    this.displayedGold =
      this.displayedGold < 0 || Math.abs(gap) < 1 ? gold : this.displayedGold + GOLD_EASING * gap;
    return this.displayedGold;
  }
}
