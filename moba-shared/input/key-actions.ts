/*
 * Translates a physical key code, with the modifiers and the state of the screen, into the action
 * it asks for, or null. Focus and open panels are checked first, then an aim in progress, and only
 * then does the control scheme decide. In battle nearly everything follows the player's bindings;
 * while exploring, walking, casting, attacking and dodging sit on fixed keys, and the few
 * remaining actions are moved off those keys. Nothing is stored between calls, so the caller must
 * pass the full context with each press.
 */
import { FIRST_SPELL_SLOT, TRINKET_SLOT } from '#core/model/unit-command';
import {
  type FullKeybindMap,
  formatKeyCodeLabel,
  type KeybindMap,
  resolveKeybinds,
} from '#shared/input/keybinds';

export type KeyScheme = 'moba' | 'wasd_explore';

/** The meaning of a pressed key. Cast slots: 0-3 skills, 4-5 spells, 6-11 items, 12 trinket. */
export type KeyAction =
  | { kind: 'cast_slot'; slot: number; levelUp?: boolean; selfCast: boolean }
  | { kind: 'wasd_move'; axis: 'up' | 'down' | 'left' | 'right' }
  | { kind: 'attack_move'; instant?: boolean }
  | {
      kind:
        | 'stop'
        | 'hold'
        | 'center_camera'
        | 'camera_lock'
        | 'recall'
        | 'shop'
        | 'scoreboard'
        | 'ping'
        | 'map'
        | 'interact'
        | 'flight'
        | 'dodge'
        | 'cancel_aim';
    };

export interface KeyActionContext {
  isTextInputFocused?: boolean;
  hasBlockingModal?: boolean;
  activePanel?: string;
  hasActiveAim?: boolean;
  /**
   * Any string is accepted, and everything except 'wasd_explore' behaves like battle.
   */
  scheme?: KeyScheme | (string & {});
  ctrlKey?: boolean;
  altKey?: boolean;
  shiftKey?: boolean;
  allowAgilityDodge?: boolean;
  allowSceneInteract?: boolean;
  allowFlight?: boolean;
}

export function mapKeyToAction(
  code: string,
  binds: KeybindMap | undefined,
  context: KeyActionContext = {},
): KeyAction | null {
  // An action without a key is bound to the empty string, so an empty code would match it further
  // down.
  if (!code || context.isTextInputFocused) return null;
  // Resolved before the panel check, so that the key which opened the shop or map in this scheme
  // also closes it.
  const keys = keysIn(context.scheme, binds);
  const { activePanel, hasBlockingModal } = context;
  // An open panel swallows every key except its own. Escape therefore does not cancel an aim while
  // the shop is open.
  if (hasBlockingModal || activePanel) {
    if (activePanel === 'shop' && code === keys.shop) return { kind: 'shop' };
    return activePanel === 'map' && code === keys.map ? { kind: 'map' } : null;
  }
  if (context.hasActiveAim && code === 'Escape') return { kind: 'cancel_aim' };
  return context.scheme === 'wasd_explore'
    ? exploreAction(code, keys, context)
    : battleAction(code, keys, context);
}

const EXPLORE_SLOTS: ReadonlyMap<string, number> = new Map([
  ['Digit1', 0],
  ['Digit2', 1],
  ['Digit3', 2],
  ['Digit4', 3],
  ['KeyC', 4],
  ['KeyX', 5],
  ['Digit5', 6],
  ['Digit6', 7],
  ['Digit7', 8],
  ['Digit8', 9],
  ['Digit9', 10],
  ['Digit0', 11],
]);
const EXPLORE_AXES: ReadonlyMap<string, 'up' | 'down' | 'left' | 'right'> = new Map([
  ['KeyW', 'up'],
  ['KeyS', 'down'],
  ['KeyA', 'left'],
  ['KeyD', 'right'],
]);

