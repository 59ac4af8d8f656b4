/*
 * Routes key presses and releases in battle to windows, camera, orders and casts. A press passes
 * through handlers that each return whether they used the key up, and only what is left over
 * reaches a cast slot. Modes such as ping, attack move and aiming live on the shared controller,
 * so a press can start one and a later Escape or key release can end it. Casting then depends on
 * the slot's spec, the configured cast mode and the modifiers.
 */
import { tacticalScopeOf } from '#app/battle/input/cast-slots';
import { CTRL_KEYS } from '#app/battle/input/key-words';
import type { PcInputController } from '#app/battle/input/pc-input-controller';
import { CAST_MODE_KEYS, type CastMode } from '#app/settings/client-settings';
import { keepFromBrowser } from '#client/platform/browser-keys';
import { getModeRules } from '#core/map/mode-rules';
import { FIRST_SPELL_SLOT } from '#core/model/unit-command';
import { boundCastSlot } from '#shared/input/key-actions';
import { CastFlags, type WireCastTarget } from '#shared/wire/command-record';
import { CastTargetKind, WireCommandType } from '#shared/wire/wire-enums';

/**
 * Consulted only for keys without a bound slot.
 */
const FIXED_ITEM_KEYS: ReadonlyMap<string, number> = new Map([
  ['Digit2', 7],
  ['Digit3', 8],
  ['Digit5', 9],
  ['Digit6', 10],
  ['Digit7', 11],
]);
/**
 * The position in this list is the focus slot handed to the camera: F4 gives 2.
 */
const ALLY_KEYS = ['F2', 'F3', 'F4', 'F5'];

/** The cast slot of a key, bound or fixed. */
function castSlotOf({ keys }: PcInputController, code: string): number | undefined {
  return boundCastSlot(code, keys) ?? FIXED_ITEM_KEYS.get(code);
}

/**
 * Handles a key press in battle. The first matching rule counts, so their order decides about keys with
 * several functions.
 */
export function pressKey(input: PcInputController, event: KeyboardEvent): void {
  const { ui, callbacks, engine } = input;
  const { code } = event;
  // While text is being typed, keys must not reach the game. Escape only gives up the chat focus
  // here and closes nothing else.
  if (ui.chatFocused || isTextInput(event.target)) {
    if (code === 'Escape') ui.chatFocused = false;
    return;
  }
  keepFromBrowser(event, !input.isWatching() && !ui.menuOpen);
  engine.audio.unlock();
  input.orders.noteActivity();
  if (pressForWindows(input, event)) return;
  if (code === 'Enter' || code === 'NumpadEnter') {
    event.preventDefault();
    callbacks.onOpenChat?.(event.shiftKey);
    return;
  }
  if (input.isUiBlockingWorld() || (input.isFreeCamera() && input.freeKeys.press(event))) return;

  // Spectators get no slot, so a bound key keeps its camera function for them.
  const boundSlot = ui.isSpectate ? undefined : boundCastSlot(code, input.keys);
  if (pressForCamera(input, event, boundSlot !== undefined)) return;
  if (ui.isSpectate) return;
  // A bound cast key skips the order keys, so a skill bound to G is cast instead of arming the
  // ping. The fixed item keys have their turn only after the orders.
  if (boundSlot === undefined && pressForOrder(input, event)) return;
  const slot = boundSlot ?? FIXED_ITEM_KEYS.get(code);
  if (slot === undefined || event.repeat) return;
  event.preventDefault();
  pressCastSlot(input, event, slot);
}

/** Handles keys for closing and opening windows, such as Escape and the scoreboard key. */
function pressForWindows(input: PcInputController, event: KeyboardEvent): boolean {
  const { ui, callbacks, engine, keys } = input;
  const { code, ctrlKey, altKey, shiftKey, repeat } = event;
  const isPlain = !ctrlKey && !altKey;
  // Repeats are used up without running the action again. Otherwise a held key would toggle its
  // window open and shut.
  const once = (action: (() => void) | undefined): true => {
    event.preventDefault();
    if (!repeat) action?.();
    return true;
  };
  const emote = CTRL_KEYS.emotes.findIndex((key) => key === code);
  if (ctrlKey && emote >= 0 && !ui.isSpectate) return once(() => engine.triggerLocalEmote(emote + 1));
  if (code === 'Escape') {
    // Escape ends here even if no mode was left; the result only decides whether the browser's
    // default is suppressed.
    if (leaveMode(input)) event.preventDefault();
    return true;
  }
  if (ctrlKey && code === CTRL_KEYS.performanceDisplay) {
    return once(() => engine.renderer.setDebugPerfEnabled(!engine.renderer.isDebugPerfEnabled()));
  }
  if (code === 'Tab' && !ui.shopOpen) {
    event.preventDefault();
    // With a modal window open this reports false, so the scoreboard doesn't appear above it.
    if (!repeat) callbacks.onScoreboardChange?.(!ui.modalOpen);
    return true;
  }
  // A skill assigned to one of the fixed keys takes precedence over the key's function.
  const isFree = isPlain && boundCastSlot(code, keys) === undefined;
  // The menu names this key beside its entry.
  const isForDetails = !ui.modalOpen || ui.skillDetailsOpen || ui.menuOpen;
  const mayOpenDetails = !ui.shopOpen && !ui.isSpectate && isFree && isForDetails;
  if (code === 'KeyK' && mayOpenDetails) return once(callbacks.onToggleSkillDetails);
  const isForDoctrine = code === 'KeyO' && isFree && !shiftKey;
  // Returning true swallows the remaining keys while a modal window is open, so none of them moves
  // the camera or gives orders behind it. Only the doctrine window still accepts its own key for
  // closing.
  if (ui.modalOpen) return ui.doctrineOpen && isForDoctrine ? once(callbacks.onToggleMinionDoctrine) : true;
  if (ui.isSpectate) return false;
  if (ctrlKey && code === CTRL_KEYS.undoTrade) {
    event.preventDefault();
    engine.sendCommand({ type: WireCommandType.Undo });
    return true;
  }
  if (code === keys.shop && isPlain) return once(callbacks.onToggleShop);
  if (isForDoctrine) return once(callbacks.onToggleMinionDoctrine);
  return false;
}

