import { useRef } from 'react';
import { useBattle } from '#app/battle/battle-model';
import type { HudSnapshot } from '#shared/view/hud-snapshot';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';

/**
 * The data that a view shows of the running battle. The view is only redrawn if the selected content has
 * changed, so `select` should round values. It must also copy them, because the snapshot's records are
 * reused.
 */
export function useHud<Shown>(select: (hud: HudSnapshot) => Shown): Shown {
  const shown = useRef<Shown>(undefined);
  return useBattle(({ hud }) => {
    const next = hud ? select(hud) : shown.current;
    if (!isAlike(shown.current, next)) shown.current = next;
    return shown.current as Shown;
  });
}

/** Like `useHud`, but for the player's own hero. Undefined while there is none. */
export function useSelf<Shown>(select: (self: SelfHeroHudDetail, hud: HudSnapshot) => Shown): Shown | null {
  return useHud((hud) => (hud.self ? select(hud.self, hud) : null));
}

function isAlike(a: unknown, b: unknown): boolean {
  if (Object.is(a, b)) return true;
  if (!isPlain(a) || !isPlain(b)) return false;
  for (const key in a) if (!isAlike(a[key], b[key])) return false;
  for (const key in b) if (!(key in a)) return false;
  return true;
}

function isPlain(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null;
}
