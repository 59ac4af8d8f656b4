import { useEffect, useState } from 'react';

/** For so long, what takes the place of other controls accepts no press that may have been meant for those. */
export const ASLEEP_MS = 800;

/** Returns true for a while each time `occasion` changes. */
export function useRecentChange(occasion: string | boolean, ms: number): boolean {
  const [passed, setPassed] = useState<typeof occasion>();
  useEffect(() => {
    const timer = setTimeout(() => setPassed(occasion), ms);
    return () => clearTimeout(timer);
  }, [occasion, ms]);
  return Boolean(occasion) && passed !== occasion;
}