/** Leaves the current mode. Returns whether there was one. */
function leaveMode(input: PcInputController): boolean {
  // One press leaves one layer, in this order: ping, aiming or attack move, modal window, shop.
  // Only if none of them applies is the pause toggled, and that counts as no mode left.
  const { mouse, aiming, ui, callbacks } = input;
  if (mouse.wheel || input.pingModeArmed) {
    input.pingModeArmed = false;
    mouse.closeWheel();
    input.refreshCursor();
    return true;
  }
  if (aiming.current || input.attackMoveArmed) {
    aiming.clear();
    input.setAttackMoveArmed(false);
    return true;
  }
  if (callbacks.onEscapeModal?.()) return true;
  if (ui.shopOpen) {
    callbacks.onToggleShop?.();
    return true;
  }
  callbacks.onPauseToggle?.();
  return false;
}

/**
 * A key bound to a cast slot passes by the rules for C, locking and centring. F1 to F5 belong to
 * the camera even if they are bound.
 */
function pressForCamera(input: PcInputController, event: KeyboardEvent, isCastKey: boolean): boolean {
  const { keys, engine, callbacks } = input;
  const { code, repeat } = event;
  if (!isCastKey && code === 'KeyC' && !event.ctrlKey && !event.altKey) {
    if (!repeat) callbacks.onToggleStats?.();
    return true;
  }
  if (!isCastKey && code === keys.camera_lock) {
    if (repeat) return true;
    const isLocked = engine.camera.toggleLock();
    callbacks.onCameraLockChange?.(isLocked);
    return true;
  }
  if (code === 'F1' || (!isCastKey && code === keys.center_camera)) {
    event.preventDefault();
    // Stays in force until releaseKey reports the same key.
    engine.camera.setTempCenterHeld(true);
    return true;
  }
  const ally = ALLY_KEYS.indexOf(code);
  if (ally < 0) return false;
  event.preventDefault();
  engine.camera.setAllyFocusSlot(ally);
  return true;
}

/**
 * A result of false hands the key on to the fixed item slots.
 */
function pressForOrder(input: PcInputController, event: KeyboardEvent): boolean {
  const { keys, engine, aiming, settings } = input;
  const { code, ctrlKey, altKey, repeat } = event;
  const isPlain = !ctrlKey && !altKey;
  // The repeating order and the armed modes end before the command goes out, so that an older
  // order isn't sent again after it.
  const order = (type: 'Stop' | 'Hold'): true => {
    input.orders.stopRepeat();
    aiming.clear();
    input.setAttackMoveArmed(false);
    engine.sendCommand({ type: WireCommandType[type] });
    return true;
  };
  if (code === 'Backquote') {
    // As a toggle the setting flips once per press, so repeats must be ignored. Otherwise it is on
    // only while the key is held, and releaseKey turns it off.
    if (!repeat) input.setChampionsOnly(settings.targetChampionsOnlyToggle ? !input.championsOnly : true);
    return true;
  }
  if (code === 'KeyG') {
    // A held key must not activate the mode again while the wheel is open, because releasing it would no
    // longer end the mode.
    input.pingModeArmed = !input.mouse.wheel;
    input.refreshCursor();
    return true;
  }
  if (code === 'KeyZ' && !ctrlKey) {
    input.rangePreviewHeld = true;
    aiming.refreshRangeRing();
    return true;
  }
  if (code === 'KeyX' && isPlain) {
    if (repeat) return true;
    aiming.clear();
    input.setAttackMoveArmed(false);
    input.orders.attackMoveClick(event.shiftKey);
    return true;
  }
  if (code === keys.attack_move && isPlain) {
    if (repeat) return true;
    aiming.clear();
    input.setAttackMoveArmed(!input.attackMoveArmed);
    return true;
  }
  if (code === keys.stop && !ctrlKey) return order('Stop');
  if (code === 'KeyH' && !ctrlKey) return order('Hold');
  if (code !== keys.recall || ctrlKey) return false;
  if (repeat) return true;
  // Where the mode has no recall, the repeating order goes on, although the command is still sent.
  if (getModeRules(engine.modeId).allowRecall) input.orders.stopRepeat();
  engine.sendCommand({ type: WireCommandType.Recall });
  return true;
}

