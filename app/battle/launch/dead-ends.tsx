import { useEffect } from 'react';
import { showScreen, useShell } from '#app/shell/shell-model';
import { Button } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { showToast } from '#ui/layers/toast-store';
import { Window } from '#ui/layers/window.tsx';
import { Backdrop } from '#ui/surfaces/backdrop.tsx';
import { Failed } from '#ui/surfaces/list.tsx';

/** Shown when a screen has crashed or could not be loaded. */
export function BrokenScreen() {
  const { say } = useI18n();
  const hasLobby = useShell(({ screen }) => screen !== 'gate' && screen !== 'title');
  // Nobody has given up a match against bots whose screen has crashed, so the lobby offers the way back into it.
  const ways = (
    <>
      {hasLobby && <Button onClick={() => showScreen('title')}>{say('返回大厅', 'Back to lobby')}</Button>}
      <Button variant="gold" glyph="refresh" onClick={() => location.reload()}>
        {say('重新加载', 'Reload')}
      </Button>
    </>
  );
  return (
    <>
      <Backdrop />
      <Window title={say('未能打开', "Couldn't open")} size="small" footer={ways}>
        <Failed
          message={say(
            '此界面未能载入，请检查网络后重新加载。',
            "This screen couldn't be loaded. Check your connection and reload.",
          )}
        />
      </Window>
    </>
  );
}

/** Takes the place of a part above the screen that has crashed or could not be loaded. */
export function BrokenOverlay({ onClose }: { onClose?: () => void }) {
  const { say } = useI18n();
  useEffect(() => {
    onClose?.();
    showToast(
      say(
        '此处出了差错，请检查网络后重试',
        'Something went wrong here. Check your connection and try again.',
      ),
    );
  }, [onClose, say]);
  return null;
}
