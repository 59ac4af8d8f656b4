import { useBattle } from '#app/battle/battle-model';
import { useLineInUse } from '#app/boot/line-in-use';
import { lobbyClient } from '#app/online/link/lobby-client';
import { showFailure, useShell } from '#app/shell/shell-model';
import { Button } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Layer } from '#ui/layers/layer.tsx';
import { Spinner } from '#ui/marks/progress.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import { Panel } from '#ui/surfaces/panel.tsx';
import text from '#ui/theme/text.module.css';
import styles from './lost-line.module.css';

/** Shown during a draft and a battle for as long as the connection is lost, because the player would act in vain. */
export function LostLine() {
  const { say } = useI18n();
  const line = useLineInUse();
  const isBattle = useShell((shell) => shell.screen === 'battle');
  const isWatching = useBattle(({ launch }) => launch?.spectate === true);
  const isClosed = line === 'closed';
  const battleAdvice = isWatching
    ? say('重连后从中断处继续观看', 'You go on watching from here once you are connected.')
    : say('战局仍在进行，重连后立即交还操控', 'The battle goes on. You are back in control once connected.');
  return (
    <Layer>
      <Panel role="alert" className={styles.notice} data-tone="cinnabar">
        {isClosed ? <LineGlyphIcon name="warning" size={22} /> : <Spinner />}
        <div>
          <p>
            {isClosed
              ? say('与大厅的连接已断开', 'Disconnected from the lobby')
              : say('连接中断，正在重连…', 'Connection lost. Reconnecting…')}
          </p>
          <p className={text.soft}>
            {isBattle
              ? battleAdvice
              : say('选将仍在进行，重连后自动恢复', 'The draft goes on, and returns once you are connected.')}
          </p>
        </div>
        {isClosed && (
          <Button size="small" variant="gold" onClick={() => lobbyClient.connect().catch(showFailure)}>
            {say('重新连接', 'Reconnect')}
          </Button>
        )}
      </Panel>
    </Layer>
  );
}
