/*
 * Turns pointer and wheel events of the battle view into orders, aims, pings, selections and
 * camera moves. press and release act on one button, while move does the continuous work: the ping
 * wheel comes first, then turning the camera, then dragging it, and hovering only if none of these
 * is under way. Browsers report a second button as a move, so move hands such events to press or
 * release. The held buttons are remembered and compared with event.buttons on later presses and
 * moves, which ends a hold whose release was not seen.
 */
import type { PingWheelState } from '#app/battle/input/input-records';
import type { PcInputController } from '#app/battle/input/pc-input-controller';
import { pingInDirection } from '#app/battle/input/ping-wheel';
import { endTyping } from '#client/viewport/touch-surface';
import { wheelNotches } from '#client/viewport/wheel-notches';
import type { Vec2 } from '#core/model/basics';
import { PingType } from '#shared/wire/wire-enums';

const LEFT = 0;
const MIDDLE = 1;
const RIGHT = 2;
/**
 * These belong to event.buttons, where the right button has 2 and the middle one 4, while
 * event.button numbers the middle one 1 and the right one 2.
 */
const LEFT_MASK = 1;
const RIGHT_MASK = 2;
const MIDDLE_MASK = 4;
/** Bit masks in the order of the buttons. */
const MASKS = [LEFT_MASK, MIDDLE_MASK, RIGHT_MASK];
/**
 * A left press that strays no further than this still counts as a click. It is measured from where
 * the press began.
 */
const DRAG_START_PX = 5;
const HOVER_INTERVAL_MS = 28;
const MOUSE_PAN_SPEED = 6;
const TURN_SPEED = { base: 0.14, perSensitivity: 0.03 };

/** Handles the mouse in the battle view: orders, aiming, pings and dragging the camera. */
export class MouseGestures {
  leftDown = false;
  leftDragged = false;
  middleDown = false;
  overUi = false;
  wheel: PingWheelState | undefined;
  private rightDown = false;
  /** The pressed buttons at the last event. */
  private buttons = 0;
  /**
   * Where the pointer was when a drag or turn began or last moved the camera. The next delta is
   * taken from here.
   */
  private lastDrag: Vec2 = { x: 0, y: 0 };
  private leftStart: Vec2 = { x: 0, y: 0 };

  constructor(private readonly input: PcInputController) {}

  isRightHeld(): boolean {
    return this.rightDown;
  }

  press(event: PointerEvent): void {
    const { input } = this;
    // This comes before the early return, so that the stored buttons stay right even when a panel
    // takes the press; takeChord compares against them.
    this.noticeReleased(event.buttons);
    input.engine.audio.unlock();
    if (input.isUiBlockingWorld() || isHudElement(event.target, input.element)) return;
    input.pointer.update(event);
    input.orders.noteActivity();
    // Viewers need the keys to fly.
    if (input.isWatching()) endTyping();
    const at = input.pointer.pixelsOf(event);
    if (event.pointerType === 'touch' && input.isWatching()) {
      event.preventDefault();
      input.touches.press(event);
    } else if (event.button === MIDDLE) {
      this.middleDown = true;
      this.lastDrag = at;
    } else if (event.button === RIGHT) this.pressRight(at, isQueueClick(event));
    else if (event.button === LEFT) this.pressLeft(at, event);
    input.refreshCursor();
  }

  private pressRight(at: Vec2, shift: boolean): void {
    const { input } = this;
    this.lastDrag = at;
    // With a free camera, the right button only turns the view: move rotates it while rightDown is
    // set, and no order is given.
    if (input.isFreeCamera()) {
      this.rightDown = true;
      return;
    }
    input.pingModeArmed = false;
    // A right click on an open wheel is used up by closing it. It neither sends the ping nor
    // starts to walk.
    if (this.wheel) {
      this.closeWheel();
      return;
    }
    input.aiming.clear();
    input.setAttackMoveArmed(false);
    if (input.ui.isSpectate) return;
    this.rightDown = true;
    const order = input.orders.rightClick(shift);
    // Following the pointer would replace the way after which this one is queued.
    if (order === 'move' && !shift) input.orders.startRepeat();
    else input.orders.stopRepeat();
  }

