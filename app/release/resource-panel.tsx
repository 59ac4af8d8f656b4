/*
 * Renders the release panel: installed versions, cache counts, and buttons to compare with the
 * server, download changes, return to the previous release or clear the downloads. Its state lives
 * in a store owned by a model; the buttons call the model, and store changes render the panel
 * again. The difference between installed and remote manifests is derived on each render, so it
 * follows whichever of the two changes.
 */
import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { ClearDownloadsButton } from '#app/release/clear-downloads-button.tsx';
import { createReleasePanelModel } from '#app/release/release-panel-model';
import { canKeepReleases, formatBytes } from '#app/release/updater';
import { changedPaths, diffResourceManifest } from '#shared/release/release-diff';
import { Button } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Progress } from '#ui/marks/progress.tsx';
import { Panel } from '#ui/surfaces/panel.tsx';
import styles from './resource-panel.module.css';

/**
 * Added files come before modified ones, so with 4 added and 5 modified files the list shows all 4
 * and then 2 modified.
 */
const LISTED_FILES = 6;

export function ResourcePanel({ onToast }: { onToast: (text: string) => void }) {
  const { say } = useI18n();
  // The initializer keeps one model, and so one store, across renders. The model receives the
  // `onToast` of the first render; a different function passed later does not reach it.
  const [model] = useState(() => createReleasePanelModel(onToast));
  const { stats, remote, checking, syncing, progress, status } = useStore(model.store);
  // `void` discards the result of `refresh`, since React would take a returned value for a cleanup
  // function.
  useEffect(() => void model.refresh(), [model]);

  const { appVersion, scriptVersion, resourceVersion, trackedFiles, cachedEntries, usageBytes } = stats;
  // Stays empty until a remote manifest is there, which hides the sync button and the file list.
  const diff = remote && diffResourceManifest(stats.installedManifest, remote);
  // The fallback 0 is never displayed, because the button showing the size needs a diff. 1536
  // bytes become "1.5 KB".
  const size = formatBytes(diff?.downloadBytes ?? 0);
  // Compares with `undefined` so that a usage of 0 still appears, as " (0 B)".
  const usage =
    usageBytes === undefined
      ? ''
      : say(`（已用 ${formatBytes(usageBytes)}）`, ` (${formatBytes(usageBytes)})`);
  const progressLabel = say('SHA-256 校验与差量缓存进度', 'SHA-256 Verification & Cache Progress');
  // While syncing, the buttons that change the stored files are disabled; checking blocks only a
  // second check. `status` is a function called here, so its text is produced anew on each render.
  return (
    <Panel inset title={say('数据缓存管理与版本控制中心', 'Asset Cache & Version Control')}>
      <div className={styles.release}>
        <p className={styles.row}>
          <span>{say('基座 App v', 'App v') + appVersion}</span>
          <span>{say('脚本 ', 'Script ') + scriptVersion}</span>
          <span>{say('资源 ', 'Resource ') + resourceVersion}</span>
          <span>
            {say(
              `已跟踪 ${trackedFiles} 项 · 已缓存 ${cachedEntries} 项`,
              `${trackedFiles} tracked · ${cachedEntries} cached`,
            ) + usage}
          </span>
        </p>
        {canKeepReleases() ? (
          <div className={styles.row}>
            <Button size="small" glyph="refresh" disabled={checking || syncing} onClick={model.check}>
              {checking ? say('对比清单中...', 'Checking...') : say('检查版本与数据对比', 'Check & Diff')}
            </Button>
            {diff && changedPaths(diff).length > 0 && (
              <Button size="small" variant="jade" glyph="download" disabled={syncing} onClick={model.sync}>
                {syncing
                  ? say('差量同步中...', 'Syncing...')
                  : say(`差量同步 (${size})`, `Sync Delta (${size})`)}
              </Button>
            )}
            {stats.previousManifest && (
              <Button size="small" glyph="replay" disabled={syncing} onClick={model.rollBack}>
                {say('版本回滚', 'Rollback')}
              </Button>
            )}
            <ClearDownloadsButton disabled={syncing} onClear={model.clear} />
          </div>
        ) : (
          <p>
            {say(
              '通过此地址访问时，浏览器不允许保存离线资源。',
              'At this address the browser keeps no files for offline play.',
            )}
          </p>
        )}
        {progress > 0 && (
          <>
            <p>{progressLabel}</p>
            <Progress label={progressLabel} value={progress} max={100} tone="jade">
              {progress}%
            </Progress>
          </>
        )}
        {status && (
          <p role="status" className={styles.status}>
            {status()}
          </p>
        )}
        {diff &&
          [...diff.added, ...diff.modified].slice(0, LISTED_FILES).map(({ path, bytes }) => (
            <p key={path} className={styles.file}>
              <span>{path}</span>
              {formatBytes(bytes)}
            </p>
          ))}
      </div>
    </Panel>
  );
}
