import { useState } from 'react';
import { type BattlePanel, useBattle } from '#app/battle/battle-model';
import { setBattlePanel } from '#app/battle/battle-panels';
import { leaveBattle, playAgain } from '#app/battle/launch/launch-battle';
import type { BattlePartProps } from '#app/battle/screen/battle-parts';
import { useViewport } from '#app/shell/viewport-model';
import { Button } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { ConfirmDialog } from '#ui/layers/confirm-dialog.tsx';
import { Window } from '#ui/layers/window.tsx';
import styles from './pause-menu.module.css';

const VOTE_TO_SURRENDER = 1;

/**
 * The menu remains open (and the match paused) below the panel it opens. Spectators have no skill details
 * and cannot surrender. An online match can neither be paused nor restarted.
 */
export function ConnectedPause({ session: { launch, transport }, onClose }: BattlePartProps) {
  const { say } = useI18n();
  const controlMode = useViewport((viewport) => viewport.controlMode);
  const [asksToSurrender, setAsksToSurrender] = useState(false);
  const open = (panel: BattlePanel) => () => setBattlePanel(panel, true);
  const surrender = () => {
    onClose();
    transport.sendVote(VOTE_TO_SURRENDER);
  };
  return (
    <>
      <PauseMenu
        effectiveControlMode={controlMode}
        onResume={onClose}
        isOnline={launch.kind === 'online'}
        onRestart={playAgain}
        onOpenSettings={open('settings')}
        onOpenHudLayoutEditor={open('hud_editor')}
        onOpenSkillDetails={launch.spectate ? undefined : open('skill_details')}
        onSurrender={launch.spectate ? undefined : () => setAsksToSurrender(true)}
        onQuitToTitle={() => leaveBattle()}
      />
      {asksToSurrender && (
        <ConfirmDialog
          title={say('投降', 'Surrender')}
          danger
          onConfirm={surrender}
          onCancel={() => setAsksToSurrender(false)}
        >
          {launch.kind === 'online'
            ? say(
                '过半在线队友同意后，本局以失败告终。',
                'The match is lost once most of the players on your team agree.',
              )
            : say('本局将立即以失败告终。', 'The match ends at once, as a defeat.')}
        </ConfirmDialog>
      )}
    </>
  );
}

type PauseMenuProps = { effectiveControlMode: string; isOnline: boolean } & Record<
  'onResume' | 'onRestart' | 'onOpenSettings' | 'onOpenHudLayoutEditor' | 'onQuitToTitle',
  () => void
> &
  Partial<Record<'onOpenSkillDetails' | 'onSurrender', () => void>>;

function PauseMenu(props: PauseMenuProps) {
  const { isOnline, onResume, onOpenSkillDetails, onSurrender } = props;
  const { say } = useI18n();
  const wasAway = useBattle((battle) => battle.pausedInAbsence);
  const hint = (key: string) =>
    props.effectiveControlMode === 'pc' && <span className={styles.hint}>{` (${key})`}</span>;
  return (
    <Window
      title={isOnline ? say('战局仍在进行', 'THE BATTLE GOES ON') : say('战局暂歇', 'BATTLE PAUSED')}
      size="small"
      closeLabel={say('关闭暂停菜单', 'Close Pause Menu')}
      onClose={onResume}
    >
      <div className={styles.entries}>
        {wasAway && (
          <p className={styles.away} role="status">
            {say('你离开时，战局已为你暂停', 'The match waited while you were away')}
          </p>
        )}
        <p className={styles.hint}>
          {say(
            '按 Esc 返回战场，或查阅功法、调整操作与画质',
            'Press Esc to resume, inspect skills, or adjust settings',
          )}
        </p>
        <Button variant="gold" className={styles.wide} onClick={onResume}>
          {say('继续征战', 'Resume Battle')}
          {hint('Esc')}
        </Button>
        {onOpenSkillDetails && (
          <Button className={styles.wide} onClick={onOpenSkillDetails}>
            {say('查看功法与技能详情', 'View Skill Codex')}
            {hint('K')}
          </Button>
        )}
        <Button onClick={props.onOpenSettings}>{say('画质与音效', 'Settings')}</Button>
        <Button onClick={props.onOpenHudLayoutEditor}>{say('自定义布局', 'HUD Layout')}</Button>
        <p>{say('— 战局去留 —', '— MATCH EXIT —')}</p>
        {!isOnline && <Button onClick={props.onRestart}>{say('重新开局', 'Restart')}</Button>}
        <Button className={isOnline ? styles.wide : undefined} onClick={props.onQuitToTitle}>
          {say('返回大厅', 'Return to Lobby')}
        </Button>
        {onSurrender && (
          <Button variant="cinnabar" className={styles.wide} onClick={onSurrender}>
            {say('提前结算 / 投降', 'Surrender')}
          </Button>
        )}
      </div>
    </Window>
  );
}
