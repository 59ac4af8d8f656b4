/*
 * Takes the browser's events and spreads them over helpers for gestures, keys, aiming, orders and
 * the cursor, which share the state kept here: open screens, the hovered unit and the armed modes.
 * Each rendered frame also ticks the scope and refreshes hover and indicator. Presses count only
 * while input is enabled, but releases are always heard, so nothing stays held. Losing focus,
 * being disabled and disposal all end in one common reset. The owner has to call `dispose`, which
 * removes the listeners.
 */
import { Aiming } from '#app/battle-input/aiming';
import { canArmCastSlot, tacticalScopeOf } from '#app/battle-input/cast-slots';
import { type CursorKind, CursorManager, edgePanCursorKind } from '#app/battle-input/cursor-set';
import { FreeCameraKeys } from '#app/battle-input/free-camera-keys';
import type { InputUiState, PcInputCallbacks, PcInputOptions } from '#app/battle-input/input-records';
import { pressKey, releaseKey } from '#app/battle-input/key-press';
import { MouseGestures } from '#app/battle-input/mouse-gestures';
import { SpectatorTouch } from '#app/battle-input/spectator-touch';
import { type PickOptions, pickUnitNearCore } from '#app/battle-input/unit-pick';
import { clampCoreCoord, ViewPointer } from '#app/battle-input/view-pointer';
import { WorldOrders } from '#app/battle-input/world-orders';
import type { ClientSettings } from '#app/settings/client-settings';
import type { GameClient } from '#client/game-client/game-client';
import type { Vec2 } from '#core/model/basics';
import { type FullKeybindMap, type KeybindMap, resolveKeybinds } from '#shared/input/keybinds';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { CastTargetKind, PingType, WireCommandType } from '#shared/wire/wire-enums';

/**
 * At most 20 picks a second come from the frame loop.
 */
const FRAME_HOVER_INTERVAL_MS = 50;
const LOCKED_KEYS = ['KeyQ', 'KeyW', 'KeyE', 'KeyR'];
const DEFAULT_SPELLS = ['s_ignite', 's_flash'];

/**
 * The player's hands at a desktop: mouse and keyboard in the battle view become orders, camera moves and selections.
 * It draws nothing itself. One belongs to each battle view.
 */
export class PcInputController {
  readonly engine: GameClient;
  readonly element: HTMLElement;
  readonly callbacks: PcInputCallbacks;
  settings: ClientSettings;
  keys: FullKeybindMap;
  localSpells: readonly string[];
  readonly ui: InputUiState = {
    chatFocused: false,
    shopOpen: false,
    skillDetailsOpen: false,
    modalOpen: false,
    isSpectate: false,
  };

  readonly pointer: ViewPointer;
  /**
   * These helpers are created before the constructor body runs, when `engine` and `element` are
   * still unset. Their constructors may keep the controller but not use it yet. `pointer` and
   * `cursor` need both values and are therefore created in the body.
   */
  readonly orders = new WorldOrders(this);
  readonly mouse = new MouseGestures(this);
  readonly touches = new SpectatorTouch(this);
  readonly aiming = new Aiming(this);
  readonly freeKeys = new FreeCameraKeys(this);
  private readonly cursor: CursorManager;