function pressCastSlot(input: PcInputController, event: KeyboardEvent, slot: number): void {
  const { aiming, engine } = input;
  const { ctrlKey, altKey, shiftKey } = event;
  // Tested before the plain Alt rule, because Alt with Shift would otherwise cast the skill on the
  // own hero instead of levelling it.
  if ((ctrlKey || (altKey && shiftKey)) && slot < FIRST_SPELL_SLOT) {
    engine.sendCommand({ type: WireCommandType.LevelUp, slot });
    return;
  }
  const pending = aiming.current;
  const canArm = input.canArmCastSlot(slot);
  if (canArm && input.refusesTeleport(slot)) return;
  // An indicator still open for another slot is committed first, so pressing a second key quickly
  // doesn't lose the first cast.
  if (pending?.mode === 'quickIndicator' && pending.slot !== slot && canArm) aiming.commitQuickIndicator();
  // The match refuses what isn't ready. That takes no other aim back.
  if (altKey) {
    if (canArm) aiming.clear();
    aiming.cast(slot, onOwnHero(aiming), CastFlags.QUICK | CastFlags.SELF_CAST);
    return;
  }
  const scope = tacticalScopeOf(slot, aiming.owner);
  if (scope) {
    // The first press opens the scope and a second press of the same slot fires it. Another slot
    // opens its own scope instead.
    if (pending?.mode === 'sniperScope' && pending.slot === slot) aiming.fireScope();
    else if (canArm) aiming.openScope(slot, scope);
    return;
  }
  const mode = castModeOf(input, slot, shiftKey);
  const { targetType } = aiming.specOf(slot);
  // With nothing to point at, the cast goes out at once in any mode. The mode then decides only
  // whether the QUICK flag is set.
  if (targetType === 'none' || targetType === 'self') {
    if (canArm) aiming.clear();
    aiming.cast(slot, { kind: CastTargetKind.Self }, mode === 'normal' ? 0 : CastFlags.QUICK);
  } else if (mode !== 'quick') {
    if (canArm) aiming.arm(slot, mode);
  } else {
    if (canArm) {
      aiming.clear();
      input.setAttackMoveArmed(false);
    }
    // Sent even if the slot can't be armed, but in that case the current aim stays as it was.
    aiming.castAtCursor(slot);
  }
}

function onOwnHero({ owner: { detail } }: PcInputController['aiming']): WireCastTarget {
  // Naming the hero by its entity id needs the HUD detail; until that exists, the general self
  // target is used.
  return detail ? { kind: CastTargetKind.Unit, targetId: detail.entityId } : { kind: CastTargetKind.Self };
}

/** Shift temporarily reverses the mode. */
function castModeOf({ settings }: PcInputController, slot: number, shift: boolean): CastMode {
  // Slots without a key of their own share the trinket's setting.
  const mode = settings.castModes[CAST_MODE_KEYS[slot] ?? 'trinket'];
  if (!shift) return mode;
  // Both quick modes become 'normal', so Shift with 'quickIndicator' also gives normal aiming.
  return mode === 'normal' ? 'quick' : 'normal';
}

export function releaseKey(input: PcInputController, event: KeyboardEvent): void {
  const { code } = event;
  keepFromBrowser(event);
  const { engine, keys, callbacks, aiming, settings } = input;
  if (code === 'Tab') {
    callbacks.onScoreboardChange?.(false);
    return;
  }
  // Unlike in pressKey, the rules from here on don't exclude each other, because one key may have
  // to end several held states.
  if (code === keys.center_camera || code === 'F1') engine.camera.setTempCenterHeld(false);
  if (ALLY_KEYS.includes(code)) engine.camera.setAllyFocusSlot(null);
  if (code === 'Backquote' && !settings.targetChampionsOnlyToggle) input.setChampionsOnly(false);
  if (code === 'KeyZ') {
    input.rangePreviewHeld = false;
    aiming.refreshRangeRing();
  }
  // While the wheel is open, releasing the key leaves the ping mode armed.
  if (code === 'KeyG' && input.pingModeArmed && !input.mouse.wheel) {
    input.pingModeArmed = false;
    input.refreshCursor();
  }
  if (input.isFreeCamera()) input.freeKeys.release(code);
  // Only the key of the slot being aimed counts, so releasing another key doesn't trigger the
  // cast.
  if (aiming.current && castSlotOf(input, code) === aiming.current.slot) aiming.commitQuickIndicator();
}

function isTextInput(target: EventTarget | null): boolean {
  return target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement;
}
