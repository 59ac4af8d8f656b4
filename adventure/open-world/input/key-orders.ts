/*
 * Turns key presses into orders for the open world. Text fields, Escape and an open window get
 * their turn before the game does. A key that remains is recorded as held, mapped to an action by
 * the key bindings of the player and carried out by act. Held keys and the aimed slot live in
 * controls, which the pointer and touch input share, so a change here also affects those.
 */
import { groundDistance } from '#adventure/common/ground-geometry';
import { dodge, strike, withRival } from '#adventure/open-world/actions/combat';
import { levelUpSkill } from '#adventure/open-world/actions/heroes';
import { interact } from '#adventure/open-world/actions/interaction';
import { toggleFlight } from '#adventure/open-world/actions/travel';
import { findPointed } from '#adventure/open-world/input/pointed-figure';
import type { OpenWorld, WorldPanelKind } from '#adventure/open-world/open-world';
import { keepFromBrowser } from '#client/platform/browser-keys';
import { SKILL_KEYS } from '#core/model/basics';
import { TRINKET_SLOT } from '#core/model/unit-command';
import type { ScenePoint } from '#core/sessions/arena-scene';
import { type KeyAction, keysIn, mapKeyToAction } from '#shared/input/key-actions';
import { isForInputMethod } from '#ui/controls/input-method';

/** These keys cannot be changed by players. */
const PANEL_KEYS = { activities: 'KeyK', heroes: 'KeyU' } as const;

/**
 * Checkboxes, radio buttons and sliders take no text, so the keys of the game still work while one
 * of them has the focus.
 */
const TYPED_FIELDS = 'textarea, input:not([type="checkbox"], [type="radio"], [type="range"])';

export function handleWorldKeyDown(open: OpenWorld, event: KeyboardEvent): void {
  const { code, repeat, ctrlKey, altKey, shiftKey } = event;
  const { controls } = open;
  const { keybinds } = open.setup;
  if (typedField(event)) return;
  const { panel } = open.store.getState();
  keepFromBrowser(event, panel?.kind !== 'menu');
  // This comes before the check for an open window, so that Escape also reaches windows for which
  // closingKeys has no entry.
  if (code === 'Escape') {
    controls.aimSlot = null;
    open.closePanel();
    open.closePeerMenu();
    return;
  }
  if (panel) {
    const keys = keysIn(controls.scheme, keybinds);
    const closingKeys: Partial<Record<WorldPanelKind, string>> = {
      activities: PANEL_KEYS.activities,
      shop: keys.shop,
      map: keys.map,
    };
    // Without the check for repeats, holding the key that has just opened a window would close it
    // again at once. A kind without an entry gives undefined, which equals no key code.
    if (!repeat && code === closingKeys[panel.kind]) open.closePanel();
    return;
  }
  // The key stays in this set until it is released. Repeats change nothing in a set, but they
  // bring back a key that was held down while a window was closing.
  controls.heldKeys.add(code);
  // A held Tab would lead the focus out of the game.
  if (repeat && code === 'Tab') event.preventDefault();
  // From here on, one press gives one action, however long the key is held.
  if (repeat) return;
  const action = mapKeyToAction(code, keybinds, {
    scheme: controls.scheme,
    ctrlKey,
    altKey,
    shiftKey,
    hasActiveAim: controls.aimSlot !== null,
    allowSceneInteract: true,
    allowFlight: true,
    allowAgilityDodge: true,
  });
  // This key is not used by the key scheme for exploring.
  if (action?.kind === 'scoreboard' || (!action && code === 'Tab')) {
    // Keeps the browser from moving the focus. A Tab that is bound to another action does not get
    // here and runs that action instead.
    event.preventDefault();
    selectNextMob(open);
  } else if (action) {
    if (['cast_slot', 'dodge', 'center_camera'].includes(action.kind)) event.preventDefault();
    act(open, action);
  } else if (code === PANEL_KEYS.activities) open.showPanel('activities');
  else if (code === PANEL_KEYS.heroes) open.showPanel('heroes');
}

/** In a text field, Escape only leaves the field. Must be called before the window around it sees the key. */
export function leaveField(event: KeyboardEvent): void {
  const field = typedField(event);
  // An Escape that belongs to an input method, for example to give up a composition, is left to
  // it.
  if (!field || event.code !== 'Escape' || isForInputMethod(event)) return;
  event.stopImmediatePropagation();
  field.blur();
}

function typedField({ target }: KeyboardEvent): HTMLElement | undefined {
  const isField = target instanceof HTMLElement && (target.isContentEditable || target.matches(TYPED_FIELDS));
  return isField ? target : undefined;
}

function act(open: OpenWorld, action: KeyAction): void {
  const { controls, world, view } = open;
  const nowMs = performance.now();
  switch (action.kind) {
    case 'cast_slot': {
      const { slot, levelUp, selfCast } = action;
      const skill = SKILL_KEYS[slot];
      if (slot === TRINKET_SLOT) break;
      if (levelUp && skill) {
        levelUpSkill(open, skill);
        break;
      }
      // This must come before keyAim, which reads the aim point or the figure pointed at.
      // Otherwise the skill could go to where an earlier click was.
      open.aimAtPointer();
      const at: ScenePoint | null = selfCast ? world.player : keyAim(open, slot);
      controls.cast(slot, at);
      // Slots without an entry in SKILL_KEYS, such as those of summoner spells, are cast but not
      // remembered.
      if (skill) controls.rememberPress({ kind: 'skill', slot: skill, at }, nowMs);
      break;
    }
    case 'attack_move':
      strike(open);
      break;
    case 'stop':
    case 'hold':
      controls.halt();
      break;
    case 'dodge':
      dodge(open);
      break;
    case 'cancel_aim':
      controls.aimSlot = null;
      break;
    case 'center_camera':
      view.orbit.targetYaw = 0;
      break;
    case 'shop':
      open.showPanel('shop');
      break;
    case 'map':
      open.showPanel('map');
      break;
    case 'recall':
      open.recall.begin();
      break;
    case 'flight':
      toggleFlight(open);
      break;
    case 'interact':
      interact(open);
      break;
  }
}

/** Whoever walks by keys only aims with the mouse if it points at somebody. */
function keyAim(open: OpenWorld, slot: number): ScenePoint | null {
  const { controls } = open;
  // This scheme aims at the point on the ground. The others pass on the id of the figure under the
  // mouse, or undefined if there is none.
  if (controls.scheme === 'moba') return controls.aimPoint;
  return withRival(open, () => controls.aimAtTarget(slot, findPointed(open)?.id));
}

/** Selects the next mob by distance, and the nearest one again after the last. */
function selectNextMob({ world, controls }: OpenWorld): void {
  const { player } = world;
  // filter makes a new array, so sorting leaves the order of world.mobs alone.
  const mobs = world.mobs
    .filter(({ alive }) => alive)
    .sort((a, b) => groundDistance(player, a) - groundDistance(player, b));
  // If no living mob is selected, findIndex gives -1 and the index becomes 0, the nearest. With
  // three mobs and the last one selected, (2 + 1) % 3 leads back to 0. Without mobs the index is
  // NaN and next is undefined.
  const next = mobs[(mobs.findIndex(({ id }) => id === player.activeTargetId) + 1) % mobs.length];
  if (next) controls.select(next.id);
}
