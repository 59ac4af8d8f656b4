import { useEffect, useState } from 'react';

/** Returns true for a while each time `occasion` changes. */
export function useRecentChange(occasion: string | boolean, ms: number): boolean {
  const [passed, setPassed] = useState<typeof occasion>();
  useEffect(() => {
    const timer = setTimeout(() => setPassed(occasion), ms);
    return () => clearTimeout(timer);
  }, [occasion, ms]);
  return Boolean(occasion) && passed !== occasion;
}
