/** The player's key for every action, as physical key codes ("KeyQ", "Digit1", "Space"); empty: none. */
export type KeybindMap = Partial<Record<KeybindAction, string>>;
export type FullKeybindMap = Record<KeybindAction, string>;
export type KeybindAction = keyof typeof DEFAULT_KEYBINDS | keyof typeof EXTRA_KEYBIND_DEFAULTS;

export const DEFAULT_KEYBINDS = {
  skill_q: 'KeyQ',
  skill_w: 'KeyW',
  skill_e: 'KeyE',
  skill_r: 'KeyR',
  spell_d: 'KeyD',
  spell_f: 'KeyF',
  attack_move: 'KeyA',
  stop: 'KeyS',
  center_camera: 'Space',
  item_active: 'Digit1',
  recall: 'KeyB',
  shop: 'KeyP',
  camera_lock: 'KeyY',
  ward: 'Digit4',
  sweep: 'Digit8',
};

/** These have no row on the settings screen. */
export const EXTRA_KEYBIND_DEFAULTS = {
  item_2: 'Digit2',
  item_3: 'Digit3',
  item_5: 'Digit5',
  item_6: 'Digit6',
  item_7: 'Digit7',
  hold: 'KeyH',
  scoreboard: 'Tab',
  ping: 'KeyG',
  map: 'KeyM',
  interact: 'KeyV',
  flight: 'KeyN',
  dodge: 'KeyT',
};

export const KEYBIND_LABELS: Readonly<Record<keyof typeof DEFAULT_KEYBINDS, { zh: string; en: string }>> = {
  skill_q: { zh: '技能一 (Q)', en: 'Skill 1 (Q)' },
  skill_w: { zh: '技能二 (W)', en: 'Skill 2 (W)' },
  skill_e: { zh: '技能三 (E)', en: 'Skill 3 (E)' },
  skill_r: { zh: '终极技 (R)', en: 'Ultimate (R)' },
  spell_d: { zh: '仙术一 (D)', en: 'Spell 1 (D)' },
  spell_f: { zh: '仙术二 (F)', en: 'Spell 2 (F)' },
  attack_move: { zh: '攻击移动/走A (A)', en: 'Attack Move (A)' },
  stop: { zh: '停止行动 (S)', en: 'Stop Action (S)' },
  center_camera: { zh: '镜头回中 (Space)', en: 'Center Camera (Space)' },
  item_active: { zh: '法宝主动 (1)', en: 'Active Item (1)' },
  recall: { zh: '回城 (B)', en: 'Recall (B)' },
  shop: { zh: '商城装备 (P)', en: 'Item Shop (P)' },
  camera_lock: { zh: '锁定镜头 (Y)', en: 'Camera Lock (Y)' },
  ward: { zh: '灵眼守卫 (4)', en: 'Spirit Ward (4)' },
  sweep: { zh: '破妄扫描 (8)', en: 'Oracle Sweep (8)' },
};

/** Opens the microphone for push to talk, in battle and before it. */
export const TALK_KEY = 'KeyV';

/** All code that lists the actions uses this order. */
const KEYBIND_ACTIONS = Object.keys({
  ...DEFAULT_KEYBINDS,
  ...EXTRA_KEYBIND_DEFAULTS,
}) as KeybindAction[];

/** Keys with a fixed function in battle, to which the dodge cannot be bound. */
const RESERVED_FOR_DODGE: ReadonlySet<string> = new Set(['F1', 'F2', 'F3', 'F4', 'F5', 'KeyX']);
const SPARE_DODGE_KEYS = ['KeyT', 'KeyJ', 'KeyL', 'KeyI', 'Digit9', 'Digit0', 'Minus', 'Equal'];

/**
 * The complete key bindings: later sources override earlier ones, and the dodge gives way to all other
 * actions.
 */
export function resolveKeybinds(
  binds: KeybindMap = DEFAULT_KEYBINDS,
  overrides: KeybindMap = {},
): FullKeybindMap {
  const full = { ...DEFAULT_KEYBINDS, ...EXTRA_KEYBIND_DEFAULTS, ...binds, ...overrides } as FullKeybindMap;
  const taken = new Set(KEYBIND_ACTIONS.filter((action) => action !== 'dodge').map((action) => full[action]));
  if (!full.dodge || taken.has(full.dodge) || RESERVED_FOR_DODGE.has(full.dodge)) {
    full.dodge = SPARE_DODGE_KEYS.find((code) => !taken.has(code)) ?? '';
  }
  return full;
}

/** Assigns a key to an action. If another action used it, the two swap keys. */
export function rebindKey(binds: KeybindMap, action: KeybindAction, code: string): FullKeybindMap {
  const full = resolveKeybinds(binds);
  const oldCode = full[action];
  for (const other of KEYBIND_ACTIONS) if (other !== action && full[other] === code) full[other] = oldCode;
  full[action] = code;
  return full;
}

/** Combines a player's stored bindings with the defaults; invalid entries are ignored. */
export function readStoredKeybinds(stored: unknown): FullKeybindMap {
  let full = resolveKeybinds();
  if (typeof stored !== 'object' || stored === null) return full;
  const record = new Map<string, unknown>(Object.entries(stored));
  for (const action of KEYBIND_ACTIONS) {
    const code = record.get(action);
    if (typeof code !== 'string' || !code || code === full[action]) continue;
    // In old records, the sweep used the key that now belongs to the sixth item.
    const isOldSweep =
      action === 'sweep' && code === 'Digit6' && (record.get('item_6') ?? 'Digit6') === 'Digit6';
    if (!isOldSweep) full = rebindKey(full, action, code);
  }
  // Old records may have a skill on the key that opens the microphone. Interacting is for places without one.
  return rebindKey(full, 'interact', TALK_KEY);
}

/** The player's keys for the four skills, as shown on the screen. */
export function skillKeyLabels(binds: KeybindMap): readonly string[] {
  const { skill_q, skill_w, skill_e, skill_r } = resolveKeybinds(binds);
  return [skill_q, skill_w, skill_e, skill_r].map(formatKeyCodeLabel);
}

export function formatKeyCodeLabel(code: string): string {
  if (code === 'Space') return 'SPACE';
  return code.replace(/^(Key|Digit)/, '');
}
