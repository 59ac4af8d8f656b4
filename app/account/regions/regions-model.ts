import { create } from 'zustand';
import { apiClient } from '#app/account/api-client';
import { clearAssetByteCache } from '#client/platform/asset-byte-cache';
import type { RegionStatus } from '#shared/account-api/service';
import { say } from '#ui/language/i18n';

interface RegionsState {
  live: RegionStatus[];
  /** Latency to the account server, which is the same for all regions. */
  latencyMs: number | undefined;
  offline: boolean;
}

const PROBE_MS = 10_000;
/** Until the server answers, the start screen leads only to an offline game. */
const OFFLINE_PROBE_MS = 2000;

export const useRegions = create<RegionsState>(() => ({
  live: [],
  latencyMs: undefined,
  offline: false,
}));

/**
 * Keeps the state of the regions and the latency up to date while the page is visible. Returns a function
 * that stops this.
 */
export function watchRegions(): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const probe = () => (document.hidden ? wait() : void probeRegions());
  const wait = () => {
    clearTimeout(timer);
    timer = setTimeout(probe, useRegions.getState().offline ? OFFLINE_PROBE_MS : PROBE_MS);
  };
  // Each answer starts the wait for the next one, also that to an entry that failed.
  const stopWaiting = useRegions.subscribe(wait);
  void probeRegions();
  return () => {
    stopWaiting();
    clearTimeout(timer);
  };
}

export async function probeRegions(): Promise<void> {
  // Being offline turns the way to the player's progress into one to an offline game. One lost answer isn't enough.
  const latencyMs = (await apiClient.pingHealth()) ?? (await apiClient.pingHealth());
  const reply = latencyMs === undefined ? undefined : await apiClient.regions().catch(() => undefined);
  useRegions.setState({ latencyMs, offline: latencyMs === undefined, live: reply?.regions ?? [] });
}

/**
 * Clears the offline caches and checks the connection again. Reports its progress in percent and returns a message
 * for the player.
 */
export async function resetCaches(onProgress: (percent: number) => void): Promise<string> {
  onProgress(25);
  try {
    const stores = (await globalThis.caches?.keys()) ?? [];
    await Promise.all([...stores.map((name) => caches.delete(name)), clearAssetByteCache()]);
    const [manifest, latencyMs] = await Promise.all([
      fetch('/asset-manifest.json', { cache: 'no-store' }),
      apiClient.pingHealth(),
    ]);
    if (latencyMs !== undefined) useRegions.setState({ latencyMs, offline: false });
    if (!manifest.ok)
      return say('本地缓存已清理，当前为本地运行模式', 'Downloads cleared. You are playing offline.');
    const latency = latencyMs === undefined ? '' : say(`（延迟 ${latencyMs}ms）`, ` (${latencyMs} ms)`);
    return say('缓存已清理并重新校验清单正常', 'Downloads cleared, and everything is up to date') + latency;
  } catch {
    return say('本地缓存已清理，但无法连接服务器校验清单', "Downloads cleared. The server can't be reached.");
  } finally {
    onProgress(100);
  }
}