const EXPLORE_ATTACK = 'KeyJ';
const EXPLORE_DODGE = 'Space';
/**
 * The keys that exploring claims for itself. exploreAction tests them before the player's
 * bindings, so an action left on one of them could not be reached.
 */
const TAKEN_BY_EXPLORING: ReadonlySet<string> = new Set([
  ...EXPLORE_AXES.keys(),
  ...EXPLORE_SLOTS.keys(),
  EXPLORE_ATTACK,
  EXPLORE_DODGE,
]);

/** What a player's own keys do while exploring. */
const EXPLORE_ACTIONS = ['shop', 'map', 'recall', 'interact', 'flight'] as const;

/**
 * The player's keys in a scheme. While exploring, an action whose key walks, fights or casts there has its usual key
 * instead, or another's if that is in use.
 */
export function keysIn(scheme: KeyActionContext['scheme'], binds: KeybindMap | undefined): FullKeybindMap {
  // This is a fresh object, so replacing keys below does not change the player's bindings.
  const keys = resolveKeybinds(binds);
  if (scheme !== 'wasd_explore') return keys;
  const usual = resolveKeybinds();
  // Reads the current keys, including replacements made earlier in the loop, so two of these
  // actions cannot end up on the same spare. Other actions do not count, because their bindings
  // have no effect while exploring.
  const isInUse = (code: string) => EXPLORE_ACTIONS.some((action) => keys[action] === code);
  for (const action of EXPLORE_ACTIONS) {
    if (!TAKEN_BY_EXPLORING.has(keys[action])) continue;
    const spares = [action, ...EXPLORE_ACTIONS].map((each) => usual[each]);
    // A spare is always found: the five usual keys differ and none is claimed by exploring, while
    // this action sits on a claimed key, so the other four can block at most four. With the shop
    // on B and recall on J, recall finds its usual B in use and gets P.
    keys[action] = spares.find((code) => !isInUse(code))!;
  }
  return keys;
}

function exploreAction(code: string, keys: FullKeybindMap, context: KeyActionContext): KeyAction | null {
  const axis = EXPLORE_AXES.get(code);
  if (axis) return { kind: 'wasd_move', axis };
  const slot = EXPLORE_SLOTS.get(code);
  // Slot 0 is a valid result, hence the comparison with undefined.
  if (slot !== undefined) return castSlot(slot, context);
  if (code === EXPLORE_ATTACK) return { kind: 'attack_move', instant: true };
  if (code === EXPLORE_DODGE && context.allowAgilityDodge) return { kind: 'dodge' };
  if (code === keys.shop) return { kind: 'shop' };
  if (code === keys.map) return { kind: 'map' };
  if (code === keys.recall) return { kind: 'recall' };
  if (code === keys.interact && context.allowSceneInteract) return { kind: 'interact' };
  return code === keys.flight && context.allowFlight ? { kind: 'flight' } : null;
}

/** The keys of the six item slots, then that of the ward. */
export function itemSlotKeys(keys: FullKeybindMap): string[] {
  // The order matters: boundCastSlot uses the position in this list to compute the slot, so these
  // entries must stay in line with slots 6 to 12.
  return [keys.item_active, keys.item_2, keys.item_3, keys.item_5, keys.item_6, keys.item_7, keys.ward];
}

/** The cast slot that a key is bound to, if any. */
export function boundCastSlot(code: string, keys: FullKeybindMap): number | undefined {
  // Both keys of the trinket use whichever one the hero wears.
  if (code === keys.sweep) return TRINKET_SLOT;
  // The index in this list is the slot number: four skills, two spells, then the items and the
  // ward. Digit2 is bound to item_2 by default and gives 4 + 2 + 1 = 7. If two entries share a
  // key, the first wins.
  const slot = [
    keys.skill_q,
    keys.skill_w,
    keys.skill_e,
    keys.skill_r,
    keys.spell_d,
    keys.spell_f,
    ...itemSlotKeys(keys),
  ].indexOf(code);
  return slot < 0 ? undefined : slot;
}

