/*
 * Holds what the 2D layer remembers between frames and draws it anew each frame. Setters write
 * into one viewer object that the bar layout, the frame and the texts share. `render` sets up the
 * projection first, ages texts and stickers, then draws bars with floating texts, stickers and the
 * sniper sight, each over the one before. Time advances only by the `dtSec` passed in, never by a
 * clock of its own.
 */
import type { Camera } from 'three';
import { type BarDrawEntry, BarLayout, USUAL_PRIORITY } from '#client/overlay/bar-layout';
import { DamageTrails, shouldShowDamageTrail } from '#client/overlay/damage-trails';
import { formatCompactAmount, formatTextLabel } from '#client/overlay/floating-text-kinds';
import { drawFloatingTexts } from '#client/overlay/floating-text-painter';
import { type FloatingTextSpec, FloatingTexts } from '#client/overlay/floating-texts';
import type { OverlayFrame } from '#client/overlay/overlay-frame';
import { type CombatOverlayOptions, createOverlayViewer } from '#client/overlay/overlay-viewer';
import { ScreenProjection } from '#client/overlay/screen-projection';
import { drawTacticalSniperOverlay, type TacticalSniperAimState } from '#client/overlay/snipe-overlay';
import { Stickers } from '#client/overlay/stickers';
import { drawUnitBar, SHIELD_FLASH_SEC } from '#client/overlay/unit-bar';
import type { PlayTeam } from '#core/model/basics';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';

/**
 * The 2D layer over the 3D view: health bars, status effects, floating numbers and the sight of long-range
 * skills.
 */
export class CombatOverlay {
  /**
   * Public because `drawUnitBar` is handed the whole overlay.
   */
  readonly trails = new DamageTrails();
  /** Seconds left, by unit id. */
  readonly shieldFlashSec = new Map<number, number>();
  readonly texts = new FloatingTexts();
  readonly stickers = new Stickers();
  /**
   * The setters change this object in place. Replacing it would leave `bars` and the current frame
   * with the old one.
   */
  readonly viewer = createOverlayViewer();
  private readonly view = new ScreenProjection();
  /**
   * Fields are initialised in order, so `view` and `viewer` must stay above this line.
   */
  private readonly bars = new BarLayout(this.view, this.viewer);
  /** Switched off for scenes before the fight. */
  showsBars = true;
  private sniperAimState: TacticalSniperAimState | null = null;
  private frame: OverlayFrame | null = null;

  constructor(options: Partial<CombatOverlayOptions> = {}) {
    this.setOptions(options);
  }

  /** Options that are left out keep their values. */
  setOptions(options: Partial<CombatOverlayOptions>): void {
    // `Object.assign` would copy an explicit `undefined` over a stored value, so such entries are
    // dropped. `false` and `null` are kept.
    const given = Object.entries(options).filter(([, value]) => value !== undefined);
    Object.assign(this.viewer, Object.fromEntries(given));
  }

  setViewerContext(team: PlayTeam, localHeroId: number, localHeroAd = 0, localHasElder?: boolean): void {
    const { viewer } = this;
    viewer.viewerTeam = team;
    viewer.localHeroId = localHeroId;
    // An attack value of 0 or less keeps the last one, so callers can change team or hero without
    // knowing it.
    if (localHeroAd > 0) viewer.localHeroAd = localHeroAd;
    // Only a missing value keeps the old one; `false` does clear it.
    viewer.localHasElder = localHasElder ?? viewer.localHasElder;
  }

  /**
   * Some marks on bars depend on the strength of the player's hero, for example which minions die to the next
   * hit.
   */
  followSelf(self: SelfHeroHudDetail | null | undefined): void {
    if (!self) return;
    // Missing buffs count as `false`, not as unknown, so that `setViewerContext` does not hold on
    // to a buff that has ended.
    const hasElder = self.buffs?.some(({ key }) => key === 'buff_elder') ?? false;
    this.setViewerContext(this.viewer.viewerTeam, this.viewer.localHeroId, self.ad, hasElder);
    this.setLocalXpRatio(self.xpRatio ?? 0);
  }

  /** Progress within the level, 0 to 1. */
  setLocalXpRatio(ratio: number): void {
    this.viewer.localXpRatio = Number.isFinite(ratio) ? ratio : 0;
  }

  setLockedTargetId(id: number | null): void {
    this.viewer.lockedTargetId = id;
  }

