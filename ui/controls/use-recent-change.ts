import { useEffect, useReducer, useState } from 'react';

/** For so long, what takes the place of other controls accepts no press that may have been meant for those. */
export const ASLEEP_MS = 800;
/** Whoever presses on for so long has seen what covers the fight, and means it. */
const LONGEST_SLEEP_MS = 2000;

/** Returns true for a while each time `occasion` changes. */
export function useRecentChange(occasion: string | boolean, ms: number): boolean {
  const [passed, setPassed] = useState<typeof occasion>();
  useEffect(() => {
    const timer = setTimeout(() => setPassed(occasion), ms);
    return () => clearTimeout(timer);
  }, [occasion, ms]);
  return Boolean(occasion) && passed !== occasion;
}

/**
 * For what covers a fight `unasked`: returns true until no press can be meant for the fight any more. Whoever was
 * using a skill again and again goes on for a moment, so each press makes it sleep anew.
 */
export function useSleep(unasked: boolean): boolean {
  const [presses, countPress] = useReducer((count: number) => count + 1, 0);
  const isNew = useRecentChange(unasked, LONGEST_SLEEP_MS);
  const isAsleep = useRecentChange(unasked && `${presses}`, ASLEEP_MS) && isNew;
  useEffect(() => {
    if (!isAsleep) return undefined;
    const life = new AbortController();
    const options = { signal: life.signal, capture: true };
    for (const type of ['pointerdown', 'keydown']) addEventListener(type, countPress, options);
    return () => life.abort();
  }, [isAsleep]);
  return isAsleep;
}