  private pressLeft(at: Vec2, event: PointerEvent): void {
    const { input } = this;
    const { orders, aiming, pointer } = input;
    const point = pointer.groundPoint();
    // Nobody would hear the pings of a spectator.
    const mayPing = point && !input.isWatching();
    // Alt picks Danger, even in ping mode; otherwise the armed mode gives Normal. While something
    // is aimed, Alt does not open the wheel, but an armed ping mode still does.
    if (mayPing && (input.pingModeArmed || (event.altKey && !aiming.current))) {
      const selectedPing = event.altKey ? PingType.Danger : PingType.Normal;
      this.openWheel({
        active: true,
        originX: at.x,
        originY: at.y,
        worldX: point.x,
        worldY: point.y,
        selectedPing,
      });
    } else if (mayPing && event.ctrlKey && !aiming.current) orders.ping(PingType.Retreat, point);
    else if (input.isWatching()) {
      this.leftDown = true;
      this.leftDragged = false;
      this.leftStart = at;
      this.lastDrag = at;
    } else if (!point) return;
    else if (input.attackMoveArmed) {
      orders.attackMoveClick(event.shiftKey);
      input.setAttackMoveArmed(false);
    } else if (aiming.current) aiming.pressMouse(pointer.aimPoint() ?? point);
    else {
      const unit = input.pick(point, { filter: 'any', preferredUnitId: input.hoveredUnit?.id });
      input.select(unit?.id);
      if (!unit && input.settings.leftClickMove) orders.move(point, event.shiftKey);
    }
  }

  move(event: PointerEvent): void {
    const { input } = this;
    if (event.pointerType === 'touch' && input.touches.move(event)) return;
    // This has to run before noticeReleased, which overwrites the stored buttons that takeChord
    // needs for its comparison.
    if (this.takeChord(event)) return;
    const at = input.pointer.pixelsOf(event);
    const delta = { x: at.x - this.lastDrag.x, y: at.y - this.lastDrag.y };
    this.noticeReleased(event.buttons);
    this.feedPointer(event);
    const { wheel } = this;
    if (wheel) {
      const pingType = pingInDirection(at.x - wheel.originX, at.y - wheel.originY);
      // If pingInDirection gives no type, the former choice stays. The callback hears of it only
      // when the choice changes.
      if (pingType && pingType !== wheel.selectedPing) this.openWheel({ ...wheel, selectedPing: pingType });
      return;
    }
    if (this.rightDown && input.isFreeCamera()) {
      this.lastDrag = at;
      input.engine.notifyManualCameraInput();
      input.engine.camera.rotateFree(
        delta.x,
        delta.y,
        TURN_SPEED.base + input.settings.cameraSensitivity * TURN_SPEED.perSensitivity,
      );
      return;
    }
    if (this.middleDown || (this.leftDown && input.isWatching())) {
      this.drag(at, delta);
      return;
    }
    input.hover(HOVER_INTERVAL_MS);
    input.aiming.updateIndicator();
    input.refreshCursor();
  }

  /** While one button is pressed, browsers report the others only by move events. */
  private takeChord(event: PointerEvent): boolean {
    // A plain move has button -1, which gives mask 0 and so never counts as a change.
    const mask = MASKS[event.button] ?? 0;
    const hasChanged = ((event.buttons ^ this.buttons) & mask) !== 0;
    // Example: the right button is held (2) and the left one goes down, so button is 0 and buttons
    // is 3. 3 ^ 2 has bit 1, 3 & 2 is not 0, and press is called. Without a button held both
    // before and now, the browser sends a pointerdown or pointerup of its own.
    if (!hasChanged || (event.buttons & this.buttons) === 0) return false;
    if (event.buttons & mask) this.press(event);
    else this.release(event);
    return true;
  }

  private drag(at: Vec2, delta: Vec2): void {
    const { input, leftStart } = this;
    const way = Math.hypot(at.x - leftStart.x, at.y - leftStart.y);
    // Once the way exceeds the limit, the drag stays one, even if the pointer returns to its
    // start. Otherwise release would take it for a click.
    if (!this.middleDown) this.leftDragged ||= way > DRAG_START_PX;
    this.lastDrag = at;
    const pans = this.middleDown ? !input.engine.camera.isEffectivelyLocked() : this.leftDragged;
    if (pans) input.panCamera(delta.x, delta.y, MOUSE_PAN_SPEED);
    input.refreshCursor();
  }

