import type { AttackButtonMode } from '#client/targeting/attack-targets';
import { type BagItemRef, potionsIn } from '#client/targeting/bag-lookups';
import type { PingDrag } from '#client/touch-hud/input/button-presses';
import type { Gesture } from '#client/touch-hud/input/gesture';
import { areBagButtonsKept } from '#client/touch-hud/input/hit-tests';
import { type HudJoystickState, Joystick } from '#client/touch-hud/input/joystick';
import { beginGesture } from '#client/touch-hud/input/pointer-dispatch';
import type { ActiveWheelState } from '#client/touch-hud/input/skill-wheel';
import { type AvatarLockOrb, layOutAvatarLockOrbs } from '#client/touch-hud/layout/avatar-lock-orbs';
import { layOutDynamicRects } from '#client/touch-hud/layout/dynamic-rects';
import {
  type Box,
  centerOf,
  type HudControlRect,
  type HudHitTarget,
  hitTargetsOf,
  type TouchLayout,
} from '#client/touch-hud/layout/layout-records';
import { layOutTargetBanner, type TargetBannerLayout } from '#client/touch-hud/layout/target-banner';
import { computeTouchLayout } from '#client/touch-hud/layout/touch-layout';
import type { TouchHudCallbacks } from '#client/touch-hud/touch-hud-callbacks';
import {
  defaultCapabilities,
  type TouchHudCapabilities,
  type TouchHudOptions,
  withChanges,
} from '#client/touch-hud/touch-hud-options';
import { isLocalHeroDead, type TouchHudSnapshot } from '#client/touch-hud/touch-hud-snapshot';
import type { Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';
import {
  clampAimSensitivity,
  clampEdgeMargin,
  DEFAULT_HUD_DISPLAY_CONFIG,
  type HudDisplayConfig,
} from '#shared/hud/hud-display-config';
import { createHudLayoutProfile, type HudLayoutProfile } from '#shared/hud/hud-layout-profile';
import {
  DEFAULT_LOCAL_SPELLS,
  type JoystickMode,
  REFERENCE_SCREEN,
  type SafeInsets,
} from '#shared/hud/hud-scene-config';
import type { BattleHudToast } from '#shared/view/hud-snapshot';
import type { FogGrid } from '#shared/wire/fog-codec';

export interface HudToast {
  message: string;
  tone: BattleHudToast['tone'];
  expireMs: number;
}

/** Why a button flashes: it is on cooldown, there is too little resource, or any other reason. */
export type SlotFlashTone = 'cd' | 'mana' | 'warn';

export interface HudMinimapPing {
  coreX: number;
  coreY: number;
  pingType: number;
  createdAtMs: number;
}

const MIN_WIDTH = 320;
const MIN_HEIGHT = 200;
const MAX_POINTERS = 5;
export const SLOT_FLASH_MS = 700;
const PRAISE_OFFER_MS = 8000;
const MAX_PINGS = 8;
/** A ping of the same type this soon after and this close to the last one is ignored. */
const SAME_PING = { ms: 1200, distance: 120 };

/**
 * The controls of a touch screen: where they are and how they react to fingers. It gives no orders itself but
 * reports the player's commands to its host. It also works without a page; `CanvasTouchHud` adds the drawing.
 * Screen positions are layout pixels, and times come from its own clock.
 */
export class TouchHud {
  readonly now: () => number;
  callbacks: TouchHudCallbacks;
  /** The state of the last frame. Finger input uses it until the next frame. */
  lastHudState: TouchHudSnapshot | null = null;
  mapGeometry: MapLayout | null = null;
  /** Null if the viewer sees everything. */
  fogGrid: FogGrid | null = null;
  cameraYawRad = 0;

  // The inputs of the layout, and the layout itself.
  width: number;
  height: number;
  safeInsets: SafeInsets;
  practiceMenuLeft: number | undefined;
  layoutProfile: HudLayoutProfile;
  displayConfig: HudDisplayConfig;
  sceneCapabilities: TouchHudCapabilities;
  localSpells = DEFAULT_LOCAL_SPELLS;
  minimapExpanded = false;
  signalsCollapsed = false;
  layout: TouchLayout;
  /** The enemies to whom the places for portraits beside the skills belong. */
  readonly orbPlaces: number[] = [];

  // Fingers
  readonly activePointers = new Map<number, Gesture>();
  readonly joystick = new Joystick(this);
  /** In the order in which they were pressed. */
  readonly attackPointers = new Map<number, AttackButtonMode>();
  activeWheel: ActiveWheelState | null = null;
  aimHoveredAvatarId: number | null = null;
  pingDrag: PingDrag | null = null;
  minimapPointerId: number | null = null;
  /** What the buttons for items stood for when one of them was pressed, by control. */
  bagAtPress: { items: ReadonlyMap<string, BagItemRef | null>; untilMs: number } | null = null;
  /** What quick-buy offered when something was bought there. */
  offersAtPurchase: { itemIds: readonly string[]; untilMs: number } | null = null;

  // Things that are shown for a limited time
  attackTapPulse: { mode: AttackButtonMode; atMs: number } | null = null;
  avatarTapPulse: { entityId: number; untilMs: number } | null = null;
  flashSlot: { slot: number; tone: SlotFlashTone; expireMs: number } | null = null;
  readonly minimapPings: HudMinimapPing[] = [];
  praiseHighlightName = '';
  praiseHighlightUntilMs = 0;
  praiseBurstUntilMs = 0;
  private toast: HudToast | null = null;

  voiceSpeakerMuted = false;
  voiceMicMuted = true;
  shopOpen = false;

  constructor(options: TouchHudOptions = {}) {
    this.now = options.now ?? Date.now;
    this.callbacks = options.callbacks ?? {};
    this.width = Math.max(MIN_WIDTH, options.width ?? REFERENCE_SCREEN.width);
    this.height = Math.max(MIN_HEIGHT, options.height ?? REFERENCE_SCREEN.height);
    this.safeInsets = options.safeInsets ?? { top: 0, right: 0, bottom: 0, left: 0 };
    this.practiceMenuLeft = options.practiceMenuLeft;
    this.layoutProfile = options.layoutProfile ?? createHudLayoutProfile('mobile');
    this.displayConfig = withChanges(DEFAULT_HUD_DISPLAY_CONFIG, options.displayConfig);
    const isPractice = options.practiceMenuLeft !== undefined;
    this.sceneCapabilities = withChanges(defaultCapabilities(isPractice), options.sceneCapabilities);
    this.setJoystickConfig(options.joystickMode ?? 'floating', options.joystickFollow);
    this.layout = computeTouchLayout(this);
    this.syncBagWardPosition();
  }

  /** Stores the state and size of the frame to show. A size of 0 keeps the current one. */
  takeFrame(snapshot: TouchHudSnapshot, width = 0, height = 0): void {
    const wasDead = isLocalHeroDead(this.lastHudState);
    this.lastHudState = snapshot;
    const newWidth = Math.max(MIN_WIDTH, width > 0 ? width : this.width);
    const newHeight = Math.max(MIN_HEIGHT, height > 0 ? height : this.height);
    if (Math.abs(newWidth - this.width) > 0.5 || Math.abs(newHeight - this.height) > 0.5)
      this.resize(newWidth, newHeight);
    this.syncBagWardPosition();
    const isDead = isLocalHeroDead(snapshot);
    if (this.activeWheel && isDead) this.handlePointerCancel(this.activeWheel.pointerId);
    if (wasDead && !isDead) this.returnJoystick();
  }

  // ---------------------------------------------------------------- pointers

  /**
   * Returns whether the HUD handles the pointer. If so, it belongs to one gesture until it is lifted or
   * cancelled.
   */
  handlePointerDown(pointerId: number, x: number, y: number, nowMs = this.now()): boolean {
    // If a pointer goes down twice, its release was lost.
    this.handlePointerCancel(pointerId);
    if (this.activePointers.size >= MAX_POINTERS) return false;
    const gesture = beginGesture(this, { pointerId, x, y, nowMs });
    if (gesture) this.activePointers.set(pointerId, gesture);
    return gesture !== null;
  }

  /** A thumb that moved the camera from the joystick's corner while the hero was dead steers from now on. */
  private returnJoystick(): void {
    for (const [pointerId, { at }] of this.activePointers) {
      if (!at || !this.joystick.wouldTake(at)) continue;
      this.handlePointerCancel(pointerId);
      const start = this.joystick.wouldTake(at.start) ? at.start : at;
      this.activePointers.set(pointerId, this.joystick.take(at, start));
    }
  }

  handlePointerMove(pointerId: number, x: number, y: number): boolean {
    const gesture = this.activePointers.get(pointerId);
    gesture?.move?.(x, y);
    return gesture !== undefined;
  }

  handlePointerUp(pointerId: number, x: number, y: number, nowMs = this.now()): boolean {
    return this.endGesture(pointerId, { x, y, nowMs });
  }

  /** Ends the pointer's gesture without any effect. */
  handlePointerCancel(pointerId: number): void {
    this.endGesture(pointerId);
  }

  /** Cancels all gestures, for example when the page is hidden or the phone is rotated. */
  resetAllPointers(): void {
    for (const pointerId of this.activePointers.keys()) this.endGesture(pointerId);
  }

  private endGesture(pointerId: number, release?: Vec2 & { nowMs: number }): boolean {
    const gesture = this.activePointers.get(pointerId);
    this.activePointers.delete(pointerId);
    gesture?.end?.(release);
    return gesture !== undefined;
  }

  // ---------------------------------------------------------------- settings

  resize(
    width: number,
    height: number,
    safeInsets = this.safeInsets,
    practiceMenuLeft = this.practiceMenuLeft,
  ): void {
    this.width = Math.max(MIN_WIDTH, Math.round(width));
    this.height = Math.max(MIN_HEIGHT, Math.round(height));
    this.safeInsets = safeInsets;
    this.practiceMenuLeft = practiceMenuLeft;
    this.recomputeLayout();
  }

  setLayoutProfile(profile: HudLayoutProfile): void {
    this.layoutProfile = profile;
    this.recomputeLayout();
  }

  setSceneCapabilities(changes: Partial<TouchHudCapabilities>): void {
    this.sceneCapabilities = withChanges(this.sceneCapabilities, changes);
    this.recomputeLayout();
  }

  setDisplayConfig(changes: Partial<HudDisplayConfig>): void {
    const config = withChanges(this.displayConfig, changes);
    config.wheelEdgeMargin = clampEdgeMargin(config.wheelEdgeMargin);
    config.skillEdgeMargin = clampEdgeMargin(config.skillEdgeMargin);
    config.aimSensitivity = clampAimSensitivity(config.aimSensitivity);
    this.displayConfig = config;
    this.recomputeLayout();
  }

  setLocalSpells([first, second]: readonly string[]): void {
    this.localSpells = [first || DEFAULT_LOCAL_SPELLS[0], second || DEFAULT_LOCAL_SPELLS[1]];
    this.recomputeLayout();
  }

  setCallbacks(callbacks: TouchHudCallbacks): void {
    this.callbacks = callbacks;
  }

  setJoystickConfig(mode: JoystickMode, follow = false): void {
    this.joystick.mode = mode;
    this.joystick.follows = follow;
  }

  setCameraYaw(radians: number): void {
    this.cameraYawRad = radians;
  }

  setMapGeometry(map: MapLayout): void {
    this.mapGeometry = map;
  }

  setFogGrid(fog: FogGrid | null): void {
    this.fogGrid = fog;
  }

  setShopDrawerOpen(isOpen: boolean): void {
    this.shopOpen = isOpen;
  }

  setVoiceState(speakerMuted: boolean, micMuted: boolean): void {
    this.voiceSpeakerMuted = speakerMuted;
    this.voiceMicMuted = micMuted;
  }

  // ---------------------------------------------------------------- news

  /** Shows a message that replaces the previous one. If a slot is given, its button flashes. */
  showToast(
    message: string,
    tone: HudToast['tone'] = 'warn',
    durationMs = 2200,
    slot?: number,
    slotTone?: SlotFlashTone,
  ): void {
    const nowMs = this.now();
    this.toast = { message, tone, expireMs: nowMs + durationMs };
    if (slot === undefined) return;
    this.flashSlot = {
      slot,
      tone: slotTone ?? (tone === 'error' ? 'mana' : 'warn'),
      expireMs: nowMs + SLOT_FLASH_MS,
    };
  }

  getActiveToast(nowMs = this.now()): HudToast | null {
    return this.toast && nowMs < this.toast.expireMs ? this.toast : null;
  }

  pushMinimapPing(coreX: number, coreY: number, pingType: number, nowMs = this.now()): void {
    const isKnown = this.minimapPings.some(
      (ping) =>
        ping.pingType === pingType &&
        nowMs - ping.createdAtMs < SAME_PING.ms &&
        Math.hypot(ping.coreX - coreX, ping.coreY - coreY) < SAME_PING.distance,
    );
    if (isKnown) return;
    this.minimapPings.push({ coreX, coreY, pingType, createdAtMs: nowMs });
    if (this.minimapPings.length > MAX_PINGS) this.minimapPings.shift();
  }

  /** Shows the praise button for a while after a teammate did well. */
  notifyTeammateHighlight(name = '', nowMs = this.now()): void {
    this.praiseHighlightName = name;
    this.praiseHighlightUntilMs = nowMs + PRAISE_OFFER_MS;
  }

  isPraiseVisible(nowMs = this.now()): boolean {
    return nowMs < this.praiseHighlightUntilMs || nowMs < this.praiseBurstUntilMs;
  }

  // ---------------------------------------------------------------- where things are

  recomputeLayout(): void {
    this.layout = computeTouchLayout(this);
    this.syncBagWardPosition();
  }

  /** The ward button moves to the potion's position while the bag holds none. */
  private syncBagWardPosition(): void {
    const { bagWard } = this.layout;
    if (!bagWard || areBagButtonsKept(this)) return;
    const hasPotion = potionsIn(this.lastHudState?.self).length > 0;
    const { x, y } = hasPotion ? bagWard.withPotion : bagWard.alone;
    Object.assign(bagWard.circle, { cx: x, cy: y });
  }

  /** The portraits, the target panel and the recommended items for the last frame. */
  buildDynamicRects(): HudControlRect[] {
    return this.lastHudState ? layOutDynamicRects(this, this.lastHudState) : [];
  }

  getAvatarLockOrbs(snapshot = this.lastHudState): AvatarLockOrb[] {
    return snapshot ? layOutAvatarLockOrbs(this, snapshot) : [];
  }

  computeTargetBannerLayout(snapshot = this.lastHudState): TargetBannerLayout | null {
    return snapshot && layOutTargetBanner(this, snapshot);
  }

  getScoreboardBounds(): Box | undefined {
    const { rects, scoreboardRect } = this.layout;
    return rects.some(({ id }) => id === 'scoreboardBtn') ? scoreboardRect : undefined;
  }

  /** The centre of a control that stays in place during a match. */
  getControlCenter(id: string): Vec2 | null {
    const circle = this.layout.circles.find((one) => one.id === id);
    if (circle) return { x: circle.cx, y: circle.cy };
    const rect = this.layout.rects.find((one) => one.id === id);
    return rect ? centerOf(rect) : null;
  }

  getInteractiveHitTargets(): HudHitTarget[] {
    return hitTargetsOf(this.layout);
  }

  getJoystickState(): Readonly<HudJoystickState> {
    return this.joystick;
  }
}
