/*
 * Holds the state behind the release panel and the actions that change it, in a store that exists
 * apart from React components. `check` compares the installed manifest with the server's and keeps
 * the latter; `sync` installs exactly that one, so it needs a successful check before it.
 * Successful changes read the storage again, so that the next comparison starts from what is
 * installed. Results appear as a lasting status, a short toast or both.
 */
import { createStore } from 'zustand';
import {
  type AssetCacheStats,
  clearAssetCache,
  formatBytes,
  getAssetCacheStats,
  installRelease,
  NOTHING_KEPT,
  rollbackRelease,
} from '#app/release/updater';
import { fetchReleaseManifest } from '#app/release/verified-download';
import { failureText } from '#app/shell/shell-model';
import { clearAssetByteCache } from '#client/platform/asset-byte-cache';
import { API_ERROR_CODES } from '#shared/account/error-codes';
import { changedPaths, diffResourceManifest } from '#shared/release/release-diff';
import type { ReleaseManifest } from '#shared/release/release-manifest';
import { errorMessage } from '#ui/language/error-message';
import { say } from '#ui/language/i18n';

interface ReleasePanelState {
  stats: AssetCacheStats;
  /** The release found by the last check. */
  remote?: ReleaseManifest;
  /** A sync can start while a check is running, so one may end before the other. */
  checking: boolean;
  syncing: boolean;
  /** In percent. The bar is hidden at 0. */
  progress: number;
  /** Asked whenever it is shown: the language is changed in the same window. */
  status?: () => string;
}

/** The state of the release panel. It is read from storage again after every action. */
export function createReleasePanelModel(toast: (text: string) => void) {
  const store = createStore<ReleasePanelState>(() => ({
    stats: NOTHING_KEPT,
    checking: false,
    syncing: false,
    progress: 0,
  }));
  const { getState: get, setState: set } = store;
  // Storage that cannot be read counts as empty, so this does not reject and callers need no
  // handling of their own.
  const refresh = async () => set({ stats: await getAssetCacheStats().catch(() => NOTHING_KEPT) });
  // The status is a function and follows later language changes; the notice is a finished text in
  // the language of the moment.
  const report = (status: () => string, notice: string) => {
    set({ status });
    toast(notice);
  };

  async function check(): Promise<void> {
    set({ checking: true, progress: 0 });
    try {
      // On a first visit, the game may still have been stored in the background when the panel was opened.
      const [remote] = await Promise.all([fetchReleaseManifest(), refresh()]);
      // Manifests without separate script or resource versions show the main version for both.
      const { version, scriptVersion = version, resourceVersion = version, builtAt } = remote;
      // Uses the stats that `refresh` has just stored, not those from before the check.
      const diff = diffResourceManifest(get().stats.installedManifest, remote);
      // Also kept when nothing has changed. A check that fails to get a manifest leaves the
      // earlier one in place.
      set({ remote });
      if (changedPaths(diff).length === 0) {
        // Cuts an ISO time after the seconds: the first 19 characters remain, and the T becomes a
        // space.
        const time = builtAt.slice(0, 19).replace('T', ' ');
        report(
          () =>
            say(
              `已是最新版本 v${version}（构建 ${time}，SHA-256 一致）`,
              `Up to date: v${version} (SHA-256 verified)`,
            ),
          say('当前资源已是最新版本', 'Assets are already up to date'),
        );
        return;
      }
      const {
        scriptChangedCount: scripts,
        resourceChangedCount: resources,
        removed: { length: removed },
      } = diff;
      const size = formatBytes(diff.downloadBytes);
      const status = () =>
        say(
          `对比远端 v${version}（脚本 ${scriptVersion} · 资源 ${resourceVersion}）：脚本变更 ${scripts} 项、资源变更 ${resources} 项、清理 ${removed} 项（需下载 ${size}）`,
          `Diff vs v${version}: ${scripts} script, ${resources} resource, -${removed} pruned (${size})`,
        );
      // Differences are only shown in the status, without a toast.
      set({ status });
    } catch (error) {
      report(
        () => say('检查失败：', 'Check failed: ') + reasonOf(error, ''),
        say('无法获取远端版本清单', 'Failed to fetch remote manifest'),
      );
    } finally {
      set({ checking: false });
    }
  }

  async function sync(): Promise<void> {
    const { remote, stats } = get();
    // There is nothing to install before the first successful check or after `clear`.
    if (!remote) return;
    // Not 0, so that the bar is visible before the first progress report.
    set({ syncing: true, progress: 15 });
    try {
      const diff = diffResourceManifest(stats.installedManifest, remote);
      const { updated, removed } = await installRelease(remote, diff, {
        onProgress: ({ percent }) => set({ progress: percent }),
      });
      await refresh();
      const { version } = remote;
      report(
        () =>
          say(
            `同步完成 v${version}：更新缓存 ${updated} 项、清理旧文件 ${removed} 项`,
            `Synced v${version}: ${updated} cached, ${removed} pruned`,
          ),
        say(`差量热更新完成：v${version}`, `Hot-update synced to v${version}`),
      );
    } catch (error) {
      // Hides the bar. After a success it stays at its last value until another action resets it.
      set({ progress: 0 });
      report(
        () => reasonOf(error, say('差量同步失败', 'Delta sync failed')),
        say('同步失败，当前缓存未受损', 'Sync failed; existing cache intact'),
      );
    } finally {
      set({ syncing: false });
    }
  }

  async function rollBack(): Promise<void> {
    const previous = get().stats.previousManifest;
    if (!previous) return;
    try {
      await rollbackRelease(previous);
      set({ progress: 0 });
      await refresh();
      const { version } = previous;
      report(
        () => say(`已回滚版本记录至 v${version}`, `Rolled back manifest to v${version}`),
        say(`已回滚至 v${version}`, `Rolled back to v${version}`),
      );
    } catch (error) {
      // The status and the stats stay as they were.
      toast(failureText(error, say('回滚失败', 'Rollback failed')));
    }
  }

  async function clear(): Promise<void> {
    try {
      await clearAssetCache();
      await clearAssetByteCache();
    } catch {
      return;
    }
    set({ remote: undefined, progress: 0 });
    await refresh();
    report(
      () => say('已清空本地资源缓存与版本记录，下次进入将按需拉取最新资源', 'Local asset cache cleared'),
      say('本地资源缓存已清理', 'Asset cache cleared'),
    );
  }

  return { store, refresh, check, sync, rollBack, clear };
}

/** A lost connection is a `TypeError`, which browsers describe in words and a language of their own. */
function reasonOf(error: unknown, otherwise: string): string {
  // A lost connection has its own message, so `otherwise` only matters for other errors.
  return error instanceof TypeError
    ? errorMessage(API_ERROR_CODES.SERVICE_UNAVAILABLE)
    : failureText(error, otherwise);
}
