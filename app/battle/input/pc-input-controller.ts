/*
 * Holds the input state that the battle view's helpers share, such as armed modes, the hovered
 * unit, open screens and the key map. The helpers for orders, mouse, touch, aiming and free camera
 * receive the controller itself. Control enters through the page listeners, a callback after each
 * rendered frame and the HUD's calls. Changes to modes or hover then refresh the range ring or the
 * cursor. Disabling, disposing or opening a blocking screen drops held input, and disposal is
 * final.
 */
import { Aiming } from '#app/battle/input/aiming';
import { canArmCastSlot, tacticalScopeOf } from '#app/battle/input/cast-slots';
import { chooseCursor } from '#app/battle/input/cursor-choice';
import { type CursorKind, CursorManager } from '#app/battle/input/cursor-set';
import { FreeCameraKeys } from '#app/battle/input/free-camera-keys';
import type { InputUiState, PcInputCallbacks, PcInputOptions } from '#app/battle/input/input-records';
import { MouseGestures } from '#app/battle/input/mouse-gestures';
import { listenToPage, lockSkillKeys } from '#app/battle/input/page-listeners';
import { SpectatorTouch } from '#app/battle/input/spectator-touch';
import { type PickOptions, pickUnitNearCore } from '#app/battle/input/unit-pick';
import { clampCorePoint, ViewPointer } from '#app/battle/input/view-pointer';
import { WorldOrders } from '#app/battle/input/world-orders';
import type { ClientSettings } from '#app/settings/client-settings';
import type { GameClient } from '#client/game-client/game-client';
import { tellPlayer } from '#client/game-client/player-messages';
import { isLockedTeleport, TELEPORT_LOCKED } from '#client/targeting/spell-control-specs';
import { clamp } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import { DEFAULT_SPELLS } from '#core/model/spells';
import { FIRST_ITEM_SLOT, FIRST_SPELL_SLOT } from '#core/model/unit-command';
import { type FullKeybindMap, type KeybindMap, resolveKeybinds } from '#shared/input/keybinds';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { CastTargetKind, PingType, WireCommandType } from '#shared/wire/wire-enums';

/**
 * Limits the unit search that runs after rendering. At 144 frames per second a frame lasts about
 * 6.9 ms, so roughly one frame in eight searches.
 */
const FRAME_HOVER_INTERVAL_MS = 50;
/** The free camera moves faster when it is farther away. */
const PAN = { perSensitivity: 1.4, usualDistanceM: 19, leastScale: 0.22, mostScale: 18 };

/**
 * Converts mouse and keyboard input in the battle view into orders, camera movements and selections. Draws
 * nothing itself. Each battle view has one.
 */
export class PcInputController {
  readonly engine: GameClient;
  readonly element: HTMLElement;
  readonly callbacks: PcInputCallbacks;
  settings: ClientSettings;
  keys: FullKeybindMap;
  /**
   * Indexed from zero, so a slot number must have FIRST_SPELL_SLOT subtracted before it is looked
   * up here.
   */
  localSpells: readonly string[];
  /**
   * Changed in place and never replaced. setUiState walks the keys of this object, so a flag
   * without a starting value here could not be updated.
   */
  readonly ui: InputUiState = {
    chatFocused: false,
    shopOpen: false,
    skillDetailsOpen: false,
    doctrineOpen: false,
    menuOpen: false,
    modalOpen: false,
    isSpectate: false,
  };

  readonly pointer: ViewPointer;
  /**
   * These helpers are built before the constructor body runs, when engine, settings, pointer and
   * cursor are still unset. Their own constructors may keep the controller but must not read those
   * fields.
   */
  readonly orders = new WorldOrders(this);
  readonly mouse = new MouseGestures(this);
  readonly touches = new SpectatorTouch(this);
  readonly aiming = new Aiming(this);
  readonly freeKeys = new FreeCameraKeys(this);
  private readonly cursor: CursorManager;

  /**
   * A small copy rather than the unit itself. The id detects a change of target, and the kind
   * decides whether champions-only mode may keep it.
   */
  hoveredUnit: Pick<InterpolatedUnit, 'id' | 'kind' | 'team'> | undefined;
  attackMoveArmed = false;
  championsOnly = false;
  pingModeArmed = false;
  rangePreviewHeld = false;
  enabled = true;
  private disposed = false;
  /**
   * Minus infinity lets the very first search pass the interval test.
   */
  private lastHoverMs = -Infinity;
  private minimapPressedMs = -Infinity;
  private readonly listeners = new AbortController();
  private readonly stopFollowingFrames: () => void;

