import { useEffect } from 'react';
import { useAccount } from '#app/account/account-model';
import { keepCurrent } from '#app/lobby/missed-changes';
import { useLobby } from '#app/shell/lobby-model';
import type { MatchmakingStats } from '#shared/account-api/lobby';

const REFRESH_MS = 10_000;

/** The numbers of players online and in each queue. They stay current while a screen shows them, and so does the account. */
export function useServerStats(): MatchmakingStats | null {
  const { serverStats, regionId, online } = useAccount();
  const isQueuing = useLobby((lobby) => lobby.queue !== null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: who begins to wait is counted at once.
  useEffect(() => {
    if (!online) return;
    const refresh = () => void keepCurrent(regionId);
    const timer = setInterval(refresh, REFRESH_MS);
    refresh();
    return () => clearInterval(timer);
  }, [online, regionId, isQueuing]);
  return serverStats;
}