  /**
   * At the edge of the screen, the camera moves even if the pointer is over a HUD panel, but not while it points
   * at the minimap or a button.
   */
  private feedPointer(event: PointerEvent): void {
    const { pointer, element } = this.input;
    this.overUi = isHudElement(event.target, element);
    // The pointer is updated even while a panel blocks the world, so that a key pressed after it
    // closes aims at the right place.
    pointer.update(event);
    const isOnControl = this.overUi && (event.target as Element).closest('canvas, button');
    if (this.input.isUiBlockingWorld() || isOnControl) pointer.releaseCamera();
  }

  release(event: PointerEvent): void {
    const { input } = this;
    const isCancel = event.type === 'pointercancel';
    if (event.pointerType === 'touch' && input.touches.release(event, isCancel)) return;
    this.buttons = event.buttons;
    // A cancelled pointer sends no further release, so all three buttons are let go.
    if (isCancel || event.button === MIDDLE) this.middleDown = false;
    if (isCancel || event.button === RIGHT) this.releaseRight();
    if (isCancel || event.button === LEFT) this.releaseLeft(event, isCancel);
    input.refreshCursor();
  }

  private releaseLeft(event: PointerEvent, isCancel: boolean): void {
    const { input, wheel } = this;
    if (wheel) {
      this.closeWheel();
      // The ping goes to the place where the wheel was opened, since the pointer has moved only to
      // choose its type.
      input.orders.ping(wheel.selectedPing, { x: wheel.worldX, y: wheel.worldY });
      return;
    }
    input.aiming.releaseMouse(input.pointer.groundPoint());
    if (!this.leftDown) return;
    const wasClick = !this.leftDragged && !isCancel;
    this.leftDown = false;
    this.leftDragged = false;
    if (!wasClick) return;
    // For spectators, a click follows the hero.
    input.pointer.update(event);
    const unit = input.pickAtPointer({ filter: 'any', preferredUnitId: input.hoveredUnit?.id });
    input.select(unit?.id);
    if (unit?.kind === 'hero' && input.isFreeCamera()) input.engine.focusSpectateHero(unit.id, false);
  }

  turnWheel(event: WheelEvent): void {
    const { input } = this;
    const notches = wheelNotches(event);
    if (input.isUiBlockingWorld() || isHudElement(event.target, input.element) || notches === 0) return;
    event.preventDefault();
    if (input.isWatching()) input.engine.notifyManualCameraInput();
    input.engine.camera.zoomByWheel(notches);
  }

  private openWheel(wheel: PingWheelState): void {
    this.wheel = wheel;
    this.input.pingModeArmed = false;
    this.input.callbacks.onPingWheelChange?.({ ...wheel });
  }

  closeWheel(): void {
    if (!this.wheel) return;
    this.wheel = undefined;
    this.input.callbacks.onPingWheelChange?.(undefined);
    this.input.refreshCursor();
  }

  letGo(): void {
    this.buttons = 0;
    this.leftDown = false;
    this.leftDragged = false;
    this.middleDown = false;
    this.releaseRight();
  }

  private releaseRight(): void {
    this.rightDown = false;
    this.input.orders.stopRepeat();
  }

  /** A button released outside the window is detected by the next event. */
  private noticeReleased(buttons: number): void {
    this.buttons = buttons;
    if (this.rightDown && (buttons & RIGHT_MASK) === 0) this.releaseRight();
    if (this.middleDown && (buttons & MIDDLE_MASK) === 0) this.middleDown = false;
    // Nothing is selected here: without a release event, the press does not count as a click.
    if (this.leftDown && (buttons & LEFT_MASK) === 0) {
      this.leftDown = false;
      this.leftDragged = false;
    }
  }
}

/** Firefox always opens its own menu for Shift and right click, so Ctrl can be used instead. */
export function isQueueClick({ shiftKey, ctrlKey }: Pick<MouseEvent, 'shiftKey' | 'ctrlKey'>): boolean {
  return shiftKey || ctrlKey;
}

/** Panels over the battle handle their own clicks, including those on pictures in their buttons. */
function isHudElement(target: EventTarget | null, canvas: HTMLElement): boolean {
  return target instanceof Element && target !== canvas && !target.matches('[data-battle-canvas="true"]');
}