  setFocusedUnitId(id: number | null): void {
    this.viewer.focusedUnitId = id;
  }

  setTacticalSniperAimState(state: TacticalSniperAimState | null): void {
    // Inactive states are stored as null, so `render` has to check only for null.
    this.sniperAimState = state?.active ? state : null;
  }

  triggerShieldBarFlash(unitId: number): void {
    // A second trigger starts the time again and does not add to it.
    this.shieldFlashSec.set(unitId, SHIELD_FLASH_SEC);
  }

  spawnFloatingText(spec: FloatingTextSpec): void {
    this.texts.spawn(spec, this.viewer);
  }

  getActiveFloatingTextCount(): number {
    return this.texts.countActive();
  }

  formatTextLabel(kind: FloatingTextSpec['kind'], value: number): string {
    return formatTextLabel(kind, value, this.viewer.locale);
  }

  formatCompactAmount(value: number): string {
    return formatCompactAmount(value);
  }

  /** Draws one frame. Sizes are layout pixels; the canvas itself may be denser. */
  render(
    ctx: CanvasRenderingContext2D,
    width: number,
    height: number,
    camera: Camera,
    units: readonly InterpolatedUnit[],
    dtSec: number,
  ): void {
    const { view, viewer, texts, sniperAimState } = this;
    // The frame object is reused while the canvas context stays the same. A new context starts its
    // clock at 0.
    if (this.frame?.ctx !== ctx) this.frame = { ctx, view, viewer, nowMs: 0, plateTops: new Map() };
    const { frame } = this;
    frame.nowMs += 1000 * dtSec;
    // Must come before any drawing, since positions are projected with this camera and size.
    view.begin(camera, width, height);
    // A canvas 3840 wide with a layout width of 1920 gives 2. A result of 0 or NaN becomes 1.
    const density = ctx.canvas.width / width || 1;
    ctx.save();
    ctx.scale(density, density);
    // Cleared after scaling, so the layout size covers the whole canvas.
    ctx.clearRect(0, 0, width, height);
    ctx.lineJoin = 'round';
    texts.age(dtSec);
    this.stickers.age(dtSec);
    // The map lives on with the frame object, so the entries of the last frame have to go.
    frame.plateTops.clear();
    // Without bars the texts still appear, but damage trails and shield flashes stand still.
    if (this.showsBars) this.drawBarsAndTexts(frame, units, dtSec);
    else drawFloatingTexts(frame, texts);
    this.stickers.draw(frame, units);
    if (sniperAimState) drawTacticalSniperOverlay(frame, units, sniperAimState);
    ctx.restore();
  }

  clear(): void {
    // Options, viewer and the clock of the frame survive; only passing effects are dropped.
    this.sniperAimState = null;
    this.trails.clear();
    this.shieldFlashSec.clear();
    this.texts.clear();
    this.stickers.clear();
  }

  private drawBarsAndTexts(frame: OverlayFrame, units: readonly InterpolatedUnit[], dtSec: number): void {
    const { bars, texts, trails, shieldFlashSec } = this;
    bars.collect(units);
    // Read after `collect`, because `count` is copied here as a plain number.
    const { entries, count } = bars;
    let k = 0;
    // Relies on entries sorted by rising priority: the first one above the usual ends this loop,
    // and the loop after the texts goes on from the same `k`.
    for (; k < count && entries[k]!.priority <= USUAL_PRIORITY; k += 1)
      this.drawBar(frame, entries[k]!, dtSec);
    // No number or word hides how much health the player and his opponent have left.
    drawFloatingTexts(frame, texts);
    for (; k < count; k += 1) this.drawBar(frame, entries[k]!, dtSec);
    // Only after both loops. Earlier, bars not yet drawn would count as unseen and lose their
    // trails.
    trails.forgetUnseen();
    for (const [id, left] of shieldFlashSec) {
      // Counted down after drawing, so a new flash is first drawn with its full time. Deleting
      // from a Map during its iteration is allowed.
      if (left > dtSec) shieldFlashSec.set(id, left - dtSec);
      else shieldFlashSec.delete(id);
    }
  }

  private drawBar(frame: OverlayFrame, bar: BarDrawEntry, dtSec: number): void {
    // The trail must be brought up to date before the bar is drawn from it.
    if (shouldShowDamageTrail(bar.unit)) this.trails.update(bar.unit, dtSec);
    drawUnitBar(frame, bar, this);
  }
}
