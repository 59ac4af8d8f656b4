import { useEffect, useState } from 'react';
import { type KeybindAction, type KeybindMap, rebindKey } from '#shared/input/keybinds';

/**
 * Returns the action waiting for a new key and its setter. The next key press is assigned to the action and
 * has no other effect; Escape cancels.
 */
export function useKeyCapture(keybinds: KeybindMap, onRebind: (keybinds: KeybindMap) => void) {
  const [waiting, setWaiting] = useState<KeybindAction | null>(null);
  useEffect(() => {
    if (!waiting) return;
    const takeKey = (event: KeyboardEvent) => {
      event.preventDefault();
      event.stopImmediatePropagation();
      if (event.code && event.code !== 'Escape') onRebind(rebindKey(keybinds, waiting, event.code));
      setWaiting(null);
    };
    addEventListener('keydown', takeKey, true);
    return () => removeEventListener('keydown', takeKey, true);
  }, [waiting, keybinds, onRebind]);
  return [waiting, setWaiting] as const;
}
