import { useEffect, useMemo, useState } from 'react';

/** The current time, updated at the given interval. With `serverTime`, it follows the clock of the server. */
export function useNow(everyMs: number, serverTime?: number): number {
  const offset = useMemo(() => (serverTime === undefined ? 0 : serverTime - Date.now()), [serverTime]);
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), everyMs);
    return () => clearInterval(timer);
  }, [everyMs]);
  return Math.max(now + offset, serverTime ?? 0);
}

const CLOCK_STEP_MS = 200;

export function useSecondsLeft({ deadline, serverTime }: { deadline: number; serverTime?: number }): number {
  return Math.max(0, Math.ceil((deadline - useNow(CLOCK_STEP_MS, serverTime)) / 1000));
}
