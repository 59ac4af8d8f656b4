/*
 * Shows how a battle ended, with its length and the kills of both sides, and leads on to the
 * lobby, the replay or another match. The wording depends on whether the viewer had a hero in it.
 */
import type { BattleResult } from '#app/battle/battle-model';
import { formatMatchClock, sideName } from '#app/battle/hud/hud-texts';
import { leaveBattle, playAgain, watchReplay } from '#app/battle/launch/launch-battle';
import { Button } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Backdrop } from '#ui/surfaces/backdrop.tsx';
import { Panel } from '#ui/surfaces/panel.tsx';
import { Screen } from '#ui/surfaces/screen.tsx';
import styles from './plain-screens.module.css';

export function PlainResult({ result: { winner, hud } }: { result: BattleResult }) {
  const { say } = useI18n();
  // Without a hero there is no defeat, so a spectator gets the bright backdrop whoever won.
  const isDefeat = hud.self !== null && winner !== hud.viewerTeam;
  const own = isDefeat ? say('败北', 'Defeat') : say('胜利', 'Victory');
  // The missing winner is tested first, since own speaks only of victory or defeat. If red wins, a
  // blue player reads Defeat, and a spectator reads red's name followed by wins.
  const title = !winner
    ? say('对局结束', 'Match over')
    : hud.self
      ? own
      : sideName(winner) + say('获胜', ' wins');
  return (
    <Screen
      title={title}
      tools={formatMatchClock(Math.floor(hud.matchTimeSec))}
      backdrop={<Backdrop mood={isDefeat ? 'ember' : 'dawn'} dim />}
      className={styles.centred}
    >
      <Panel className={styles.scores}>
        {sideName('blue')} {hud.blueKills} : {hud.redKills} {sideName('red')}
      </Panel>
      <div className={styles.row}>
        <Button onClick={() => leaveBattle()}>{say('返回大厅', 'Back to lobby')}</Button>
        <Button onClick={() => watchReplay()}>{say('观看回放', 'Watch replay')}</Button>
        <Button variant="gold" onClick={playAgain}>
          {say('再来一局', 'Play again')}
        </Button>
      </div>
    </Screen>
  );
}
