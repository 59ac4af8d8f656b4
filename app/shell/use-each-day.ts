import { useEffect } from 'react';
import { economyDayKey } from '#shared/economy/economy-day';
import { useLobby } from './lobby-model';

const CHECK_MS = 60_000;

/** By the server's clock: it must have begun the day before it is asked about it. */
const today = () => economyDayKey(Date.now() + useLobby.getState().dateOffsetMs);

/** Loads again what starts anew each day, such as check-ins and limits, if the day turns while it is shown. */
export function useEachDay(load: () => unknown): void {
  useEffect(() => {
    let day = today();
    const check = () => {
      if (day === today()) return;
      day = today();
      load();
    };
    const timer = setInterval(check, CHECK_MS);
    return () => clearInterval(timer);
  }, [load]);
}
