import { KEYBIND_LABELS, type KeybindMap, resolveKeybinds, TALK_KEY } from '#shared/input/keybinds';
import type { TextPair } from '#shared/text/text-pair';

/** An action with a row in the settings. */
export type ListedAction = keyof typeof KEYBIND_LABELS;
const COMBINATIONS: TextPair = ['组合键', 'key combinations'];
const ALLIES: TextPair = ['查看队友', 'watching allies'];
const BROWSER: TextPair = ['浏览器', 'the browser'];

/** Their function stays in battle, whatever is bound to them. */
const FIXED_KEYS: ReadonlyMap<string, TextPair> = new Map([
  ['Enter', ['聊天', 'chat']],
  ['NumpadEnter', ['聊天', 'chat']],
  ['Tab', ['战绩面板', 'the scoreboard']],
  ['F1', ['镜头回中', 'centering the camera']],
  ...['F2', 'F3', 'F4', 'F5'].map((code) => [code, ALLIES] as const),
  ...['Control', 'Shift', 'Alt'].flatMap((key) =>
    ['Left', 'Right'].map((side) => [key + side, COMBINATIONS] as const),
  ),
  [TALK_KEY, ['按住说话', 'push to talk']],
  ...['F11', 'F12', 'MetaLeft', 'MetaRight', 'ContextMenu'].map((code) => [code, BROWSER] as const),
]);

/** Skills, spells and items can take these over, other actions cannot. */
const KEYS_FOR_CASTS: ReadonlyMap<string, TextPair> = new Map([
  ['Backquote', ['只选英雄', 'targeting heroes only']],
  ['KeyC', ['属性面板', 'the stats panel']],
  ['KeyG', ['信号', 'pings']],
  ['KeyH', ['原地待命', 'holding position']],
  ['KeyK', ['功法详情', 'the skill codex']],
  ['KeyO', ['司阵台', 'wave command']],
  ['KeyX', ['立即攻击移动', 'attack-moving at once']],
  ['KeyZ', ['攻击范围', 'the attack range']],
]);

const ORDERS: readonly ListedAction[] = [
  'attack_move',
  'stop',
  'center_camera',
  'recall',
  'shop',
  'camera_lock',
];

export interface KeyRefusal {
  /** The action that would no longer react: the one being bound, or the one that would swap keys with it. */
  action: ListedAction;
  code: string;
  /** What the key is for. */
  use: TextPair;
}

/** Says which action would be left with a dead key if this one got the key, and why. */
export function refuseKey(binds: KeybindMap, action: ListedAction, code: string): KeyRefusal | undefined {
  const keys = resolveKeybinds(binds);
  const listed = Object.keys(KEYBIND_LABELS) as ListedAction[];
  const partner = listed.find((other) => other !== action && keys[other] === code);
  return deadKey(action, code) ?? (partner && deadKey(partner, keys[action]));
}

function deadKey(action: ListedAction, code: string): KeyRefusal | undefined {
  const use = FIXED_KEYS.get(code) ?? (ORDERS.includes(action) ? KEYS_FOR_CASTS.get(code) : undefined);
  return use && { action, code, use };
}
