/*
 * Tells the player that the connection is gone and whether it is being restored. `useLineInUse`
 * chooses which connection counts for the current screen, and the screen then decides the advice
 * and the placement. A closed lobby line gets a button that connects again, with failures passed
 * to `showFailure`.
 */
import { useBattle } from '#app/battle/battle-model';
import { useLineInUse } from '#app/boot/line-in-use';
import { lobbyClient } from '#app/online/link/lobby-client';
import { LOBBY_SCREENS, showFailure, useShell } from '#app/shell/shell-model';
import { Button } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Layer } from '#ui/layers/layer.tsx';
import { Spinner } from '#ui/marks/progress.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import { Panel } from '#ui/surfaces/panel.tsx';
import text from '#ui/theme/text.module.css';
import styles from './lost-line.module.css';

/**
 * Shown for as long as the screen lacks its connection: in the middle of drafts and battles, where the player would
 * act in vain, and at the top of the lobby.
 */
export function LostLine() {
  const { say } = useI18n();
  // There is no check for `connected` here: any state but `closed` is announced as reconnecting.
  // Render this only while the line is down.
  const line = useLineInUse();
  const screen = useShell((shell) => shell.screen);
  // `launch` can be absent, and comparing with `true` makes that count as playing.
  const isWatching = useBattle(({ launch }) => launch?.spectate === true);
  // During a battle the line is only ever `reconnecting` or `connected`, so the warning icon and
  // the button cannot appear there.
  const isClosed = line === 'closed';
  // Worked out on every screen but shown only in battle. A spectator resumes where the picture
  // stopped, while a player's match runs on without him.
  const battleAdvice = isWatching
    ? say('重连后从中断处继续观看', 'You go on watching from here once you are connected.')
    : say('战局仍在进行，重连后立即交还操控', 'The battle goes on. You are back in control once connected.');
  // Lobby screens get the short notice without advice. Any other screen besides the battle gets
  // the words about the draft.
  const isLobby = LOBBY_SCREENS.includes(screen);
  return (
    <Layer>
      <Panel role="alert" className={styles.notice} data-tone="cinnabar" data-aside={isLobby}>
        {isClosed ? <LineGlyphIcon name="warning" size={22} /> : <Spinner />}
        <div>
          <p>
            {isClosed
              ? say('与大厅的连接已断开', 'Disconnected from the lobby')
              : say('连接中断，正在重连…', 'Connection lost. Reconnecting…')}
          </p>
          {!isLobby && (
            <p className={text.soft}>
              {screen === 'battle'
                ? battleAdvice
                : say(
                    '选将仍在进行，重连后自动恢复',
                    'The draft goes on, and returns once you are connected.',
                  )}
            </p>
          )}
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
