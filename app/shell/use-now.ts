import { useEffect, useMemo, useState } from 'react';
import { useLobby } from '#app/shell/lobby-model';

/** The current time, updated at the given interval. With `serverTime`, it follows the clock of the server. */
export function useNow(everyMs: number, serverTime?: number): number {
  const clockOffsetMs = useLobby((lobby) => lobby.clockOffsetMs);
  // A time that the server has sent is old when its screen is shown late or again, and the welcome may have been
  // late itself. Whichever is further ahead has waited less.
  const offset = useMemo(
    () => (serverTime === undefined ? 0 : Math.max(clockOffsetMs, serverTime - Date.now())),
    [clockOffsetMs, serverTime],
  );
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), everyMs);
    return () => clearInterval(timer);
  }, [everyMs]);
  return Math.max(now + offset, serverTime ?? 0);
}

const CLOCK_STEP_MS = 200;

/**
 * How long the player can still answer. The server's time is already old when it arrives, and the answer takes as
 * long again, so whoever pressed in the last moment would come too late.
 */
export function useSecondsLeft({ deadline, serverTime }: { deadline: number; serverTime?: number }): number {
  const roundTripMs = useLobby((lobby) => (serverTime === undefined ? 0 : (lobby.rttMs ?? 0)));
  return Math.max(0, Math.ceil((deadline - roundTripMs - useNow(CLOCK_STEP_MS, serverTime)) / 1000));
}