  constructor(options: PcInputOptions) {
    const { engine, element, settings, keybinds, localSpells, isSpectate, callbacks } = options;
    this.engine = engine;
    this.element = element;
    this.callbacks = callbacks ?? {};
    this.settings = settings;
    this.keys = resolveKeybinds(keybinds);
    this.localSpells = localSpells ?? DEFAULT_SPELLS;
    this.ui.isSpectate = isSpectate ?? false;
    this.pointer = new ViewPointer(engine, element, options.isVirtualLandscapeActive);
    this.cursor = new CursorManager(element);
    this.cursor.setCursor('default');
    // Comes after settings, keys, pointer and cursor are assigned, because the listeners get the
    // controller and may use them. Aborting the signal in dispose ends them together.
    listenToPage(this, this.listeners.signal);
    this.stopFollowingFrames = engine.registerPostRenderListener(() => this.afterFrame());
    void lockSkillKeys(true);
  }

  // ---------------------------------------------------------------- setup and end

  setEnabled(enabled: boolean): void {
    this.enabled = enabled;
    // The disposed check keeps a late call from taking the key lock again after dispose has given
    // it up.
    void lockSkillKeys(enabled && !this.disposed);
    if (enabled) this.refreshCursor();
    else {
      // The enabled flag is already false, so the refreshCursor call inside releaseAll has no
      // effect and the reset below decides the final cursor.
      this.releaseAll();
      this.cursor.reset();
    }
  }

  /** Some keys and mouse buttons depend on which screens are open. */
  setUiState(state: Partial<InputUiState>): void {
    // Merges a partial state: false is applied, while a missing or undefined flag keeps its value.
    // Passing only shopOpen: false closes the shop and leaves chatFocused as it was.
    for (const key of Object.keys(this.ui) as (keyof InputUiState)[])
      this.ui[key] = state[key] ?? this.ui[key];
    this.refreshCursor();
    // Only the shop and modal screens go past this point. Unlike releaseAll, the steps below leave
    // ping mode, champions-only mode and the hovered unit alone.
    if (!this.isUiBlockingWorld()) return;
    this.mouse.letGo();
    this.aiming.clear();
    this.setAttackMoveArmed(false);
    this.engine.camera.setTempCenterHeld(false);
    this.pointer.releaseCamera();
    this.freeKeys.letGo();
  }

  updateSettings(settings: ClientSettings, keybinds: KeybindMap, localSpells?: readonly string[]): void {
    this.settings = settings;
    this.keys = resolveKeybinds(keybinds);
    if (localSpells) {
      this.localSpells = localSpells;
      // The slot may now hold a different spell, so aiming begun for the old one must end. Aiming
      // with a skill or item continues.
      if (isSpellSlot(this.aiming.current?.slot)) this.aiming.clear();
      if (isSpellSlot(this.aiming.hoveredSkillSlot)) this.aiming.refreshRangeRing();
    }
    this.engine.camera.setEdgePanEnabled(settings.edgePanEnabled);
  }

  dispose(): void {
    if (this.disposed) return;
    // Must run before the cursor reset below, since releaseAll can still set a cursor while the
    // disposed flag is false.
    this.releaseAll();
    this.disposed = true;
    void lockSkillKeys(false);
    this.stopFollowingFrames();
    this.cursor.reset();
    this.listeners.abort();
  }

  /** Treats all keys and buttons as released. */
  releaseAll(): void {
    const { mouse, engine, callbacks } = this;
    mouse.letGo();
    this.touches.letGo();
    this.setChampionsOnly(false);
    // Cleared directly instead of through hoverUnit, which would not tell the engine anything if
    // no unit was hovered.
    this.hoveredUnit = undefined;
    engine.units.setHoveredUnitId(null);
    this.rangePreviewHeld = false;
    this.pingModeArmed = false;
    this.setAttackMoveArmed(false);
    this.aiming.clear();
    mouse.closeWheel();
    callbacks.onScoreboardChange?.(false);
    engine.camera.setTempCenterHeld(false);
    engine.camera.setAllyFocusSlot(null);
    this.pointer.releaseCamera();
    this.freeKeys.letGo();
    // Range preview and ping mode were cleared as plain fields, and the setters above return early
    // when nothing changes, so ring and cursor are refreshed here in any case.
    this.aiming.refreshRangeRing();
    this.refreshCursor();
  }

  // ---------------------------------------------------------------- state

  /** Time of the battle view's clock in milliseconds. */
  now(): number {
    return this.engine.platform.now();
  }

  isUiBlockingWorld(): boolean {
    return this.ui.shopOpen || this.ui.modalOpen;
  }

  isFreeCamera(): boolean {
    return this.engine.camera.getMode() === 'free';
  }

  isWatching(): boolean {
    return this.ui.isSpectate || this.isFreeCamera();
  }

