/*
 * Checks the connection before it deletes anything. If the server answers, the downloads are
 * cleared at once; if not, a dialog asks first, and only its confirmation clears them.
 */
import { useState } from 'react';
import { fetchReleaseManifest } from '#app/release/verified-download';
import { Button } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { ConfirmDialog } from '#ui/layers/confirm-dialog.tsx';

interface ClearDownloadsButtonProps {
  disabled?: boolean;
  onClear: () => Promise<unknown>;
}

/** Offline, the game only starts from its downloads, so players are asked before they lose them. */
export function ClearDownloadsButton({ disabled, onClear }: ClearDownloadsButtonProps) {
  const { say } = useI18n();
  const [isAsking, setAsking] = useState(false);
  const label = say('清理缓存', 'Clear Cache');
  // The manifest is requested only as a test of the connection. Both handlers are in one `then`,
  // so an error from `onClear` itself does not open the dialog.
  const clearIfOnline = () => fetchReleaseManifest().then(onClear, () => setAsking(true));
  const clearAnyway = () => {
    // Closed first, so that the dialog is gone while the clearing runs.
    setAsking(false);
    return onClear();
  };
  return (
    <>
      <Button size="small" glyph="trash" disabled={disabled} onClick={clearIfOnline}>
        {label}
      </Button>
      {isAsking && (
        <ConfirmDialog
          danger
          title={label}
          confirmLabel={say('仍要清理', 'Clear anyway')}
          onConfirm={clearAnyway}
          onCancel={() => setAsking(false)}
        >
          {say(
            '现在连不上服务器。清理后，恢复连接之前将无法再次进入游戏。',
            "The server can't be reached. Without downloads, the game can't start again until you're back online.",
          )}
        </ConfirmDialog>
      )}
    </>
  );
}
