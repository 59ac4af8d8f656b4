import { useEffect, useState } from 'react';
import { type KeyRefusal, type ListedAction, refuseKey } from '#shared/input/fixed-keys';
import { formatKeyCodeLabel, KEYBIND_LABELS, type KeybindMap, rebindKey } from '#shared/input/keybinds';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

/**
 * Returns the action waiting for a new key and its setter. The next key press is assigned to the action and
 * has no other effect; Escape cancels. A key that would do nothing in battle is refused.
 */
export function useKeyCapture(keybinds: KeybindMap, onRebind: (keybinds: KeybindMap) => void) {
  const [waiting, setWaiting] = useState<ListedAction | null>(null);
  useEffect(() => {
    if (!waiting) return;
    const takeKey = (event: KeyboardEvent) => {
      const { code } = event;
      event.preventDefault();
      event.stopImmediatePropagation();
      setWaiting(null);
      if (!code || code === 'Escape') return;
      const refusal = refuseKey(keybinds, waiting, code);
      if (refusal) showToast(reasonOf(refusal, waiting), { tone: 'cinnabar' });
      else onRebind(rebindKey(keybinds, waiting, code));
    };
    addEventListener('keydown', takeKey, true);
    return () => removeEventListener('keydown', takeKey, true);
  }, [waiting, keybinds, onRebind]);
  return [waiting, setWaiting] as const;
}

function reasonOf({ action, code, use: [zh, en] }: KeyRefusal, waiting: ListedAction): string {
  const key = formatKeyCodeLabel(code);
  const label = KEYBIND_LABELS[action];
  if (action !== waiting) {
    return say(
      `「${label.zh}」会换到 ${key} 键，而该键固定用于${zh}，请先为它另选一键`,
      `"${label.en}" would get ${key} instead, which is kept for ${en}. Give it another key first`,
    );
  }
  return say(
    `${key} 键固定用于${zh}，不能分配给「${label.zh}」`,
    `${key} is kept for ${en}, so it can't be used for "${label.en}"`,
  );
}