  getCursorKind(): CursorKind | undefined {
    return this.cursor.getCurrent();
  }

  isChampionsOnlyActive(): boolean {
    return this.championsOnly;
  }

  isAttackMoveArmed(): boolean {
    return this.attackMoveArmed;
  }

  isPingModeArmed(): boolean {
    return this.pingModeArmed;
  }

  getAimingSlot(): number | undefined {
    return this.aiming.current?.slot;
  }

  setAttackMoveArmed(armed: boolean): void {
    // Stops repeated calls from notifying the HUD again. The new value is stored before the
    // callback, so code that reads it back there sees the current state.
    if (armed === this.attackMoveArmed) return;
    this.attackMoveArmed = armed;
    this.callbacks.onAttackMoveChange?.(armed);
    this.aiming.refreshRangeRing();
    this.refreshCursor();
  }

  setChampionsOnly(on: boolean): void {
    if (on === this.championsOnly) return;
    this.championsOnly = on;
    // Drops a hovered unit that is not a hero at once, without waiting for the next search.
    if (on && this.hoveredUnit?.kind !== 'hero') this.hoverUnit(undefined);
    this.callbacks.onChampionsOnlyChange?.(on);
    this.refreshCursor();
  }

  canArmCastSlot(slot: number): boolean {
    return canArmCastSlot(slot, this.aiming.owner);
  }

  /** Whether the slot holds a Teleport that is still locked. The player then reads when it unlocks. */
  refusesTeleport(slot: number): boolean {
    const { engine, localSpells } = this;
    const snapshot = engine.getHudSnapshot();
    // Without a snapshot the lock cannot be judged, so the slot is not refused.
    if (!snapshot || !isLockedTeleport(localSpells[slot - FIRST_SPELL_SLOT], snapshot)) return false;
    tellPlayer(engine, TELEPORT_LOCKED, { tone: 'warn', durationMs: 2200 });
    return true;
  }

  // ---------------------------------------------------------------- units under the pointer

  pick(point: Vec2, options: PickOptions): InterpolatedUnit | undefined {
    const { championsOnly } = this;
    return pickUnitNearCore(this.engine, this.pointer, point, { championsOnly, ...options });
  }

  pickAtPointer(options: PickOptions): InterpolatedUnit | undefined {
    const point = this.pointer.targetPoint();
    return point ? this.pick(point, options) : undefined;
  }

  /** Searches for the unit below the pointer, at most once per interval. Returns whether it searched. */
  hover(intervalMs: number): boolean {
    if (this.isUiBlockingWorld() || this.mouse.overUi) {
      this.hoverUnit(undefined);
      return false;
    }
    // With an interval of 50 and a last search at 1000 ms, a call at 1030 is skipped and one at
    // 1050 searches.
    if (this.now() - this.lastHoverMs < intervalMs) return false;
    this.lastHoverMs = this.now();
    const { hoveredUnit, championsOnly: heroesOnly } = this;
    this.hoverUnit(
      this.pickAtPointer({ filter: 'any', preferredUnitId: hoveredUnit?.id, heroesOnly, excludeSelf: true }),
    );
    return true;
  }

  private hoverUnit(unit: InterpolatedUnit | undefined): void {
    const hasChanged = unit?.id !== this.hoveredUnit?.id;
    // Replaced even when the id is the same, so kind and team stay current. The engine and cursor
    // are updated only for a different id.
    this.hoveredUnit = unit && { id: unit.id, kind: unit.kind, team: unit.team };
    if (!hasChanged) return;
    this.engine.units.setHoveredUnitId(unit?.id ?? null);
    this.refreshCursor();
  }

  private afterFrame(): void {
    // Aiming ticks even while input is disabled; hovering does not. The indicator is updated here
    // only after a search really ran.
    this.aiming.tick();
    if (this.enabled && this.hover(FRAME_HOVER_INTERVAL_MS)) this.aiming.updateIndicator();
  }

  select(id: number | undefined): void {
    this.engine.selectUnit(id ?? null);
    this.callbacks.onSelectTarget?.(id);
  }

  refreshCursor(): void {
    if (this.enabled && !this.disposed) this.cursor.setCursor(chooseCursor(this));
  }

  // ---------------------------------------------------------------- camera

