/*
 * Offers the choices of a paused battle: resume, arrange the HUD, restart or leave. Resuming and
 * closing the window are the same onClose.
 */
import { setBattlePanel } from '#app/battle/battle-panels';
import { leaveBattle, playAgain } from '#app/battle/launch/launch-battle';
import type { BattlePartProps } from '#app/battle/screen/battle-parts';
import { Button } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import styles from './plain-screens.module.css';

export function PlainPause({ onClose }: BattlePartProps) {
  const { say } = useI18n();
  // leaveBattle is wrapped so that the click event does not reach it as an argument; playAgain is
  // handed over directly and does receive it.
  return (
    <Window title={say('暂停', 'Paused')} size="small" onClose={onClose} className={styles.stack}>
      <Button variant="gold" onClick={onClose}>
        {say('继续战斗', 'Resume')}
      </Button>
      <Button onClick={() => setBattlePanel('hud_editor', true)}>{say('自定义布局', 'HUD Layout')}</Button>
      <Button onClick={playAgain}>{say('重新开始', 'Restart')}</Button>
      <Button onClick={() => leaveBattle()}>{say('返回大厅', 'Back to lobby')}</Button>
    </Window>
  );
}