function battleAction(code: string, keys: FullKeybindMap, context: KeyActionContext): KeyAction | null {
  // Casts come first, so a skill bound to G casts instead of sending a ping. Modifiers do not
  // block a cast; castSlot interprets them.
  const slot = boundCastSlot(code, keys);
  if (slot !== undefined) return castSlot(slot, context);
  const { ctrlKey = false, altKey = false } = context;
  const isPlain = !ctrlKey && !altKey;
  if (code === keys.attack_move && isPlain) return { kind: 'attack_move' };
  if (code === keys.stop && !ctrlKey) return { kind: 'stop' };
  if (code === keys.hold && !ctrlKey) return { kind: 'hold' };
  if (code === keys.center_camera || code === 'F1') return { kind: 'center_camera' };
  if (code === keys.camera_lock) return { kind: 'camera_lock' };
  if (code === keys.recall && !ctrlKey) return { kind: 'recall' };
  if (code === keys.shop && isPlain) return { kind: 'shop' };
  if (code === keys.scoreboard) return { kind: 'scoreboard' };
  if (code === keys.ping) return { kind: 'ping' };
  if (code === keys.map) return { kind: 'map' };
  if (code === keys.interact && context.allowSceneInteract) return { kind: 'interact' };
  if (code === keys.flight && context.allowFlight) return { kind: 'flight' };
  if (code === keys.dodge && context.allowAgilityDodge && isPlain) return { kind: 'dodge' };
  // Comes last, so that any cast or available action bound to X takes precedence.
  return code === 'KeyX' && isPlain ? { kind: 'attack_move', instant: true } : null;
}

function castSlot(slot: number, { ctrlKey, altKey, shiftKey }: KeyActionContext): KeyAction {
  const isSkill = slot < FIRST_SPELL_SLOT;
  // Ctrl or Alt+Shift raises a skill. Alt alone casts on oneself, so Alt+Shift must not count as a
  // self-cast as well.
  const wantsLevel = ctrlKey === true || (altKey === true && shiftKey === true);
  // Spells, items and the trinket have no levels: Ctrl is ignored and levelUp is left out.
  if (!isSkill) return { kind: 'cast_slot', slot, selfCast: altKey === true };
  return { kind: 'cast_slot', slot, levelUp: wantsLevel, selfCast: altKey === true && !wantsLevel };
}

export interface KeybindHelpRow {
  actionZh: string;
  battleKey: string;
  exploreKey: string;
}

/** The keys of both control schemes for comparison; empty for the battle scheme. */
export function buildKeybindHelpRows(binds: KeybindMap | undefined, scheme: KeyScheme): KeybindHelpRow[] {
  if (scheme === 'moba') return [];
  // The battle column shows the bindings as resolved for battle, without the replacements of
  // keysIn. The exploring column below is plain text, so it has to be changed together with the
  // fixed exploring keys.
  const keys = resolveKeybinds(binds);
  const labels = (codes: string[], between = ' / '): string => codes.map(formatKeyCodeLabel).join(between);
  const { skill_q, skill_w, skill_e, skill_r, spell_d, spell_f } = keys;
  const items = [keys.item_active, keys.item_2, keys.item_3, keys.item_5, keys.item_6, keys.item_7];
  return [
    row('移动', '鼠标右键', 'W / A / S / D'),
    row('技能 Q / W / E / R', labels([skill_q, skill_w, skill_e, skill_r], '/'), '1 / 2 / 3 / 4'),
    row('仙术 D / F', labels([spell_d, spell_f]), 'C / X'),
    row('法宝主动 (1-6)', labels(items), '5 / 6 / 7 / 8 / 9 / 0'),
    row('普攻', labels([keys.attack_move]), 'J'),
    row('身法闪避', labels([keys.dodge]), 'SPACE'),
  ];
}

function row(actionZh: string, battleKey: string, exploreKey: string): KeybindHelpRow {
  return { actionZh, battleKey, exploreKey };
}
