/*
 * Lists the regions as rows in a window whose tool area holds a button for clearing downloads. The
 * choice itself belongs to the parent: a row only passes its id to onChoose, and the mark moves
 * when the parent hands back a new regionId. The progress of clearing is the one state kept here.
 */
import { useState } from 'react';
import { ClearDownloadsButton } from '#app/release/clear-downloads-button.tsx';
import { SERVER_REGIONS } from '#shared/account/server-regions';
import { useI18n } from '#ui/language/use-i18n';
import { showToast } from '#ui/layers/toast-store';
import { Window } from '#ui/layers/window.tsx';
import { Progress } from '#ui/marks/progress.tsx';
import { RegionRow } from './region-row.tsx';
import styles from './regions.module.css';
import { resetCaches } from './regions-model';

interface ServerPanelProps {
  regionId: string;
  onChoose(regionId: string): void;
  onClose(): void;
}

export function ServerPanel({ regionId, onChoose, onClose }: ServerPanelProps) {
  const { say } = useI18n();
  const [progress, setProgress] = useState<number>();
  // No bar is drawn while progress is undefined. resetCaches then reports 25 and finally 100, even
  // if the server can't be reached, and the message it resolves to becomes the toast.
  const reset = (
    <>
      {progress !== undefined && (
        <Progress
          label={say('清理缓存', 'Clear Cache')}
          value={progress}
          max={100}
          className={styles.progress}
        />
      )}
      <ClearDownloadsButton onClear={() => resetCaches(setProgress).then(showToast)} />
    </>
  );
  return (
    <Window
      title={say('选择大区', 'Choose a region')}
      tools={reset}
      onClose={onClose}
      className={styles.rows}
    >
      {SERVER_REGIONS.map((region) => (
        <RegionRow
          key={region.id}
          region={region}
          chosen={region.id === regionId}
          onChoose={() => onChoose(region.id)}
        />
      ))}
    </Window>
  );
}