  /**
   * A copy of the unit, as old as the last hover check.
   */
  hoveredUnit: InterpolatedUnit | undefined;
  attackMoveArmed = false;
  championsOnly = false;
  pingModeArmed = false;
  rangePreviewHeld = false;
  private enabled = true;
  private disposed = false;
  /**
   * Shared by pointer moves and frames, so a check from either side delays the next one.
   */
  private lastHoverMs = 0;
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
    this.pointer = new ViewPointer(engine, element);
    this.cursor = new CursorManager(element);
    this.cursor.setCursor('default');
    // Needs `pointer`, whose methods are handed over as listeners.
    this.listen();
    this.stopFollowingFrames = engine.registerPostRenderListener(() => this.afterFrame());
    this.syncKeyboardLock();
  }

  // ---------------------------------------------------------------- life

  setEnabled(enabled: boolean): void {
    // Set before the reset, so that `refreshCursor` does nothing during it and `cursor.reset` has
    // the last word.
    this.enabled = enabled;
    this.syncKeyboardLock();
    if (enabled) this.refreshCursor();
    else {
      this.letEverythingGo();
      this.cursor.reset();
    }
  }

  /** What screens are open decides what the keys and the mouse mean. */
  setUiState(state: Partial<InputUiState>): void {
    Object.assign(this.ui, state);
    // Only the shop and a modal window take the world away. Chat and skill details are merely
    // recorded, and whatever is held goes on.
    if (!this.isUiBlockingWorld()) return;
    this.mouse.letGo();
    this.aiming.clear();
    this.setAttackMoveArmed(false);
    this.engine.camera.setTempCenterHeld(false);
    this.pointer.centre();
    this.freeKeys.letGo();
  }

  /**
   * Without `localSpells` the present spells stay.
   */
  updateSettings(settings: ClientSettings, keybinds: KeybindMap, localSpells?: readonly string[]): void {
    this.settings = settings;
    this.keys = resolveKeybinds(keybinds);
    if (localSpells) {
      this.localSpells = localSpells;
      // The aim was started for a spell that may no longer be in this slot.
      if (isSpellSlot(this.aiming.current?.slot)) this.aiming.clear();
      if (isSpellSlot(this.aiming.hoveredSkillSlot)) this.aiming.refreshRangeRing();
    }
    this.engine.camera.setEdgePanEnabled(settings.edgePanEnabled);
  }

  /**
   * A second call does nothing. Held input is let go first, since `refreshCursor` is silent once
   * `disposed` is set; the keyboard lock is settled afterwards, because the flag is what makes it
   * unlock.
   */
  dispose(): void {
    if (this.disposed) return;
    this.letEverythingGo();
    this.disposed = true;
    this.syncKeyboardLock();
    this.stopFollowingFrames();
    this.cursor.reset();
    this.listeners.abort();
  }

  private listen(): void {
    const { signal } = this.listeners;
    const { element, mouse } = this;
    // Wraps a handler so that it checks `enabled` at the time of the event. Disabling therefore
    // needs no removal of listeners.
    const whenEnabled =
      <E extends Event>(action: (event: E) => void) =>
      (event: E): void => {
        if (this.enabled) action(event);
      };
    // Holds even while input is disabled: the right button belongs to the game here.
    element.addEventListener('contextmenu', (event) => event.preventDefault(), { signal });
    element.addEventListener(
      'pointerdown',
      whenEnabled((event: PointerEvent) => mouse.press(event)),
      { signal },
    );
    // A passive listener could not stop the page from scrolling.
    element.addEventListener(
      'wheel',
      whenEnabled((event: WheelEvent) => mouse.turnWheel(event)),
      {
        signal,
        passive: false,
      },
    );
    // Listens on the window, so a drag goes on when the pointer leaves the element.
    window.addEventListener(
      'pointermove',
      whenEnabled((event: PointerEvent) => mouse.move(event)),
      { signal },
    );
    // Not tied to `enabled`: a button that went down earlier must be able to come up.
    for (const type of ['pointerup', 'pointercancel'] as const) {
      window.addEventListener(type, (event) => mouse.release(event), { signal });
    }
    window.addEventListener(
      'keydown',
      whenEnabled((event: KeyboardEvent) => pressKey(this, event)),
      { signal },
    );
    window.addEventListener('keyup', (event) => releaseKey(this, event.code), { signal });
    // Key and button releases go to another window after a loss of focus, so everything is let go
    // at once.
    window.addEventListener('blur', () => this.letEverythingGo(), { signal });
    window.addEventListener('resize', this.pointer.forgetRect, { signal });
    // Scroll events of inner elements do not bubble, so they are caught on the way down.
    window.addEventListener('scroll', this.pointer.forgetRect, { signal, capture: true });
    document.addEventListener('visibilitychange', () => document.hidden && this.letEverythingGo(), {
      signal,
    });
    document.addEventListener('pointerleave', () => this.leavePage(), { signal });
    document.addEventListener('fullscreenchange', () => this.changeFullscreen(), { signal });
  }

  private leavePage(): void {
    this.pointer.centre();
    this.refreshCursor();
  }

  private changeFullscreen(): void {
    this.pointer.forgetRect();
    // The lock is wanted only in fullscreen, so entering and leaving both have to settle it again.
    this.syncKeyboardLock();
  }

  /** In fullscreen some browsers keep the letter keys for themselves otherwise. */
  private syncKeyboardLock(): void {
    const { keyboard } = navigator as Navigator & {
      keyboard?: { lock?(keys: string[]): Promise<void>; unlock?(): void };
    };
    // Worked out from the present state each time, so the method can be called after any change
    // without knowing what came before.
    const wanted = this.enabled && !this.disposed && document.fullscreenElement !== null;
    // Not every browser has this interface, and a refused lock is ignored: the game goes on
    // without it.
    if (wanted) keyboard?.lock?.(LOCKED_KEYS).catch(() => {});
    else keyboard?.unlock?.();
  }

  /** Nothing that was held counts any more. */
  private letEverythingGo(): void {
    const { mouse, engine, callbacks } = this;
    mouse.letGo();
    this.touches.letGo();
    this.setChampionsOnly(false);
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
    this.pointer.centre();
    this.freeKeys.letGo();
    // Called explicitly at the end, because the setters above refresh nothing when their flag was
    // already off.
    this.aiming.refreshRangeRing();
    this.refreshCursor();
  }

  // ---------------------------------------------------------------- state

  isUiBlockingWorld(): boolean {
    return this.ui.shopOpen || this.ui.modalOpen;
  }

  isFreeCamera(): boolean {
    return this.engine.camera.getMode() === 'free';
  }

  /**
   * True for spectators and for a player whose camera is free.
   */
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
    // Callers switch this off without asking first; the callback hears only real changes.
    if (armed === this.attackMoveArmed) return;
    this.attackMoveArmed = armed;
    this.callbacks.onAttackMoveChange?.(armed);
    this.aiming.refreshRangeRing();
    this.refreshCursor();
  }

  setChampionsOnly(on: boolean): void {
    if (on === this.championsOnly) return;
    this.championsOnly = on;
    // A minion or building under the pointer loses its highlight at once instead of at the next
    // hover check.
    if (on && this.hoveredUnit?.kind !== 'hero') this.hoverUnit(undefined);
    this.callbacks.onChampionsOnlyChange?.(on);
    this.refreshCursor();
  }

  canArmCastSlot(slot: number): boolean {
    return canArmCastSlot(slot, this.aiming.owner);
  }

  // ---------------------------------------------------------------- units under the pointer

  pick(point: Vec2, options: PickOptions): InterpolatedUnit | undefined {
    const { championsOnly } = this;
    // The options are spread last, so a value given there wins.
    return pickUnitNearCore(this.engine, this.pointer, point, { championsOnly, ...options });
  }

  hover(intervalMs: number): void {
    const now = performance.now();
    // Callers bring their own interval, but the time of the last check is common to all.
    if (now - this.lastHoverMs < intervalMs) return;
    if (this.isUiBlockingWorld() || this.mouse.overUi) {
      // Over the interface nothing is hovered. The time is not noted, so the first check back in
      // the world is not delayed by this one.
      this.hoverUnit(undefined);
      return;
    }
    this.lastHoverMs = now;
    const point = this.pointer.groundPoint();
    this.hoverUnit(
      point
        ? this.pick(point, {
            filter: 'any',
            preferredUnitId: this.hoveredUnit?.id,
            heroesOnly: this.championsOnly,
            excludeSelf: true,
          })
        : undefined,
    );
  }

  private hoverUnit(unit: InterpolatedUnit | undefined): void {
    // Compared by id, because the kept copy is never the same object. The copy is renewed even for
    // the same unit, while the engine and the cursor hear only of a change.
    const hasChanged = unit?.id !== this.hoveredUnit?.id;
    // Units are written anew by later frames: what is kept is a copy.
    this.hoveredUnit = unit && { ...unit };
    if (!hasChanged) return;
    this.engine.units.setHoveredUnitId(unit?.id ?? null);
    this.refreshCursor();
  }

  private afterFrame(): void {
    // Comes before the checks below, so the countdown of a scope goes on while the pointer is over
    // the interface.
    this.aiming.tickScope();
    if (!this.enabled || this.isUiBlockingWorld() || this.mouse.overUi) return;
    if (performance.now() - this.lastHoverMs < FRAME_HOVER_INTERVAL_MS) return;
    this.hover(FRAME_HOVER_INTERVAL_MS);
    // Redrawn without any mouse movement, since hero, camera and units move under a resting
    // pointer.
    this.aiming.updateIndicator();
  }

  select(id: number | undefined): void {
    this.engine.selectUnit(id ?? null);
    this.callbacks.onSelectTarget?.(id);
  }

  /** Spectators follow the hero that they click; a tap beside everything keeps what was selected. */
  selectAtPointer(keepsSelection = false): void {
    const point = this.pointer.groundPoint();
    const unit = point && this.pick(point, { filter: 'any', preferredUnitId: this.hoveredUnit?.id });
    // Otherwise a click beside everything clears the selection.
    if (!unit && keepsSelection) return;
    this.select(unit?.id);
    if (unit?.kind === 'hero' && this.isFreeCamera()) this.engine.focusSpectateHero(unit.id, false);
  }

  refreshCursor(): void {
    if (this.enabled && !this.disposed) this.cursor.setCursor(this.chooseCursor());
  }

  /**
   * The first match wins: open screens, then the interface, dragging, ping, aiming, attack move,
   * the screen edge, and last the unit under the pointer. A new state has to be placed by its
   * rank.
   */
  private chooseCursor(): CursorKind {
    const { camera, session } = this.engine;
    const { mouse, hoveredUnit, pointer } = this;
    if (this.isUiBlockingWorld()) return 'default';
    const isUnlocked = !camera.isEffectivelyLocked();
    // The edge cursor appears only where the edge really pans: in the `pc` camera mode, unlocked,
    // with the setting on.
    const pansAtEdge = camera.getMode() === 'pc' && isUnlocked && this.settings.edgePanEnabled;
    const edge = pansAtEdge ? edgePanCursorKind(pointer.nx, pointer.ny) : undefined;
    if (mouse.overUi) return edge ?? 'default';
    if ((mouse.middleDown && isUnlocked) || mouse.leftDragged) return 'pan_drag';
    if (this.pingModeArmed || mouse.wheel) return 'ping';
    if (this.aiming.current) return 'skill_aim';
    const isEnemy = hoveredUnit !== undefined && hoveredUnit.team !== session.getViewerTeam();
    if (this.attackMoveArmed) return isEnemy ? 'attack_move_enemy' : 'attack_move';
    if (edge) return edge;
    if (isEnemy) return 'hover_enemy';
    if (hoveredUnit && hoveredUnit.id !== session.getLocalHeroId()) return 'hover_ally';
    return this.championsOnly ? 'champ_only' : 'default';
  }

  // ---------------------------------------------------------------- camera

  /** The ground follows the hand. */
  panCamera(dx: number, dy: number, baseSpeed: number): void {
    const { camera } = this.engine;
    const isFree = this.isFreeCamera();
    if (isFree) this.engine.notifyManualCameraInput();
    // A free camera pans faster from afar: 38 metres give a factor of 2, and the result stays
    // between 0.22 and 18. Other modes use 1.
    const scale = isFree ? Math.min(18, Math.max(0.22, camera.getDistanceMeters() / 19)) : 1;
    const speed = (baseSpeed + this.settings.cameraSensitivity * 1.4) * scale;
    // The movement is turned by the camera's yaw, so that the ground follows the hand from any
    // side. At yaw 0, a positive `dx` lowers x and a positive `dy` raises y.
    const yaw = (camera.getYawDeg() * Math.PI) / 180;
    const { x, y } = camera.getFocusCore();
    camera.jumpToCore(
      x + (-dx * Math.cos(yaw) - dy * Math.sin(yaw)) * speed,
      y + (-dx * Math.sin(yaw) + dy * Math.cos(yaw)) * speed,
    );
  }

  // ---------------------------------------------------------------- from the HUD

  /** A press on the minimap; the answer tells whether it moves the camera. */
  handleMinimapLeftAction(x: number, y: number, dragStart: boolean): 'consumed' | 'camera' {
    const point = clampPoint(x, y);
    const { aiming, engine } = this;
    // Armed modes use up the press in this order: ping, attack move, aim. Only when none is active
    // does the press reach the camera.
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
      // A scope swallows the press without firing and stays open. Any other aim is cast at the map
      // point with no unit, so a unit spell is sent with a point target.
      if (aiming.current.mode !== 'sniperScope') {
        aiming.commit(aiming.current.slot, point, undefined, false);
        aiming.clear();
      }
      return 'consumed';
    }
    if (this.isWatching()) engine.notifyManualCameraInput();
    if (dragStart) engine.camera.beginMinimapDrag(point.x, point.y);
    else engine.camera.jumpToCore(point.x, point.y);
    return 'camera';
  }

  handleMinimapLeftEnd(): void {
    this.engine.camera.endMinimapDrag();
  }

  handleMinimapRightClick(x: number, y: number, shift: boolean): void {
    if (this.ui.isSpectate) return;
    // A move order from the map gives up whatever was being aimed.
    this.aiming.clear();
    this.setAttackMoveArmed(false);
    this.orders.move(clampPoint(x, y), shift);
  }

  handleMinimapPing(x: number, y: number, pingType: number): void {
    this.orders.ping(pingType, clampPoint(x, y));
  }

  /** A click on a skill, spell or item button. */
  triggerSkillFromHud(slot: number): void {
    const { aiming } = this;
    if (!this.enabled || this.ui.isSpectate || this.isUiBlockingWorld()) return;
    // Only the slots 0 to 3 can open a scope.
    const scope = slot < 4 ? tacticalScopeOf(slot, aiming.owner) : undefined;
    // A second click on the same button closes the scope without firing. This comes before the
    // check below, so it works even when the slot can no longer be cast.
    if (scope && aiming.current?.mode === 'sniperScope' && aiming.current.slot === slot) {
      aiming.clear();
      return;
    }
    if (!this.canArmCastSlot(slot)) return;
    const { targetType } = aiming.specOf(slot);
    if (scope) aiming.openScope(slot, scope);
    else if (targetType === 'none' || targetType === 'self') {
      aiming.clear();
      aiming.cast(slot, { kind: CastTargetKind.Self }, 0);
    } else aiming.arm(slot, 'normal');
  }

  triggerLevelUpFromHud(slot: number): void {
    // Slots outside 0 to 3 have no level to raise.
    if (!this.enabled || this.ui.isSpectate || slot < 0 || slot > 3) return;
    this.engine.sendCommand({ type: WireCommandType.LevelUp, slot });
  }

  setHoveredSkillSlot(slot: number | undefined): void {
    this.aiming.hoveredSkillSlot = slot;
    // With undefined, the ring returns to the attack range or disappears.
    this.aiming.refreshRangeRing();
  }
}

/**
 * Accepts undefined, so callers can pass the slot of an aim that may not exist.
 */
function isSpellSlot(slot: number | undefined): boolean {
  return slot === 4 || slot === 5;
}

/**
 * Map clicks can lie slightly outside, so each coordinate is limited before it enters an order.
 */
function clampPoint(x: number, y: number): Vec2 {
  return { x: clampCoreCoord(x), y: clampCoreCoord(y) };
}
