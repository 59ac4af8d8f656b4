import { useEffect, useState } from 'react';

/** True for a while after each new occasion. */
export function useMoment(occasion: string | boolean, ms: number): boolean {
  const [passed, setPassed] = useState<typeof occasion>();
  useEffect(() => {
    const timer = setTimeout(() => setPassed(occasion), ms);
    return () => clearTimeout(timer);
  }, [occasion, ms]);
  return Boolean(occasion) && passed !== occasion;
}