  /** Moves the camera so that the ground follows the pointer. */
  panCamera(dx: number, dy: number, baseSpeed: number): void {
    const { camera } = this.engine;
    const isFree = this.isFreeCamera();
    if (isFree) this.engine.notifyManualCameraInput();
    // At 38 m the scale is 2 and at 19 m it is 1. The limits take effect below about 4.2 m and
    // above 342 m.
    const scale = isFree
      ? clamp(camera.getDistanceMeters() / PAN.usualDistanceM, PAN.leastScale, PAN.mostScale)
      : 1;
    const speed = (baseSpeed + this.settings.cameraSensitivity * PAN.perSensitivity) * scale;
    const yaw = (camera.getYawDeg() * Math.PI) / 180;
    // The drag is turned by the camera's yaw. A drag of (10, 4) shifts the focus by (-10, 4) times
    // the speed at yaw 0, and by (-4, -10) at 90 degrees.
    const { x, y } = camera.getFocusCore();
    camera.jumpToCore(
      x + (-dx * Math.cos(yaw) - dy * Math.sin(yaw)) * speed,
      y + (-dx * Math.sin(yaw) + dy * Math.cos(yaw)) * speed,
    );
  }

  // ---------------------------------------------------------------- input from the HUD

  /** Handles a press on the minimap. Returns whether it should move the camera. */
  handleMinimapLeftAction(x: number, y: number, dragStart: boolean): 'consumed' | 'camera' {
    const point = clampCorePoint({ x, y });
    const { aiming, engine } = this;
    // The order sets the priority: ping, then attack-move, then aiming. The camera gets the press
    // only if none of them is active.
    if (this.pingModeArmed) {
      this.pingModeArmed = false;
      this.refreshCursor();
      this.orders.ping(PingType.Normal, point);
      return 'consumed';
    }
    if (this.attackMoveArmed) {
      this.orders.attackMove(point, false);
      this.setAttackMoveArmed(false);
      return 'consumed';
    }
    if (aiming.current) {
      aiming.pressMinimap(point);
      return 'consumed';
    }
    if (this.isWatching()) engine.notifyManualCameraInput();
    // Start of the press, from which handleMinimapLeftEnd computes its length: pressed at 2000 and
    // released at 2150 gives 150 ms.
    this.minimapPressedMs = this.now();
    if (dragStart) engine.camera.beginMinimapDrag(point.x, point.y);
    else engine.camera.jumpToCore(point.x, point.y);
    return 'camera';
  }

  handleMinimapLeftEnd(): void {
    this.engine.camera.endMinimapDrag(this.now() - this.minimapPressedMs);
  }

  handleMinimapRightClick(x: number, y: number, shift: boolean): void {
    if (this.ui.isSpectate) return;
    this.aiming.clear();
    this.setAttackMoveArmed(false);
    this.orders.move(clampCorePoint({ x, y }), shift);
  }

  handleMinimapPing(x: number, y: number, pingType: number): void {
    this.orders.ping(pingType, clampCorePoint({ x, y }));
  }

  /** Handles a click on the button of a skill, spell or item. */
  triggerSkillFromHud(slot: number): void {
    const { aiming } = this;
    if (!this.enabled || this.ui.isSpectate || this.isUiBlockingWorld()) return;
    const scope = tacticalScopeOf(slot, aiming.owner);
    // Clicking the same slot again closes its scope. This is tested before canArmCastSlot, so
    // closing works even when the slot can no longer be armed.
    if (scope && aiming.current?.mode === 'sniperScope' && aiming.current.slot === slot) {
      aiming.clear();
      return;
    }
    // The teleport check comes second because it shows the player a message, which should not
    // appear for a slot that cannot be armed anyway.
    if (!this.canArmCastSlot(slot) || this.refusesTeleport(slot)) return;
    const { targetType } = aiming.specOf(slot);
    if (scope) aiming.openScope(slot, scope);
    else if (targetType === 'none' || targetType === 'self') {
      // Skills without a target, or aimed at the caster, are cast on the click itself, after any
      // other aiming has ended. The rest are armed and wait for a target.
      aiming.clear();
      aiming.cast(slot, { kind: CastTargetKind.Self }, 0);
    } else aiming.arm(slot, 'normal');
  }

  triggerLevelUpFromHud(slot: number): void {
    // Only slots below FIRST_SPELL_SLOT can be levelled, which leaves out spells and items.
    if (!this.enabled || this.ui.isSpectate || slot < 0 || slot >= FIRST_SPELL_SLOT) return;
    this.engine.sendCommand({ type: WireCommandType.LevelUp, slot });
  }

  setHoveredSkillSlot(slot: number | undefined): void {
    this.aiming.hoveredSkillSlot = slot;
    this.aiming.refreshRangeRing();
  }
}

function isSpellSlot(slot: number | undefined): boolean {
  // Includes FIRST_SPELL_SLOT but not FIRST_ITEM_SLOT. Undefined gives false, so callers can pass
  // the slot of an aim that may not exist.
  return slot !== undefined && slot >= FIRST_SPELL_SLOT && slot < FIRST_ITEM_SLOT;
}
