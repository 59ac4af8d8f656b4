import { useCallback, useSyncExternalStore } from 'react';
import type { GameClient } from '#client/game-client/game-client';
import type { HudSnapshot } from '#shared/view/hud-snapshot';

/** The latest snapshot of the battle; a component that reads it is drawn anew with each. */
export function useHudSnapshot(client: GameClient): HudSnapshot | undefined {
  const subscribe = useCallback((onChange: () => void) => client.subscribeHudState(onChange), [client]);
  return useSyncExternalStore(subscribe, () => client.getHudSnapshot());
}
